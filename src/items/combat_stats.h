#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "data/combat_stat.h"
#include "engine/base/shared.h"

namespace tundrel {

class Item;

/// Merges stats by kind and works out what they are worth. The trading power ranks items everywhere in the game.
class CombatStatContainer {
public:
    std::vector<CombatStat> combatStats;  // one entry per kind, in the order in which they came

    void AddCombatStat(const CombatStat& stat);
    void AddCombatStat(const std::vector<CombatStat>& stats);
    float getTradingPowerEstimate(uint controllerLevel) const;
    std::string ToString() const;

    static int GetTradingPowerEstimateRounded(const std::vector<CombatStat>& stats, uint controllerLevel);
    static CombatStatContainer GetTradingStats(const std::vector<engine::Shared<Item>>& items);
    static std::vector<CombatStat> GetSortedCombatStats(const std::vector<CombatStat>& stats);
    static StatCategory GetStatCategory(StatType type);
    static int GetTrendDmg(CustomerTrend trend, const std::vector<CombatStat>& stats);
    static int GetSpecificTypeDamage(int dmgValue, StatType dmgType, StatType customerBonusType);

    // What one stat does in a match, at the level of whoever trades
    static float GetCritPercentage(int value, uint level);
    static float GetCritBonusPercentage(int value, uint level);
    static float GetAttackSpeedIntervall(float value, uint level);
    static float GetAttractionBonusPercentage(int value, uint level);

    /// The span of a trend stat; the upper end is never drawn.
    static std::pair<int, int> GetTrendValue(uint objectLevel, Rarity rarity);

    /// Rolls the stats of a new item from its gear score, unless its type presets them.
    static std::vector<CombatStat> getCombatStatsByGearScore(
        bool hasTertiaryStat, Rarity rarity, std::pair<int, int> statDistributionPercentage,
        std::pair<int, int> maxStatTypeDistribution, int pointsToDistribute, int baseAttraction, int prestigeAttraction,
        int consciousAttraction, int entertainmentAttraction, int attractionSpeed, int critChance, int critBonus,
        int attractionBonus, uint tradingSkill, bool forceUsingAllPossiblePrimaryStats, bool forceTrend);

    static constexpr float C_attackSpeedBaseIntervall = 2.0f;
    static constexpr float SAMPLE_TIME = 10.0f;
    static constexpr float C_DiminishingMultiplyerConst_Crit = 0.15f;
    static constexpr float C_DiminishingMultiplyerConst_Speed = 0.17f;
    static constexpr float C_DiminishingMultiplyerConst_AttractionBonus = 0.25f;
    static constexpr float C_diminishingConst_Crit = 1.0f;
    static constexpr float C_diminishingConst_Speed = 0.0f;
    static constexpr float C_diminishingPowerConst = 0.985f;
    static constexpr float C_diminishingPowerConst_Crit = 0.983f;
    static constexpr float C_diminishingPowerConst_AttractionBonus = 0.983f;
    static constexpr float C_critDmgBonusBase = 1.5f;
    static constexpr float C_critDmgBonusFactor = 350.0f;
    static constexpr float C_diminishingCritBonus = 0.0099f;
    static constexpr float C_critChanceCorrectionFactor = 1.0f;
    static constexpr float C_BaseModifier = 1.0f;
    static constexpr float C_MIN_MAX_DMG_FLUCTUATION = 0.1f;
    static constexpr float PRIMARY_STAT_GEARSCORE_VALUE = 1.0f;
    static constexpr float SECONDARY_STAT_GEARSCORE_VALUE = 2.0f;
    static constexpr float TERTIARY_STAT_GEARSCORE_REDUCTION_FACTOR = 0.8f;
};

/// How a roll splits its points: shares by number of stats, and numbers of stats by rarity.
struct StatDistributionHelper {
    static const std::map<int, std::vector<std::vector<float>>> StatCount_DistributionTable;
    static const std::map<Rarity, std::vector<std::pair<int, int>>> RarityStat_DistributionTable;  // primary, secondary
};

}  // namespace tundrel
