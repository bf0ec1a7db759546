#include <gtest/gtest.h>

#include "core/calls.h"
#include "core/event_bus.h"
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/dynamic_manager.h"
#include "farm/input/base_handler.h"
#include "framework/panel_example.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/rooms/example_rooms.h"

namespace tundrel {

using namespace engine;

namespace {

/// What is seen of the farm while a sheet lies at the right.
struct BesideSheet : NewFarm {
    void OpenInfo(const Shared<Building>& room) {
        Bus::TriggerEventGeneric(EventName::OpenInfoUI, {EventArgSpec(BaseRoom::Of(room)->GetDetails())});
        game.Run(1.5);
    }
    static Box SeenOf(const Building& room) {
        const Vec3 corner = room.SpawnedMesh->WorldPosition();
        const Vec2 size = BaseGridSystem::Instance->cellSize * Vec2(room.GetUsedCells(), 1);
        const Vec2 min(Camera::Main()->WorldToScreen(corner)),
            max(Camera::Main()->WorldToScreen(corner + Vec3(size, 0)));
        return {min, max - min};
    }
};

}  // namespace

/// Another room's frame jumped there, and who rested his finger rearranged the farm below the sheet.
TEST_F(BesideSheet, TheFarmTakesNoTaps) {
    const auto storage = The("Storage");
    const auto touch = [&](double seconds) {
        const Box seen = SeenOf(*storage);
        const Vec2 wall = seen.min + seen.size * Vec2(0.5f, 0.8f);
        game.Drag(wall, wall, 0.1, seconds);
        game.Run(0.5);
    };
    OpenInfo(storage);
    for (const double seconds : {0.0, 4.0}) {
        touch(seconds);
        EXPECT_FALSE(BaseHandler::Instance->SelectedRoom) << seconds;
        EXPECT_TRUE(Ui().IsOnTop(Ui().InfoUIPanel)) << seconds;
    }
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(1);
    touch(0);
    EXPECT_EQ(BaseHandler::Instance->SelectedRoom, storage);
}

/// Who walks on is still seen whole, wherever the notch is.
TEST_F(BesideSheet, ARoomWithSeveralPeopleIsSeenWhole) {
    const auto kitchen = ExampleRoom("Kitchen", 1);
    for (int i = 0; i < 2; ++i) {
        DynamicManager::Instance->SpawnRandomWorkerInEntrance(3, InventoryOwner::Me);
        BaseRoom::Of(kitchen)->SetDynamicToRoom(Inventory::Instance().GetWorker(InventoryOwner::Me).back(), true, {},
                                                {});
    }
    const Vec2 screen(1600, 720);
    for (const Box& safe : {Box{Vec2(0), screen}, Box{{90, 0}, {1420, 720}}}) {
        app::SetScreen(screen, safe);
        OpenInfo(kitchen);
        Picture("several-" + std::to_string(int(safe.min.x)));
        const Box seen = SeenOf(*kitchen);
        EXPECT_GE(seen.min.x, safe.min.x);
        EXPECT_LE(seen.max().x, ui::AreaOf(game.Find("Info/Paper"))->min.x) << safe.min.x;
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(1);
    }
}

/// A window is dragged, a phone is unfolded.
TEST_F(BesideSheet, WhoeverIsShownKeepsHisShape) {
    for (const char* sheet : {"Alpaca", "Human"}) {
        app::SetScreen({1280, 720}, {Vec2(0), {1280, 720}});
        PanelExample::Find(sheet)->Open();
        game.Run(1.5);
        const auto stage = Ui().currentActivePanel->object().GetInChildren<CharacterStage>();
        const auto stretched = [&] {
            const auto texture = stage->object().Get<RawImage>()->GetTexture();
            const Vec2 frame = stage->object().Get<Rect>()->Size();
            return float(texture->Width()) / float(texture->Height()) * frame.y / frame.x;
        };
        const float before = stretched();
        app::SetScreen({1024, 768}, {Vec2(0), {1024, 768}});
        game.Run(0.1);
        EXPECT_NEAR(stretched(), before, 0.01f) << sheet;
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(1);
    }
}

}  // namespace tundrel
