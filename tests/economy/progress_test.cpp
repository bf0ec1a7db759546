#include <gmock/gmock.h>

#include <limits>

#include "engine/services/ads.h"
#include "engine/services/services.h"
#include "game.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "online/google_mobile_ads_manager.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

struct ProgressTest : testing::Test {
    void Complete(int biom, int level) {
        progress.SetLastTriedLevel(biom, level);
        progress.CompleteLevel();
    }

    Game game;
    ProgressManager& progress = game.progress();
};

}  // namespace

TEST_F(ProgressTest, LeadsFromAreaToArea) {
    EXPECT_FALSE(progress.AllreadyCompleted(0, 0));
    EXPECT_EQ(progress.GetNextLevel(), std::pair(0, 0));
    EXPECT_EQ(progress.GetBiomState(0), MapButtonState::Current);
    EXPECT_EQ(progress.GetBiomState(1), MapButtonState::Locked);

    const int last = progress.MissionCountByBiom(0) - 1;
    Complete(0, last);
    EXPECT_EQ(progress.GetNextLevel(), std::pair(1, 0));
    EXPECT_EQ(progress.GetCurrentBiom(), 1);
    EXPECT_EQ(progress.GetBiomState(0), MapButtonState::Completed);
    EXPECT_EQ(progress.GetBiomState(1), MapButtonState::Current);

    Complete(0, 0);  // once more, for fun
    EXPECT_TRUE(progress.AllreadyCompleted(0, last));
    EXPECT_EQ(int(progress.GetAllCompletedMission({1, 1}).size()), last + 3);
}

/// Only a broken save names such a land.
TEST_F(ProgressTest, AfterTheFarthestLandComesStillALaterOne) {
    constexpr int Most = std::numeric_limits<int>::max();
    Complete(Most, Most);
    EXPECT_GT(progress.GetNextBiom(), 10);
    EXPECT_EQ(progress.GetBiomState(0), MapButtonState::Completed);
    EXPECT_GT(progress.GetNextLevel(), std::pair(0, 0));
    EXPECT_GT(progress.GetLastTriedLevel().second + 1, 0);
}

TEST_F(ProgressTest, EveryFifthStoryMissionIsNoticed) {
    progress.AddPlayedStoryMissions();
    Complete(1, 0);
    for (int i = 0; i < 5; ++i) {
        EXPECT_FALSE(progress.CheckPlayedStoryMissions()) << i;
        progress.AddPlayedStoryMissions();
    }
    EXPECT_TRUE(progress.CheckPlayedStoryMissions());
    EXPECT_FALSE(progress.CheckPlayedStoryMissions());
}

TEST_F(ProgressTest, CountersRememberTheirHighsAndLows) {
    for (const int change : {5, -8, 2}) progress.ChangeValue(FilterCategory::Amount, "Wool", change);
    EXPECT_THAT(progress.GetRawValue("Wool").v, ElementsAre(-1, 5, -3, 7, 8));
    progress.ResetLockValue("Wool", ValueToReset::ForAdd);
    EXPECT_THAT(progress.GetRawValue("Wool").v, ElementsAre(-1, 5, -3, 0, 8));
}

TEST_F(ProgressTest, OldCountersAreTakenOverOnce) {
    CollectedStats old;
    old.OverallStats.Add("Yarn", {1, 2, 3, 4, 5});
    old.OverallStats.Add("Wool", {9, 9, 9, 9, 9});
    progress.ChangeValue(FilterCategory::Amount, "Wool", 1);
    FileBasedPrefs::Store(ProgressManager::STATSSAVEKEY_OLD, old, true);
    game.Restart();
    EXPECT_THAT(game.progress().GetRawValue("Yarn").v, ElementsAre(1, 2, 3, 4, 5));
    EXPECT_EQ(game.progress().GetRawValue("Wool").currentValue(), 1);
    EXPECT_FALSE(FileBasedPrefs::HasKey(ProgressManager::STATSSAVEKEY_OLD));
}

TEST_F(ProgressTest, HalfAnHourAwayBeginsANewVisit) {
    const auto play = [] { PlayFrames(25, 0.5); };  // played time counts in steps of ten seconds
    const auto leave = [](double minutes) {
        engine::world::Pause();
        engine::clock::Sleep(minutes * 60);
        engine::world::Resume();
    };
    const auto visits = [&] { return progress.GetRawValue("SessionCount").currentValue(); };
    play();
    EXPECT_EQ(visits(), 1);
    EXPECT_EQ(progress.GetRawValue("PlayedTime").currentValue(), 10);
    leave(20);
    play();
    EXPECT_EQ(visits(), 1);
    leave(31);
    play();
    EXPECT_EQ(visits(), 2);

    const auto films = GoogleMobileAdsManager::Instance;
    dynamic_cast<engine::LocalAds&>(*engine::Services::Get().ads).SetFilms(1);
    films->InitAds();
    play();
    films->ShowRewardedAd([] {}, AdType::DoubledSellAlpaca);
    ASSERT_TRUE(films->IsOnRealAddPause());
    leave(31);
    play();
    EXPECT_EQ(visits(), 2) << "who watches a film has not left";
    EXPECT_FALSE(films->IsOnRealAddPause());
}

TEST_F(ProgressTest, TheFirstDayIsNeverForgotten) {
    const auto first = progress.GetInstallDate();
    engine::clock::Sleep(3 * 86400);
    game.inventory().ResetSaveGame(false);
    game.Restart();
    EXPECT_EQ(game.progress().GetInstallDate(), first);
}

TEST_F(ProgressTest, TheBestTeamIsFoundWithoutTouchingWhatIsOwned) {
    game.grids().ReadyWithLoading();  // with a booth, which has places for a team
    PlayFrames(5);
    const auto seller = Worker::Create(0, 1, "Worker", true, {}, InventoryOwner::Me, false);
    seller->ResizeEquipment(1);
    const auto knit = [](uint level) {
        const auto socks = FarmProduct::Create(0, level, "Socks", true, std::nullopt, InventoryOwner::Me);
        socks->SetCombatStats({{StatType::BaseAttraction, int(level) * 10}});
        return socks;
    };
    const auto old = knit(1), warm = knit(5);
    seller->EquipItem(old);
    const auto copies = [&] { return game.inventory().GetItemsByOwner(InventoryOwner::TradingObjects).size(); };
    progress.UpdateBestGear(1);
    const auto before = copies();
    progress.UpdateBestGear(1);
    EXPECT_EQ(copies(), before);

    const auto& team = progress.OptimalPlayerTraidingSet.spawnElements;
    const auto best = std::ranges::find(team, TradingElementType::Worker, &EquippableSpawnElement::TradingElementType);
    ASSERT_NE(best, team.end());
    ASSERT_EQ(best->equipedSpawnElements.size(), 1u);
    EXPECT_EQ(best->equipedSpawnElements[0].ItemLevel, 5u);
    EXPECT_EQ(old->AssignedUniqueID, seller->UniqueID);
    EXPECT_EQ(warm->AssignedUniqueID, 0u);
}
