#include "data/weeks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>

#include "core/texts.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "game.h"
#include "support/wanted.h"

namespace tundrel {

namespace {

const Habit AnHourInTheEvening{"AnHourInTheEvening", {{20 * 60, 60}}};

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

struct Mean {
    double sum = 0;
    int count = 0;
    void Add(double value) { sum += value, ++count; }
    operator double() const { return count ? sum / count : 0; }
};

/// What weeks come to, in one life or several.
struct Summary {
    struct Land {
        Mean seconds, atFirst, atSecond, power, triesForBoss;
        int most = 0;
    };
    std::map<int, Mean> offices, landsReached;  // the day on which each was reached, by its number
    std::map<int, Land> lands;
    Mean won;  // first tries
    Mean leads, idle, busyFor, lastMarket, replaysWon;
    std::array<Mean, 4> full;  // evenings on which he still builds for the next office
    Mean marketsInStore;       // in the second week
    Mean marketsReady;         // from the third day on
    double matchSeconds = 0;
    int taps = 0, dryInARow = 0, longest = 0;
    std::string dull;  // which of the first ten sittings bring nothing new

    void Add(const std::vector<FarmDay>& life) {
        std::size_t sittings = 0;
        dryInARow = 0;
        int office = 1, land = 1;
        for (const auto& day : life) {
            for (; office < day.office; ++office) offices[office + 1].Add(day.day);
            for (; land < day.next.first; ++land) landsReached[land + 1].Add(day.day);
            for (const auto& news : day.sittings) {
                if (++sittings > 10) break;
                std::printf("sitting %zu on day %d: %s\n", sittings, day.day, Joined(news).c_str());
                if (news.empty()) dull += " " + std::to_string(sittings);
            }
            for (const auto& match : day.matches) Add(match);
            for (int i = 0; i < day.replays; ++i) replaysWon.Add(100 * (i < day.replaysWon));
            const auto& last = GamedataHandler::BARRIER_MISSION;
            const bool hasWonAll = day.next == std::pair(last.first + 1, last.second + 1);
            if (hasWonAll && day.won > 0) lastMarket.Add(day.day);
            if (hasWonAll && day.won == 0) continue;
            longest = std::max(longest, dryInARow = day.won > 0 ? 0 : dryInARow + 1);
            for (std::size_t kind = 0; kind < full.size(); ++kind)
                if (day.office < int(GamedataHandler::MAX_HQ_LEVEL)) full[kind].Add(100 * day.isFull[kind]);
            if (day.day == 1) busyFor.Add(day.busyFor);
            if (day.day > 7 && day.day <= 14) marketsInStore.Add(day.marketsInStore);
            if (day.day > 2) marketsReady.Add(day.marketsReady);
            idle.Add(100 * day.idle / day.played);
        }
    }
    void Add(const MatchOfDay& match) {
        const auto& [place, isBoss, hasTools, tries, power, story] = match;
        constexpr int Tools = 2;  // wait for a tap in each match, also where he leaves them
        if (std::getenv("MARKETS"))
            std::printf("market %d-%d%s: try %d %s, power %.0f %%, %.0f s, %d changes of the lead, %d taps\n",
                        place.first, place.second, isBoss ? " (boss)" : "", tries, story.isWon ? "won" : "lost",
                        100 * power, double(story.seconds), story.leadChanges, story.taps);
        auto& land = lands[place.first];
        leads.Add(100 * (story.leadChanges > 0));
        matchSeconds += double(story.seconds), taps += story.taps + (hasTools ? 0 : Tools);
        if (isBoss) {
            if (story.isWon) land.triesForBoss.Add(tries);
            return;
        }
        land.seconds.Add(double(story.seconds));
        land.most = std::max(land.most, tries);
        if (tries != 1) return;
        land.atFirst.Add(100 * story.isWon), land.power.Add(100 * power);
        won.Add(100 * story.isWon);
    }
    void Print() const {
        const auto print = [](const char* what, const std::map<int, Mean>& reached) {
            std::printf("\n%s:", what);
            for (const auto& [number, day] : reached) std::printf(" %d@%.0f", number, double(day));
        };
        print("offices", offices), print("lands", landsReached);
        std::printf("; last market@%.0f", double(lastMarket));
        std::printf("\nland   seconds   won at the first try   most tries   power   tries for the boss\n");
        for (const auto& [number, land] : lands)
            std::printf("%4d %9.0f %20.0f %% %12d %5.0f %% %20.1f\n", number, double(land.seconds),
                        double(land.atFirst), land.most, double(land.power), double(land.triesForBoss));
        std::printf("first tries won: %.0f %%\n", double(won));
        std::printf("replays won: %.0f %% of %d\n", double(replaysWon), replaysWon.count);
        std::printf("the lead changes in %.0f %% of all matches; %.1f match seconds for each thing to tap\n",
                    double(leads), matchSeconds / std::max(taps, 1));
        std::printf(
            "evenings until the last office with full coins %.0f %%, food %.0f %%, wood %.0f %%, metal %.0f %%\n",
            double(full[0]), double(full[1]), double(full[2]), double(full[3]));
        std::printf(
            "nothing to do %.1f %%; at most %d days in a row without a market won; nothing new in "
            "sittings%s of the first ten; a full store pays for %.1f markets in the second week, what is ready in the "
            "evening for %.1f\n",
            double(idle), longest, dull.c_str(), double(marketsInStore), double(marketsReady));
    }
};

/// As if on a new phone.
void ForgetEverything() {
    const auto home = engine::app::HomeFolder();
    const auto now = engine::clock::UtcTicks();
    FileBasedPrefs::WaitForWriter();
    engine::world::Reset();
    std::filesystem::remove_all(home);
    engine::app::SetHomeFolder(home);
    engine::clock::Drive(now);
}

/// DAYS=80 and SEEDS=2-7 live longer, and several times with other luck; MARKETS=1 also tells of each match.
Summary LiveThrough(const Habit& habit, int days) {
    Summary summary;
    for (const int life : WantedSeeds(7, 7)) {
        Game game;
        game.progress();
        texts::SetLanguage("en");
        engine::random::Seed(std::uint64_t(life));
        std::printf(
            "day level office chapter herd trader product | market won lost idle | coins food wood metal full diamonds "
            "tickets wool yarn | new | missing\n");
        const auto diary = PlayForWeeks(habit, Wanted("DAYS", days));
        for (const auto& day : diary) Print(day);
        summary.Add(diary);
        ForgetEverything();
    }
    summary.Print();
    return summary;
}

}  // namespace

/// Whoever changes a table sees here what it does to a player's days. The limits hold for the lives of SEED=1 to 12.
TEST(Weeks, AnHourEachEveningIsWellSpent) {
    auto weeks = LiveThrough(AnHourInTheEvening, 28);
    EXPECT_GE(weeks.busyFor, 20) << "minutes until a new player has nothing to do";
    EXPECT_LE(std::ranges::count(weeks.dull, ' '), 3) << "of ten evenings without anything new:" << weeks.dull;
    EXPECT_LE(weeks.idle, 5) << "% of the time without anything to do";
    EXPECT_GE(weeks.replaysWon, 60) << "% of the old markets that ask again";
    EXPECT_GE(weeks.marketsInStore, 2) << "that a full store of food pays for in the second week";
    EXPECT_GE(weeks.marketsReady, 3) << "that he can go to at once in the evening";
    EXPECT_LE(weeks.longest, 3) << "days in a row without a market won";
    for (const double evenings : weeks.full) EXPECT_LE(evenings, 25) << "with a full purse or store";
    const struct {
        int office, from, to;
    } pace[] = {{2, 1, 1}, {3, 1, 3}, {4, 2, 5}, {5, 4, 9}, {6, 8, 16}, {7, 14, 27}};
    for (const auto& [office, from, to] : pace) {
        EXPECT_GE(weeks.offices[office], from) << "office " << office;
        EXPECT_LE(weeks.offices[office], to) << "office " << office;
    }
}

/// To the last market. `SEEDS=1-6 ./test '*LongWeeks*Evening'` tells more of them.
class LongWeeks : public testing::TestWithParam<Habit> {};

TEST_P(LongWeeks, OnTheFarm) {
    EXPECT_GT(LiveThrough(GetParam(), 110).lastMarket.count, 0) << "the last market is never won";
}

INSTANTIATE_TEST_SUITE_P(Players, LongWeeks,
                         testing::Values(Habit{"TenMinutesThrice", {{8 * 60, 10}, {13 * 60, 10}, {20 * 60, 10}}},
                                         AnHourInTheEvening, Habit{"ThreeHours", {{15 * 60, 60}, {19 * 60, 120}}}),
                         [](const auto& info) { return info.param.name; });

}  // namespace tundrel
