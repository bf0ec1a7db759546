#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>

#include "core/lessons.h"
#include "engine/base/random.h"
#include "game.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/expected_team.h"

namespace tundrel {

namespace {

/// `MATCHES=500 ./test 'MatchBalance*'` plays so many of each mission, for exact numbers; with EVERY=5 only each fifth
/// mission and the bosses.
int Setting(const char* name, int usual) {
    const char* wanted = std::getenv(name);
    return wanted ? std::atoi(wanted) : usual;
}

/// The mean of several matches.
struct Chances {
    double won = 0, seconds = 0, leadChanges = 0, taps = 0, pause = 0;

    Chances(const Traveller& traveller, int matches, bool hasGoodHand) {
        for (int seed = 0; seed < matches; ++seed) {
            engine::random::Seed(std::uint64_t(seed * 1000 + traveller.Number()));  // the same team, whoever plays
            const auto story = Play(traveller, std::uint64_t(seed), hasGoodHand);
            won += 100.0 * story.isWon / matches;
            seconds += double(story.seconds) / matches;
            leadChanges += double(story.leadChanges) / matches;
            taps += double(story.taps) / matches;
            pause += double(story.longestPause) / matches;
        }
    }
};

/// Of the markets of a land that have something in common.
struct Mean {
    double sum = 0;
    int count = 0;
    void Add(double value) { sum += value, ++count; }
    operator double() const { return count ? sum / count : 0; }
};

}  // namespace

/// Land by land.
class MatchBalance : public testing::TestWithParam<int> {};

/// Every land's markets are a little harder than those before; whoever uses his tools well wins clearly more.
TEST_P(MatchBalance, PlayersWinMostMatchesButNotAll) {
    Game game;
    game.tutorials().tutorialSave.completedTutorials.push_back(int(Lesson::Decoration));  // coins hop out since then
    engine::random::Seed(7);
    const int matches = Setting("MATCHES", 2), every = Setting("EVERY", 1), area = GetParam() - 1;
    const int missions = int(TradingLoadingManager::TradingBioms()[std::size_t(area)].tradingLevel.size());
    std::printf("market   level   won   with good timing   seconds   lead changes   taps   nothing to tap for\n");
    Mean untouched, timed, seconds, leads, taps, odd, even;
    double longest = 0;
    for (int mission = area == 0 ? 3 : 0; mission < missions; ++mission) {
        const Traveller traveller{area, mission};
        if (mission % every != 0 && !traveller.Mission()->IsBossMission()) continue;
        const Chances calm(traveller, matches, false), good(traveller, matches, true);
        const bool isBoss = traveller.Mission()->IsBossMission();
        std::printf("%3d-%-4d %5u %5.0f%% %10.0f%% %14.0f %10.1f %12.1f %13.0f%s\n", area + 1, mission + 1,
                    traveller.Level(), calm.won, good.won, calm.seconds, calm.leadChanges, good.taps, good.pause,
                    isBoss ? "   boss" : "");
        longest = std::max(longest, calm.seconds);
        if (isBoss) continue;
        untouched.Add(calm.won), timed.Add(good.won), seconds.Add(calm.seconds);
        leads.Add(calm.leadChanges), taps.Add(good.taps);
        (mission % 2 ? even : odd).Add(calm.won);
    }
    std::printf("land %d: %.0f%% (odd %.0f%%, even %.0f%%), %.0f%%, %.0f s, %.1f lead changes, %.1f taps\n", area + 1,
                double(untouched), double(odd), double(even), double(timed), double(seconds), double(leads),
                double(taps));
    EXPECT_GT(untouched, 55) << "too hard";
    const double luck = 100.0 / matches;  // of one match, where nearly all are won
    EXPECT_GE(timed + luck, untouched) << "good timing does not help";
    EXPECT_GT(leads, 0.3) << "who leads at first wins";
    EXPECT_LT(longest, 150) << "a market does not end";
}

INSTANTIATE_TEST_SUITE_P(, MatchBalance, testing::Range(1, 11));

TEST(MatchBalanceAtFirst, NobodyLosesTheFirstThree) {
    Game game;
    engine::random::Seed(7);
    for (int mission = 0; mission < 3; ++mission)
        EXPECT_GT(Chances({0, mission}, Setting("MATCHES", 5), false).won, 99.9) << "mission " << mission + 1;
}

/// The powers that are shown before a match: whoever has clearly more of the same wins, bosses too.
TEST(MatchBalanceNumbers, TheStrongerTeamWins) {
    Game game;
    constexpr int Matches = 5;
    const auto wins = [](std::pair<int, int> market, float strength) {
        auto mission = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(market.first, market.second));
        mission->PlayerTraidingSet = mission->EnemyTraidingSet;
        for (auto& member : mission->PlayerTraidingSet.spawnElements) {
            const auto change = [&](std::vector<CombatStat>& stats) {
                for (auto& stat : stats)
                    if (stat.Key == StatType::BaseAttraction) stat.Value = int(float(stat.Value) * strength);
            };
            change(member.combatStats);
            for (auto& piece : member.equipedSpawnElements) change(piece.combatStats);
        }
        int won = 0;
        for (int seed = 0; seed < Matches; ++seed) won += Play(mission, std::uint64_t(seed), false).isWon;
        return won;
    };
    for (const auto market : {std::pair(5, 23), std::pair(6, 4), std::pair(7, 4)}) {
        EXPECT_GE(wins(market, 1.15f), 4) << market.first + 1 << "-" << market.second + 1;
        EXPECT_LE(wins(market, 0.85f), 1) << market.first + 1 << "-" << market.second + 1;
    }
}

