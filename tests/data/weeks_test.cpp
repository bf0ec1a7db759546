#include "data/weeks.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "core/texts.h"
#include "engine/base/random.h"
#include "game.h"

namespace tundrel {

namespace {

int Setting(const char* name, int usual) {
    const char* wanted = std::getenv(name);
    return wanted ? std::atoi(wanted) : usual;
}

std::string Joined(const std::vector<std::string>& texts) {
    std::string all;
    for (const auto& text : texts) all += (all.empty() ? "" : ", ") + text;
    return all;
}

/// What weeks come to. The first office and land need no day.
struct Summary {
    std::string offices, lands, bosses, dryDays;
    std::array<int, 4> full{};
    int days = 0, office = 1, land = 1, dryInARow = 0, longest = 0;
    double idle = 0, played = 0;

    void Add(const FarmDay& day) {
        const std::string date = "@" + std::to_string(day.day);
        while (office < day.office) offices += " " + std::to_string(++office) + date;
        while (land < day.next.first) lands += " " + std::to_string(++land) + date;
        for (const auto& news : day.news)
            if (news.starts_with("boss")) bosses += " " + news.substr(news.rfind(' ') + 1);
        if (day.won == 0) dryDays += " " + std::to_string(day.day);
        longest = std::max(longest, dryInARow = day.won > 0 ? 0 : dryInARow + 1);
        for (std::size_t kind = 0; kind < full.size(); ++kind) full[kind] += day.isFull[kind];
        ++days, idle += day.idle, played += day.played;
    }
    void Print() const {
        std::printf("offices:%s\nlands:%s\ntries for each boss:%s\ndays without a market won:%s, at most %d in a row\n",
                    offices.c_str(), lands.c_str(), bosses.c_str(), dryDays.c_str(), longest);
        std::printf("evenings with full coins %d %%, food %d %%, wood %d %%, metal %d %%; nothing to do %.0f %%\n",
                    100 * full[0] / days, 100 * full[1] / days, 100 * full[2] / days, 100 * full[3] / days,
                    100 * idle / played);
    }
};

}  // namespace

/// Tells how three players fare for weeks; SEED=2 gives them other luck:
/// `GTEST_ALSO_RUN_DISABLED_TESTS=1 DAYS=60 ./test '*Weeks*Evening'`
class Weeks : public testing::TestWithParam<Habit> {};

TEST_P(Weeks, DISABLED_OnTheFarm) {
    Game game;
    game.progress();
    texts::SetLanguage("en");
    engine::random::Seed(std::uint64_t(Setting("SEED", 7)));
    std::printf(
        "day level office chapter herd trader product | market won lost idle | coins food wood metal diamonds "
        "tickets wool yarn | new | missing\n");
    Summary summary;
    for (const auto& day : PlayForWeeks(GetParam(), Setting("DAYS", 60))) {
        std::printf(
            "%3d %3d %2d %2d %3d %3d %3d | %2d-%-3d %3d %3d %3.0f%% | %6d %5d %5d %5d %4d %4d %6d %5d | %s | %s\n",
            day.day, day.level, day.office, day.chapter, day.herd, day.trader, day.product, day.next.first,
            day.next.second, day.won, day.lost, 100 * day.idle / day.played, day.held[0], day.held[1], day.held[2],
            day.held[3], day.diamonds, day.tickets, day.wool, day.yarn, Joined(day.news).c_str(),
            Joined(day.missing).c_str());
        summary.Add(day);
    }
    summary.Print();
}

INSTANTIATE_TEST_SUITE_P(Players, Weeks,
                         testing::Values(Habit{"FiveMinutesTwice", {{8 * 60, 5}, {20 * 60, 5}}},
                                         Habit{"AnHourInTheEvening", {{20 * 60, 60}}},
                                         Habit{"FourHours", {{12 * 60, 120}, {19 * 60, 120}}}),
                         [](const auto& info) { return info.param.name; });

}  // namespace tundrel
