#include "scenes/item_factory.h"

#include <gtest/gtest.h>

#include "data/game_data.h"
#include "economy/gamedata_handler.h"
#include "engine/assets/manifest.h"
#include "engine/base/random.h"
#include "engine/render/material.h"
#include "game.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"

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
    EXPECT_EQ(factory.GetHeroSet(10).HeroName, "") << "of a newer game";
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

// --- Decorations and people

TEST(NewPieces, HelpTheWeakestSlotOfTheBoothEveryOtherTime) {
    Game game;
    auto& factory = game.factory();
    const auto booth = Booth::Create(0, 1, "Booth", true, InventoryOwner::Me);
    booth->EquipItem(factory.GetFixedDecoItem("Booth League Iron", true, 1, Rarity::common, InventoryOwner::Me));
    EXPECT_EQ(factory.GetBestSlotPosition(), SlotPosition::Stage);
    const auto box = [&] { return factory.GetLootboxItem("", false, 0, -1, InventoryOwner::Me, true); };
    EXPECT_EQ(box()->m_slotPosition, SlotPosition::Stage);
    engine::random::Script({0});
    EXPECT_EQ(box()->m_slotPosition, SlotPosition::Booth) << "any slot, after the one that was helped";

    for (const char* type : {"Stage Throne Iron", "Addon LeagueChest Iron", "AddonMini Trophy Iron"})
        booth->EquipItem(factory.GetFixedDecoItem(type, true, 5, Rarity::common, InventoryOwner::Me));
    EXPECT_EQ(factory.GetBestSlotPosition(), SlotPosition::Booth);
}

TEST(NewPieces, AreOfALevelAroundThePlayers) {
    Game game;
    auto& factory = game.factory();
    auto data = std::make_shared<GameData>(GamedataHandler::gameData());
    auto& type = data->itemDecorationTable.ItemDecorationData["Addon Table Sale"];
    type.MaxLevel = 300;  // three up and down
    type.Rarity = int(Rarity::rare);
    data->playerLevelTable.playerLevelInfos = {{10, 0}, {11, 1'000'000}};
    GamedataHandler::SetGameData(data);
    GamedataHandler::UpdatePlayerLevel();
    const auto make = [&](double draw, int rarity) {
        engine::random::Script({draw});
        return factory.GetLootboxItem("Addon Table Sale", false, 0, rarity, InventoryOwner::Me, false);
    };
    EXPECT_EQ(make(0, -1)->Level(), 7u);
    EXPECT_EQ(make(1, -1)->Level(), 14u);
    EXPECT_EQ(make(0, -1)->ItemRarity(), Rarity::rare);
    EXPECT_EQ(make(0, int(Rarity::legendary))->ItemRarity(), Rarity::legendary);
}

TEST(NewPeople, WearWhatTheirWardrobeHolds) {
    Game game;
    const auto& data = game.factory().data;
    for (int type = 0; type <= int(HumanType::ReynholmEmployee); ++type)
        for (const int gender : {0, 1})
            for (int i = 0; i < 20; ++i) {
                const auto look = ItemFactory::GetRandomHumanLook(HumanType(type), gender, 3);
                const auto& labels = (gender ? data.WomanSkins : data.MaleSkins)[std::size_t(type)];
                ASSERT_LT(look.ShirtIndex, int(labels.ShirtLabel.size()));
                ASSERT_LT(look.HairIndex, int(labels.HairLabel.size()));
                ASSERT_EQ(look.SkinColorIndex, 3);
            }
    EXPECT_ANY_THROW(ItemFactory::GetRandomHumanLook(HumanType::Employee, 2));
}

TEST(ItemSprites, EveryRoomHasAPictureForTheBuildList) {
    Game game;
    for (const auto& type : game.inventory().GetAllBuildingTypes())
        EXPECT_TRUE(
            engine::Manifest::Get().BundleOf(engine::archive::Kind::Sprites, ItemFactory::GetItemSprite(type.Name)))
            << type.Name;
    EXPECT_EQ(ItemFactory::GetItemSprite("Mystery Box"), "item-Mystery-Box");
}

}  // namespace tundrel
