#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "game/game_data_manager.h"

namespace tundrel {

namespace {

struct Visitors : FarmWithRooms {
    GridSystem& grid = *grids.GetGridSystem(House);

    Visitors() {
        GameDataManager::IsFarmLoadedAndStyled = [] { return true; };
        grids.RoomBaseInit = grids.InitIsReady = true;
        PlayFrame();
    }
    ~Visitors() { GameDataManager::IsFarmLoadedAndStyled = {}; }

    engine::Shared<Alpaca> Homeless() {
        const auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, InventoryOwner::Me);
        alpaca->GridID = House;
        alpaca->GridCellIndex = -1;
        alpaca->SetSpawnedMesh(&engine::Object::Make("Alpaca"));
        return alpaca;
    }
    static int PlacesOf(const engine::Shared<Building>& room, const engine::Shared<Alpaca>& alpaca) {
        const auto& places = room->SpawnedMesh->Get<BaseRoom>()->AlpacaSlots;
        return int(std::ranges::count(places, alpaca, [](auto& place) { return place->InvisBlockassignedDynamic; }));
    }
};

}  // namespace

TEST(Parking, WhoHasNoRoomBorrowsAPlaceUntilHeGetsOne) {
    Visitors farm;
    const auto stable = farm.Build("Stable", {3, 0});
    const auto alpaca = farm.Homeless();
    Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(alpaca->UniqueID));
    PlayFrames(3);
    EXPECT_EQ(farm.PlacesOf(stable, alpaca), 1);

    farm.grid.AddHiddenMoveable();  // the farm is rebuilt
    EXPECT_EQ(farm.PlacesOf(stable, alpaca), 0);
    farm.grid.ReapplyHiddenMoveable();
    PlayFrames(3);
    EXPECT_EQ(farm.PlacesOf(stable, alpaca), 1);

    farm.grid.RemoveMoveableFromInvisableRoom(alpaca);
    EXPECT_EQ(farm.PlacesOf(stable, alpaca), 0);
    PlayFrames(30, 1);
    EXPECT_EQ(farm.PlacesOf(stable, alpaca), 0) << "he doesn't come back";
}

/// Where all is full he would ask for the same place again and again, and the farm would stand still.
TEST(Parking, ABorrowedPlaceIsGivenUpForWhoOwnsIt) {
    Visitors farm;
    const auto stable = farm.Build("Stable", {3, 0});
    const auto visitor = farm.Homeless(), owner = farm.Homeless();
    farm.grid.ApplyMoveableToInvisableRoom(visitor, true);
    PlayFrames(3);
    ASSERT_EQ(farm.PlacesOf(stable, visitor), 1);
    stable->SpawnedMesh->Get<BaseRoom>()->SetDynamicToRoom(owner, true, engine::Vec3(0), nullptr);
    EXPECT_EQ(farm.PlacesOf(stable, visitor), 0);
}

TEST(Parking, WhereAllIsFullOneStaysBeyondTheFence) {
    Visitors farm;
    const auto alpaca = farm.Homeless();
    farm.grid.ApplyMoveableToInvisableRoom(alpaca, true);
    PlayFrames(60, 1);  // nobody asks for a place in every frame
    EXPECT_EQ(farm.PlacesOf(farm.grid.GridBuilding, alpaca), 1);
    EXPECT_EQ(farm.grid.PickRandomRoom(*alpaca), farm.grid.GridBuilding);
}

}  // namespace tundrel
