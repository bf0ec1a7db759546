#include "data/weeks.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <map>

#include "core/texts.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "game.h"

namespace tundrel {

namespace {

const Habit AnHourInTheEvening{"AnHourInTheEvening", {{20 * 60, 60}}};

int Setting(const char* name, int usual) {
    const char* wanted = std::getenv(name);
    return wanted ? std::atoi(wanted) : usual;
}

std::string Joined(const std::vector<std::string>& texts) {
    std::string all;
    for (const auto& text : texts) all += (all.empty() ? "" : ", ") + text;
    return all;
}

void Print(const FarmDay& day) {
    std::string full;
    for (std::size_t kind = 0; kind < day.isFull.size(); ++kind)
        if (day.isFull[kind]) full += "cfwm"[kind];
    std::printf(
        "%3d %3d %2d %2d %3d %3d %3d | %2d-%-3d %3d %3d %3.0f%% | %6d %5d %5d %5d %-4s %4d %4d %6d %5d | %s | %s\n",
        day.day, day.level, day.office, day.chapter, day.herd, day.trader, day.product, day.next.first, day.next.second,
        day.won, day.lost, 100 * day.idle / day.played, day.held[0], day.held[1], day.held[2], day.held[3],
        full.c_str(), day.diamonds, day.tickets, day.wool, day.yarn, Joined(day.news).c_str(),
        Joined(day.missing).c_str());
}

/// What weeks come to. The first office and land need no day.
struct Summary {
    std::vector<int> offices{1, 1}, lands{1, 1};  // the day on which each was reached, by its number
    std::string bosses, dryDays;
    struct Land {
        int markets = 0, atFirst = 0, atSecond = 0, most = 0;
        double power = 0;
    };
    std::map<int, Land> tries;
    std::array<int, 4> full{};
    int days = 0, saving = 0, dryInARow = 0, longest = 0, dullInFirstWeek = 0;
    double idle = 0, played = 0, busyFor = 0;

    void Add(const FarmDay& day) {
        offices.resize(std::max(offices.size(), std::size_t(day.office) + 1), day.day);
        lands.resize(std::max(lands.size(), std::size_t(day.next.first) + 1), day.day);
        for (const auto& market : day.markets) {
            if (std::getenv("MARKETS"))
                std::printf("market %d-%d: won at try %d, power %.0f %%\n", market.place.first, market.place.second,
                            market.tries, 100 * market.power);
            if (market.isBoss) {
                char told[40];
                std::snprintf(told, sizeof(told), " %d (%.0f %%)", market.tries, 100 * market.power);
                bosses += told;
                continue;
            }
            auto& land = tries[market.place.first];
            ++land.markets, land.atFirst += market.tries == 1, land.atSecond += market.tries <= 2;
            land.most = std::max(land.most, market.tries), land.power += market.power;
        }
        const auto& last = GamedataHandler::BARRIER_MISSION;
        if (day.won == 0 && day.next == std::pair(last.first + 1, last.second + 1)) return;  // all are won
        if (day.won == 0) dryDays += " " + std::to_string(day.day);
        longest = std::max(longest, dryInARow = day.won > 0 ? 0 : dryInARow + 1);
        if (day.office < int(GamedataHandler::MAX_HQ_LEVEL)) {
            ++saving;
            for (std::size_t kind = 0; kind < full.size(); ++kind) full[kind] += day.isFull[kind];
        }
        if (day.day == 1) busyFor = day.busyFor;
        if (day.day <= 7) dullInFirstWeek += day.dull;
        ++days, idle += day.idle, played += day.played;
    }
    void Print() const {
        const auto print = [](const char* what, const std::vector<int>& reached) {
            std::printf("%s:", what);
            for (std::size_t number = 2; number < reached.size(); ++number)
                std::printf(" %zu@%d", number, reached[number]);
        };
        print("offices", offices), print("\nlands", lands);
        for (const auto& [number, land] : tries)
            std::printf("\nland %d: won at the first try %d %%, at the second %d %%, at most at the %d.; power %.0f %%",
                        number, 100 * land.atFirst / land.markets, 100 * land.atSecond / land.markets, land.most,
                        100 * land.power / land.markets);
        std::printf(
            "\ntries for each boss (power at the first):%s\ndays without a market won:%s, at most %d in a row\n",
            bosses.c_str(), dryDays.c_str(), longest);
        std::printf(
            "evenings until the last office with full coins %d %%, food %d %%, wood %d %%, metal %d %%; nothing to do "
            "%.0f %%\n",
            100 * full[0] / saving, 100 * full[1] / saving, 100 * full[2] / saving, 100 * full[3] / saving,
            100 * idle / played);
    }
};

/// DAYS=80 and SEED=2 live longer and with other luck; MARKETS=1 also tells of each market.
Summary LiveThrough(const Habit& habit, int days) {
    Game game;
    game.progress();
    texts::SetLanguage("en");
    engine::random::Seed(std::uint64_t(Setting("SEED", 7)));
    std::printf(
        "day level office chapter herd trader product | market won lost idle | coins food wood metal full diamonds "
        "tickets wool yarn | new | missing\n");
    Summary summary;
    for (const auto& day : PlayForWeeks(habit, Setting("DAYS", days))) {
        Print(day);
        summary.Add(day);
    }
    summary.Print();
    return summary;
}

}  // namespace

/// Whoever changes a table sees here what it does to a player's days.
TEST(Weeks, AnHourEachEveningIsWellSpent) {
    const auto weeks = LiveThrough(AnHourInTheEvening, 28);
    EXPECT_GE(weeks.busyFor, 20) << "minutes until a new player has nothing to do";
    EXPECT_EQ(weeks.dullInFirstWeek, 0) << "evenings without anything new";
    EXPECT_LE(weeks.idle / weeks.played, 0.15);
    EXPECT_LE(weeks.longest, 3) << "days in a row without a market won";
    for (const int evenings : weeks.full) EXPECT_LE(evenings, weeks.saving / 4) << "with a full purse or store";
    const struct {
        std::size_t office;
        int from, to;
    } pace[] = {{2, 1, 1}, {3, 1, 3}, {4, 2, 5}, {5, 4, 9}, {6, 8, 16}, {7, 14, 27}};
    ASSERT_GE(weeks.offices.size(), 8u) << "progress stops";
    for (const auto& [office, from, to] : pace) {
        EXPECT_GE(weeks.offices[office], from) << "office " << office;
        EXPECT_LE(weeks.offices[office], to) << "office " << office;
    }
}

/// `GTEST_ALSO_RUN_DISABLED_TESTS=1 SEED=2 ./test '*LongWeeks*Evening'` goes on to the last office and takes minutes.
class LongWeeks : public testing::TestWithParam<Habit> {};

TEST_P(LongWeeks, DISABLED_OnTheFarm) { LiveThrough(GetParam(), 80); }

INSTANTIATE_TEST_SUITE_P(Players, LongWeeks,
                         testing::Values(Habit{"FiveMinutesTwice", {{8 * 60, 5}, {20 * 60, 5}}}, AnHourInTheEvening,
                                         Habit{"FourHours", {{12 * 60, 120}, {19 * 60, 120}}}),
                         [](const auto& info) { return info.param.name; });

}  // namespace tundrel
