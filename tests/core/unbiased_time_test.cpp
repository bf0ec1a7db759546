#include "core/unbiased_time.h"

#include <gmock/gmock.h>

#include "core/file_based_prefs.h"
#include "engine/app/system.h"
#include "support/frames.h"

using namespace tundrel;

namespace {

constexpr auto Second = DateTime::PerSecond;

/// The clock of a game that has just started at the given moment.
UnbiasedTime& StartAt(DateTime utc, std::int64_t hoursEast = 0) {
    engine::clock::Drive(utc.Ticks, hoursEast * 3600 * Second);
    auto& clock = engine::Object::Make("Clock").Add<UnbiasedTime>();
    PlayFrame();
    return clock;
}

std::string OnTheClock() { return UnbiasedTime::GetNetworkTime().ToText(); }

}  // namespace

TEST(DateTime, PartsAndText) {
    const DateTime day(2024, 2, 29, 23, 59, 58);
    EXPECT_EQ(day.ToText(), "2024-02-29 23:59:58");
    EXPECT_EQ(day.DayOfWeek(), 4);
    EXPECT_EQ(day.AddSeconds(2).ToText(), "2024-03-01 00:00:00");
    EXPECT_EQ(DateTime(2024, 5, 1).AddDays(219'897 / 86'400.0).ToText(), "2024-05-03 13:04:57");
    EXPECT_EQ(DateTime(1, 1, 1).Ticks, 0);
    EXPECT_EQ(DateTime(638'501'616'000'000'000).ToText(), "2024-05-01 12:00:00");
    EXPECT_EQ(DateTime::FromText(day.ToText()), day);
    for (const char* text : {"", "2024-02-30 00:00:00", "2024-2-03 00:00:00", "2024-02-03 24:00:00",
                             "2024-02-03T00:00:00", "0000-01-01 00:00:00"})
        EXPECT_FALSE(DateTime::FromText(text)) << text;
    // stamps from a damaged record
    EXPECT_EQ(DateTime(std::numeric_limits<std::int64_t>::min()).AddDays(-1).Ticks, 0);
    EXPECT_EQ(DateTime(std::numeric_limits<std::int64_t>::max()).AddDays(1).Year(), 9999);
}

TEST(UnbiasedTime, WithoutAClockItIsTheDevicesTime) {
    engine::clock::Drive(DateTime(2024, 5, 1, 12).Ticks, 2 * 3600 * Second);
    EXPECT_EQ(OnTheClock(), "2024-05-01 14:00:00");
    EXPECT_FALSE(UnbiasedTime::HasServerTime());
}

TEST(UnbiasedTime, ChangingTheDevicesDateGainsNothing) {
    StartAt({2024, 5, 1, 12});
    engine::clock::MoveWallClock(60 * Second);
    PlayFrame(1.25);
    EXPECT_EQ(OnTheClock(), "2024-05-01 12:01:01");  // a small correction shows
    engine::clock::MoveWallClock(-60 * Second);
    PlayFrame(1.25);

    for (const std::int64_t jump : {61ll, 86'400ll * 365 * 200, -86'400ll * 365}) {
        engine::clock::MoveWallClock(jump * Second);
        PlayFrame(1.25);
        EXPECT_LT(std::abs(UnbiasedTime::GetNetworkTime() - DateTime(2024, 5, 1, 12, 0, 4)), 3 * Second) << jump;
    }
    engine::clock::Sleep(7200);
    PlayFrame(1.25);
    EXPECT_EQ(UnbiasedTime::GetNetworkTime().Hour(), 14);  // a night's sleep counts

    engine::world::Pause();
    engine::clock::Sleep(3600);
    engine::clock::MoveWallClock(86'400 * Second);
    engine::world::Resume();
    EXPECT_EQ(OnTheClock().substr(0, 13), "2024-05-01 15");  // whoever asks on the return hears it right
}

TEST(UnbiasedTime, ADateSetByHandIsRightAgainOnceTheServerAnswers) {
    for (const int hours : {3, -3}) {
        auto& clock = StartAt({2024, 5, 1, 12});
        engine::clock::MoveWallClock(hours * 3600 * Second);
        PlayFrame(1);
        clock.SetServerOffset(-hours * 3'600'000.0);
        PlayFrame(1);
        EXPECT_EQ(OnTheClock().substr(0, 16), "2024-05-01 12:00") << hours;
        engine::world::Reset();
    }
}

TEST(UnbiasedTime, JourneysAndSummerTimeDontMoveTheServersClock) {
    StartAt({2024, 3, 31, 0, 59}, 1);
    for (const int hoursEast : {2, -8, 13, 1}) {
        engine::clock::Drive(engine::clock::UtcTicks(), hoursEast * 3600 * Second);
        PlayFrame(60);
        PlayFrame(0);
        const auto server = UnbiasedTime::GetServerTime().Ticks;
        EXPECT_LE(std::abs(server - engine::clock::UtcTicks()), Second) << hoursEast;
        EXPECT_EQ(UnbiasedTime::GetNetworkTime() - UnbiasedTime::GetServerTime(), 3600 * Second) << hoursEast;
    }
}

/// All stamps of its save are from there: elsewhere they would lie in the future, or long ago.
TEST(UnbiasedTime, AFarmKeepsTheZoneThatItWasBegunIn) {
    const DateTime noon(2024, 10, 26, 12);
    StartAt(noon, 2);
    FileBasedPrefs::SetString("inventorySave", "{}", false);
    FileBasedPrefs::ManualySave();
    const std::string farm = FileBasedPrefs::GetFileToString();
    const auto home = engine::app::HomeFolder();
    for (const int hoursEast : {1, -8, 13}) {
        engine::world::Reset();
        engine::app::SetHomeFolder(home);
        StartAt(noon, hoursEast);
        EXPECT_EQ(OnTheClock(), "2024-10-26 14:00:00") << hoursEast;
    }
    FileBasedPrefs::CreateNewFile();
    EXPECT_EQ(OnTheClock(), "2024-10-27 01:00:00") << "a new one begins here";
    FileBasedPrefs::Install(*FileBasedPrefs::GetFileFromString(farm));  // from the player's other phone
    EXPECT_EQ(OnTheClock(), "2024-10-26 14:00:00");
    PlayFrame(1);
    EXPECT_EQ(OnTheClock(), "2024-10-26 14:00:01");
}

TEST(UnbiasedTime, AFarmWithoutAZoneTakesThatOfThePhone) {
    FileBasedPrefs::SetString("TimeZone", "Berlin", false);
    StartAt({2024, 5, 1, 12}, 2);
    EXPECT_EQ(OnTheClock(), "2024-05-01 14:00:00");
    for (const int nonsense : {1'000'000'000, -86'400, std::numeric_limits<int>::min()}) {
        FileBasedPrefs::SetInt("TimeZone", nonsense);
        PlayFrame(0);
        EXPECT_EQ(OnTheClock(), "2024-05-01 14:00:00") << nonsense;
    }
}

TEST(UnbiasedTime, TheServersClockIsAdded) {
    auto& clock = StartAt({2024, 5, 1, 12}, 2);
    clock.SetServerOffset(5000);
    PlayFrame(0);
    EXPECT_EQ(OnTheClock(), "2024-05-01 14:00:05");
    EXPECT_EQ(UnbiasedTime::GetServerTime().ToText(), "2024-05-01 12:00:05");
    EXPECT_TRUE(UnbiasedTime::HasServerTime());
    clock.SetServerOffset(-3'600'000);  // an hour is no jump of the device's clock
    PlayFrame(0);
    EXPECT_EQ(OnTheClock(), "2024-05-01 13:00:00");
    EXPECT_EQ(clock.localTimeOffsetTicks, 0);
    for (const double lie : {1e300, -1e300, double(INT64_MAX) / 10'000}) {
        clock.SetServerOffset(lie);
        PlayFrame(1);
        EXPECT_EQ(std::abs(UnbiasedTime::GetServerTime().Year() - 2024), 100) << lie;
    }
}

TEST(UnbiasedTime, DaysAndWeeksBeginAtThree) {
    struct Case {
        DateTime now;
        const char *day, *nextDay, *week;
    };
    const Case cases[] = {
        {{2024, 5, 1, 2, 59}, "2024-05-01 03:00:00", "2024-05-02 03:00:00", "2024-05-06 03:00:00"},  // Wednesday
        {{2024, 5, 1, 3}, "2024-05-01 03:00:00", "2024-05-02 03:00:00", "2024-05-06 03:00:00"},
        {{2024, 5, 1, 3, 0, 1}, "2024-05-02 03:00:00", "2024-05-02 03:00:00", "2024-05-06 03:00:00"},
        {{2024, 5, 5, 23}, "2024-05-06 03:00:00", "2024-05-06 03:00:00", "2024-05-06 03:00:00"},  // Sunday
        {{2024, 5, 6, 1}, "2024-05-06 03:00:00", "2024-05-07 03:00:00", "2024-05-13 03:00:00"},   // Monday
    };
    for (const auto& [now, day, nextDay, week] : cases) {
        engine::clock::Drive(now.Ticks);
        EXPECT_EQ(UnbiasedTime::GetLocalResetTime(false).ToText(), day);
        EXPECT_EQ(UnbiasedTime::GetLocalResetTime(true).ToText(), nextDay);
        EXPECT_EQ(UnbiasedTime::GetLocalResetWeeklyTime().ToText(), week);
    }
}

TEST(UnbiasedTime, TheLeagueRunsForThreeDays) {
    for (const auto& [now, end] : {std::pair{DateTime(2023, 7, 10, 17, 59), "2023-07-10 18:00:00"},
                                   std::pair{DateTime(2023, 7, 10, 18), "2023-07-13 18:00:00"}}) {
        engine::clock::Drive(now.Ticks);
        EXPECT_EQ(UnbiasedTime::GetNextHighscoreTime().ToText(), end);
    }
    EXPECT_EQ(UnbiasedTime::GetIntervallCounter(UnbiasedTime::GetServerTime().AddDays(-5.9)), 1);
    EXPECT_EQ(UnbiasedTime::GetIntervallCounter(UnbiasedTime::GetServerTime().AddDays(-6)), 2);
    EXPECT_EQ(UnbiasedTime::GetServerResetTime(1, false).ToText(), "2023-07-11 12:00:00");
    EXPECT_EQ(UnbiasedTime::SwapEndianness(0x1122334455667788), 0x88776655u);
}
