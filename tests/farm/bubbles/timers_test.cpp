#include <gtest/gtest.h>

#include <algorithm>

#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/room_timer.h"
#include "farm/rooms/selection_behaviour.h"

namespace tundrel {

namespace {

struct Timers : FarmWithRooms {
    TimerDrawer& drawer = *TimerDrawer::Instance;

    std::string TextOver(const engine::Shared<Building>& room) {
        const auto timer = drawer.GetDrawerByIDRef(KeyOf(room));
        return timer ? timer->object().GetInChildren<engine::WorldText>()->GetText() : "";
    }
};
constexpr int Upgrade = int(RoomProcess::Upgrade), Generate = int(RoomProcess::GenerateResources);

}  // namespace

TEST(RoomTimers, ComeOneByOneAndGoWithTheJob) {
    Timers farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    const auto tailor = farm.Build("Tailor", {5, 0});
    farm.Begin(farm.KeyOf(kitchen), {{Upgrade, 90}});
    farm.Begin(farm.KeyOf(tailor), {{Upgrade, 3}});
    PlayFrame();
    EXPECT_EQ(farm.drawer.RoomtimerCombis.size(), 1u);
    PlayFrames(2);
    EXPECT_EQ(farm.drawer.RoomtimerCombis.size(), 2u);
    EXPECT_EQ(farm.TextOver(kitchen), "1m 29s");
    PlayFrames(4, 1);
    EXPECT_FALSE(farm.drawer.GetDrawerByIDRef(farm.KeyOf(tailor)));
    EXPECT_EQ(farm.TextOver(kitchen), "1m 25s");

    farm.game.jobs().timeCallProcess.timeCallProcess.Remove(farm.KeyOf(kitchen));
    PlayFrame();
    EXPECT_TRUE(farm.drawer.RoomtimerCombis.empty());
}

TEST(RoomTimers, AnEndlessJobHasNoneAndNobodyWaitsForIt) {
    Timers farm;
    const auto kitchen = farm.Build("Kitchen", {3, 0});
    const auto tailor = farm.Build("Tailor", {5, 0});
    farm.Begin(farm.KeyOf(kitchen), {{Generate, 90}, {Upgrade, 90}});
    farm.Begin(farm.KeyOf(tailor), {{Upgrade, 90}});
    PlayFrames(2);
    EXPECT_FALSE(farm.drawer.GetDrawerByIDRef(farm.KeyOf(kitchen)));
    EXPECT_TRUE(farm.drawer.GetDrawerByIDRef(farm.KeyOf(tailor)));
}

TEST(RoomTimers, HangOverWhoeverIsTrained) {
    Timers farm;
    const auto gym = farm.Build("FitnessRoom", {3, 0});
    const auto alpaca = farm.Settle(gym);
    const auto key = IDRef::Creature(alpaca->UniqueID, gym->GetGridID(), gym->GetRoomID());
    farm.Begin(key, {{int(DynamicProcess::TrainingCombat), 60}});
    PlayFrames(2);
    const auto timers = farm.drawer.object().GetAllInChildren<RoomTimer>();
    ASSERT_EQ(timers.size(), 1u);
    alpaca->SpawnedMesh->SetWorldPosition({4, 3, -0.5f});
    PlayFrame();
    EXPECT_EQ(timers[0]->object().WorldPosition(), engine::Vec3(4, 3, 0));

    farm.drawer.HideBehindPaper(true);
    farm.drawer.DisableTimer();
    farm.drawer.HideBehindPaper(false);
    EXPECT_FALSE(timers[0]->object().IsActive()) << "a shop has closed, but a room is being put down";
    farm.drawer.ResetTimer();
    EXPECT_FALSE(timers[0]);
}

/// Neighbours stand closer than their times are wide.
TEST(RoomTimers, NeverMeetAndAreOnlyAllThereInAChosenRoom) {
    constexpr float Width = 1.86f;
    Timers farm;
    const auto gym = farm.Build("FitnessRoom", {3, 0});
    for (const float x : {6.0f, 6.4f, 7.5f}) {
        const auto alpaca = farm.Settle(gym);
        farm.Begin(IDRef::Creature(alpaca->UniqueID, gym->GetGridID(), gym->GetRoomID()),
                   {{int(DynamicProcess::TrainingCombat), 60}});
        PlayFrames(2);
        alpaca->SpawnedMesh->SetWorldPosition({x, 0, 0});
    }
    PlayFrames(2);
    EXPECT_EQ(farm.drawer.object().GetAllInChildren<RoomTimer>().size(), 1u) << "the next one";

    BaseRoom::Of(gym)->SelectBuilding(SelectionState::Selected);
    PlayFrames(2);
    std::vector<float> places;
    for (const auto& timer : farm.drawer.object().GetAllInChildren<RoomTimer>())
        places.push_back(timer->object().WorldPosition().x);
    std::ranges::sort(places);
    ASSERT_EQ(places.size(), 3u);
    for (const int i : {0, 1}) EXPECT_GT(places[std::size_t(i) + 1] - places[std::size_t(i)], Width);
    EXPECT_NEAR(places[1], 6.6f, 0.3f) << "all stay near their hooves";
}

}  // namespace tundrel
