#pragma once

#include <algorithm>
#include <iterator>

#include "data/enums.h"

namespace tundrel {

/// What guests may like.
struct Trend {
    CustomerTrend kind;
    const char* name;          ///< among the texts
    const char *icon, *skill;  ///< pictures: of the wish, and of whoever can fulfil it
    StatType stat;             ///< that does it

    static const Trend& Of(CustomerTrend kind);
    static const Trend& Of(StatType stat);  ///< the first one for what no guest asks for
};

/// In the order of CustomerTrend.
inline constexpr Trend Trends[] = {
    {CustomerTrend::NoSpecial, "NoSpecial", "", "", StatType::None},
    {CustomerTrend::Entertainment, "Entertainment", "stat-EntertainmentAttraction", "skill-Entertainment",
     StatType::EntertainmentAttraction},
    {CustomerTrend::Prestige, "Prestige", "stat-PrestigeAttraction", "skill-Prestige", StatType::PrestigeAttraction},
    {CustomerTrend::Conscious, "Conscious", "stat-ConsciousAttraction", "skill-Green", StatType::ConsciousAttraction},
    {CustomerTrend::Boss, "Boss", "gift-boss", "", StatType::None},
};

inline const Trend& Trend::Of(CustomerTrend kind) { return Trends[int(kind)]; }
inline const Trend& Trend::Of(StatType stat) {
    const auto* found = std::ranges::find(Trends, stat, &Trend::stat);
    return found == std::end(Trends) ? Trends[0] : *found;
}

}  // namespace tundrel
