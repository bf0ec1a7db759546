#include <gtest/gtest.h>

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

double Chance(const Traveller& traveller, int matches, bool hasGoodHand) {
    int won = 0;
    for (int seed = 0; seed < matches; ++seed)
        won += Play(traveller, std::uint64_t(seed), hasGoodHand) == TradingMatch::EndingCondition::Won;
    return 100.0 * won / matches;
}

}  // namespace

TEST(MatchBalance, PlayersWinMostMatchesButNotAll) {
    Game game;
    engine::random::Seed(7);
    const int matches = MatchesEach(5);
    double untouched = 0, timed = 0;
    int count = 0;
    std::printf("area-mission   level   won   with good timing\n");
    for (int area = 0; area < 10; ++area) {
        const int last = int(TradingLoadingManager::TradingBioms()[std::size_t(area)].tradingLevel.size()) - 1;
        for (const int mission : {4, 7, last / 2 + 1, last - 1, last}) {
            const Traveller traveller{area, mission};
            const double calm = Chance(traveller, matches, false), good = Chance(traveller, matches, true);
            std::printf("%6d-%-7d %5u %5.0f%% %10.0f%%%s\n", area + 1, mission + 1, traveller.Mission()->EnemyLevel,
                        calm, good, mission == last ? "   boss" : "");
            std::fflush(stdout);
            if (traveller.Mission()->IsBossMission()) continue;
            untouched += calm;
            timed += good;
            ++count;
        }
    }
    std::printf("all in all: %.0f%%, %.0f%%\n", untouched / count, timed / count);
    EXPECT_GT(untouched / count, 50) << "too hard";
    EXPECT_LT(untouched / count, 92) << "can't be lost";
    EXPECT_GE(timed, untouched) << "good timing does not help";
}

TEST(MatchBalance, NobodyLosesTheFirstThree) {
    Game game;
    engine::random::Seed(7);
    for (int mission = 0; mission < 3; ++mission)
        EXPECT_EQ(Chance({0, mission}, MatchesEach(5), false), 100) << "mission " << mission + 1;
}

}  // namespace tundrel
