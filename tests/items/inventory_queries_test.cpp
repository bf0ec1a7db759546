/*
 * Checks what the inventory answers about its items: places for alpacas, storage, headquarters,
 * sorted lists, reserved stacks and rewards made from names. Each test builds a Game of its own
 * and creates items straight into its inventory. Many answers turn on the owner, so several tests
 * mix items of the player with those of others, such as the copies of the edit mode.
 */
#include <gmock/gmock.h>

#include "core/lessons.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

constexpr auto Me = InventoryOwner::Me;

std::vector<std::string> Names(const List<Item>& items) {
    std::vector<std::string> names;
    for (const auto& item : items) names.push_back(item->ItemTypeName());
    return names;
}

}  // namespace

TEST(InventoryQueries, OnlyStandingStablesHavePlaces) {
    Game game;
    auto& inventory = game.inventory();
    const auto first = Building::Create(0, 1, "Stable", true, Me);
    EXPECT_EQ(inventory.GetAlpacaSize(), 0);
    first->IsBuilded = true;
    EXPECT_EQ(inventory.GetAlpacaSize(), 6);

    // An upgrade keeps the places, a new building has none yet.
    first->IsBuilded = false;
    first->GridIndicies->push_back(8);
    // The job is found through the place: the 8 in its key matches the entry in GridIndicies. Its
    // process is an upgrade, so the stable counts as standing although IsBuilded is false.
    game.jobs().timeCallProcess.timeCallProcess.Add({0, 8, 0, 0}, {{.ET = int(ProcessManager::RoomProcess::Upgrade)}});
    EXPECT_EQ(inventory.GetAlpacaSize(), 6);

    // At 6 places each, eleven stables would come to 66 even without their higher level; the total
    // stops at 40.
    for (int i = 0; i < 10; ++i) Building::Create(0, 3, "Stable", true, Me)->IsBuilded = true;
    EXPECT_EQ(inventory.GetAlpacaSize(), 40);
}

TEST(InventoryQueries, StandInsOfTheEditModeAreNoRooms) {
    Game game;
    for (const char* type : {"Storage", "Stable"}) {
        const auto room = Building::Create(0, 1, type, true, InventoryOwner::Me);
        room->IsBuilded = true;
    }
    const auto storage = game.inventory().GetStorage();
    const int places = game.inventory().GetAlpacaSize();
    ASSERT_TRUE(storage);
    for (const auto& room : game.inventory().GetItemByIPlaceable(InventoryOwner::Me))
        Building::CreateEditCopy(*room, InventoryOwner::Editor);
    EXPECT_EQ(game.inventory().GetStorage(), storage);
    EXPECT_EQ(game.inventory().GetAlpacaSize(), places);
}

TEST(InventoryQueries, TheHeadquartersIsTheOneOffice) {
    Game game;
    // Without any office the level is 1, not 0.
    EXPECT_EQ(game.inventory().GetHQLevel(), 1u);
    Building::Create(0, 4, "Office", true, Me);
    EXPECT_EQ(game.inventory().GetHQLevel(), 4u);
    Building::Create(0, 5, "Office", true, InventoryOwner::Editor);
    EXPECT_EQ(game.inventory().GetHQLevel(), 4u);
}

