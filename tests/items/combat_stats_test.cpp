/*
 * Checks the arithmetic behind combat stats: what a set of stats is worth, how the points of a new
 * item are dealt out, and how a worker's skill is written and read. The roll tests share a fixture
 * that builds a Game and then puts its own trend table into GamedataHandler; Roll narrows the long
 * argument list to what they vary, and Sum adds up one category of the result.
 */
#include "items/combat_stats.h"

#include <gtest/gtest.h>

#include <numeric>

#include "data/game_data.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "game.h"
#include "items/skill_level.h"

namespace tundrel {

using Stats = std::vector<CombatStat>;
using enum StatType;

// The half is cut off: 507.5 counts as 507. Entries of one stat are added before that, so 60 and
// 40 are worth the same as 100.
TEST(TradingPower, CountsWhatAMatchWouldCount) {
    const struct {
        Stats stats;
        int power;
    } cases[] = {{{}, 0},
                 {{{BaseAttraction, 100}}, 507},                       // 507.5
                 {{{BaseAttraction, 60}, {BaseAttraction, 40}}, 507},  // merged first
                 {{{Coolness, 10}}, 50},
                 {{{PrestigeAttraction, 99}}, 0}};
    for (const auto& [stats, power] : cases)
        EXPECT_EQ(CombatStatContainer::GetTradingPowerEstimateRounded(stats, 0), power);
}

class StatRoll : public testing::Test {
protected:
    Game game;
    std::shared_ptr<GameData> data = std::make_shared<GameData>();
    void SetUp() override {
        // The ranges of common and unique lie apart, so the value of a trend tells which of them
        // was used.
        data->TrendStatInfoTable.TrendStatInfo.Add(1,
                                                   {.CommonMin = 3, .CommonMax = 5, .UniqueMin = 9, .UniqueMax = 20});
        GamedataHandler::SetGameData(data);
    }
    Stats Roll(Rarity rarity, std::pair<int, int> percent, int points, int preset = 0, bool forceTrend = false) {
        return CombatStatContainer::getCombatStatsByGearScore(false, rarity, percent, {0, 0}, points, preset, 0, 0, 0,
                                                              0, 0, 0, 0, 1, false, forceTrend);
    }
    static int Sum(const Stats& stats, StatCategory category) {
        return std::accumulate(stats.begin(), stats.end(), 0, [&](int sum, const CombatStat& stat) {
            return sum + (CombatStatContainer::GetStatCategory(stat.Key) == category ? stat.Value : 0);
        });
    }
};

TEST_F(StatRoll, PresetStatsAreTakenAsTheyAre) {
    // The preset wins: the 100 points and their split have no effect.
    EXPECT_EQ(Roll(Rarity::legendary, {50, 50}, 100, 3), (Stats{{BaseAttraction, 3}}));
}

TEST_F(StatRoll, EveryPointIsGivenOutAndEveryStatHasOne) {
    for (int points : {1, 2, 3, 10, 33, 100})
        for (int rarity = 0; rarity <= int(Rarity::unique); ++rarity)
            for (int seed = 0; seed < 40; ++seed) {
                engine::random::Seed(std::uint64_t(seed));
                const auto stats = Roll(Rarity(rarity), {70, 30}, points);
                for (const auto& stat : stats) ASSERT_GE(stat.Value, 1);
                // What is cut from the primary share moves to the secondary one, where a point
                // counts double: 2 points give 1.4 primary, of which 1 stays, and 0.6 + 0.4 = 1
                // secondary point, worth 2. A single point gives 0.7, so no primary at all.
                const float primary = 70 / 100.0f * float(points);
                const int secondary = int(30 / 100.0f * float(points) + (primary - float(int(primary)))) * 2;
                if (int(primary) > 0) ASSERT_EQ(Sum(stats, StatCategory::Primary), int(primary));
                ASSERT_EQ(Sum(stats, StatCategory::Secondary), secondary) << points << " points, rarity " << rarity;
            }
}

TEST_F(StatRoll, OnlyUniqueAndForcedItemsAlwaysHaveATrend) {
    EXPECT_EQ(Sum(Roll(Rarity::unique, {50, 50}, 10), StatCategory::Trend), 9);
    EXPECT_EQ(Sum(Roll(Rarity::common, {50, 50}, 10), StatCategory::Trend), 0);
    const int trend = Sum(Roll(Rarity::common, {50, 50}, 10, 0, true), StatCategory::Trend);
    EXPECT_TRUE(trend >= 3 && trend <= 5) << trend;
}

TEST_F(StatRoll, WorkersLearnOnlyWhatCanBeStored) {
    SkillLevel skill;
    skill.ProduceLevel = 5;
    skill.SetProductionStat(5, 1);
    const auto& stats = skill.SubProductionStat->SubStats;
    ASSERT_EQ(stats.size(), 4u);
    EXPECT_GE(stats[0] + stats[1], 5);
    // -1 marks a place where nothing has been learned.
    EXPECT_EQ(stats[2], -1);
    EXPECT_EQ(stats[3], -1);

    skill.TrainingsStep = 2;
    SkillLevel read;
    read.SetData(skill.ToString(), 1);
    EXPECT_EQ(read.ToString(), skill.ToString());
    // This record has six fields; the seventh, the training step, keeps the 2 that read got from
    // the text before.
    read.SetData("3*4*1*1*-1*-1", 1);
    EXPECT_EQ(read.ToString(), "3*4*1*1*-1*-1*2") << "an old record says nothing of training";
}

}  // namespace tundrel
