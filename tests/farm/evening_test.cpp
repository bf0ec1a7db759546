#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/process_manager.h"
#include "engine/app/headless.h"
#include "engine/render/camera.h"
#include "farm/base_grid_system.h"
#include "farm/scene/farm_scene.h"
#include "items/kinds/building.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr GridId House(2);

/// An evening on a new farm, with taps and drags alone. Each step begins where the one before has ended. Where a panel
/// would lead the player on, the play raises what the panel raises.
struct Evening {
    Headless game;
    BaseGridSystem* grids = nullptr;

    Evening() {
        game.Open("scenes/MainMenu");
        game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
        game.Run(0.5);
        grids = BaseGridSystem::Instance.Get();
    }
    void TapCell(GridId grid, GridPos cell) {
        const Vec3 middle = grids->GetRealPosByGridcoords(cell, grid, 1) + Vec3(grids->cellSize / 2.0f, 0);
        const Vec2 pixel = Vec2(Camera::Main()->WorldToScreen(middle));
        game.Tap(pixel.x, pixel.y);
        game.Run(0.3);
    }
    Shared<Building> At(GridId grid, GridPos cell) {
        return grids->getRoom(grids->GetCellID(cell.x, cell.y, grid), grid);
    }

    void BuildAKitchen() {
        const int coins = BaseRessourcesManager::Instance->PlayerPurse().AlpacaCoins;
        KVREventManager::TriggerEventGeneric(EventName::SetBuilding, {EventArg{.valueString = "Kitchen"}});
        KVREventManager::TriggerEventWithID(EventName::SetState, int(BaseState::Building));
        game.Run(0.3);
        TapCell(House, {4, 1});

        const auto kitchen = At(House, {3, 1});
        ASSERT_TRUE(kitchen);
        EXPECT_EQ(kitchen->ItemTypeName(), "Kitchen");
        EXPECT_EQ(grids->baseState, BaseState::BaseIdle);
        EXPECT_EQ(grids->GetCellState(4, 1, House), CellState::Occupied);
        EXPECT_TRUE(kitchen->SpawnedMesh);
        EXPECT_FALSE(kitchen->IsBuilded);
        EXPECT_TRUE(ProcessManager::Instance->HasRoomEvent(RoomProcess::Building, kitchen->GetRoomID(), House));
        EXPECT_EQ(BaseRessourcesManager::Instance->PlayerPurse().AlpacaCoins,
                  coins - GamedataHandler::GetBuildingInfoData("Kitchen", 1).AlpacaCoinCost);
    }
};

}  // namespace

TEST(Evening, OnTheFarm) {
    Evening evening;
    evening.BuildAKitchen();
}

}  // namespace tundrel
