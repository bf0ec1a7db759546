#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/json.h"

namespace tundrel {

/// How the bus rush goes this week; stored under "EMSK".
struct EndlessSave {
    static constexpr const char* SaveKey = "EMSK";

    int HighestWave = 0;                    // most buses in one run, ever
    std::vector<int> weeklyclaimedRewards;  // ids, in the order in which they were taken
    int weeklyWaveCount = 0;                // buses of all runs of this week
    std::int64_t WeeklyEndingTime = 0;      // ticks of the game's clock

    void CountRun(int buses);
    /// Another one begins when this one is over, or when the clock was set back. False: it goes on.
    bool BeginWeekIfDue();
    int SecondsLeft() const;
    bool IsClaimed(int reward) const;
};
BOOST_DESCRIBE_STRUCT(EndlessSave, (), (HighestWave, weeklyclaimedRewards, weeklyWaveCount, WeeklyEndingTime))

}  // namespace tundrel
