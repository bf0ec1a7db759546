#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "farm/characters/built_rooms.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "game.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;
using engine::Vec3;

namespace {

const GridId Field(1), House(2);

struct Walks : testing::Test {
    Game game;
    NavigationManager& ways = engine::Object::Make("Navigation").Add<NavigationManager>();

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

    /// Owned by the player, at home in the room and seen at the place.
    Shared<Worker> Helper(const Shared<Building>& home, Vec3 place) {
        const auto worker = game.inventory().GetRandomHuman(1, "Worker", true, InventoryOwner::Me, HumanType::Employee);
        worker->SetGridID(home->GridID);
        worker->SetRoomIndex(home->GetRoomID());
        worker->SetSpawnedMesh(&engine::Object::Make("Helper"));
        worker->SpawnedMesh->SetPosition(place);
        SlotOf(home)->SetAssignedDynamic(worker);
        return worker;
    }
    static engine::Ref<RoomSlot> SlotOf(const Shared<Building>& room) {
        return room->SpawnedMesh->Get<BaseRoom>()->workerSlots.at(0);
    }
};

}  // namespace

TEST_F(Walks, LeadOverTheStairsToTheNextFloor) {
    const auto kitchen = PutUp("Kitchen", Field, {0, 0}), above = PutUp("Kitchen", Field, {0, 1});
    EXPECT_EQ(Way(kitchen, above), "99") << "there is no hole in the ceiling";
    PutUp("Stairs", Field, {2, 0});
    PutUp("Stairs", Field, {2, 1});
    EXPECT_EQ(Way(kitchen, above), "Kitchen Stairs Stairs Kitchen 3");
    EXPECT_EQ(Way(above, above), "99") << "he is there";
}

TEST_F(Walks, TakeTheShortestWayAndTheNextOneWhenARoomGoes) {
    const auto left = PutUp("Kitchen", Field, {1, 0});
    const auto stairs = PutUp("Stairs", Field, {3, 0});
    const auto up = PutUp("Stairs", Field, {3, 1});
    const auto target = PutUp("Kitchen", Field, {1, 1});
    PutUp("Stairs", Field, {0, 0});
    PutUp("Stairs", Field, {0, 1});
    EXPECT_EQ(Way(stairs, target), "Stairs Stairs Kitchen 2");
    up->SpawnedMesh->DestroyNow();
    EXPECT_EQ(Way(stairs, target), "Stairs Kitchen Stairs Stairs Kitchen 4");
}

TEST_F(Walks, LeadFromTheFieldIntoTheFarmhouse) {
    const auto barn = PutUp("Kitchen", Field, {0, 0}), house = PutUp("Kitchen", House, {0, 0});
    const auto last = PutUp("Storage", House, {2, 0});
    EXPECT_EQ(Way(barn, last), "Kitchen Kitchen Storage 2");
    EXPECT_EQ(Way(last, barn), "Storage Kitchen Kitchen 2");
    int rooms = 99;
    for (const auto& point : ways.GetPath(last, barn, rooms)) EXPECT_LE(point.Place().x, 2.5f) << "never away from it";
}

TEST_F(Walks, EndAtOnesOwnPlace) {
    const auto home = PutUp("Kitchen", Field, {0, 0}), office = PutUp("Office", Field, {2, 0});
    const auto worker = Helper(home, {9, 0, 0});
    bool hasArrived = false;
    ways.MoveMoveableToRoom(SlotOf(home), office, [&] { hasArrived = true; });
    float x = 9;
    for (int i = 0; i < 60 * 12 && !hasArrived; ++i) {
        PlayFrame();
        EXPECT_LE(worker->SpawnedMesh->Position().x, x + 0.001f) << "he never turns round on his way";
        x = worker->SpawnedMesh->Position().x;
    }
    EXPECT_TRUE(hasArrived);
    EXPECT_NEAR(x, 1, 0.11f);
    EXPECT_TRUE(SlotOf(home)->canAnimate);
    EXPECT_FALSE(ways.IsWalking(worker->UniqueID));
}

TEST_F(Walks, StopForWhoeverIsStoppedAndAsOften) {
    const auto home = PutUp("Kitchen", Field, {0, 0}), office = PutUp("Office", Field, {2, 0});
    const auto worker = Helper(home, {9, 0, 0});
    ways.MoveMoveableToRoom(SlotOf(home), office, nullptr);
    const auto walks = [&] {
        const float before = worker->SpawnedMesh->Position().x;
        PlayFrames(3);
        return worker->SpawnedMesh->Position().x != before;
    };
    EXPECT_TRUE(walks());
    KVREventManager::TriggerEventWithID(EventName::StopMoving, 1);
    EXPECT_FALSE(walks());
    KVREventManager::TriggerEventWithID(EventName::StopMoving, 0);
    EXPECT_TRUE(walks());
    ways.StopMovement(worker->UniqueID);
    ways.StopMovement(worker->UniqueID);
    ways.StartMovement(worker->UniqueID);
    EXPECT_FALSE(walks());
    ways.StartMovement(worker->UniqueID);
    EXPECT_TRUE(walks());
}

/// The room he walks through is pulled down; the one he waits for stands no more.
TEST_F(Walks, EndWhereARoomOnTheWayIsGone) {
    const auto home = PutUp("Kitchen", Field, {0, 0}), office = PutUp("Office", Field, {2, 0});
    const auto worker = Helper(home, {9, 0, 0});
    ways.MoveMoveableToRoom(SlotOf(home), office, [] { FAIL() << "he never arrives"; });
    PlayFrames(3);
    home->SpawnedMesh->DestroyNow();
    PlayFrames(3);
    EXPECT_FALSE(ways.IsWalking(worker->UniqueID));
}

TEST_F(Walks, AreCutShortBeforeTheFarmIsRebuilt) {
    const auto home = PutUp("Kitchen", Field, {0, 0}), office = PutUp("Office", Field, {2, 0});
    const auto worker = Helper(home, {9, 0, 0});
    int arrivals = 0;
    ways.MoveMoveableToRoom(SlotOf(home), office, [&] { ++arrivals; });
    ways.SetInstantToTarget(-1);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(worker->SpawnedMesh->Position().x, 1);
    EXPECT_FALSE(ways.IsWalking(worker->UniqueID));
}

}  // namespace tundrel
