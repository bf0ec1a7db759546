#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "farm/bubbles/farm_with_bubbles.h"

namespace tundrel {

TEST(Bubbles, ARoomHasOneAndItTurnsRedWhenNothingMoreFitsIntoTheStorage) {
    FarmWithBubbles farm;
    farm.Build("Storage", {1, 0});
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    farm.LetItCook(kitchen);
    auto& food = farm.game.purse().PlayerPurse().Food;
    food = 0;

    farm.Tell(kitchen, RoomProcess::GenerateResources);
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    ASSERT_EQ(farm.Shown().size(), 1u);
    const auto bubble = farm.Shown()[0];
    EXPECT_FALSE(bubble->IsFull);
    const auto belowTheCeiling = kitchen->SpawnedMesh->WorldPosition() + engine::Vec3(2.5f, 2.3f, 0);
    EXPECT_LT(glm::distance(bubble->object().WorldPosition(), belowTheCeiling), 0.2f);

    food = farm.game.purse().GetResourceCapacity("Food");
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    EXPECT_TRUE(bubble->IsFull);
    --food;
    farm.Tell(kitchen, RoomProcess::GenerateResources);
    EXPECT_FALSE(bubble->IsFull);
}

TEST(Bubbles, NoneComesWhileTheFarmIsRearranged) {
    FarmWithBubbles farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    farm.grids.baseState = BaseState::Edit;
    farm.Tell(kitchen, RoomProcess::Building);
    EXPECT_TRUE(farm.Shown().empty());
}

TEST(Bubbles, OneOverAnAlpacaFollowsItAndItsWool) {
    FarmWithBubbles farm;
    const auto alpaca = farm.Settle(farm.Build("ShearingRoom", {3, 0}));
    farm.manager.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::Shearing), 2, 9);
    farm.manager.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::Shearing), 3, 9);
    ASSERT_EQ(farm.Shown().size(), 1u);
    EXPECT_EQ(farm.Shown()[0]->EventData, 3u);
    alpaca->SpawnedMesh->SetWorldPosition({7, 3, 0});
    PlayFrame();
    EXPECT_EQ(farm.Shown()[0]->object().WorldPosition(), engine::Vec3(7, 3, 0));
    farm.manager.RemoveDynamicSubmitButton(alpaca->UniqueID);
    EXPECT_TRUE(farm.Shown().empty());
}

TEST(Bubbles, StoriesStayWhenAllJobsAreToldAnew) {
    FarmWithBubbles farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    const auto& prototype = engine::Template("farm/Bubble");
    farm.Tell(kitchen, RoomProcess::Building);
    farm.manager.AddActivityPressable(prototype, kitchen, 5);
    farm.manager.AddStoryPressable(prototype, kitchen);
    farm.manager.ResetAllButton();
    ASSERT_EQ(farm.Shown().size(), 1u);
    EXPECT_EQ(farm.Shown()[0]->DynamicID, kitchen->UniqueID);
}

/// Upstairs hang the times of others.
TEST(Bubbles, AThoughtStaysInItsRoom) {
    FarmWithBubbles farm;
    auto& camera = engine::Object::Make("Eye").Add<engine::Camera>();
    camera.object().Tag = "MainCamera";
    const auto alpaca = farm.Settle(farm.Build("Stable", {3, 0}));
    farm.manager.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::BaseEmote), 0, 0);
    ASSERT_EQ(farm.Shown().size(), 1u);
    for (const float z : {-3.0f, -8.0f, -16.0f, -30.0f}) {
        camera.object().SetPosition({0, 0, z});
        PlayFrames(2);
        const auto& bubble = *farm.Shown()[0];
        const auto& area = *bubble.ClickCollider;
        const auto& sign = bubble.object();
        const float top = sign.WorldPosition().y + (area.Center.y + area.Size.y / 2) * sign.Scale().y;
        EXPECT_LT(top - alpaca->SpawnedMesh->WorldPosition().y, 3) << "seen from " << z;
    }
}

TEST(Bubbles, WishesCanBeReadFromAfar) {
    EXPECT_FLOAT_EQ(PressableButtonSubmitManager::EmoteScale(-10), 0.325f);
    EXPECT_FLOAT_EQ(PressableButtonSubmitManager::EmoteScale(-2), 0.25f);
    EXPECT_FLOAT_EQ(PressableButtonSubmitManager::EmoteScale(-30), 0.4f);
}

}  // namespace tundrel
