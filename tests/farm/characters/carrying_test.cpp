#include "farm/characters/carrying.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/loca_helper.h"
#include "engine/app/headless.h"
#include "engine/input/picking.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/render/rig.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/drag_preview.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/character_model.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "ui/characters/others/ui_human.h"

namespace tundrel {

using namespace engine;

/// With one finger alone: Mary is lifted in the yard, let go over the bedroom, and goes upstairs on her own feet.
TEST(Carrying, SendsANewcomerToHisBed) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    const auto bedroom = Cast<Building>(Inventory::Instance().GetFirstItem("LivingQuarter"));
    const auto onScreen = [](Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); };

    const auto body = mary->SpawnedMesh->GetInChildren<BoxCollider>();
    const auto touch = [&] { input::TouchDown(0, onScreen(body->object().WorldPosition() + body->Center)); };
    touch();
    game.Run(0.5);
    input::TouchUp(0, input::GetPointer().position);
    game.Run(0.2);
    EXPECT_EQ(game.TextOf("FloatingText"), LocaHelper::GetPhrase("HoldToCarry")) << "what a long press is good for";

    touch();
    game.Run(0.15);
    EXPECT_FALSE(DynamicManager::Instance->IsDragging()) << "a tap is no lift";
    game.Run(0.2);
    ASSERT_TRUE(DynamicManager::Instance->IsDragging());
    input::TouchMove(0, onScreen(bedroom->SpawnedMesh->WorldPosition() + Vec3(2.5f, 1.5f, 0)));
    game.Run(0.4);
    input::TouchUp(0, onScreen(bedroom->SpawnedMesh->WorldPosition() + Vec3(2.5f, 1.5f, 0)));
    game.Run(0.1);
    EXPECT_FALSE(DynamicManager::Instance->IsDragging());
    EXPECT_FALSE(DynamicManager::Instance->SpawnedDragObject);
    EXPECT_EQ(mary->Owner(), InventoryOwner::Me);
    EXPECT_EQ(mary->GetPlacedBuilding(), bedroom);

    bool wasOnTheStairs = false;
    game.RunUntil(
        [&] {
            const Vec3 place = mary->SpawnedMesh->WorldPosition();
            wasOnTheStairs |= place.x < -5 && place.y > 1 && place.y < 2.5f;
            return !NavigationManager::Instance->IsWalking(mary->UniqueID);
        },
        30);
    EXPECT_TRUE(wasOnTheStairs);
    EXPECT_NEAR(mary->SpawnedMesh->WorldPosition().y, 3.1f, 0.2f);
}

/// Let go over the stairs he hears where he is needed, not who else may come in there.
TEST(Carrying, OverTheStairsHeHearsOfARoomWithAPlace) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    const auto stairs = Cast<Building>(Inventory::Instance().GetFirstItem("Stairs"));
    carrying::TellWhyNot(mary, *BaseRoom::Of(stairs));
    game.Run(0.1);
    const auto words = game.TextOf("FloatingText");
    EXPECT_TRUE(words.starts_with(mary->GetName())) << words;
}

/// Beds are free, but a lesson wants him in another room: he hears of that one.
TEST(Carrying, InALessonHeHearsOfTheRoomThatIsMeant) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    const auto find = [](const char* type) { return Cast<Building>(Inventory::Instance().GetFirstItem(type)); };
    UIInputControllerBehaviour::AllowedUniqueDragRoomTarget = {find("Knittery")->UniqueID};
    carrying::TellWhyNot(mary, *BaseRoom::Of(find("LivingQuarter")));
    game.Run(0.1);
    EXPECT_EQ(game.TextOf("FloatingText"),
              LocaHelper::GetPhrase("CouldStartIn", mary->GetName(), LocaHelper::GetRoomName("Knittery")));
    UIInputControllerBehaviour::AllowAll();
}

