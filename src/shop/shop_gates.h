#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/date_time.h"
#include "engine/data/json.h"

namespace tundrel {

struct FireConfigPremiumEvent;

/// An event of the shop: for a while it opens the buttons that have its key, once.
struct TimeGateEvent {
    std::string EventKey;
    std::int64_t StartTick = 0, EndTick = 0;
    bool IsPurchased = false;
};
BOOST_DESCRIBE_STRUCT(TimeGateEvent, (), (EventKey, StartTick, EndTick, IsPurchased))

/// Some buttons of the shop can be used once a day, others only during an event. This is what the save knows of them;
/// all questions are asked with the time of the game's clock.
struct PremiumShopSave {
    static constexpr const char* PREMIUMSHOP_KEY = "PRESSK";

    std::vector<std::string> DailyGated;  // the keys of today's used buttons
    std::int64_t ResetDailySaveTick = 0;  // when the next day begins
    std::vector<tundrel::TimeGateEvent> TimeGateEvent;

    // Once a day
    bool CheckAllreadyPressed(std::string_view gate) const;
    void AddActivated(const std::string& gate);
    bool IsDayOver(DateTime now) const;  ///< also when the clock was ahead and has been put right
    void ResetTimeGated(DateTime nextDay);

    // Events
    const tundrel::TimeGateEvent* GetTimeGateEvent(std::string_view gate) const;  ///< null without one
    std::int64_t GetEndTick(std::string_view gate) const;                         ///< 0 without one
    bool IsAvailable(std::string_view gate, DateTime now) const;
    void PurchaseGatedEvent(std::string_view gate);
    /// One that comes again is open again; one that is over already is nothing.
    void UpdateTimeGateEvent(const tundrel::TimeGateEvent& event, DateTime now);
    bool HasEnded(DateTime now) const;  ///< one of them
    void RemoveEnded(DateTime now);

    /// What lies in the save. A change is stored at once, and an open shop hears of it: nobody needs the panel for
    /// that.
    static PremiumShopSave Load();
    static void Change(const std::function<void(PremiumShopSave&)>& change);
    /// As the far side announces it. What is no date, or lasts no time, is left out.
    static void AddRemoteEvent(const FireConfigPremiumEvent& announced);
};
BOOST_DESCRIBE_STRUCT(PremiumShopSave, (), (DailyGated, ResetDailySaveTick, TimeGateEvent))

}  // namespace tundrel
