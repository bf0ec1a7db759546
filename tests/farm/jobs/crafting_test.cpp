#include <gmock/gmock.h>

#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/working_farm.h"
#include "items/kinds/goods.h"

using namespace tundrel;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct CraftingTest : testing::Test, WorkingFarm {
    CraftingBehavior& Crafting() { return *CraftingBehavior::Instance; }
    void Begin(CraftingData job) { Bus::TriggerEventGeneric(EventName::CraftItem, {EventArgSpec(job)}); }
    void Complete(std::vector<uint> rooms, bool isUpgrade = false) {
        Bus::TriggerEventGeneric(EventName::CompleteCraftItem,
                                 {EventArgSpec(std::move(rooms), {.valueBool = isUpgrade})});
    }
    int Amount(const std::string& type) {
        int sum = 0;
        for (const auto& item : game.inventory().GetItemByName(type, Me))
            sum += engine::Cast<RawMaterial>(item)->GetStackSize();
        return sum;
    }
    static CraftingData Yarn(uint room, int amount) {
        return {.UniqueRoomID = room,
                .ItemToCraft = "Yarn",
                .CraftedAmount = amount,
                .AVGLevel = 1,
                .CraftingType = CraftingData::Kind::Yarn};
    }
};

}  // namespace

TEST_F(CraftingTest, WhatIsCalledOffIsGivenBack) {
    game.purse().PlayerPurse().AlpacaCoins = 1000;
    CraftingBehavior::SpawnRawmaterial(1, "Wool", 5, {});
    CraftingData job{.UniqueRoomID = 7, .ItemToCraft = "Megaphone", .CraftingType = CraftingData::Kind::Useable};
    job.craftLinks = {{.ItemType = "Wool", .Level = 1, .count = 3},
                      {.ItemType = "Zadudo Vudar", .Level = 200, .Rtype = 1}};
    Begin(job);
    EXPECT_EQ(Amount("Wool"), 2);
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, 800);
    Bus::TriggerEventGeneric(EventName::InterruptCraftItem, {EventArg{.ID = 7, .valueInt = 0}});
    EXPECT_EQ(Amount("Wool"), 5);
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, 1000);
    EXPECT_EQ(Crafting().GetCraftingByID(7, 0), nullptr);
}

TEST_F(CraftingTest, AllYarnThatIsReadyComesAtOnce) {
    const auto spindle = Build("Spindle");
    const uint id = spindle->UniqueID;
    for (int i = 0; i < 4; ++i) Begin(Yarn(id, 5));
    Put(room, {{0, 60, int(RoomProcess::CraftingSpindle), id}});  // the fourth still runs
    Complete({4711, id});                                         // a room that knows of no job holds up nobody
    EXPECT_EQ(Amount("Yarn"), 15);
    EXPECT_NE(Crafting().GetCraftingByID(id, 0), nullptr);
    EXPECT_EQ(Crafting().GetCraftingByID(id, 1), nullptr);
}

TEST_F(CraftingTest, AnImprovedUseableIsNotMadeTwice) {
    Begin({.UniqueRoomID = 7, .ItemToCraft = "Megaphone", .AVGLevel = 1, .CraftingType = CraftingData::Kind::Useable});
    Complete({7}, true);
    EXPECT_TRUE(game.inventory().GetItemByName("Megaphone", Me).empty());
    Complete({7});
    EXPECT_EQ(game.inventory().GetItemByName("Megaphone", Me).size(), 1u);
}

TEST_F(CraftingTest, ARoomBuiltAnewGoesOnWithItsWork) {
    Begin(Yarn(1500, 1));
    Begin(Yarn(1600, 2));
    Put(room, {{0, 60, int(RoomProcess::CraftingSpindle), 1500}});
    Crafting().SwitchRoomID({{1500, 1600}});
    EXPECT_EQ(Crafting().GetCraftedAmountByID(1600, 2), 3);
    EXPECT_EQ(Of(room)[0].ED, 1600u);

    game.Restart();
    EXPECT_EQ(Crafting().GetCraftedAmountByID(1600, 2), 3);
}

/// The wool itself is gone from the inventory meanwhile.
TEST_F(CraftingTest, WhatIsMadeKeepsTheLookOfItsWool) {
    const uint look = game.inventory().AddLookStat({.C0 = 7});
    CraftingData job = Yarn(7, 1);
    job.craftLinks = {{.itemStats = {look}, .ItemType = "Wool", .Level = 1, .count = 1}};
    Begin(job);
    game.inventory().SaveInventory(false);
    game.Restart();
    ASSERT_NE(Crafting().GetCraftingByID(7, 0), nullptr);
    EXPECT_EQ(game.inventory().GetLookStat(look).C0, 7);
}

TEST_F(CraftingTest, ANewLeaderOfTheGroupTakesTheWorkOver) {
    const auto old = Build("Spindle", RoomId(5));
    Begin(Yarn(old->UniqueID, 7));
    Put(IDRef::Room(Grid, RoomId(5)), {{0, 60, int(RoomProcess::CraftingSpindle), old->UniqueID}});
    const auto leader = Build("Spindle", RoomId(4));
    ASSERT_EQ(old->controllerRoom(), 4);
    EXPECT_EQ(Of(IDRef::Room(Grid, RoomId(4)))[0].ED, leader->UniqueID);
    EXPECT_EQ(Crafting().GetCraftedAmountByID(leader->UniqueID, 1), 7);
}

TEST_F(CraftingTest, WorkWithoutATimerWasHandedOut) {
    const auto spindle = Build("Spindle");
    for (int amount = 1; amount <= 3; ++amount) Begin(Yarn(spindle->UniqueID, amount));
    Put(room, {{0, 60, int(RoomProcess::CraftingSpindle)}});
    Crafting().ValidateProcesses();
    EXPECT_EQ(Crafting().GetCraftedAmountByID(spindle->UniqueID, 3), 3);
}
