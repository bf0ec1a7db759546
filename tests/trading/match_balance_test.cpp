#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/base/random.h"
#include "game.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/expected_team.h"

namespace tundrel {

namespace {

/// MATCHES=500 ./test 'MatchBalance*' plays so many of each mission, for exact numbers.
int MatchesEach(int usual) {
    const char* wanted = std::getenv("MATCHES");
    return wanted ? std::atoi(wanted) : usual;
}

/// The mean of several matches.
struct Chances {
    double won = 0, seconds = 0, leadChanges = 0, pause = 0;

    Chances(const Traveller& traveller, int matches, bool hasGoodHand) {
        for (int seed = 0; seed < matches; ++seed) {
            engine::random::Seed(std::uint64_t(seed * 1000 + traveller.Number()));  // the same team, whoever plays
            const auto story = Play(traveller, std::uint64_t(seed), hasGoodHand);
            won += 100.0 * story.isWon / matches;
            seconds += double(story.seconds) / matches;
            leadChanges += double(story.leadChanges) / matches;
            pause = std::max(pause, double(story.longestPause));
        }
    }
};

}  // namespace

/// Every land's markets are a little harder than those before; whoever uses his tools well wins clearly more.
TEST(MatchBalance, PlayersWinMostMatchesButNotAll) {
    Game game;
    engine::random::Seed(7);
    const int matches = MatchesEach(2);
    std::printf("market   level   won   with good timing   seconds   lead changes   longest pause\n");
    for (int area = 0; area < 10; ++area) {
        const int missions = int(TradingLoadingManager::TradingBioms()[std::size_t(area)].tradingLevel.size());
        double untouched = 0, timed = 0, seconds = 0, longest = 0;
        int count = 0;
        for (int mission = area == 0 ? 3 : 0; mission < missions; ++mission) {
            const Traveller traveller{area, mission};
            const Chances calm(traveller, matches, false), good(traveller, matches, true);
            const bool isBoss = traveller.Mission()->IsBossMission();
            std::printf("%3d-%-4d %5u %5.0f%% %10.0f%% %14.0f %10.1f %14.0f%s\n", area + 1, mission + 1,
                        traveller.Mission()->EnemyLevel, calm.won, good.won, calm.seconds, calm.leadChanges, calm.pause,
                        isBoss ? "   boss" : "");
            longest = std::max(longest, calm.seconds);
            if (isBoss) continue;
            untouched += calm.won;
            timed += good.won;
            seconds += calm.seconds;
            ++count;
        }
        std::printf("land %d: %.0f%%, %.0f%%, %.0f s\n", area + 1, untouched / count, timed / count, seconds / count);
        std::fflush(stdout);
        EXPECT_GT(untouched / count, 55) << "land " << area + 1 << " is too hard";
        const double luck = 100.0 / matches;  // of one match, where nearly all are won
        EXPECT_GE(timed + luck, untouched) << "land " << area + 1 << ": good timing does not help";
        EXPECT_LT(longest, 240) << "land " << area + 1 << " has a market that does not end";
    }
}

TEST(MatchBalance, NobodyLosesTheFirstThree) {
    Game game;
    engine::random::Seed(7);
    for (int mission = 0; mission < 3; ++mission)
        EXPECT_EQ(Chances({0, mission}, MatchesEach(5), false).won, 100) << "mission " << mission + 1;
}

}  // namespace tundrel
