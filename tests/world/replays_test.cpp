#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "items/todays_replays.h"
#include "trading/data/trading_loading_manager.h"
#include "ui/characters/alpaca/auction.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {
namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr double Day = 86'400;

/// A player who has won all markets up to some, and has a team at the booth.
struct Replays : testing::Test {
    Game game;
    engine::Ref<MissionReplayManager> manager;

    void SetUp() override {
        engine::random::Seed(7);
        const auto showcase = Building::Create(0, 1, "BoothShowcase", true, Me);
        showcase->GridID = 1;
        *showcase->GridIndicies = {40};
        const auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, Me);
        const auto worker = Worker::Create(0, 1, "Worker", true, {}, Me, true);
        alpaca->GridID = worker->GridID = 1;
        alpaca->GridCellIndex = worker->GridCellIndex = 40;
    }
    void Won(int biom, int mission) {
        const BiomLevel last{biom, mission};
        game.progress().ResetProgress(&last, true);
        if (manager) manager->object().DestroyNow();
        manager = &engine::Object::Make("Replays").Add<MissionReplayManager>();
        PlayFrame();
    }
    void WonLand(int biom) { Won(biom, game.progress().MissionCountByBiom(biom) - 1); }

    static std::set<std::pair<int, int>> Places() {
        std::set<std::pair<int, int>> places;
        for (const auto& replay : TodaysReplays().replayElements) places.emplace(replay.BiomIndex, replay.MissionIndex);
        return places;
    }
    static int Members(const TradingSet& team, TradingElementType kind) {
        return int(std::ranges::count(team.spawnElements, kind, &SpawnElement::TradingElementType));
    }
};

TEST_F(Replays, BeginWithTheSecondLand) {
    Won(1, 0);
    EXPECT_FALSE(MissionReplayManager::CheckCondition());
    manager->InitReplay();
    EXPECT_TRUE(TodaysReplays().replayElements.empty());
    EXPECT_EQ(game.progress().GetReplayMissionTick(), 0);

    Won(1, 1);
    EXPECT_TRUE(MissionReplayManager::CheckCondition());
    manager->InitReplay();
    EXPECT_EQ(manager->BiomCount(0), 3);
    EXPECT_EQ(manager->BiomCount(1), 0) << "only lands that lie behind the player";
    EXPECT_GT(game.progress().GetReplayMissionTick(), UnbiasedTime::GetNetworkTime().Ticks);
}

/// The first day is an easy one.
TEST_F(Replays, TheLastMarketTellsHowStrongRivalsAre) {
    WonLand(1);  // that one was a boss's, so the one before counts
    const auto& measure = *TradingLoadingManager::Mission(1, game.progress().MissionCountByBiom(1) - 2);
    manager->InitReplay();
    const auto& replays = TodaysReplays().replayElements;
    ASSERT_EQ(replays.size(), 6u);
    EXPECT_EQ(Places().size(), 6u);
    EXPECT_GE(manager->BiomCount(0), 1);
    EXPECT_GE(manager->BiomCount(1), 1);
    for (const auto& replay : replays) {
        EXPECT_EQ(replay.EnemyLevel, uint(float(measure.EnemyLevel) * 0.6f));
        EXPECT_GE(replay.CustomerCount, 5);
        EXPECT_LE(replay.CustomerCount, 10);
        EXPECT_NE(replay.CustomerTrend, CustomerTrend::Boss);
        EXPECT_NEAR(replay.HumanHealth, measure.HumanHealth, measure.HumanHealth / 2 + 1);
        EXPECT_FALSE(replay.bundlesToLoad.empty());
        for (const auto kind : {TradingElementType::Alpaca, TradingElementType::Worker})
            EXPECT_EQ(Members(replay.TradingSet, kind), Members(measure.EnemyTraidingSet, kind));
        ASSERT_EQ(Members(replay.TradingSet, TradingElementType::Booth), 1);
        EXPECT_EQ(replay.TradingSet.spawnElements.back().equipedSpawnElements.size(), 4u);
    }
}

TEST_F(Replays, RivalsGrowWithTheNumberOfMatchesInADay) {
    WonLand(4);
    game.progress().SetReplayMissionTick(1);
    const uint usual = TradingLoadingManager::Mission(4, game.progress().MissionCountByBiom(4) - 2)->EnemyLevel;
    for (const auto& [before, percent] : {std::pair(0, 0), {9, 0}, {10, 0}, {11, 1}, {13, 2}, {18, 4}, {40, 4}}) {
        MissionReplaySave save{.replayElements = {}, .GeneratedMission = before};
        MissionReplayManager::GenerateMissions(save, 10, true);
        EXPECT_EQ(save.replayElements.at(0).EnemyLevel, uint((1 + float(percent) / 100) * float(usual))) << before;
    }
}

