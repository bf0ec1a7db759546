#include "data/economy.h"

#include <gmock/gmock.h>

#include "core/texts.h"
#include "game.h"

namespace tundrel {

/// `./test 'Economy.*'` tells what a change of the tables does to a player's days.
TEST(Economy, LeadsToTheTopInGoodTime) {
    Game game;
    game.progress();
    texts::SetLanguage("en");
    const auto diary = PlayTheFarm(150);
    for (const auto& [level, then] : diary.reached)
        printf("headquarters %2d: day %5.2f   player level %3d, %3d markets won   held up by: %s\n", level, then.days,
               then.playerLevel, then.marketsWon, then.heldUpBy.c_str());
    for (const auto& [number, then] : diary.chapters) {
        const auto& [coins, food, wood, metal] = then.purse;
        printf(
            "chapter %2d: day %6.2f   player level %3d, %6d coins, %5d food, %6d wood, %6d metal   %zu done before: "
            "%s\n",
            number, then.days, then.playerLevel, coins, food, wood, metal, then.doneBefore.size(),
            testing::PrintToString(then.doneBefore).c_str());
    }

    EXPECT_THAT(diary.openTasks, testing::IsEmpty()) << "tasks that can't be done";
    EXPECT_THAT(diary.tooDear, testing::IsEmpty()) << "the storage never holds the price";
    EXPECT_LE(diary.longestWait, 0.5) << "minutes, in the first twenty";
    const struct {
        int headquarters;
        double from, to;
    } pace[] = {{2, 0, 45.0 / 24 / 60}, {3, 0, 1}, {4, 1, 3}, {6, 7, 14}, {10, 60, 92}};
    for (const auto& [level, from, to] : pace) {
        ASSERT_TRUE(diary.reached.contains(level)) << "progress stops: " << testing::PrintToString(diary.stillAsked);
        EXPECT_THAT(diary.reached.at(level).days, testing::AllOf(testing::Ge(from), testing::Le(to)))
            << "headquarters " << level;
    }
}

}  // namespace tundrel
