#include "show/show_rules.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <set>

#include "data/feature_lookups.h"
#include "data/feature_tables.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "game.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "show/show_rewards.h"

namespace tundrel::talent_show {

using engine::random::Range;
using enum Rarity;

namespace {

constexpr std::pair UsualCharm(10, 20);

TEST(ShowRules, TheJuryAsksForMoreOrLessAndADrawIsOurs) {
    const struct {
        int category, rival, ours;
        bool isWon;
    } cases[] = {{2, 41, 58, true},         {2, 41, 41, true},         {2, 41, 40, false}, {3, 41, 40, true},
                 {3, 41, 41, true},         {3, 41, 42, false},        {12, 2, 4, true},   {13, 2, 4, false},
                 {2, 1, CannotDoIt, false}, {3, 41, CannotDoIt, false}};
    for (const auto& turn : cases)
        EXPECT_EQ((TalentShowCategory{.CategoryID = turn.category, .StatValue = turn.rival}.IsWonWith(turn.ours)),
                  turn.isWon)
            << turn.category << ": " << turn.ours << " against " << turn.rival;
}

TEST(ShowRules, TheBestIsWhoCanDoItAtAll) {
    const Team team{{1, 58, CannotDoIt}, {1, CannotDoIt, CannotDoIt}, {1, 12, CannotDoIt}};
    EXPECT_EQ(GetBestAlpacaByCategory({.CategoryID = 2}, team), 0);
    EXPECT_EQ(GetBestAlpacaByCategory({.CategoryID = 3}, team), 2);
    EXPECT_EQ(GetBestAlpacaByCategory({.CategoryID = 0}, team), 0);  // all alike: the first one
    EXPECT_EQ(GetBestAlpacaByCategory({.CategoryID = 4}, team), -1);
    EXPECT_EQ(GetPlayerAVGModeValue({.CategoryID = 2}, team), 35);
    EXPECT_EQ(GetPlayerAVGModeValue({.CategoryID = 4}, team), 0);
}

TEST(ShowRules, WhomTheRivalSendsToWinIsBetterThanAllOfOurs) {
    const Team team{{30, 58, 31, 33, 40, 388, 1}, {12, 22, 44, 55, 38, 241, 2}, {25, 40, 20, 27, 45, 176, 3}};
    for (int category = 0; category <= 13; ++category)
        for (int i = 0; i < 50; ++i) {
            TalentShowCategory turn{.CategoryID = category, .ShouldWin = true};
            turn.StatValue = RollStatValue(turn, team, UsualCharm);
            for (const auto& member : team) EXPECT_FALSE(turn.IsWonWith(turn.GetModeValue(member))) << category;
            turn.ShouldWin = false;
            turn.StatValue = RollStatValue(turn, team, UsualCharm);
            const int best = GetBestAlpacaByCategory(turn, team);
            EXPECT_TRUE(turn.IsWonWith(turn.GetModeValue(team[std::size_t(best)]))) << category;
        }
}

TEST(ShowRules, AShowHasFiveOtherTurnsAndNobodyPerformsTwiceInARow) {
    const Team team(3, Talents{9, 14, CannotDoIt, 8, 12, 120, 0});
    const auto& chances = FeatureLookups::GetTalentRewardRateInfo();
    for (int show = 0; show < 200; ++show) {
        const auto turns = GenerateCategoryTable(team, TeamSize, chances, UsualCharm, false);
        ASSERT_EQ(turns.size(), CategoryCount);
        std::set<int> asked;
        for (std::size_t i = 0; i < turns.size(); ++i) {
            EXPECT_TRUE(asked.insert(turns[i].CategoryID).second);
            if (i > 0) EXPECT_NE(turns[i].EnemyAlpaca, turns[i - 1].EnemyAlpaca);
        }
    }
    const auto lesson = GenerateCategoryTable(team, TeamSize, chances, UsualCharm, true);
    std::vector<int> asked, lost;
    for (const auto& turn : lesson) {
        asked.push_back(turn.CategoryID);
        if (turn.ShouldWin) lost.push_back(turn.CategoryID);
    }
    EXPECT_THAT(asked, testing::ElementsAre(0, 2, 10, 7, 9));
    EXPECT_THAT(lost, testing::ElementsAre(2, 7));
    EXPECT_EQ(GenerateCategoryTable(team, 1, chances, UsualCharm, false).size(), CategoryCount);  // a lonely rival
}

TEST(ShowRules, TheRivalWinsAsOftenAsTheTableSays) {
    const Team team(3, Talents{9, 14, 11, 8, 12, 120, 0});
    for (int wins = 0; wins <= CategoryCount; ++wins) {
        TalentRewardRateInfo always;
        (wins == 0   ? always.ChanceToZeroWins
         : wins == 1 ? always.ChanceToOneWins
         : wins == 2 ? always.ChanceToTwoWins
         : wins == 3 ? always.ChanceToThreeWins
         : wins == 4 ? always.ChanceToFourWins
                     : always.ChanceToFiveWins) = 100;
        const auto turns = GenerateCategoryTable(team, TeamSize, always, UsualCharm, false);
        EXPECT_EQ(std::ranges::count(turns, true, &TalentShowCategory::ShouldWin), wins);
    }
    for (int i = 0; i < 50; ++i) EXPECT_LT(RollOptimalWinningRate({}), CategoryCount);
}

// --- Rewards

const TalentShowRewardInfoData Usual{
    .ChanceCommon = 48, .ChanceUnCommon = 30, .ChanceRare = 15, .ChanceEpic = 6, .ChanceLegenary = 1};

TEST(ShowRewards, OnePointOrAllOfThemMakeTheFirstCardBetter) {
    for (int show = 0; show < 300; ++show) {
        for (const int points : {1, 5, 6}) {
            const auto order = RollLootTable(Usual, points, {true, true, true, true});
            EXPECT_EQ(RarityOf(order[0]), rare);
            const auto isEpic = [](TalentReward reward) { return RarityOf(reward) == epic; };
            EXPECT_EQ(std::any_of(order.begin() + 1, order.begin() + 4, isEpic), points >= 5);
        }
    }
}

TEST(ShowRewards, SixToNineCardsNoneOfThemTwice) {
    for (int show = 0; show < 500; ++show) {
        const bool knowsAll = show % 2 == 0;
        const auto order = RollLootTable(show % 5 == 0 ? TalentShowRewardInfoData() : Usual, show % 6,
                                         {knowsAll, knowsAll, knowsAll, knowsAll});
        EXPECT_GE(order.size(), 6u);
        EXPECT_LE(order.size(), 9u);
        EXPECT_EQ(std::set(order.begin(), order.end()).size(), order.size());
        EXPECT_THAT(order, testing::Not(testing::Contains(TalentReward::RareFood)));
        if (knowsAll) continue;
        for (const auto unknown :
             {TalentReward::CommonWood, TalentReward::RareMetal, TalentReward::LegendaryKey, TalentReward::CommonYarn})
            EXPECT_THAT(order, testing::Not(testing::Contains(unknown)));
    }
}

TEST(ShowRewards, AFullPurseTakesWhatFits) {
    Game game;
    auto& purse = game.purse().PlayerPurse();
    purse.AlpacaCoins = purse.GetAlpacaCoinLimit() - 10;
    ASSERT_GT(AmountOf(TalentReward::CommonGold), 10);
    Pay(TalentReward::CommonGold);
    EXPECT_EQ(purse.AlpacaCoins, purse.GetAlpacaCoinLimit());
    for (const auto reward : {TalentReward::CommonWool, TalentReward::RareYarn, TalentReward::RareMysterieBox,
                              TalentReward::EpicMegaphone}) {
        const int before = game.inventory().GetCountByType(TypeOf(reward));
        Pay(reward);
        EXPECT_EQ(game.inventory().GetCountByType(TypeOf(reward)), before + AmountOf(reward)) << TypeOf(reward);
    }
}

// --- Does it matter whom one sends?

/// Three of a farm of this level, as different as a herd is.
Team Herd(int level) {
    TradingSet set;
    for (int i = 0; i < TeamSize; ++i) {
        EquippableSpawnElement alpaca;
        alpaca.TradingElementType = TradingElementType::Alpaca;
        alpaca.TypeName = "Alpaca";
        const int own = std::max(1, level - Range(0, 1 + level / 3));
        alpaca.ItemLevel = uint(own);
        alpaca.Rarity = Rarity(std::clamp(level / 20 + Range(-1, 2), 0, 4));
        alpaca.skillLevel.RollStatsByCombat(own, own, 0);
        alpaca.combatStats = Alpaca::GetCombatValues(false, alpaca.Rarity, uint(own),
                                                     GamedataHandler::GetAlpacaStatTemplateData(own), Range(0, 2) == 0);
        set.spawnElements.push_back(alpaca);
    }
    Team team;
    for (const auto& alpaca : GetAlpacas(set, InventoryOwner::TradingObjects)) team.push_back(TalentsOf(*alpaca));
    return team;
}

/// Whoever has performed rests until the next one has.
int Play(const Team& team, const std::vector<TalentShowCategory>& turns, bool isClever) {
    int points = 0, rests = -1;
    for (const auto& turn : turns) {
        Team free = team;
        if (rests >= 0) free[std::size_t(rests)].fill(CannotDoIt);
        int sent = isClever ? GetBestAlpacaByCategory(turn, free) : -1;
        while (sent < 0 || sent == rests) sent = Range(0, TeamSize);
        points += turn.IsWonWith(turn.GetModeValue(team[std::size_t(sent)]));
        rests = sent;
    }
    return points;
}

/// SHOWS=20000 ./test 'ShowBalance*' for exact numbers.
TEST(ShowBalance, WhoSendsTheBestFreeAlpacaWinsMore) {
    Game game;
    engine::random::Seed(7);
    const char* wanted = std::getenv("SHOWS");
    const int shows = wanted ? std::atoi(wanted) : 1000;
    std::printf("level   points of the best free one   of any   shows with 0 1 2 3 4 5 points\n");
    for (const int level : {10, 20, 40, 70}) {
        int clever = 0, careless = 0, ended[CategoryCount + 1] = {};
        for (int show = 0; show < shows; ++show) {
            const Team team = Herd(level);
            const auto turns = GenerateCategoryTable(team, TeamSize, FeatureLookups::GetTalentRewardRateInfo(),
                                                     CombatStatContainer::GetTrendValue(uint(level), rare), false);
            const int points = Play(team, turns, true);
            ++ended[points];
            clever += points;
            careless += Play(team, turns, false);
        }
        std::printf("%5d %29.2f %8.2f  ", level, double(clever) / shows, double(careless) / shows);
        for (const int count : ended) std::printf(" %3d%%", 100 * count / shows);
        std::printf("\n");
        EXPECT_GT(clever - careless, shows * 3 / 10) << "level " << level;
    }
}

}  // namespace
}  // namespace tundrel::talent_show
