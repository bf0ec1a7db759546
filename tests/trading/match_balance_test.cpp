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

TEST(MatchBalance, EveryAreaCanBeWonAndLost) {
    Game game;
    engine::random::Seed(7);
    const int matches = MatchesEach(4);
    std::printf("area-mission   level   won   with good timing\n");
    for (int area = 0; area < 10; ++area) {
        const int last = int(TradingLoadingManager::TradingBioms()[std::size_t(area)].tradingLevel.size()) - 1;
        double untouched = 0, timed = 0;
        int count = 0;
        for (const int mission : {3, 4, 5, 6, 7, 8, 9, 10, last / 2, last - 1}) {
            const Traveller traveller{area, mission};
            const double calm = Chance(traveller, matches, false), good = Chance(traveller, matches, true);
            std::printf("%6d-%-7d %5u %5.0f%% %10.0f%%\n", area + 1, mission + 1, traveller.Mission()->EnemyLevel, calm,
                        good);
            untouched += calm;
            timed += good;
            ++count;
        }
        EXPECT_GT(untouched / count, 35) << "area " << area + 1 << " is too hard";
        EXPECT_LT(untouched / count, 97) << "area " << area + 1 << " can't be lost";
        EXPECT_GE(timed, untouched) << "good timing does not help in area " << area + 1;
    }
}

TEST(MatchBalance, NobodyLosesTheFirstThree) {
    Game game;
    engine::random::Seed(7);
    for (int mission = 0; mission < 3; ++mission)
        EXPECT_EQ(Chance({0, mission}, MatchesEach(25), false), 100) << "mission " << mission + 1;
}

}  // namespace tundrel
