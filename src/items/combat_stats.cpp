#include "items/combat_stats.h"

#include <algorithm>
#include <cmath>

#include "data/item_lookups.h"
#include "data/trends.h"
#include "engine/base/numbers.h"
#include "game/game_data_manager.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "trading/trading.h"

namespace tundrel {

/// Skill counts for less against higher levels.
static float Decay(float base, uint level) { return std::pow(base, float(level)); }

void CombatStatContainer::AddCombatStat(const CombatStat& stat) {
    const auto known = std::ranges::find(combatStats, stat.Key, &CombatStat::Key);
    if (known == combatStats.end())
        combatStats.push_back(stat);
    else
        known->Value += stat.Value;
}

void CombatStatContainer::AddCombatStat(const std::vector<CombatStat>& stats) {
    for (const auto& stat : stats) AddCombatStat(stat);
}

float CombatStatContainer::getTradingPowerEstimate(uint controllerLevel) const {
    float base = 0, interval = C_attackSpeedBaseIntervall, critChance = 0.01f, critBonus = C_critDmgBonusBase;
    float attractionBonus = 0, coolness = 0;
    for (const auto& [key, value] : combatStats) {
        switch (key) {
            case StatType::BaseAttraction:
                base = float(value);
                break;
            case StatType::CriticalAttractionChance:
                critChance = GetCritPercentage(value, controllerLevel);
                break;
            case StatType::AttractionSpeed:
                interval = GetAttackSpeedIntervall(float(value), controllerLevel);
                break;
            case StatType::CriticalAttractionBonus:
                critBonus = GetCritBonusPercentage(value, controllerLevel);
                break;
            case StatType::AttractionBonus:
                attractionBonus = GetAttractionBonusPercentage(value, controllerLevel);
                break;
            case StatType::Coolness:
                coolness = float(value);
                break;
            default:
                break;
        }
    }
    const float attraction = 1 / interval * SAMPLE_TIME * base;
    return coolness * 5 + (attractionBonus * attraction + (attraction + critBonus * (critChance * attraction)));
}

std::string CombatStatContainer::ToString() const {
    std::string text;
    for (const StatType type :
         {StatType::BaseAttraction, StatType::AttractionSpeed, StatType::CriticalAttractionChance,
          StatType::CriticalAttractionBonus, StatType::AttractionBonus, StatType::EntertainmentAttraction,
          StatType::ConsciousAttraction, StatType::PrestigeAttraction, StatType::Coolness}) {
        const auto stat = std::ranges::find(combatStats, type, &CombatStat::Key);
        text += std::to_string(stat == combatStats.end() ? 0 : stat->Value) + Item::sep;
    }
    return text;
}

int CombatStatContainer::GetTradingPowerEstimateRounded(const std::vector<CombatStat>& stats, uint controllerLevel) {
    CombatStatContainer merged;
    merged.AddCombatStat(stats);
    return engine::ToInt(merged.getTradingPowerEstimate(controllerLevel));
}

CombatStatContainer CombatStatContainer::GetTradingStats(const std::vector<engine::Shared<Item>>& items) {
    CombatStatContainer sum;
    for (const auto& item : items)
        if (const auto* statable = dynamic_cast<const IStatable*>(item.get()))
            sum.AddCombatStat(statable->CombatStats());
    return sum;
}

std::vector<CombatStat> CombatStatContainer::GetSortedCombatStats(const std::vector<CombatStat>& stats) {
    std::vector<CombatStat> sorted;
    for (const StatType type :
         {StatType::BaseAttraction, StatType::Coolness, StatType::PrestigeAttraction, StatType::EntertainmentAttraction,
          StatType::ConsciousAttraction, StatType::AttractionSpeed, StatType::CriticalAttractionChance,
          StatType::CriticalAttractionBonus, StatType::AttractionBonus})
        std::ranges::copy_if(stats, std::back_inserter(sorted), [&](const auto& stat) { return stat.Key == type; });
    return sorted;
}

StatCategory CombatStatContainer::GetStatCategory(StatType type) {
    switch (type) {
        case StatType::BaseAttraction:
            return StatCategory::Primary;
        case StatType::CriticalAttractionChance:
        case StatType::AttractionSpeed:
        case StatType::CriticalAttractionBonus:
        case StatType::AttractionBonus:
            return StatCategory::Secondary;
        case StatType::EntertainmentAttraction:
        case StatType::PrestigeAttraction:
        case StatType::ConsciousAttraction:
            return StatCategory::Trend;
        default:
            return StatCategory::None;
    }
}

int CombatStatContainer::GetTrendDmg(CustomerTrend trend, const std::vector<CombatStat>& stats) {
    const StatType answer = Trend::Of(trend).stat;
    if (answer == StatType::None) return 0;
    int damage = 0;
    for (const auto& stat : stats)
        if (stat.Key == answer) damage = stat.Value;
    return damage;
}

int CombatStatContainer::GetSpecificTypeDamage(int dmgValue, StatType dmgType, StatType customerBonusType) {
    if (dmgType == StatType::BaseAttraction || dmgType == customerBonusType) return dmgValue;
    const bool isEndless = GameDataManager::Instance && GameDataManager::Instance->TradingType == TradingType::Endless;
    return isEndless && Trading::Instance && customerBonusType == Trading::Instance->BostetTrend ? dmgValue : 0;
}

float CombatStatContainer::GetCritPercentage(int value, uint level) {
    const float percent = Decay(C_diminishingPowerConst_Crit, level) * C_DiminishingMultiplyerConst_Crit * float(value);
    return (percent + C_diminishingConst_Crit) / 100;
}

float CombatStatContainer::GetCritBonusPercentage(int value, uint level) {
    const bool isNew = !GameDataManager::Instance || GameDataManager::Instance->useNewCrit;
    const float bonus = isNew ? Decay(C_diminishingPowerConst, level) * C_diminishingCritBonus * float(value)
                              : float(value) / C_critDmgBonusFactor;
    return bonus + C_critDmgBonusBase;
}

float CombatStatContainer::GetAttackSpeedIntervall(float value, uint level) {
    const float percent = Decay(C_diminishingPowerConst, level) * C_DiminishingMultiplyerConst_Speed * value;
    return C_attackSpeedBaseIntervall / ((percent + C_diminishingConst_Speed) / 100 + 1);
}

float CombatStatContainer::GetAttractionBonusPercentage(int value, uint level) {
    return Decay(C_diminishingPowerConst_AttractionBonus, level) * C_DiminishingMultiplyerConst_AttractionBonus *
           float(value) / 100;
}

std::pair<int, int> CombatStatContainer::GetTrendValue(uint objectLevel, Rarity rarity) {
    const auto& row = ItemLookups::GetTrendInfo(objectLevel);
    switch (rarity) {
        case Rarity::common:
            return {row.CommonMin, row.CommonMax + 1};
        case Rarity::uncommon:
            return {row.UnCommonMin, row.UnCommonMax + 1};
        case Rarity::rare:
            return {row.RareMin, row.RareMax + 1};
        case Rarity::epic:
            return {row.EpicMin, row.EpicMax + 1};
        case Rarity::legendary:
            return {row.LegendaryMin, row.LegendaryMax + 1};
        case Rarity::unique:
            return {row.UniqueMin, row.UniqueMin + 1};
        default:
            return {0, 0};
    }
}

}  // namespace tundrel
