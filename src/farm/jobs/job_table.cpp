#include "farm/jobs/job_table.h"

#include <algorithm>

#include "core/date_time.h"
#include "core/unbiased_time.h"

namespace tundrel {

std::int64_t TimeCallLockProcess::EndTicks() const { return ST + (std::int64_t(MS) - TI) * DateTime::PerSecond; }

bool TimeCallLockProcess::IsReady() const {
    return EndTicks() - UnbiasedTime::GetNetworkTime().Ticks < DateTime::PerSecond;
}

void TimeCallLockProcess::Follow(const TimeCallLockProcess& before) {
    ST = before.ST + before.MS * DateTime::PerSecond;
    ED2 = 0;
    REA = false;
}

void TimeCallLockProcess::CountUp(uint most) {
    const auto perUnit = std::max<std::int64_t>(1, EndTicks() - ST);
    const auto grown = (UnbiasedTime::GetNetworkTime().Ticks + DateTime::PerSecond - 1 - ST) / perUnit;
    const auto units = std::clamp<std::int64_t>(grown, 0, most - std::min(ED, most));
    ST += units * perUnit;
    ED += uint(units);
    REA = true;
}

void TimeCallLockProcess::Finish() {
    ST = UnbiasedTime::GetNetworkTime().Ticks;
    MS = TI = 0;
    ED2 = 0;
    REA = false;
}

}  // namespace tundrel