TEST_F(Replays, AreNewEachDayAndFewOnesGrow) {
    WonLand(2);
    manager->InitReplay();
    const auto first = Places();
    EXPECT_EQ(first.size(), 9u);
    manager->InitReplay();
    EXPECT_EQ(Places(), first) << "the map was opened again on the same day";

    auto save = Inventory::LoadReplay();
    save.replayElements.resize(1);
    Inventory::SaveReplay(save);
    manager->InitReplay();
    EXPECT_GT(Places().size(), 1u) << "all but one were won";

    PlayFrame(double(ToSeconds(UnbiasedTime::GetLocalResetTime(true).Ticks - Now())) + 60);
    manager->InitReplay();
    EXPECT_EQ(TodaysReplays().GeneratedMission, 9);
    EXPECT_NE(Places(), first);

    game.progress().SetReplayMissionTick(UnbiasedTime::GetNetworkTime().AddSeconds(3 * Day).Ticks);
    manager->InitReplay();
    EXPECT_LT(game.progress().GetReplayMissionTick(), UnbiasedTime::GetNetworkTime().AddSeconds(2 * Day).Ticks)
        << "the clock was days ahead once";
}

TEST_F(Replays, RivalsAreNeverBelowLevelOne) {
    for (const auto& [level, wares] : {std::pair(1u, 1u), {9, 1}, {30, 3}, {150, 3}}) {
        const auto worker = MissionReplayManager::GetRandomWorker(level, 0);
        EXPECT_EQ(worker.ItemLevel, level);
        EXPECT_EQ(worker.equipedSpawnElements.size(), wares) << "one for each ten levels, three at most";
        std::set<std::string> types;
        for (const auto& ware : worker.equipedSpawnElements) types.insert(ware.TypeName);
        EXPECT_EQ(types.size(), wares) << "no type twice";
    }
    for (const uint level : {1u, 2u, 5u, 40u}) {
        const auto alpaca = MissionReplayManager::GetRandomAlpaca(level, 5, GamedataHandler::GetGeneratingInfoData());
        EXPECT_GE(alpaca.skillLevel.CombatLevel, std::max(1, int(level) - 5));
        EXPECT_LE(alpaca.skillLevel.CombatLevel, int(level));
        EXPECT_FALSE(alpaca.combatStats.empty());
    }
}

TEST_F(Replays, OpenTheirPreparation) {
    WonLand(1);
    manager->InitReplay();
    const ReplayElement replay = *manager->GetFirstReplayMission();
    EXPECT_FALSE(manager->TouchOnReplay(7, 7)) << "it has gone meanwhile";
    EXPECT_TRUE(manager->TouchOnReplay(replay.BiomIndex, replay.MissionIndex));
    const auto& prepared = *GameDataManager::Instance->CustomtradingSequenceToLoad;
    EXPECT_EQ(prepared.RequiredCustomer, replay.CustomerCount);
    EXPECT_EQ(prepared.EnemyTraidingSet.spawnElements.size(), replay.TradingSet.spawnElements.size());
    EXPECT_EQ(prepared.Reward.back().ItemType, "Market Crate");
    EXPECT_EQ(GameDataManager::Instance->TriedMissionIndex, -1);
    EXPECT_EQ(TradingLoadingManager::PlayedReplay, std::pair(replay.BiomIndex, replay.MissionIndex));
}

TEST_F(Replays, TheMapTellsOfNewAlpacasAtTheAuction) {
    EXPECT_FALSE(MissionReplayManager::HasNewAuctionHouseOffer());
    const auto soon = UnbiasedTime::GetNetworkTime().AddSeconds(60);
    FileBasedPrefs::Store(AuctionSafe::AUCTIONSAVE_KEY, AuctionSafe{.InitTimeTick = soon.Ticks}, false);
    EXPECT_FALSE(MissionReplayManager::HasNewAuctionHouseOffer());
    PlayFrame(61);
    EXPECT_TRUE(MissionReplayManager::HasNewAuctionHouseOffer());
    EXPECT_FALSE(MissionReplayManager::HasAvailableHeroAlpaca());
}

}  // namespace
}  // namespace tundrel
