/*
 * Checks that goods waiting in kitchens keep their amount when rooms are placed again, moved,
 * built or upgraded. The fixture is itself a farm, and each entry of the table is a function that
 * alters it. Both tests let production pass a threshold, add up the goods, apply one entry and add
 * up again. The sums must match exactly, so no waiting may come between them.
 */
#include <gtest/gtest.h>

#include "farm/bubbles/farm_with_rooms.h"
#include "farm/rooms/types/generator_room.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;

namespace {

// The smaller kitchen is built one lower, at 3, so its upgrade in the table has a level to make
// up.
constexpr uint Level = 4;

// Declared early because Change names it, while Kitchens itself needs the complete Change as its
// test parameter.
struct Kitchens;
struct Change {
    const char* name;
    std::function<void(Kitchens&)> happen;
};

/// Two kitchens side by side, one with a good cook. Beside them is a free place, and on the other side a smaller one.
struct Kitchens : testing::TestWithParam<Change>, FarmWithRooms {
    Shared<Building> slow, fast, small;

    Kitchens() {
        grids.SetGrids({{.GridID = House, .gridDimension = {20, 1}}});
        Build("Office", {16, 0}, House, 9);
        slow = Kitchen(2), fast = Kitchen(4), small = Kitchen(6, Level - 1);
        const auto cook = Worker::Create(0, 1, "Worker", true, {}, InventoryOwner::Me, false);
        cook->SkillLevel().SubProductionStat->SubStats = {1, 100, 1, 1};
        Body(*fast).SetDynamicToRoom(cook, false, engine::Vec3(0), nullptr);
    }
    Shared<Building> Kitchen(int column, uint level = Level) { return Build("Kitchen", {column, 0}, House, level); }
    static GeneratorRoom& Body(const Building& room) { return *room.SpawnedMesh->Get<GeneratorRoom>(); }
    static int MadeIn(const Building& room) { return GeneratorRoom::GetGeneratedResourceData(room); }
    // Halved because slow and fast are joined: a StoreCapacity of 200 gives 100, so the tests wait
    // for more than 130 in fast or more than 900 in small.
    int Capacity() const { return Body(*slow).StoreCapacity() / 2; }
    void WaitUntil(auto isSo) {
        // There is no time limit: a condition that never comes true hangs the test.
        while (!isSo()) {
            engine::clock::Sleep(60);
            UnbiasedTime::GetNetworkTime(true);
        }
    }
    // Goes through the inventory, not the three members, so a kitchen added by a change counts
    // too.
    int Waiting() {
        int sum = 0;
        for (const auto& room : game.inventory().GetItemByIPlaceable(InventoryOwner::Me))
            if (room->ItemTypeName() == "Kitchen") sum += Body(*room).GetCombinedGeneratedResource();
        return sum;
    }
    void Move(const Shared<Building>& room, int column) {
        grids.editorDeleteCopies = {{.building = room,
                                     .OriginGridID = House,
                                     .NewGridID = House,
                                     .OriginRoomID = room->GetRoomID(),
                                     .NewRoomID = grids.GetCellID(column, 0, House)}};
        grids.AssignEditing();
        grids.baseState = BaseState::BaseIdle;
    }
};

const Change changes[] = {
    {"TheNextStart",
     [](Kitchens& farm) {
         for (const auto& room : {farm.slow, farm.fast, farm.small}) farm.grids.SetMeshToGridPos(room, {});
     }},
    {"OneMovesAway", [](Kitchens& farm) { farm.Move(farm.fast, 12); }},
    {"AnEmptyOneMovesToThem", [](Kitchens& farm) { farm.Move(farm.Kitchen(12), 0); }},
    {"AThirdOneIsBuilt",
     [](Kitchens& farm) {
         const auto site = farm.Kitchen(12);
         // Unset before the move, so the room is already marked unfinished when it arrives beside
         // slow.
         site->IsBuilded = false;
         farm.Move(site, 0);
         farm.game.jobs().BuildingRoomEvent(farm.grids.getRoom(farm.grids.GetCellID(0, 0, House), House));
     }},
    {"TheyGrow", [](Kitchens& farm) { farm.game.jobs().UpgradeRoomEvent(farm.slow); }},
    {"TheSmallOneCatchesUp", [](Kitchens& farm) { farm.game.jobs().UpgradeRoomEvent(farm.small); }},
};

}  // namespace

/// In the good cook's kitchen waits more than it has room for.
TEST_P(Kitchens, KeepWhatWaits) {
    // Without a common controller the halving in Capacity() has no basis, so the test stops here.
    ASSERT_EQ(slow->controllerRoom(), fast->controllerRoom());
    WaitUntil([&] { return MadeIn(*fast) > Capacity() * 1.3f; });
    const int waiting = Waiting();
    GetParam().happen(*this);
    EXPECT_EQ(Waiting(), waiting);
}

/// They have been full for days; nothing of what found no room there comes back.
TEST_P(Kitchens, FillNoOthers) {
    WaitUntil([&] { return MadeIn(*small) > 9 * Capacity(); });
    const int waiting = Waiting();
    GetParam().happen(*this);
    EXPECT_EQ(Waiting(), waiting);
    // A change may alter who controls whom, so controllers are looked up afterwards; kitchens
    // controlled by another are skipped.
    for (const auto& room : game.inventory().GetItemByIPlaceable(InventoryOwner::Me))
        if (room->ItemTypeName() == "Kitchen" && Body(*room).IsController())
            EXPECT_TRUE(game.jobs().HasRoomEvent(RoomProcess::GenerateResources, room->GetRoomID(), House))
                << "nobody could collect it";
}

// The names become part of the test names, so they must be unique and free of spaces.
INSTANTIATE_TEST_SUITE_P(JoinedRooms, Kitchens, testing::ValuesIn(changes),
                         [](const auto& change) { return std::string(change.param.name); });

}  // namespace tundrel
