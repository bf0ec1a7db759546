#include "trading/outcome/match_outcome.h"

#include <gtest/gtest.h>

#include "game.h"
#include "trading/data/trading_loading_manager.h"
#include "visitors/special_event_save.h"

namespace tundrel {

TEST(MatchOutcome, ALessonCompletesAMissionAsAWonMatchDoes) {
    constexpr int WithWorker = 6;
    Game game;
    const auto visitors = [] { return SpecialEventSaveGame::LoadOrNew(); };
    game.purse().PlayerPurse().AlpacaCoins = 0;
    ASSERT_FALSE(visitors().SNHH);
    CompleteMission(0, WithWorker);
    EXPECT_TRUE(game.progress().AllreadyCompleted(0, WithWorker));
    EXPECT_TRUE(visitors().SNHH) << "a worker was promised";
    const int coins = game.purse().PlayerPurse().AlpacaCoins;
    EXPECT_EQ(coins, int(TradingLoadingManager::Mission(0, WithWorker)->Reward.at(0).itemLevel));
    CompleteMission(0, WithWorker);
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, coins) << "it pays once";
}

/// Who won such a market before anybody could come is owed somebody as well.
TEST(MatchOutcome, OldFarmsAreStillOwedTheirWorker) {
    Game game;
    const auto isOwed = [&](BiomLevel story) {
        game.progress().ResetProgress(&story, true);
        FileBasedPrefs::SetString(SpecialEventSaveGame::SaveKey, "{}", false);
        return SpecialEventSaveGame::LoadOrNew().SNHH;
    };
    EXPECT_FALSE(isOwed({0, 5}));
    EXPECT_TRUE(isOwed({0, 6}));
    EXPECT_TRUE(isOwed({3, 2}));
    FileBasedPrefs::Store(SpecialEventSaveGame::SaveKey, SpecialEventSaveGame(), false);
    EXPECT_FALSE(SpecialEventSaveGame::LoadOrNew().SNHH) << "he has come";
}

}  // namespace tundrel