TEST(InventoryQueries, AlpacasComeByAgeAndOwner) {
    Game game;
    const auto add = [](const char* age, InventoryOwner owner) {
        return Alpaca::Create(0, 1, age, true, Customview{}, owner);
    };
    const auto baby = add("Alpaca Baby", Me);
    const auto adult = add("Alpaca", Me);
    const auto hiker = add("Alpaca", InventoryOwner::Hikeing);
    const auto stranger = add("Alpaca", InventoryOwner::AuctionHouse);
    auto& inventory = game.inventory();
    // The first argument asks for grown alpacas only. The adult comes first although the baby was
    // created before it.
    EXPECT_THAT(inventory.GetAlpacas(false, Me), ElementsAre(adult, baby));
    EXPECT_THAT(inventory.GetAllFarmAlpacas(true), ElementsAre(adult, hiker));
    // Baby, adult and hiker: one that is out hiking still belongs to the farm, one from the
    // auction house does not.
    EXPECT_EQ(inventory.GetFarmAlpacaCount(), 3);
    EXPECT_THAT(inventory.GetAlpacas(true, InventoryOwner::All), ElementsAre(adult, hiker, stranger));

    inventory.SwitchAlpacaArrayPos(0, 2);
    EXPECT_THAT(inventory.GetAlpacas(true, InventoryOwner::All), ElementsAre(stranger, hiker, adult));
    // Place 7 does not exist, so nothing moves.
    inventory.SwitchAlpacaArrayPos(0, 7);
    EXPECT_THAT(inventory.GetAlpacas(true, InventoryOwner::All), ElementsAre(stranger, hiker, adult));
}

TEST(InventoryQueries, ThePriceIsReservedFromTheSmallestStacks) {
    Game game;
    int look = 1;
    for (const int size : {50, 10, 30}) {
        const auto id = game.inventory().AddLookStat({.C0 = look++});  // wool of different alpacas never mixes
        RawMaterial::Create(0, 1, "Wool", size, true, Customview{id}, Me);
    }
    const auto sizes = [&](int count) {
        std::vector<int> found;
        for (const auto& stack : game.inventory().ReserveItem("Wool", count))
            found.push_back(stack->As<RawMaterial>()->GetStackSize());
        return found;
    };
    EXPECT_THAT(sizes(40), ElementsAre(10, 30));
    // 10 and 30 are used whole, and the last 5 come as a part of the stack of 50.
    EXPECT_THAT(sizes(45), ElementsAre(10, 30, 5));
    // Asking for more than the 90 there are gives all of them rather than nothing, so a caller has
    // to compare the sum.
    EXPECT_THAT(sizes(500), ElementsAre(10, 30, 50));
    EXPECT_EQ(game.inventory().AllElementSize("Wool"), 90);  // nothing was taken
}

TEST(InventoryQueries, TheBagIsInOrder) {
    Game game;
    // Created in another order than the expected one, so that a list without sorting would fail.
    for (const char* material : {"CuriousFleece", "Yarn", "NoteworthyParts", "Wool"})
        RawMaterial::Create(0, 1, material, 1, true, std::nullopt, Me);
    PremiumItem::Create(0, 1, "PowerBonbon", 3, true, Me);
    ResourceItem::Create(0, 7, "Magic Fabric", true, Me);
    EXPECT_THAT(Names(game.inventory().GetAllStoreables(Me, false)),
                ElementsAre("Wool", "Yarn", "NoteworthyParts", "CuriousFleece", "Magic Fabric", "PowerBonbon"));
}

TEST(InventoryQueries, RewardsAreMadeFromTheirNames) {
    Game game;
    auto& inventory = game.inventory();
    const auto make = [&](const char* name, bool store) {
        return inventory.ConvertItemFromString(name, 1, 4, Rarity::common, store);
    };
    // A box ignores the count of 4 and comes as one.
    EXPECT_EQ(make("Mystery Box", true)->As<LootboxItem>()->GetStackSize(), 1);
    EXPECT_EQ(make("PowerBonbon", false)->As<PremiumItem>()->GetStackSize(), 4);
    // With store set to false the item is handed to the caller but does not enter the inventory.
    EXPECT_TRUE(inventory.GetItemByName("PowerBonbon").empty());
    // No reward is made from the name of a building.
    EXPECT_EQ(make("Kitchen", true), nullptr);

    EXPECT_EQ(make("Premiumphone", false), nullptr);  // nobody has shown the player what it is for
    game.tutorials().tutorialSave.completedTutorials = {int(Lesson::PremiumUseable)};
    EXPECT_NE(make("Premiumphone", false), nullptr);
}