/// What a lesson asks for goes as it will go later on.
TEST(Carrying, TakesAFingerThatRestsAlsoWhereALessonAsksForIt) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    UIInputControllerBehaviour::AllowedUniqueDrag = {mary->UniqueID};
    const auto body = mary->SpawnedMesh->GetInChildren<BoxCollider>();
    const Vec2 finger(Camera::Main()->WorldToScreen(body->object().WorldPosition() + body->Center));
    input::TouchDown(0, finger);
    game.Frame();
    input::TouchMove(0, finger + Vec2(200, 0));
    game.Run(0.5);
    EXPECT_FALSE(DynamicManager::Instance->IsDragging());
    input::TouchUp(0, finger);
    game.Run(0.2);
    EXPECT_EQ(game.TextOf("FloatingText"), LocaHelper::GetPhrase("HoldToCarry")) << "he hears why";
    UIInputControllerBehaviour::AllowAll();
}

/// The newcomer stands there from then on, and only who has to leave is seen on his way.
TEST(Carrying, NobodyIsSeenTwiceWhereTwoChangePlaces) {
    Headless game;
    OpenFarm(game);
    const auto find = [](const char* type) { return Cast<Building>(Inventory::Instance().GetFirstItem(type)); };
    const auto shed = find("BoothShowcase");
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Init);
    ASSERT_GE(herd.size(), 2u);
    const auto first = herd[0], second = herd[1];
    for (const auto& [alpaca, home] : {std::pair(first, shed), std::pair(second, find("Stable"))}) {
        alpaca->ChangeOwner(InventoryOwner::Me, false);
        BaseRoom::Of(home)->SetDynamicToRoom(alpaca, true, Vec3(0), {});
    }
    game.Frame();

    auto& people = *DynamicManager::Instance;
    people.DraggingMoveable = second;
    people.SpawnedDragObject = &Template("farm/DragPreview").Copy();
    const Ref<Object> picture = people.SpawnedDragObject;
    picture->Get<DragPreview>()->InitPreview(second);
    people.DragOriginPos = first->SpawnedMesh->WorldPosition();
    people.MoveDynamic(shed, true);
    EXPECT_EQ(second->GetPlacedBuilding(), shed);
    EXPECT_NE(first->GetPlacedBuilding(), shed);
    const auto isSeen = [](const Character& who) { return who.SpawnedMesh->GetInChildren<Rig>()->Visible; };
    const float place = BaseRoom::Of(shed)->PlaceOf(*second)->x;
    for (int i = 0; i < 250 && picture; ++i) {
        game.Run(0.1);
        ASSERT_NE(bool(picture), isSeen(*second)) << i;
        ASSERT_TRUE(isSeen(*first));
    }
    EXPECT_FALSE(picture);
    EXPECT_NEAR(second->SpawnedMesh->WorldPosition().x, place, 0.5f);
}

/// He himself, unseen, is still on his way there.
TEST(Carrying, WhoHasJustBeenCarriedIsTouchedWhereHeIsSeen) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    const auto bedroom = BaseRoom::Of(Cast<Building>(Inventory::Instance().GetFirstItem("LivingQuarter")));
    const auto tap = [&](const Object& figure) {
        const auto body = figure.GetInChildren<BoxCollider>(true);
        const Vec2 at(Camera::Main()->WorldToScreen(body->object().WorldPosition() + body->Center));
        game.Tap(at.x, at.y);
        game.Run(0.1);
        return bool(world::Find<UI_Human>());
    };
    const auto body = mary->SpawnedMesh->GetInChildren<BoxCollider>();
    const auto onScreen = [](Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); };
    game.Drag(onScreen(body->object().WorldPosition() + body->Center),
              onScreen(bedroom->object().WorldPosition() + Vec3(2.5f, 1.5f, 0)), 0.4, 0.35);
    game.Run(1);
    ASSERT_TRUE(NavigationManager::Instance->IsWalking(mary->UniqueID));
    const auto picture = DragPreview::PictureOf(*mary->SpawnedMesh);
    ASSERT_TRUE(picture);
    auto& sign = Object::Make("Sign").Add<FollowObject>();
    sign.target = mary->SpawnedMesh;
    game.Run(0.1);
    EXPECT_NEAR(sign.object().WorldPosition().x, picture->WorldPosition().x, 0.1f);
    EXPECT_FALSE(tap(*mary->SpawnedMesh));
    EXPECT_TRUE(tap(*picture));
}

