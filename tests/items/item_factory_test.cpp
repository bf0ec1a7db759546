#include "items/item_factory.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/render/material.h"
#include "game.h"

namespace tundrel {

class Looks : public testing::Test {
protected:
    Game game;
    ItemFactory& factory = game.factory();
    LookStats Make(Rarity rarity, float inherit = 0, FullLook a = {}, FullLook b = {}, int forced = -1) {
        return game.inventory().GetLookStat(factory.createLook(a, b, rarity, inherit, {}, forced));
    }
};

TEST_F(Looks, PalettesAndWardrobesAreThere) {
    EXPECT_GE(factory.data.possibleSimpleColor.size(), 8u);
    EXPECT_EQ(factory.data.MaleSkins.size(), 8u);
    EXPECT_EQ(factory.data.HeroAlpacaSets.size(), 9u);
    EXPECT_EQ(factory.GetHeroSet(0).HeroName, "");
    EXPECT_ANY_THROW(factory.GetHeroSet(10));
}

TEST_F(Looks, EachRarityAddsItsOwn) {
    for (int seed = 0; seed < 200; ++seed) {
        engine::random::Seed(std::uint64_t(seed));
        const auto common = Make(Rarity::common, 0, {}, {}, 5);
        ASSERT_EQ(common.C0, 5);
        ASSERT_EQ(common.C1, 5);
        ASSERT_EQ(common.C2, 5);
        const auto rare = Make(Rarity::rare);
        ASSERT_TRUE(rare.PT >= 2 && rare.PT <= 6 && rare.PS >= 1 && rare.PS <= 3);
        const auto epic = Make(Rarity::epic);
        ASSERT_EQ(epic.GTY, 1);
        ASSERT_TRUE(epic.PSP == 0 || epic.PGS == 0);
        const auto legendary = Make(Rarity::legendary);
        ASSERT_EQ(legendary.PTY, 1);
        ASSERT_NE(legendary.C0, legendary.C1);
        ASSERT_LT(legendary.PBI, int(factory.data.ParentBodyLabel.size()) - 1) << "nobody is born shorn";
    }
    EXPECT_EQ(Make(Rarity(7)).RC, 0);
}

TEST_F(Looks, ChildrenTakeAfterTheirParents) {
    FullLook mother, father;
    mother.Color0Index = mother.Color1Index = mother.Color2Index = 3;
    father.Color0Index = father.Color1Index = father.Color2Index = 6;
    father.RarityColorIndex = int(Rarity::legendary);
    mother.RarityColorIndex = int(Rarity::epic);
    mother.GradientIndex = 2;
    mother.GradientIndexType = 1;
    for (int seed = 0; seed < 50; ++seed) {
        engine::random::Seed(std::uint64_t(seed));
        const auto child = Make(Rarity::epic, 1, father, mother);
        for (const int color : {child.C0, child.C1, child.C2}) ASSERT_TRUE(color == 3 || color == 6);
        ASSERT_EQ(child.G, 2) << "a legendary gradient is never passed on";
    }
}

TEST_F(Looks, CoatsArePaintedFromThePalettes) {
    const auto coat = engine::Material::Make("Coat");
    FullLook look;
    look.Color0Index = 1;
    look.Color1Index = 999;
    look.PatternTilling = 4;
    factory.SetLookStatsToMaterial(look, *coat);
    EXPECT_EQ(coat->Color("_Color0"), factory.data.possibleSimpleColor[1]);
    EXPECT_EQ(coat->Color("_Color1"), factory.data.possibleSimpleColor.back());
    EXPECT_EQ(coat->Float("_Pattern_Tilling"), 4);
}

}  // namespace tundrel
