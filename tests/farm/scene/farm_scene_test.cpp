#include "farm/scene/farm_scene.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "engine/base/clock.h"
#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/dynamic_manager.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/scene/camera_behavior.h"
#include "framework/panel_navigator.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/object_pooler.h"
#include "support/new_farm.h"
#include "ui/rooms/ui_room_action_bar.h"

namespace tundrel {

using namespace engine;

namespace {

/// The whole farm in one text: rooms with their places, animals and people with their looks.
std::string Described() {
    std::string text;
    for (const auto& room : FarmScene::Instance->Rooms())
        text += room.type + " " + std::to_string(room.corner.x) + "," + std::to_string(room.corner.y) + "\n";
    for (const auto& alpaca : Inventory::Instance().GetAllFarmAlpacas(false))
        text += "alpaca " + std::to_string(alpaca->UniqueID) + " " + std::to_string(alpaca->GetStatID()) + "\n";
    for (const auto& worker : Inventory::Instance().GetWorker(InventoryOwner::All))
        text +=
            "worker " + std::to_string(worker->UniqueID) + " " + std::to_string(worker->GetSkinning().HairIndex) + "\n";
    return text;
}

Vec2 OnScreen(const char* type) {
    for (const auto& room : FarmScene::Instance->Rooms())
        if (room.type == type) return Vec2(Camera::Main()->WorldToScreen({room.Middle(), 0}));
    throw StepFailed(std::string("There is no ") + type);
}

}  // namespace

TEST(FarmScene, ANewGameIsSeenWithAllThatItOwns) {
    Headless game;
    OpenFarm(game);
    EXPECT_EQ(FarmScene::Instance->Rooms().size(), 13u);
    const auto alpacas = Inventory::Instance().GetAllFarmAlpacas(false);
    const auto workers = Inventory::Instance().GetWorker(InventoryOwner::All);
    EXPECT_EQ(alpacas.size(), 3u);
    EXPECT_EQ(workers.size(), 1u);
    const auto isInARoom = [](const Spawnable& somebody) {
        const auto view = somebody.GetSpawnedMesh();
        if (!view || !view->IsActive()) return false;
        const Vec2 chest = Vec2(view->WorldPosition()) + Vec2(0, 1);
        return std::ranges::any_of(FarmScene::Instance->Rooms(), [&](auto& room) { return room.Contains(chest); });
    };
    for (const auto& alpaca : alpacas) EXPECT_TRUE(isInARoom(*alpaca));
    for (const auto& worker : workers) EXPECT_TRUE(isInARoom(*worker));
    for (const auto& picture : FarmScene::Instance->object().GetAllInChildren<SpriteRenderer>())
        EXPECT_TRUE(picture->GetSprite()) << picture->object().Name() << " shows nothing";
    game.Expect("Coins", "6 000");
    game.Press("MenuButton");
    game.Run(0.5);
    game.Expect("Diamonds", "100");  // beside the menu the purse says all its numbers
    const Vec3 onScreen = ObjectPooler::instance->uiCamera()->ScreenToWorld({300, 200}, 10);
    EXPECT_NEAR(glm::distance(onScreen, Vec3(300, 200, 0)), 0, 0.01) << "effects find their way to the counters";
    EXPECT_FALSE(ObjectPooler::instance->object().GetInParents<Canvas>()) << "and a cloud rises where the room stands";
}

TEST(FarmScene, TheTitleLetsNobodyWait) {
    Headless game;
    game.Open("scenes/MainMenu");
    const double start = clock::Now();
    game.RunUntil(IsOnFarm);
    EXPECT_LT(clock::Now() - start, 0.5);
}

TEST(FarmScene, TheHerdStaysWhereOneCanLook) {
    Headless game;
    OpenFarm(game);
    const float right = world::Find<CameraBehavior>()->CameraBounds.right;
    const auto child = Inventory::Instance().GetAllFarmAlpacas(false).at(0);
    const auto& barn = *BaseGridSystem::Instance->GetGridSystem(GridId(1));
    const auto isSeen = [&](const Shared<Building>& room) {
        return BaseRoom::Of(room)->object().WorldPosition().x + 2.5f <= right;
    };
    for (int i = 0; i < 60; ++i) EXPECT_TRUE(isSeen(barn.PickRandomRoom(*child)));
    EXPECT_TRUE(std::ranges::all_of(DynamicManager::Instance->GetPrioritySortedAlpacaBuilding(*child), isSeen));
}

TEST(FarmScene, TheBoothIsOpenedByATapWhateverStandItHas) {
    Headless game;
    OpenFarm(game);
    const auto booth = Inventory::Instance().OwnBooth();
    const auto showcase = BaseRoom::Of(Cast<Building>(Inventory::Instance().GetFirstItem("BoothShowcase")));
    for (const char* stand : {"", "Booth Fruit Stand", "Booth Truck"}) {
        SCOPED_TRACE(stand);
        if (*stand)
            booth->EquipItem(Shared<Item>(
                ItemFactory::Instance->GetFixedDecoItem(stand, true, 1, Rarity::common, InventoryOwner::Me)));
        Bus::TriggerEventGeneric(EventName::SpawnBooth, {EventArgSpec(BoothTable::OfPlayer())});
        Bus::TriggerEventWithID(EventName::SetState, int(BaseState::Building));
        game.Run(0.2);
        Bus::TriggerEventWithID(EventName::SetState, int(BaseState::BaseIdle));
        game.Run(0.2);
        const auto& picture = *showcase->object().Find("Booth")->Get<SpriteRenderer>();
        const auto& sprite = *picture.GetSprite();
        const float scale = picture.object().Scale().y;
        const float feet =
            picture.object().Position().y + (picture.Bounds().min.y + sprite.air.y / sprite.scale / 100) * scale;
        EXPECT_NEAR(feet, 0.27f, 0.15f) << "it stands on the floor";

        const auto box = showcase->object().Find("ClickCollider")->Get<BoxCollider>();
        const Vec2 place(Camera::Main()->WorldToScreen(box->object().WorldPosition()));
        const auto panel = PanelNavigator::Instance;
        game.Tap(place.x, place.y);
        game.Run(0.5);
        EXPECT_TRUE(panel->Made("Booth") && panel->Made("Booth")->object().IsActive());
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.5);
    }
}

