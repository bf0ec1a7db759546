/*
 * Declares the counters for breeding outcomes and the component that owns them; others can read
 * them through History but change them only through its methods.
 */
#pragma once

#include <map>

#include "engine/scene/component.h"

namespace tundrel {

class Alpaca;

enum class RNGCategory : int { Shearing, Trading, PrestigeTrend, EcoTrend, FunTrend };

/// How much each outcome is due; never below 0.
struct RNGHistory {
    // Every category needs an entry from the start, because ApplyState changes existing ones and
    // adds none.
    std::map<RNGCategory, int> RNGState{{RNGCategory::Shearing, 0},
                                        {RNGCategory::Trading, 0},
                                        {RNGCategory::PrestigeTrend, 0},
                                        {RNGCategory::EcoTrend, 0},
                                        {RNGCategory::FunTrend, 0}};
    void ApplyState(RNGCategory category, int changeValue);
};

/// Keeps count of what breedings promised and gave.
class RNGCorrection : public engine::Component {
public:
    // Brings back all five entries at 0, not an empty map.
    void init() { m_rngHistory = {}; }
    void PreEvaluateRNG(const Alpaca& parentA, const Alpaca& parentB);
    void PostRegisterResult(RNGCategory result);
    const RNGHistory& History() const { return m_rngHistory; }

private:
    RNGHistory m_rngHistory;
};

}  // namespace tundrel
