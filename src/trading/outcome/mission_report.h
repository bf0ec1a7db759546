#pragma once

#include <vector>

#include "core/report.h"

namespace tundrel {

class TradingSequence;

/// How both sides of a mission compare, as the makers want to know it before and after a match.
struct MissionReport {
    explicit MissionReport(const TradingSequence& mission);

    float power = 0, trend = 0, optimalPower = 0;  // ours to the rival's; the last one with the best gear there is

    using Parameters = std::vector<ParameterElement>;
    Parameters Ratios() const;
};

}  // namespace tundrel
