#pragma once

#include "core/date_time.h"
#include "engine/scene/component.h"

namespace tundrel {

/// The game's one clock: device time, corrected by the server's clock once it is known and by every jump that the
/// device's clock makes while the game runs. All timers read it, and saved stamps are its ticks.
class UnbiasedTime : public engine::Component {
public:
    static constexpr int SECS_PER_WEEK = 630000;
    static constexpr int SECS_PER_ONEANDHALF_DAY = 129600;

    /// Game time on the calendar of the place where the farm was begun, the same for everybody within one frame.
    /// Without a clock: device time.
    static DateTime GetNetworkTime(bool forceUpdate = false);
    static DateTime GetServerTime();  ///< on the server's calendar (UTC)
    static bool HasServerTime();

    static DateTime GetLocalResetTime(bool setAllwaysOnNextDay);  ///< the next 03:00
    static DateTime GetLocalResetWeeklyTime();                    ///< 03:00 on the next Monday after today
    static DateTime GetServerResetTime(int daysToReset, bool setAllwaysOnNextDay);  ///< 12:00 on the server's calendar
    static DateTime GetNextHighscoreTime();             ///< the end of the league's three-day period
    static int GetIntervallCounter(DateTime lastDate);  ///< whole three-day periods since then
    static std::uint32_t SwapEndianness(std::uint64_t x);

    void UpdateTime();
    /// The server's clock against the device's, in milliseconds; arrives once in a run.
    void SetServerOffset(double milliseconds);
    void OnAppPause(bool pause) {}

    DateTime m_currentDateTime;
    DateTime m_serverTimeDateTime;
    std::int64_t serverTimeOffsetTicks = 0;
    bool HasFetchedServerOffset = false;
    std::int64_t localTimeOffsetTicks = 0;
    float startupTime = 0;
    std::int64_t startupTick = 0;  ///< the first frame, on the server's calendar: another farm may come from elsewhere

private:
    void Created() override;
    void Started() override;
    void Resumed() override;
    void Frame() override;
    void CancelJumps();

    static inline engine::Ref<UnbiasedTime> s_clock;
};

inline std::int64_t Now() { return UnbiasedTime::GetNetworkTime().Ticks; }  ///< as saved stamps have it

}  // namespace tundrel
