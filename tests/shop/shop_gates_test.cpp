#include "shop/shop_gates.h"

#include <gtest/gtest.h>

#include "core/file_based_prefs.h"
#include "core/unbiased_time.h"
#include "game.h"
#include "online/backend/records.h"

using namespace tundrel;

namespace {

const DateTime Noon(2027, 3, 4, 12);
constexpr std::int64_t Hour = 3600 * DateTime::PerSecond;

TimeGateEvent Event(DateTime start, int hours) {
    return {.EventKey = "Party", .StartTick = start.Ticks, .EndTick = start.Ticks + hours * Hour};
}

}  // namespace

TEST(ShopGates, WhatWasUsedTodayIsThereAgainAtThree) {
    PremiumShopSave gates;
    gates.ResetTimeGated(DateTime(2027, 3, 5, 3));
    gates.AddActivated("Food");
    EXPECT_TRUE(gates.CheckAllreadyPressed("Food"));
    EXPECT_FALSE(gates.CheckAllreadyPressed("Wood"));

    struct Case {
        DateTime now;
        bool isOver;
    };
    const Case cases[] = {{Noon, false},
                          {DateTime(2027, 3, 5, 2, 59, 59), false},
                          {DateTime(2027, 3, 5, 3, 0, 1), true},
                          {DateTime(2028, 3, 5), true},        // a year ahead
                          {DateTime(2027, 3, 3, 12), true},    // the clock was two days ahead when it was used
                          {DateTime(2027, 3, 3, 16), false}};  // a journey to another time zone
    for (const auto& [now, isOver] : cases) EXPECT_EQ(gates.IsDayOver(now), isOver) << now.ToText();

    gates.ResetTimeGated(DateTime(2027, 3, 6, 3));
    EXPECT_FALSE(gates.CheckAllreadyPressed("Food"));
}

TEST(ShopGates, AnEventOpensItsButtonsOnceEachTimeItComes) {
    PremiumShopSave gates;
    gates.UpdateTimeGateEvent(Event(Noon.AddDays(-2), 3), Noon);
    EXPECT_EQ(gates.TimeGateEvent.size(), 0) << "it is over";

    const auto today = Event(Noon, 3);
    gates.UpdateTimeGateEvent(today, Noon);
    EXPECT_FALSE(gates.IsAvailable("Party", Noon.AddSeconds(-60)));
    EXPECT_TRUE(gates.IsAvailable("Party", Noon.AddSeconds(60)));
    EXPECT_FALSE(gates.IsAvailable("Party", DateTime(today.EndTick)));
    EXPECT_FALSE(gates.IsAvailable("Another", Noon.AddSeconds(60)));

    gates.PurchaseGatedEvent("Party");
    gates.UpdateTimeGateEvent(today, Noon);  // at the next start it is announced again
    EXPECT_FALSE(gates.IsAvailable("Party", Noon.AddSeconds(60)));
    gates.UpdateTimeGateEvent(Event(Noon.AddDays(7), 3), Noon);
    EXPECT_TRUE(gates.IsAvailable("Party", Noon.AddDays(7).AddSeconds(60)));
    EXPECT_EQ(gates.TimeGateEvent.size(), 1);

    EXPECT_FALSE(gates.HasEnded(Noon.AddDays(7)));
    gates.RemoveEnded(Noon.AddDays(8));
    EXPECT_EQ(gates.GetEndTick("Party"), 0);
}

TEST(ShopGates, WhatIsAnnouncedBadlyIsLeftOut) {
    Game game;
    const DateTime now = UnbiasedTime::GetNetworkTime();
    const FireConfigPremiumEvent good{"Party", now.Year(), now.Month(), now.Day(), now.Hour(), 2.5f};
    std::vector<FireConfigPremiumEvent> announced(8, good);
    announced[0].EventName = "";
    announced[1].Month = 13;
    announced[2].Day = 0;
    announced[3].Hour = 24;
    announced[4].Year = -2'000'000'000;
    announced[5].DurationHours = std::nanf("");
    announced[6].DurationHours = -1;
    for (int i = 0; i < 7; ++i) PremiumShopSave::AddRemoteEvent(announced[std::size_t(i)]);
    EXPECT_FALSE(FileBasedPrefs::HasKey(PremiumShopSave::PREMIUMSHOP_KEY));

    PremiumShopSave::AddRemoteEvent(announced[7]);
    game.Restart();
    const auto gates = PremiumShopSave::Load();
    ASSERT_EQ(gates.TimeGateEvent.size(), 1);
    EXPECT_EQ(gates.TimeGateEvent[0].EndTick - gates.TimeGateEvent[0].StartTick, 5 * Hour / 2);
}
