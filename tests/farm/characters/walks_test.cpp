#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;
using engine::Vec3;

namespace {

struct Walks : testing::Test, FarmWithRooms {
    NavigationManager& ways = *NavigationManager::Instance;

    /// The rooms that one comes through, and how many there are after the first.
    std::string Way(const Shared<Building>& from, const Shared<Building>& to) {
        int rooms = 99;
        std::string names;
        Shared<Building> last;
        for (const auto& point : ways.GetPath(to, from, rooms)) {
            if (point.SelectedBuilding != last) names += point.SelectedBuilding->ItemTypeName() + " ";
            last = point.SelectedBuilding;
        }
        return names + std::to_string(rooms);
    }

    static engine::Ref<RoomSlot> SlotOf(const Shared<Building>& room) {
        return room->SpawnedMesh->Get<BaseRoom>()->workerSlots.at(0);
    }
    /// At home in the room, and seen so far to the right of the farm's middle.
    Shared<Worker> Helper(const Shared<Building>& home, float x) {
        const auto worker = game.inventory().GetRandomHuman(1, "Worker", true, InventoryOwner::Me, HumanType::Employee);
        worker->SetGridID(home->GridID);
        worker->SetRoomIndex(home->GetRoomID());
        worker->SetSpawnedMesh(&engine::Object::Make("Helper"));
        worker->SpawnedMesh->SetPosition({x, 0, 0});
        SlotOf(home)->SetAssignedDynamic(worker);
        return worker;
    }
    static float PlaceOf(const Shared<Worker>& worker) { return worker->SpawnedMesh->WorldPosition().x; }
};

}  // namespace

TEST_F(Walks, LeadOverTheStairsToTheNextFloor) {
    const auto kitchen = Build("Kitchen", {0, 0}, Barn), above = Build("Storage", {0, 1}, Barn);
    EXPECT_EQ(Way(kitchen, above), "99") << "there is no hole in the ceiling";
    Build("Stairs", {2, 0}, Barn);
    Build("Stairs", {2, 1}, Barn);
    EXPECT_EQ(Way(kitchen, above), "Kitchen Stairs Stairs Storage 3");
    EXPECT_EQ(Way(above, above), "99") << "he is there";
}

TEST_F(Walks, TakeTheShortestWayAndTheNextOneWhenARoomGoes) {
    const auto below = Build("Kitchen", {1, 0}, Barn), above = Build("Storage", {1, 1}, Barn);
    const auto stairs = Build("Stairs", {3, 0}, Barn), up = Build("Stairs", {3, 1}, Barn);
    Build("Stairs", {0, 0}, Barn);
    Build("Stairs", {0, 1}, Barn);
    EXPECT_EQ(Way(stairs, above), "Stairs Stairs Storage 2");
    up->SpawnedMesh->DestroyNow();
    EXPECT_EQ(Way(stairs, above), "Stairs Kitchen Stairs Stairs Storage 4");
}

TEST_F(Walks, LeadFromTheBarnIntoTheFarmhouse) {
    const auto barn = Build("Kitchen", {0, 0}, Barn), office = Build("Office", {0, 0}),
               storage = Build("Storage", {2, 0});
    EXPECT_EQ(Way(barn, storage), "Kitchen Office Storage 2");
    EXPECT_EQ(Way(storage, barn), "Storage Office Kitchen 2");
    int rooms = 99;
    float x = 5;
    for (const auto& point : ways.GetPath(storage, barn, rooms)) {
        EXPECT_LE(point.Place().x, x) << "it leads to the left all the way";
        x = point.Place().x;
    }
}

TEST_F(Walks, EndAtOnesOwnPlace) {
    const auto home = Build("Kitchen", {0, 0}, Barn), office = Build("Office", {2, 0}, Barn);
    const auto worker = Helper(home, 9);
    bool hasArrived = false;
    ways.MoveMoveableToRoom(SlotOf(home), office, [&] { hasArrived = true; });
    float x = 9;
    for (int i = 0; i < 60 * 12 && !hasArrived; ++i) {
        PlayFrame();
        EXPECT_LE(PlaceOf(worker), x) << "he never turns round on his way";
        x = PlaceOf(worker);
    }
    EXPECT_TRUE(hasArrived);
    EXPECT_NEAR(x, SlotOf(home)->object().WorldPosition().x, 0.11f);
    EXPECT_TRUE(SlotOf(home)->canAnimate);
    EXPECT_FALSE(ways.IsWalking(worker->UniqueID));
}

TEST_F(Walks, PauseForWhoeverIsStoppedAsOftenAsHeWas) {
    const auto home = Build("Kitchen", {0, 0}, Barn), office = Build("Office", {2, 0}, Barn);
    const auto worker = Helper(home, 9);
    ways.MoveMoveableToRoom(SlotOf(home), office, nullptr);
    const auto goesOn = [&] {
        const float before = PlaceOf(worker);
        PlayFrames(3);
        return PlaceOf(worker) != before;
    };
    EXPECT_TRUE(goesOn());
    Bus::TriggerEventWithID(EventName::StopMoving, 1);
    EXPECT_FALSE(goesOn());
    Bus::TriggerEventWithID(EventName::StopMoving, 0);
    EXPECT_TRUE(goesOn());
    ways.StopMovement(worker->UniqueID);
    ways.StopMovement(worker->UniqueID);
    ways.StartMovement(worker->UniqueID);
    EXPECT_FALSE(goesOn());
    ways.StartMovement(worker->UniqueID);
    EXPECT_TRUE(goesOn());
}

TEST_F(Walks, EndWhereTheRoomThatTheyLeadToIsGone) {
    const auto home = Build("Kitchen", {0, 0}, Barn), office = Build("Office", {2, 0}, Barn);
    const auto worker = Helper(home, 9);
    grids.RoomBaseInit = grids.InitIsReady = true;
    ways.MoveMoveableToRoom(SlotOf(home), office, [] { FAIL() << "he never arrives"; });
    PlayFrames(3);
    home->SpawnedMesh->DestroyNow();
    PlayFrames(3);
    EXPECT_FALSE(ways.IsWalking(worker->UniqueID));
    EXPECT_EQ(worker->GetPlacedGridCellID(), -1) << "he waits beside the farm";
}

TEST_F(Walks, AreCutShortBeforeTheFarmIsRebuilt) {
    const auto home = Build("Kitchen", {0, 0}, Barn), office = Build("Office", {2, 0}, Barn);
    const auto worker = Helper(home, 9);
    int arrivals = 0;
    ways.MoveMoveableToRoom(SlotOf(home), office, [&] { ++arrivals; });
    ways.SetInstantToTarget(-1);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(PlaceOf(worker), SlotOf(home)->object().WorldPosition().x);
    EXPECT_FALSE(ways.IsWalking(worker->UniqueID));
}

}  // namespace tundrel
