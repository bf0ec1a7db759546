#include <algorithm>
#include <initializer_list>
#include <utility>

#include "data/item_lookups.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"

// What an alpaca can do, and how it grows.
namespace tundrel {

namespace {

constexpr const char* ScoreShares = "Alpaca";

/// Numbers of kinds of stats, primary and secondary, that a rolled alpaca has at most.
std::pair<int, int> MostStatTypes(Rarity rarity) {
    switch (rarity) {
        case Rarity::common:
            return {1, 1};
        case Rarity::uncommon:
            return {1, 2};
        case Rarity::rare:
            return {2, 2};
        case Rarity::epic:
            return {2, 3};
        case Rarity::legendary:
        case Rarity::unique:
            return {3, 3};
    }
    return {0, 0};
}

/// Each stat takes a part of the points by chance, the last one the rest.
void Spread(std::vector<CombatStat>& stats, int points, int worth) {
    for (std::size_t i = 0; i < stats.size() && points >= 1; ++i) {
        const int part = i + 1 == stats.size() ? points : engine::random::Range(0, points);
        stats[i].Value += part * worth;
        points -= part;
    }
}

}  // namespace

std::vector<CombatStat> Alpaca::GetCombatValues(bool hasTertiaryStat, Rarity rarity, uint tradingSkill,
                                                const ItemStatTemplateData& itemTemplate, bool forceTrend) {
    return CombatStatContainer::getCombatStatsByGearScore(
        hasTertiaryStat, rarity, ItemLookups::GetGearScoreDistributionPercentage(ScoreShares), MostStatTypes(rarity),
        ItemLookups::GetGearScoreStatsAlpaca(tradingSkill, rarity), itemTemplate.BaseAttraction,
        itemTemplate.PrestigeAttraction, itemTemplate.SustainabilityAttraction, itemTemplate.EntertainmentAttraction,
        itemTemplate.AttractionSpeed, itemTemplate.CritChance, itemTemplate.CritBonus, itemTemplate.AttractionBonus,
        tradingSkill, false, forceTrend);
}

int Alpaca::GetTradingPower() const {
    return CombatStatContainer::GetTradingPowerEstimateRounded(m_combatStats, TradingPowerLevel());
}

void Alpaca::ChangeSkillLevel(tundrel::SkillLevel skill) {
    if (skill.TrainingsStep != m_skillLevel.TrainingsStep || skill.CombatLevel != m_skillLevel.CombatLevel)
        GrowStats(skill.CombatLevel);
    if (skill.ProduceLevel != m_skillLevel.ProduceLevel) {
        if (skill.SubProductionStat)
            skill.SubProductionStat->LevelUp();
        else
            skill.SetProductionStat(skill.ProduceLevel, 0);
    }
    m_skillLevel = std::move(skill);
    Inventory::Instance().SaveInventory(false);
}

void Alpaca::GrowStats(int newCombatLevel) {
    const auto score = [this](int level) { return ItemLookups::GetGearScoreStatsAlpaca(uint(level), m_Rarity); };
    const int gained = score(newCombatLevel) - score(m_skillLevel.CombatLevel);
    const int share = ItemLookups::GetGearScoreDistributionPercentage(ScoreShares).first;
    const int primaryPoints = engine::ToInt(float(gained) / (100.0f / float(share)));

    std::vector<CombatStat> primary, secondary, trend, other;
    for (const auto& stat : m_combatStats) {
        const auto category = CombatStatContainer::GetStatCategory(stat.Key);
        (category == StatCategory::Primary     ? primary
         : category == StatCategory::Secondary ? secondary
         : category == StatCategory::Trend     ? trend
                                               : other)
            .push_back(stat);
    }
    Spread(primary, primaryPoints, 1);
    Spread(secondary, gained - primaryPoints, 2);
    if (!trend.empty()) {
        const auto [min, max] = CombatStatContainer::GetTrendValue(uint(newCombatLevel), m_Rarity);
        const int value = engine::random::Range(min, max);
        for (auto& stat : trend) stat.Value = std::max(stat.Value, value);
    }
    m_combatStats.clear();
    for (const auto* group : {&primary, &secondary, &trend, &other})
        m_combatStats.insert(m_combatStats.end(), group->begin(), group->end());
}

// --- Special effects

std::optional<EffectData> Alpaca::GetEffect() const {
    if (!alpacaEffect) return std::nullopt;
    EffectData row = ItemLookups::GetEffectData(alpacaEffect->EffectID);
    SetEffectData(Level(), row);
    return row;
}

namespace {

/// Effects outside matches have one value, a share in percent.
constexpr std::pair<int, int EffectValue::*> Shares[] = {
    {10, &EffectValue::LevelUpPer},       {11, &EffectValue::LightSpeedPer},
    {12, &EffectValue::DropPer},          {13, &EffectValue::RarityUpsPer},
    {17, &EffectValue::FinalForm},        {18, &EffectValue::MoneyTime},
    {19, &EffectValue::QualiPer},         {20, &EffectValue::BreedForSpeedPer},
    {21, &EffectValue::LevelsForDaysPer}, {22, nullptr},
    {23, &EffectValue::GrowUpPer}};

/// Replaces the marks "#1", "#2" .. in an effect's description.
void Fill(std::string& text, std::initializer_list<std::pair<char, int>> numbers) {
    for (const auto& [digit, number] : numbers)
        for (std::size_t at; (at = text.find({'#', digit})) != text.npos;) text.replace(at, 2, std::to_string(number));
}

/// What follows the title in front of a description.
std::string WithoutTitle(const std::string& text) {
    const auto title = text.find_first_not_of(':');
    const auto end = title == text.npos ? text.npos : text.find(':', title);
    return end == text.npos ? text : text.substr(end + 1);
}

}  // namespace

void Alpaca::SetEffectData(uint level, EffectData& row) {
    const EffectValue& at = ItemLookups::GetEffectValue(level);
    auto& text = row.Description;
    const auto percent = [](float value) { return engine::ToInt(value * 100.0f); };
    switch (row.ID) {
        case 0:
            row.value1 = 0.25f, row.value2 = float(at.SparkleAttraction), row.value3 = 0.5f;
            row.value4 = row.value5 = 5;
            Fill(text, {{'3', 25}, {'1', at.SparkleAttraction}});
            break;
        case 1:
            row.value1 = 0.25f, row.value2 = float(at.RapidHits), row.value3 = float(at.RapidPerc) / 100.0f;
            row.value4 = row.value5 = 5;
            Fill(text, {{'3', 25}, {'1', at.RapidHits}, {'2', percent(row.value3)}});
            break;
        case 2:
            row.value1 = 0.5f, row.value2 = float(at.RecoupAttraction);
            Fill(text, {{'4', 50}, {'1', at.RecoupAttraction}, {'2', engine::ToInt(row.value3)}});
            break;
        case 3:
            row.value1 = 0.5f, row.value2 = float(at.ProcHits), row.value3 = float(at.ProcAttraction);
            Fill(text, {{'1', at.ProcHits}, {'2', at.ProcAttraction}});
            break;
        case 4:
            row.value1 = 1, row.value2 = float(at.SpectacleBonus), row.value4 = row.value5 = 5;
            Fill(text, {{'1', at.SpectacleBonus}});
            break;
        case 5:
            row.value1 = 0.5f, row.value2 = float(at.ToxicPer) / 100.0f, row.value3 = 0.5f;
            row.value4 = row.value5 = 3;
            Fill(text, {{'5', 50}, {'1', percent(row.value2)}});
            break;
        case 6:
            row.value2 = float(at.BuildUpPerc) / 100.0f, row.value3 = 0.2f;
            Fill(text, {{'1', int(engine::RoundEven(row.value2 * 100.0f))}});
            break;
        case 7:
            row.value2 = float(at.VulnDMG), row.value3 = float(at.VulnPer) / 100.0f, row.value4 = 15;
            Fill(text, {{'1', percent(row.value3)}, {'2', at.VulnDMG}});
            break;
        case 8:
            row.value1 = 0.05f, row.value2 = float(at.AscensDMG), row.value3 = 1, row.value4 = row.value5 = 10;
            Fill(text, {{'6', 5}, {'1', at.AscensDMG}, {'7', percent(row.value3)}});
            break;
        case 9:
            row.value1 = 1, row.value2 = float(at.NoCritDMG);
            Fill(text, {{'1', at.NoCritDMG}});
            break;
        case 14:
            row.value1 = 0.5f, row.value2 = float(at.MilkItFood);
            Fill(text, {{'4', 50}, {'1', at.MilkItFood}});
            break;
        case 15:
            row.value1 = 0.25f, row.value2 = float(at.PiggyBankGold);
            Fill(text, {{'3', 25}, {'1', at.PiggyBankGold}});
            break;
        case 16:
            row.value1 = 0.15f, row.value2 = float(at.WMPGold), row.value3 = float(at.WMPFood);
            Fill(text, {{'5', 15}, {'1', at.WMPGold}, {'2', at.WMPFood}});
            break;
        default:
            const auto share = std::ranges::find(Shares, row.ID, &std::pair<int, int EffectValue::*>::first);
            if (share == std::end(Shares)) return;
            row.value1 = share->second ? float(at.*share->second) / 100.0f : 0;
            Fill(text, {{'1', int(engine::RoundEven(row.value1 * 100.0f))}});
    }
    text = row.Name + ":" + (row.ID < 10 ? WithoutTitle(text) : text);
}

}  // namespace tundrel