/// As after another device's farm was chosen, or when the player begins anew.
TEST(FarmScene, ANewGameBringsItsOwnHerd) {
    Headless game;
    OpenFarm(game);
    Inventory::Instance().ResetSaveGame(false);
    game.Run(3);
    const auto alpacas = Inventory::Instance().GetAllFarmAlpacas(false);
    EXPECT_EQ(alpacas.size(), 3u);
    for (const auto& alpaca : alpacas) EXPECT_TRUE(alpaca->GetSpawnedMesh()) << alpaca->Name;
}

TEST(FarmScene, TheSameFarmComesBackAfterARestart) {
    const auto home = std::filesystem::temp_directory_path() / "farm";
    std::string before;
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
        before = Described();
        game.Run(2);
    }
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
        EXPECT_EQ(Described(), before);
        OpenFarm(game);  // back from another scene
        EXPECT_EQ(Described(), before);
    }
    std::filesystem::remove_all(home);
}

TEST(FarmScene, NoFingerLeavesTheFarm) {
    for (const Vec2 size : {Vec2(960, 720), Vec2(1280, 720), Vec2(1680, 720)}) {
        Headless game(size);
        OpenFarm(game);
        const auto view = world::Find<CameraBehavior>();
        const auto check = [&] {
            const Vec3 eye = Camera::Main()->object().WorldPosition();
            const float halfHeight = -eye.z * std::tan(glm::radians(30.0f)), halfWidth = halfHeight * size.x / size.y;
            EXPECT_GE(eye.x - halfWidth, view->CameraBounds.left - 0.01f);
            EXPECT_LE(eye.x + halfWidth, view->CameraBounds.right + 0.01f);
            EXPECT_GE(eye.y - halfHeight, view->CameraBounds.bottom - 0.01f);
            // From afar one sees more sky than the farm is high; then its ground stays at the lower edge
            EXPECT_LE(eye.y + halfHeight,
                      std::max(view->CameraBounds.top, view->CameraBounds.bottom + 2 * halfHeight) + 0.01f);
        };
        for (const float zoom : {0.2f, 1.0f, 5.0f}) {
            game.Pinch(zoom);
            game.Run(0.2);
            check();
            for (const Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)})
                for (int i = 0; i < 8; ++i) {
                    game.Drag(size * 0.5f - way * size * 0.3f, size * 0.5f + way * size * 0.3f);
                    game.Run(0.4);  // it gives a little at the edge, and comes back
                    check();
                }
        }
    }
}

