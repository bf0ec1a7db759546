/*
 * Adds up the buses of endless runs week by week; BeginWeekIfDue clears the weekly values once the
 * week's end has passed or lies more than a week ahead, while HighestWave stays.
 */
#include "trading/data/endless_save.h"

#include <algorithm>

#include "core/unbiased_time.h"
#include "engine/base/log.h"

namespace tundrel {

void EndlessSave::CountRun(int buses) {
    weeklyWaveCount += buses;
    HighestWave = std::max(HighestWave, buses);
}

int EndlessSave::SecondsLeft() const {
    constexpr std::int64_t TicksPerSecond = 10'000'000;
    const auto left = (WeeklyEndingTime - UnbiasedTime::GetNetworkTime().Ticks) / TicksPerSecond;
    // Cut to size before it becomes an int. One second above a week is kept so that BeginWeekIfDue
    // can still tell a week that is too long.
    return int(std::clamp<std::int64_t>(left, -1, UnbiasedTime::SECS_PER_WEEK + 1));
}

bool EndlessSave::BeginWeekIfDue() {
    const bool isOver = UnbiasedTime::GetNetworkTime().Ticks >= WeeklyEndingTime;
    const bool isTooLong = SecondsLeft() > UnbiasedTime::SECS_PER_WEEK;
    if (isTooLong) engine::log::Error("played with time");
    if (!isOver && !isTooLong) return false;
    WeeklyEndingTime = UnbiasedTime::GetLocalResetWeeklyTime().Ticks;
    weeklyclaimedRewards.clear();
    weeklyWaveCount = 0;
    return true;
}

bool EndlessSave::IsClaimed(int reward) const { return std::ranges::count(weeklyclaimedRewards, reward) > 0; }

}  // namespace tundrel
