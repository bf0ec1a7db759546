#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "items/pebble.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

std::vector<int> SizesOf(const std::string& typeName) {
    std::vector<int> sizes;
    for (const auto& item : Inventory::Instance().GetItemByName(typeName))
        sizes.push_back(dynamic_cast<IStackable&>(*item).GetStackSize());
    return sizes;
}

}  // namespace

TEST(Inventory, NewItemsNeedAKnownTypeAndGetAnIdOfTheirOwn) {
    Game game;
    engine::log::Capture log;
    const auto socks = Pebble::Create("Socks");
    const auto gloves = Pebble::Create("Gloves");
    EXPECT_GE(socks->UniqueID, 1000u);  // smaller numbers mean other things in events
    EXPECT_NE(socks->UniqueID, gloves->UniqueID);
    EXPECT_EQ(game.inventory().GetItemByID(gloves->UniqueID), gloves);

    EXPECT_EQ(Pebble::Create("Unicorn Horn")->UniqueID, 0u);
    EXPECT_TRUE(log.Has("Can not add Item type Unicorn Horn"));
    EXPECT_TRUE(game.inventory().GetItemByName("Unicorn Horn").empty());
}

TEST(Inventory, FreedIdsAreUsedAgainSmallestFirst) {
    Game game;
    for (const uint id : {1u, 2u, 4u}) Pebble::Restore(id, "Socks");
    EXPECT_EQ(Pebble::Create("Socks")->UniqueID, 3u);
    EXPECT_EQ(Pebble::Create("Socks")->UniqueID, 5u);

    std::vector<uint> gone;
    game.inventory().OnRemoved(&game.progress(), [&](uint id) { gone.push_back(id); });
    game.inventory().GetItemByID(2)->Delete();
    EXPECT_THAT(gone, ElementsAre(2u));
    EXPECT_EQ(Pebble::Create("Socks")->UniqueID, 2u);
}

TEST(Inventory, TwoItemsNeverShareAnId) {
    Game game;
    engine::log::Capture log;
    const auto first = Pebble::Restore(1500, "Socks");
    Pebble::Restore(1500, "Gloves");
    EXPECT_EQ(game.inventory().GetItemByID(1500), first);
    EXPECT_TRUE(game.inventory().GetItemByName("Gloves").empty());
    EXPECT_TRUE(log.Has("two items have the id 1500"));
}

TEST(Inventory, StacksFillUpBeforeANewOneBegins) {
    Game game;
    Heap::Create("Wool", 999997);
    const auto more = Heap::Create("Wool", 5);
    EXPECT_THAT(SizesOf("Wool"), ElementsAre(999999, 3));
    EXPECT_NE(more->UniqueID, 0u);

    const auto swallowed = Heap::Create("Wool", 10);
    EXPECT_THAT(SizesOf("Wool"), ElementsAre(999999, 13));
    EXPECT_EQ(swallowed->UniqueID, 0u);

    Heap::Create("Yarn", 1'200'000);
    EXPECT_THAT(SizesOf("Yarn"), ElementsAre(999999, 200001));
}

TEST(Inventory, StacksOfDifferentOwnersStayApart) {
    Game game;
    Heap::Create("Wool", 10);
    game.inventory().Add(std::make_shared<Heap>("Wool", 5, InventoryOwner::Offers), true);
    EXPECT_THAT(SizesOf("Wool"), ElementsAre(10, 5));
}

TEST(Inventory, PayingTakesTheNewestStacksThatFit) {
    Game game;
    auto& inventory = game.inventory();
    Heap::Create("Wool", 999999);
    Heap::Create("Wool", 6);
    inventory.ReduceCount("Wool", 10, true, 1, -1, InventoryOwner::Me);
    EXPECT_THAT(SizesOf("Wool"), ElementsAre(999995));
    inventory.ReduceCount("Wool", 10, true, 2, -1, InventoryOwner::Me);  // no stack of level 2
    EXPECT_THAT(SizesOf("Wool"), ElementsAre(999995));

    const auto older = Pebble::Create("Socks");
    Pebble::Create("Socks");
    inventory.ReduceCount("Socks", 5, false, 7, -1, InventoryOwner::Offers);
    EXPECT_THAT(inventory.GetItemByName("Socks"), ElementsAre(older));
}

TEST(Inventory, EqualLooksAreKeptOnce) {
    Game game;
    auto& inventory = game.inventory();
    const uint plain = inventory.AddLookStat({});
    EXPECT_EQ(inventory.AddLookStat({}), plain);

    LookStats brown{.C0 = 3, .P = 2};
    brown.UID = inventory.AddLookStat(brown);
    EXPECT_EQ(inventory.AddLookStat(brown), brown.UID);
    EXPECT_NE(brown.UID, plain);
    EXPECT_EQ(inventory.GetLookStat(brown.UID), brown);
    EXPECT_EQ(inventory.GetLookStat(4711), LookStats{});

    inventory.SwitchLookStats({LookStats{.UID = 5}});
    EXPECT_EQ(inventory.GetNextUniqueLookID(), 0u);
    inventory.SwitchLookStats({LookStats{.UID = 0}, LookStats{.UID = 1}, LookStats{.UID = 2}});
    EXPECT_EQ(inventory.GetNextUniqueLookID(), 3u);
}

TEST(Inventory, TypesAreSortedIntoTheirCategories) {
    Game game;
    auto& inventory = game.inventory();
    EXPECT_THAT(inventory.GetAllTypesByCategory("products"),
                ElementsAre("Socks", "Gloves", "Scarf", "Pillow", "Blanket", "Plushy", "Hat", "Pullover", "Coat"));
    EXPECT_EQ(inventory.GetTypeSlotSize("BoothShowcase"), 5);
    EXPECT_EQ(inventory.GetBuildingType("Kitchen"), BuildingType::Farmhouse);
    EXPECT_EQ(inventory.GetPackageCategorieByItem("Kitchen"), "BUILDINGS");
    EXPECT_EQ(inventory.GetBuildingTypeByCategory(BuildingCategory::Ressource).at(0).Name, "Kitchen");
    EXPECT_EQ(inventory.GetAssetBundle("nonsense"), "");

    // A downloaded text has its version in front; a type of size 0 is known, but stands in no list.
    ItemTypes::AddItemTypes("1.0.52_kvrinfotypeboothdecoration",
                            R"({"items":[{"Name":"Shed"},{"Name":"Secret Shed","MaxStackSize":0}]})");
    inventory.AddItemsToTable(false);
    const auto pieces = inventory.GetAllTypesByCategory("boothdecoration");
    EXPECT_THAT(pieces, testing::Contains("Shed"));
    EXPECT_THAT(pieces, testing::Not(testing::Contains("Secret Shed")));
    EXPECT_TRUE(inventory.IsAllowed("Secret Shed"));
    EXPECT_EQ(inventory.GetPackageCategorieByItem("Shed"), "BOOTHDECORATION");
}
