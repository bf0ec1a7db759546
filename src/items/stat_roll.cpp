/*
 * Rolls the combat stats of an item from its points, rarity and trading skill. Stat types are
 * first sorted into primary, secondary and trend lists; the points are then divided between the
 * first two, and each part is spread by a random percentage split. A trend may follow, with a
 * value of its own outside the points. Fixed values in the arguments skip the whole roll. Lists
 * shrink as types are drawn, so no type comes up twice within one list.
 */
#include <algorithm>
#include <cmath>

#include "core/lessons.h"
#include "data/item_lookups.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "items/combat_stats.h"

namespace tundrel {

// The key is the number of stats; each row has that many shares, in percent, adding up to 100.
const std::map<int, std::vector<std::vector<float>>> StatDistributionHelper::StatCount_DistributionTable{
    {1, {{100}}},
    {2, {{50, 50}, {60, 40}, {70, 30}}},
    {3,
     {{100.0f / 3, 100.0f / 3, 100.0f / 3},
      {70, 20, 10},
      {60, 20, 20},
      {40, 40, 20},
      {60, 30, 10},
      {50, 40, 10},
      {40, 30, 30}}},
    {4,
     {{25, 25, 25, 25},
      {70, 10, 10, 10},
      {60, 15, 15, 10},
      {40, 40, 10, 10},
      {30, 30, 30, 10},
      {50, 30, 10, 10},
      {40, 20, 20, 20},
      {40, 30, 20, 10},
      {60, 20, 10, 10}}}};

// Each pair is the number of primary, then of secondary stats. Neither goes above 4, the largest
// key of the split table.
const std::map<Rarity, std::vector<std::pair<int, int>>> StatDistributionHelper::RarityStat_DistributionTable{
    {Rarity::common, {{1, 1}}},
    {Rarity::uncommon, {{1, 2}, {2, 1}}},
    {Rarity::rare, {{1, 2}, {2, 1}, {2, 2}}},
    {Rarity::epic, {{2, 2}, {2, 3}, {3, 2}}},
    {Rarity::legendary, {{2, 2}, {2, 3}, {3, 2}, {4, 1}, {2, 4}, {4, 2}, {3, 3}}},
    {Rarity::unique, {{2, 2}, {2, 3}, {3, 2}, {4, 1}, {2, 4}, {4, 2}, {3, 3}}}};

namespace {

StatType TakeOne(std::vector<StatType>& from) {
    // The list must not be empty. Range leaves out its upper end, so the result is a valid index.
    const int at = engine::random::Range(0, int(from.size()));
    const StatType taken = from[at];
    from.erase(from.begin() + at);
    return taken;
}

std::vector<float> DrawSplit(int count) {
    const auto splits = StatDistributionHelper::StatCount_DistributionTable.find(count);
    // A count without splits, such as 0, gives an empty split, from which Distribute makes no
    // stats.
    return splits == StatDistributionHelper::StatCount_DistributionTable.end() ? std::vector<float>{}
                                                                               : *engine::random::Pick(splits->second);
}

/// Gives each pick its share of the points; what rounding lost goes to the first, what it gave too much is taken from
/// the last ones, as long as each keeps a point.
std::vector<CombatStat> Distribute(std::vector<StatType> candidates, const std::vector<float>& split, int points,
                                   int (*round)(float share, int points)) {
    std::vector<CombatStat> stats;
    for (const float share : split) {
        const StatType type = TakeOne(candidates);
        // A share that rounds to 0 adds no stat, though its type is used up.
        if (const int value = round(share, points)) stats.push_back({type, value});
    }
    int rest = points;
    for (const auto& stat : stats) rest -= stat.Value;
    // 10 points in three equal shares round down to 3, 3, 3; the missing point makes it 4, 3, 3.
    if (!stats.empty() && rest > 0) stats.front().Value += rest;
    // 3 points split 50 to 50 round to 2 and 2; the last gives one back, leaving 2 and 1.
    for (auto stat = stats.rbegin(); stat != stats.rend() && rest < 0; ++stat) {
        const int taken = std::min(-rest, stat->Value - 1);
        stat->Value -= taken;
        rest += taken;
    }
    return stats;
}

}  // namespace

std::vector<CombatStat> CombatStatContainer::getCombatStatsByGearScore(
    bool hasTertiaryStat, Rarity rarity, std::pair<int, int> statDistributionPercentage,
    std::pair<int, int> maxStatTypeDistribution, int pointsToDistribute, int baseAttraction, int prestigeAttraction,
    int consciousAttraction, int entertainmentAttraction, int attractionSpeed, int critChance, int critBonus,
    int attractionBonus, uint tradingSkill, bool forceUsingAllPossiblePrimaryStats, bool forceTrend) {
    std::vector<CombatStat> preset{{StatType::BaseAttraction, baseAttraction},
                                   {StatType::PrestigeAttraction, prestigeAttraction},
                                   {StatType::EntertainmentAttraction, entertainmentAttraction},
                                   {StatType::ConsciousAttraction, consciousAttraction},
                                   {StatType::AttractionSpeed, attractionSpeed},
                                   {StatType::CriticalAttractionChance, critChance},
                                   {StatType::CriticalAttractionBonus, critBonus},
                                   {StatType::AttractionBonus, attractionBonus}};
    // -1 in the template: this kind of item never has the stat
    std::vector<StatType> primary, secondary, trends;
    for (const auto& [type, value] : preset) {
        // Only types given as 0 are open to the draw.
        if (value != 0) continue;
        const StatCategory category = GetStatCategory(type);
        (category == StatCategory::Primary     ? primary
         : category == StatCategory::Secondary ? secondary
                                               : trends)
            .push_back(type);
    }
    std::erase_if(preset, [](const CombatStat& stat) { return stat.Value <= 0; });
    // One positive value is enough to end here: only the given values are returned, and rarity and
    // points play no part.
    if (!preset.empty()) return preset;

    // (0, 0) means no limit. In any other pair a 0 does count: (0, 2) removes all primary types
    // and keeps at most two secondary ones.
    if (maxStatTypeDistribution != std::pair(0, 0)) {
        while (int(primary.size()) > maxStatTypeDistribution.first) TakeOne(primary);
        while (int(secondary.size()) > maxStatTypeDistribution.second) TakeOne(secondary);
    }

    const int budget = hasTertiaryStat
                           ? engine::ToInt(float(pointsToDistribute) * TERTIARY_STAT_GEARSCORE_REDUCTION_FACTOR)
                           : pointsToDistribute;
    const float primaryShare = float(statDistributionPercentage.first) / 100 * float(budget);
    const int primaryPoints = engine::ToInt(primaryShare * PRIMARY_STAT_GEARSCORE_VALUE);
    // The fraction of the primary share is passed on: a budget of 25 at 50 to 50 gives 12.5 each,
    // so the secondary share becomes 13.
    const float secondaryShare =
        float(statDistributionPercentage.second) / 100 * float(budget) + (primaryShare - std::trunc(primaryShare));
    const int secondaryPoints = engine::ToInt(secondaryShare) * int(SECONDARY_STAT_GEARSCORE_VALUE);

    // The pair is copied, so lowering the counts below leaves the table as it is.
    auto [primaryCount, secondaryCount] =
        *engine::random::Pick(StatDistributionHelper::RarityStat_DistributionTable.at(rarity));
    // No more stats than points, so that each can hold at least one, and no more than there are
    // types left.
    primaryCount = std::min({primaryCount, primaryPoints, int(primary.size())});
    secondaryCount = std::min({secondaryCount, secondaryPoints, int(secondary.size())});
    // Comes after the limits, so neither rarity nor points lower the forced count.
    if (forceUsingAllPossiblePrimaryStats) primaryCount = int(primary.size());

    const auto primarySplit = DrawSplit(primaryCount), secondarySplit = DrawSplit(secondaryCount);
    // Primary shares round down, so Distribute only has points to add, and they go to the first
    // stat.
    auto stats = Distribute(primary, primarySplit, primaryPoints, [](float share, int points) {
        return engine::ToInt(std::floor(share / 100 * float(points)));
    });
    for (const auto& stat : Distribute(secondary, secondarySplit, secondaryPoints, [](float share, int points) {
             // Rounding to the nearest can exceed the points here, which is when Distribute takes
             // some back.
             return engine::ToInt(engine::RoundEven(double(share) / 100 * points));
         }))
        stats.push_back(stat);

    const int draw = engine::random::RangeInclusive(0, 100);
    const bool hasTrend = IsTaught() || forceTrend || rarity == Rarity::unique ||
                          draw < ItemLookups::GetTrendInfo(tradingSkill).Percentage;
    // With a Percentage of 30 and nothing forcing a trend, draws of 0 to 29 go on and the others
    // stop here.
    if (!hasTrend) return stats;
    const auto [least, end] = GetTrendValue(tradingSkill, rarity);
    const int value = engine::random::Range(least, end);
    // When no trend type is open, Pick gives null and the item goes without one.
    if (const auto* type = engine::random::Pick(trends)) stats.push_back({*type, value});
    return stats;
}

}  // namespace tundrel