/// By how many points they change the lead while they last, used when the game asks for a trick.
TEST(MatchBalanceNumbers, TreatsAreWorthARainCloud) {
    Game game;
    constexpr double Lasts = 18;  // until the guests of that time have bought
    const int matches = Setting("MATCHES", 150);
    const auto gain = [&](const char* trick) {
        Mean change;
        for (int seed = 0; seed < matches; ++seed) {
            auto market = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(seed % 10, 4 + seed % 6));
            market->PlayerTraidingSet = market->EnemyTraidingSet;
            market->EnemyTraidingSet = QuickerButLessCharming(market->EnemyTraidingSet);
            for (auto& member : market->PlayerTraidingSet.spawnElements)  // as on most farms
                if (member.TradingElementType == TradingElementType::Alpaca)
                    std::erase_if(member.combatStats, [](auto& stat) { return stat.Key == StatType::AttractionSpeed; });
            TradingMatch match;
            match.Begin(TradingType::Mission, market, std::uint64_t(seed));
            const auto lead = [&] { return match.PlayerBooth.WonCustomer - match.EnemyBooth.WonCustomer; };
            while (!match.runningSimulationComplete && !(match.CanUseUseable && match.IsTrickNeeded())) match.Step();
            if (match.runningSimulationComplete) continue;
            const int before = lead();
            match.PlayerBooth.useUseable(trick);
            for (const double end = match.Now() + Lasts; match.Now() < end;) match.Step();
            change.Add(lead() - before);
        }
        return double(change);
    };
    const double none = gain(""), treats = gain("Treats"), rain = gain("RainCloud");
    std::printf("the lead grows by %.2f, with treats %.2f, with a rain cloud %.2f\n", none, treats, rain);
    EXPECT_GT(treats, none + 0.4);
    EXPECT_NEAR(treats, rain, 0.5);
}

/// As `./play --scene Trading` shows the markets to those who make them.
TEST(MatchBalanceNumbers, EqualTeamsWinEquallyOften) {
    Game game;
    int won = 0, played = 0;
    for (const auto& land : TradingLoadingManager::TradingBioms())
        for (std::size_t place = 4; place < land.tradingLevel.size(); place += 3, ++played) {
            auto market = std::make_shared<TradingSequence>(*land.tradingLevel[place].TradingSequence);
            market->PlayerTraidingSet = market->EnemyTraidingSet;
            market->EnemyTraidingSet = QuickerButLessCharming(market->EnemyTraidingSet);
            won += Play(market, std::uint64_t(played), false).isWon;
        }
    std::printf("%d of %d won\n", won, played);
    EXPECT_NEAR(double(won) / played, 0.5, 0.15);
}

/// Teams that two people had on their first evening. They had bought nothing, and left better things in the bag.
TEST(MatchBalanceAtFirst, NewcomersNeedNoBoughtBerries) {
    Game game;
    using enum StatType;
    const auto member = [](TradingElementType type, const char* name, int skill, std::vector<CombatStat> stats,
                           std::vector<uint> levels = {}) {
        EquippableSpawnElement element;
        element.TradingElementType = type, element.TypeName = name, element.ItemLevel = 1;
        element.skillLevel.CombatLevel = skill;
        const bool isBooth = type == TradingElementType::Booth;
        constexpr std::array Pieces{"Booth Truck", "Stage Picnic Blanket", "Addon Table Sale", "AddonMini Egg Basket"};
        for (std::size_t i = 0; i < levels.size(); ++i) {
            auto& carried = element.equipedSpawnElements.emplace_back();
            carried.TradingElementType = isBooth ? TradingElementType::Deco : TradingElementType::Wares;
            carried.TypeName = isBooth ? Pieces[i] : "Socks", carried.ItemLevel = levels[i];
        }
        (levels.empty() ? element : element.equipedSpawnElements[0]).combatStats = std::move(stats);
        return element;
    };
    const struct {
        int area, first, last;  // from 1
        TradingSet team;
    } newcomers[] = {
        {1,
         9,
         12,
         {{member(TradingElementType::Booth, "Booth", 1,
                  {{BaseAttraction, 45},
                   {AttractionBonus, 51},
                   {CriticalAttractionChance, 6},
                   {CriticalAttractionBonus, 29},
                   {AttractionSpeed, 22}},
                  {1, 4, 5, 2}),
           member(TradingElementType::Worker, "Worker", 1, {{BaseAttraction, 8}, {AttractionSpeed, 14}}, {1}),
           member(TradingElementType::Alpaca, "Alpaca", 5,
                  {{BaseAttraction, 19}, {AttractionBonus, 16}, {CriticalAttractionBonus, 10}})}}},
        {2,
         3,
         7,
         {{member(TradingElementType::Booth, "Booth", 1,
                  {{BaseAttraction, 81}, {AttractionSpeed, 90}, {AttractionBonus, 23}, {CriticalAttractionChance, 69}},
                  {10, 5, 7, 6}),
           member(TradingElementType::Worker, "Worker", 1, {{BaseAttraction, 9}, {AttractionSpeed, 18}}, {2}),
           member(TradingElementType::Alpaca, "Alpaca", 5, {{BaseAttraction, 19}, {CriticalAttractionBonus, 26}})}}}};
    constexpr int Matches = 10;
    for (const auto& [area, first, last, team] : newcomers)
        for (int mission = first; mission <= last; ++mission) {
            auto market = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(area - 1, mission - 1));
            market->PlayerTraidingSet = team;
            int won = 0;
            for (int seed = 0; seed < Matches; ++seed) won += Play(market, std::uint64_t(seed), false).isWon;
            EXPECT_GE(won, 6) << "of " << Matches << " at market " << area << "-" << mission;
        }
}

}  // namespace tundrel
