/*
 * Counts how much each breeding outcome is due. PreEvaluateRNG raises the counts by what the
 * parents have in common, and PostRegisterResult lowers the one that came out and raises the
 * others.
 */
#include "items/rng_correction.h"

#include <algorithm>

#include "items/kinds/alpaca.h"

namespace tundrel {

namespace {

bool Has(const Alpaca& alpaca, StatType type) {
    return std::ranges::find(alpaca.CombatStats(), type, &CombatStat::Key) != alpaca.CombatStats().end();
}

int Wool(const Alpaca& alpaca) { return alpaca.SkillLevel().Making(ResourceType::Wool); }

}  // namespace

void RNGHistory::ApplyState(RNGCategory category, int changeValue) {
    const auto state = RNGState.find(category);
    // A drop below zero ends at 0: 4 with a change of -10 becomes 0. Categories missing from the
    // map are ignored.
    if (state != RNGState.end()) state->second = std::max(0, state->second + changeValue);
}

void RNGCorrection::PreEvaluateRNG(const Alpaca& parentA, const Alpaca& parentB) {
    using enum RNGCategory;
    constexpr std::pair<StatType, RNGCategory> trends[] = {{StatType::ConsciousAttraction, EcoTrend},
                                                           {StatType::EntertainmentAttraction, FunTrend},
                                                           {StatType::PrestigeAttraction, PrestigeTrend}};
    bool hasTrendA = false, hasTrendB = false;
    for (const auto& [stat, category] : trends) {
        const bool a = Has(parentA, stat), b = Has(parentB, stat);
        if (a && b) m_rngHistory.ApplyState(category, 3);
        hasTrendA |= a;
        hasTrendB |= b;
    }
    // Trends needn't match for this. Two parents with the fun trend give it 3 + 1 = 4 and the
    // other two 1 each; fun with eco gives 1 to all three.
    if (hasTrendA && hasTrendB)
        for (const auto category : {PrestigeTrend, FunTrend, EcoTrend}) m_rngHistory.ApplyState(category, 1);

    const int combat = parentA.SkillLevel().CombatLevel + parentB.SkillLevel().CombatLevel;
    const int all = combat + Wool(parentA) + Wool(parentB);
    // Whole-number division: combat 5 and wool 0 give 5 / 5 = 1, a trader, but wool 1 gives 5 / 6
    // = 0.
    const bool isTrader = all != 0 && combat / all >= 1;
    m_rngHistory.ApplyState(isTrader ? Trading : Shearing, isTrader ? 2 : 1);
}

void RNGCorrection::PostRegisterResult(RNGCategory result) {
    for (const auto& [category, count] : std::map(m_rngHistory.RNGState))
        m_rngHistory.ApplyState(category, category == result ? -10 : 1);
}

}  // namespace tundrel
