#pragma once

#include "core/date_time.h"

namespace tundrel {

/// The league is played in periods of three days, by the server's calendar.
struct LeagueTime {
    static constexpr int Days = 3;
    static DateTime EndOfPeriod(DateTime serverTime);  ///< of the one that runs then
};

}  // namespace tundrel