/// However near one looks and wherever one drags, there is a room or the gate on the screen.
TEST(FarmScene, TheFarmIsAlwaysInSight) {
    for (const Vec2 size : {Vec2(960, 720), Vec2(1680, 720)}) {
        Headless game(size);
        OpenFarm(game);
        const auto isInSight = [&](Vec2 least, Vec2 most) {
            const Vec2 lowerLeft = Vec2(Camera::Main()->WorldToScreen({least, 0}));
            const Vec2 upperRight = Vec2(Camera::Main()->WorldToScreen({most, 0}));
            return lowerLeft.x < size.x && lowerLeft.y < size.y && upperRight.x > 0 && upperRight.y > 0;
        };
        const Vec2 gate = Vec2(world::FindByName("Gate")->WorldPosition());
        game.Pinch(6);
        for (const Vec2 way : {Vec2(0, -1), Vec2(1, 0), Vec2(0, 1), Vec2(-1, 0), Vec2(-1, 0), Vec2(0, -1), Vec2(1, 0)})
            for (int i = 0; i < 7; ++i) {
                game.Drag(size * 0.5f - way * size * 0.4f, size * 0.5f + way * size * 0.4f);
                EXPECT_TRUE(isInSight(gate - Vec2(1.5f, 0), gate + Vec2(1.5f, 3)) ||
                            std::ranges::any_of(FarmScene::Instance->Rooms(),
                                                [&](const RoomPlace& room) {
                                                    return !room.IsOpenAir() &&
                                                           isInSight(room.corner, {room.Right(), room.Top() + 1.5f});
                                                }))
                    << size.x << ": " << Camera::Main()->object().WorldPosition().x << ", "
                    << Camera::Main()->object().WorldPosition().y;
            }
    }
}

TEST(FarmScene, WhoIsTappedAnswersAndNoRoomIsChosen) {
    Headless game;
    OpenFarm(game);
    const auto tap = [&](Object& somebody) {
        const Vec3 chest = somebody.GetInChildren<BoxCollider>()->object().WorldPosition();
        const Vec2 pixel = Vec2(Camera::Main()->WorldToScreen(chest));
        game.Tap(pixel.x, pixel.y);
        game.Run(0.1);
        EXPECT_FALSE(world::Find<UI_RoomActionBar>()) << somebody.Name();
    };
    for (const auto& alpaca : Inventory::Instance().GetAllFarmAlpacas(false)) {
        Object& view = *alpaca->GetSpawnedMesh();
        const Vec3 size = view.Scale();
        tap(view);
        EXPECT_NE(view.Scale(), size);
        Bus::TriggerEvent(EventName::CloseAllPanels);  // its sheet has opened
        game.Run(1);
        EXPECT_EQ(view.Scale(), size);
    }
    const auto hen = world::FindByName("Hen1");
    const float ground = hen->Position().y;
    const Vec2 pixel = Vec2(Camera::Main()->WorldToScreen(hen->WorldPosition() + Vec3(0, 0.3f, 0)));
    game.Tap(pixel.x, pixel.y);
    game.Run(0.15);
    EXPECT_GT(hen->Position().y, ground + 0.1f);
}

TEST(FarmScene, NobodyInTheYardStandsBeforeHisNeighbour) {
    Headless game;
    OpenFarm(game);
    std::vector<float> places;
    for (const auto& alpaca : Inventory::Instance().GetAllFarmAlpacas(false))
        places.push_back(alpaca->GetSpawnedMesh()->WorldPosition().x);
    ASSERT_EQ(places.size(), 3u);
    std::ranges::sort(places);
    EXPECT_GT(places[1] - places[0], 2.3f);
    EXPECT_GT(places[2] - places[1], 2.3f);
}

TEST(FarmScene, ATappedRoomIsChosenUntilATapBesideIt) {
    Headless game;
    OpenFarm(game);
    const auto isChosen = [] { return bool(world::Find<UI_RoomActionBar>()); };
    const auto tap = [&](const char* room) {
        const Vec2 pixel = OnScreen(room);
        game.Tap(pixel.x, pixel.y);
        game.Run(0.6);
    };
    tap("Storage");
    game.Expect("RoomName", "Storage");
    game.Expect("RoomLevel", "Lvl 1");
    const Vec2 paper = game.Find("RoomName").Get<Rect>()->ScreenCenter();
    game.Tap(paper.x, paper.y);
    EXPECT_TRUE(isChosen());
    game.Press("TundrelIndicator");
    game.Run(0.5);
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    EXPECT_TRUE(isChosen());
    const auto storage = BaseRoom::Of(Cast<Building>(Inventory::Instance().GetFirstItem("Storage")));
    EXPECT_TRUE(storage->selectionBehaviour->IsShown()) << "its frame stays as long as its bar";

    tap("Stairs");  // straight to the next one
    game.Expect("RoomName", "Stairs");
    const float before = Camera::Main()->object().WorldPosition().x;
    game.Drag({400, 300}, {300, 300});
    EXPECT_GT(Camera::Main()->object().WorldPosition().x, before + 0.5f);
    EXPECT_TRUE(isChosen());

    const float distance = -Camera::Main()->object().WorldPosition().z;
    tap("Stairs");  // the same again: a closer look
    EXPECT_LT(-Camera::Main()->object().WorldPosition().z, distance - 1);
    EXPECT_TRUE(isChosen());

    const Vec2 sky = OnScreen("Stairs") + Vec2(0, 2000);
    game.Tap(sky.x, sky.y);
    EXPECT_FALSE(isChosen());
}

}  // namespace tundrel
