#include "items/kinds/goods.h"

#include <gmock/gmock.h>

#include "game.h"
#include "items/kinds/decoration.h"
#include "items/kinds/useables_loadout.h"
#include "items/own_order.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

constexpr auto Me = InventoryOwner::Me;

engine::Shared<UseableItem> NewUseable(const char* type) { return UseableItem::Create(0, 1, type, true, Me); }

}  // namespace

TEST(Goods, StacksHoldAlmostAMillion) {
    Game game;
    RawMaterial::Create(0, 1, "Wool", 1'000'005, true, std::nullopt, Me);
    std::vector<int> sizes;
    for (const auto& stack : game.inventory().GetRawmaterials(Me)) sizes.push_back(stack->GetStackSize());
    EXPECT_THAT(sizes, ElementsAre(999'999, 6));
}

TEST(Goods, WhatIsGivenIsShownWhole) {
    Game game;
    RawMaterial::GiveToPlayer("OddParts", 4, {});
    const auto shown = RawMaterial::GiveToPlayer("OddParts", 3, {});  // joins the stack that is there
    EXPECT_EQ(shown->As<RawMaterial>()->GetStackSize(), 3);
    EXPECT_EQ(game.inventory().GetCountByType("OddParts"), 7);
}

TEST(Goods, TypesKnowTheirRarity) {
    const auto rarityOf = [](const char* type) { return RawMaterial(1, type, 1, Me).ItemRarity(); };
    EXPECT_EQ(rarityOf("OddParts"), Rarity::uncommon);
    EXPECT_EQ(rarityOf("CuriousParts"), Rarity::uncommon);
    EXPECT_EQ(rarityOf("UniqueFleece"), Rarity::legendary);
    EXPECT_EQ(rarityOf("Wool"), Rarity::common);
    EXPECT_EQ(PremiumItem(1, "Premiumphone", 1, Me).ItemRarity(), Rarity::epic);
}

TEST(Goods, ResourcesAreNeverNew) {
    Game game;
    EXPECT_FALSE(ResourceItem::Create(0, 5, "Auction Tickets", true, Me)->GetNewState());
    EXPECT_TRUE(RawMaterial::Create(0, 1, "Yarn", 1, true, std::nullopt, Me)->GetNewState());
}

TEST(OwnOrder, SortsMaterialsByWorth) {
    std::vector<engine::Shared<RawMaterial>> materials;
    for (const char* type : {"CuriousFleece", "Yarn", "NoteworthyParts", "Wool", "OddFleece"})
        materials.push_back(std::make_shared<RawMaterial>(1, type, 1, Me));
    std::vector<std::string> order;
    for (const auto& material : InOwnOrder(materials)) order.push_back(material->ItemTypeName());
    EXPECT_THAT(order, ElementsAre("Wool", "Yarn", "NoteworthyParts", "CuriousFleece", "OddFleece"));
}

TEST(OwnOrder, KeepsThingsThatCannotBeComparedWhereTheyWere) {
    struct Odd {
        int value;
        int CompareTo(const Odd* other) const {
            return value == 0 || other->value == 0 ? 1 : value < other->value ? -1 : 0;
        }
    };
    std::vector<engine::Shared<Odd>> things;
    for (int i = 0; i < 1000; ++i) things.push_back(std::make_shared<Odd>(i * 7919 % 5));
    const auto sorted = InOwnOrder(things);
    EXPECT_THAT(sorted, testing::UnorderedElementsAreArray(things));  // none lost, none twice
    std::erase_if(things, [](auto& thing) { return thing->value != 0; });
    EXPECT_EQ(InOwnOrder(things), things);
}

// --- The loadout

TEST(UseablesLoadout, HasASlotForEachLevel) {
    Game game;
    const auto loadout = UseablesLoadout::Create(0, 3, "UseablesLoadout", true, Me);
    const auto treats = NewUseable("Treats"), rain = NewUseable("RainCloud"), spare = NewUseable("Confetti");
    for (const auto& useable : {treats, rain, NewUseable("Megaphone")}) loadout->EquipItem(useable);
    loadout->EquipItem(spare);
    EXPECT_EQ(spare->AssignedUniqueID, 0u);  // full
    EXPECT_EQ(loadout->GetEquippedItem(1), rain);
    EXPECT_EQ(loadout->GetEquippedItem(3), nullptr);

    loadout->ChangeLevel(1);
    EXPECT_THAT(loadout->GetEquippedItem(), ElementsAre(treats));
    EXPECT_EQ(rain->AssignedUniqueID, 0u);
}

TEST(UseablesLoadout, RefillsWhatWasUsed) {
    Game game;
    const auto loadout = UseablesLoadout::Create(0, 2, "UseablesLoadout", true, Me);
    const auto first = NewUseable("Treats"), second = NewUseable("Treats"), third = NewUseable("Treats");
    loadout->EquipItem(first);
    loadout->EquipItem(second);
    first->Delete();
    EXPECT_THAT(loadout->GetEquippedItem(), testing::UnorderedElementsAre(second, third));
    second->Delete();
    EXPECT_THAT(loadout->GetEquippedItem(), ElementsAre(third));  // once, not in both slots
}
