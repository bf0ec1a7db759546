#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/process_manager.h"
#include "engine/app/headless.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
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

    /// As the catalogue of rooms does.
    void Choose(const std::string& type) {
        KVREventManager::TriggerEventGeneric(EventName::SetBuilding, {EventArg{.valueString = type}});
        KVREventManager::TriggerEventWithID(EventName::SetState, int(BaseState::Building));
        game.Run(0.3);
    }

    void BuildAKitchen() {
        const int coins = BaseRessourcesManager::Instance->PlayerPurse().AlpacaCoins;
        Choose("Kitchen");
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

    /// The builders have finished while the player was away: a star waits over the room.
    void OpenTheKitchen() {
        const auto kitchen = At(House, {3, 1});
        game.Pause();
        game.Resume(GamedataHandler::GetBuildingInfoData("Kitchen", 1).BuildingTime * 60 + 1);
        game.RunUntil([&] {
            return PressableButtonSubmitManager::Instance->HasAllreadySubmitButtonByRoom(House, kitchen->GetRoomID());
        });
        game.Run(0.5);
        game.Press("Bubble");
        game.Run(0.3);
        EXPECT_TRUE(kitchen->IsBuilded);
        EXPECT_FALSE(ProcessManager::Instance->HasRoomEvent(RoomProcess::Building, kitchen->GetRoomID(), House));
    }

    void SpeedItUp() {
        const auto kitchen = At(House, {3, 1});
        const auto job = IDRef::Room(House, kitchen->GetRoomID());
        auto& purse = *BaseRessourcesManager::Instance;
        const int left = purse.PlayerPurse().PremiumCoins -
                         purse.PremiumBuildingTimeCost(ProcessManager::Instance->CompleteQueueTime(job), false);
        ProcessManager::Instance->FinishRoomEvent(job, true);
        game.Run(1);
        EXPECT_TRUE(kitchen->IsBuilded);
        EXPECT_FALSE(ProcessManager::Instance->HasRoomEvent(RoomProcess::Building, kitchen->GetRoomID(), House));
        EXPECT_EQ(purse.PlayerPurse().PremiumCoins, left);
    }
};

}  // namespace

TEST(Evening, OnTheFarm) {
    Evening evening;
    evening.BuildAKitchen();
    evening.SpeedItUp();
}

TEST(Building, AStarWaitsOverARoomThatIsReady) {
    Evening evening;
    evening.BuildAKitchen();
    evening.OpenTheKitchen();
}

TEST(Building, WhoCanNotPayGetsNoRoom) {
    Evening evening;
    auto& purse = *BaseRessourcesManager::Instance;
    purse.AddAlpacaCoins(-purse.PlayerPurse().AlpacaCoins, false, true);
    evening.Choose("Kitchen");
    evening.TapCell(House, {4, 1});
    EXPECT_FALSE(evening.At(House, {4, 1}));
    EXPECT_EQ(evening.grids->baseState, BaseState::BaseIdle);
}

TEST(Building, ATapBesideAllPlacesBuildsNothing) {
    Evening evening;
    evening.Choose("Kitchen");
    evening.TapCell(House, {0, 5});
    EXPECT_EQ(evening.grids->baseState, BaseState::BaseIdle);
    evening.TapCell(House, {4, 1});  // the places are gone
    EXPECT_FALSE(evening.At(House, {4, 1}));
}

TEST(Building, AFingerThatRestsOnARoomBeginsToRearrangeTheFarm) {
    struct Editor : Component {
        int opened = 0;
        void Open() { ++opened; }
    };
    Evening evening;
    auto& editor = Object::Make("Editor").Add<Editor>();
    KVREventManager::StartListening(EventName::OpenBaseEditorUI, &editor, &Editor::Open);
    const Vec3 storage = evening.grids->GetRealPosByGridcoords({3, 0}, House, 1) + Vec3(0.3f, 2.7f, 0);
    const Vec2 finger = Vec2(Camera::Main()->WorldToScreen(storage));
    input::TouchDown(0, finger);
    evening.game.Run(2);
    EXPECT_TRUE(evening.game.Find("EditPress").Find("Ring")->IsActive());
    input::TouchUp(0, finger);
    evening.game.Run(1);
    EXPECT_EQ(editor.opened, 0);
    EXPECT_FALSE(evening.game.Find("EditPress").Find("Ring")->IsActive());
    input::TouchDown(0, finger);
    evening.game.Run(2.7);
    EXPECT_EQ(editor.opened, 1);
    EXPECT_EQ(evening.grids->FullselectedBuildingForEdit->ItemTypeName(), "Storage");
}

}  // namespace tundrel