/// Lifted beside an edge and carried inwards he leaves the view alone; carried towards the edge he takes it along.
TEST(Carrying, MovesTheViewOnlyTowardsAnEdgeThatIsSought) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);  // alpacas stroll on
    const auto body = mary->SpawnedMesh->GetInChildren<BoxCollider>();
    const auto onScreen = [&] {
        return Vec2(Camera::Main()->WorldToScreen(body->object().WorldPosition() + body->Center));
    };
    const auto view = [] { return Camera::Main()->object().WorldPosition().x; };
    const float width = ui::ScreenSize().x, sky = ui::ScreenSize().y * 0.8f;
    Vec2 finger(width / 2, sky);
    input::TouchDown(0, finger);
    for (game.Frame(); std::abs(onScreen().x / width - 0.95f) > 0.02f && finger.x > 0 && finger.x < width; game.Frame())
        input::TouchMove(0, finger += Vec2(onScreen().x < width * 0.95f ? 10 : -10, 0));
    game.Run(0.5);  // it rests, so the view doesn't slide on
    input::TouchUp(0, finger);
    game.Run(0.5);

    const float before = view();
    input::TouchDown(0, onScreen());
    game.Run(0.5);
    ASSERT_TRUE(DynamicManager::Instance->IsDragging());
    EXPECT_NEAR(view(), before, 0.01f);
    input::TouchMove(0, {width * 0.99f, onScreen().y});
    game.Run(0.3);
    EXPECT_GT(view(), before + 1);
    input::TouchUp(0, input::GetPointer().position);
    game.Run(0.1);
}

TEST(Carrying, WhoIsLiftedWhileHeTurnsRoundIsAsWideAsEver) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    const auto width = [](const Object& figure) {
        return std::abs(figure.GetInChildren<Rig>()->object().WorldMatrix()[0].x);
    };
    const float whole = width(*mary->SpawnedMesh);
    const auto model = mary->SpawnedMesh->GetInChildren<CharacterModel>();
    for (const float side : {-1.0f, 1.0f}) model->SetViewDir({side, 0, 0});
    game.Run(0.08);
    ASSERT_LT(width(*mary->SpawnedMesh), 0.6f * whole);
    Object& picture = Template("farm/DragPreview").Copy();
    picture.Get<DragPreview>()->InitPreview(mary);
    game.Run(0.5);
    EXPECT_NEAR(width(picture), whole, 0.1f * whole);
    picture.Destroy();
}

/// Let go over nothing he falls back; a quick hand lifts him again before he has landed. He doesn't stay a gap.
TEST(Carrying, LeavesNobodyAsAGap) {
    Headless game;
    OpenFarm(game);
    const auto mary = Inventory::Instance().GetWorker(InventoryOwner::Init).at(0);
    const auto rig = mary->SpawnedMesh->GetInChildren<Rig>();
    const auto coat = rig->Coat;
    const auto body = mary->SpawnedMesh->GetInChildren<BoxCollider>();
    const Vec2 finger(Camera::Main()->WorldToScreen(body->object().WorldPosition() + body->Center));
    for (int times = 0; times < 2; ++times) {
        input::TouchDown(0, finger);
        game.Run(0.35);
        EXPECT_NE(rig->Coat, coat) << "there is a gap where she stood";
        input::TouchUp(0, finger);
        game.Run(0.05);
    }
    game.Run(1);
    EXPECT_EQ(rig->Coat, coat);
    UIInputControllerBehaviour::AllowAll();
}

}  // namespace tundrel
