#include <gtest/gtest.h>

#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "farm/bubbles/farm_with_bubbles.h"
#include "framework/ui_input_controller.h"

namespace tundrel {

namespace {

struct Taps : FarmWithBubbles {
    engine::Camera& camera = engine::Object::Make("Eye").Add<engine::Camera>();

    Taps() { camera.object().Tag = "MainCamera"; }
    ~Taps() { UIInputControllerBehaviour::AllowAll(); }

    /// True when a bubble took it.
    bool Tap(engine::Vec3 place) {
        camera.object().SetWorldPosition({place.x, place.y, -10});
        engine::input::TouchDown(0, engine::Vec2(camera.WorldToScreen(place)));
        engine::input::BeginFrame();
        const bool wasTaken = manager.ClickOnButton();
        engine::input::TouchUp(0, {});
        engine::input::BeginFrame();
        return wasTaken;
    }
    bool TapOn(const engine::Ref<PressButtonUI>& bubble) {
        return Tap(bubble->object().WorldPosition() + bubble->ClickCollider->Center);
    }
};

}  // namespace

TEST(BubbleTaps, HandOutWhatWasMadeAndTheNextOneTakesABreath) {
    Taps farm;
    farm.Build("Storage", {1, 0});
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    auto& pot = farm.LetItCook(kitchen);
    farm.game.purse().PlayerPurse().Food = 0;
    farm.Begin(farm.KeyOf(kitchen), {{int(RoomProcess::GenerateResources), 60}});
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    ASSERT_EQ(farm.Shown().size(), 1u);
    EXPECT_FALSE(farm.Tap({100, 100, 0}));
    EXPECT_TRUE(farm.TapOn(farm.Shown()[0]));
    EXPECT_EQ(pot.emptied, 1);

    farm.Tell(kitchen, RoomProcess::GenerateResources);
    EXPECT_TRUE(farm.Shown().empty());
    PlayFrame(0.6);
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    EXPECT_EQ(farm.Shown().size(), 1u);
}

TEST(BubbleTaps, AFullStorageLeavesThePotAsItIs) {
    Taps farm;
    farm.Build("Storage", {1, 0});
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    auto& pot = farm.LetItCook(kitchen);
    farm.game.purse().PlayerPurse().Food = farm.game.purse().GetResourceCapacity("Food");
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    EXPECT_FALSE(farm.TapOn(farm.Shown().at(0))) << "the tap chooses the room instead";
    EXPECT_EQ(pot.emptied, 0);
    EXPECT_EQ(farm.Shown().size(), 1u);

    // The view goes to the chosen room, but the words can still be read.
    farm.camera.object().SetWorldPosition(farm.camera.object().WorldPosition() + engine::Vec3(30, -20, 0));
    PlayFrames(30);
    const auto words = engine::world::FindByName("FloatingText");
    ASSERT_TRUE(words);
    const engine::Vec2 seen(farm.camera.WorldToScreen(words->WorldPosition())), screen = farm.camera.PixelSize();
    EXPECT_TRUE(engine::Box({screen * 0.1f, screen * 0.8f}).Contains(seen)) << seen.x << "," << seen.y;
}

TEST(BubbleTaps, NumbersOfNeighboursCoverNoneOfTheOthers) {
    Taps farm;
    farm.camera.object().SetWorldPosition({1, 1, -20});
    for (const float x : {0.0f, 1.1f, 2.2f}) {
        EventArg number;
        number.valueString = "1350 +54";
        Bus::TriggerEventGeneric(EventName::DisplayFloatingText,
                                 {EventArgSpec(engine::Vec3(x, 0, 0), std::move(number))});
        PlayFrames(15);
    }
    const auto numbers = engine::world::FindByName("FloatingText")->Parent()->GetAllInChildren<engine::WorldText>();
    ASSERT_EQ(numbers.size(), 3u);
    for (const auto& one : numbers)
        for (const auto& other : numbers) {
            const engine::Vec2 apart = glm::abs(one->object().WorldPosition() - other->object().WorldPosition());
            const engine::Vec2 size = engine::TextBlock::Measure(one->GetText(), one->Style) / 100.0f;
            EXPECT_TRUE(one == other || apart.x >= size.x || apart.y >= size.y) << apart.x << "," << apart.y;
        }
}

TEST(BubbleTaps, AFinishedRoomAnswersWhereverItIsTapped) {
    Taps farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    farm.LetItCook(kitchen);
    EXPECT_FALSE(farm.manager.ClickOnFinished(*kitchen));
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    EXPECT_FALSE(farm.manager.ClickOnFinished(*kitchen)) << "food is taken from its bubble";
    farm.manager.RemoveRoomSubmitButton(kitchen->GetGridID(), kitchen->GetRoomID());
    PlayFrame(0.6);
    farm.Tell(kitchen, RoomProcess::Upgrade);
    EXPECT_TRUE(farm.manager.ClickOnFinished(*kitchen));
    EXPECT_FALSE(farm.manager.ClickOnFinished(*kitchen)) << "once";
}

TEST(BubbleTaps, GuidedStepsLeaveOnlyTheirOwnBubbles) {
    Taps farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    auto& pot = farm.LetItCook(kitchen);
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    for (const auto allowed : {PressableType::UseShearing, PressableType::UseBuilding, PressableType::AllLocked}) {
        UIInputControllerBehaviour::PressableType = allowed;
        EXPECT_FALSE(farm.TapOn(farm.Shown().at(0)));
    }
    EXPECT_EQ(pot.emptied, 0);
}

/// "Tap the alpaca": its wool hangs in a small bubble, but whoever taps the alpaca has understood.
TEST(BubbleTaps, WhoseWoolIsAskedForAnswersHimself) {
    Taps farm;
    const auto alpaca = farm.Settle(farm.Build("ShearingRoom", {3, 0}));
    farm.manager.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::Shearing), 0, 0);
    const auto [low, high] = alpaca->SpawnedMesh->Add<engine::BoxCollider>().Bounds();
    farm.Shown().at(0)->ClickCollider->Center = engine::Vec3(0, 50, 0);
    EXPECT_FALSE(farm.Tap((low + high) * 0.5f)) << "else it opens its own page";
    UIInputControllerBehaviour::PressableType = PressableType::UseTraining;
    EXPECT_FALSE(farm.Tap((low + high) * 0.5f));
    UIInputControllerBehaviour::PressableType = PressableType::UseShearing;
    EXPECT_TRUE(farm.Tap((low + high) * 0.5f));
    EXPECT_TRUE(farm.Shown().empty());
}

TEST(BubbleTaps, AWishComesBeforeTheFoodBehindIt) {
    Taps farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    auto& pot = farm.LetItCook(kitchen);
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    const auto alpaca = farm.Settle(kitchen);
    farm.manager.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::BaseEmote), 0, 0);
    const auto food = farm.Shown().at(0), wish = farm.Shown().at(1);
    ASSERT_EQ(wish->Priority, 0);
    wish->object().GetAll<FollowObject>().at(0)->target = nullptr;
    wish->object().SetWorldPosition(food->object().WorldPosition());
    wish->ClickCollider->Center = engine::Vec3(0);
    EXPECT_TRUE(farm.TapOn(food));
    EXPECT_EQ(pot.emptied, 0);
    EXPECT_EQ(farm.Shown().size(), 1u);
}

}  // namespace tundrel
