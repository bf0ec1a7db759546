/*
 * Answers questions about a mission, such as its name, its boss and the worth of a product, and
 * derives a team of similar power from a given one. Product values come from the balance table,
 * and both forms of GetItemValue end in the same calculation.
 */
#include "trading/data/trading_sequence.h"

#include <algorithm>

#include "core/texts.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/kinds/farm_product.h"

namespace tundrel {

std::string TradingSequence::Name() const {
    const auto name = texts::Find(NameKey);
    return name ? *name : MissionName;
}

std::string TradingSequence::Boss() const {
    return IsBossMission() && !spawnSets.specialSpawns.empty() ? spawnSets.specialSpawns[0].SpecialCustomer : "";
}

int TradingSequence::GetItemValue(const TradingPoduct& product, const std::string& objectTrend) {
    constexpr float InFashion = 1.15f;
    // Must come before the table lookup by rarity: values has five entries, and a higher rarity
    // would read past its end.
    if (product.Rarity > Rarity::legendary) return 0;
    const auto& row = GamedataHandler::GetProductInfoData(product.ProductName, product.ItemLevel);
    const int values[] = {row.CommonValue, row.UnCommonValue, row.RareValue, row.EpicValue, row.LegendValue};
    const int value = values[int(product.Rarity)];
    // A product worth 100 brings 115 if it is the trend of the day.
    return product.ProductName == objectTrend ? engine::ToInt(float(value) * InFashion) : value;
}

int TradingSequence::GetItemValue(const FarmProduct& product, const std::string& objectTrend) {
    return GetItemValue(
        TradingPoduct{product.ItemTypeName(), product.Level(), product.ItemRarity(), uint(product.GetStatID())},
        objectTrend);
}

// Works on its own copy, so the caller's team stays as it is. Charm of 40 first adds 10 speed; if
// that lifts the team's power from 100 to 110, charm and trend stats are multiplied by 100 / 110,
// and the 40 becomes 36. Rounding keeps the power close, not exact.
TradingSet QuickerButLessCharming(TradingSet team) {
    constexpr int OfCharm = 4;  // this part of it is the speed that is added
    const auto change = [&team](const auto& each) {
        for (auto& member : team.spawnElements) {
            each(member.combatStats);
            for (auto& thing : member.equipedSpawnElements) each(thing.combatStats);
        }
    };
    const float power = float(GetSumOfPowerEstimates(team));
    change([](std::vector<CombatStat>& stats) {
        // Members and things without charm gain no speed, but their trend stats are still scaled
        // below.
        const auto charm = std::ranges::find(stats, StatType::BaseAttraction, &CombatStat::Key);
        if (charm == stats.end()) return;
        CombatStatContainer sum;
        sum.AddCombatStat(stats);
        sum.AddCombatStat(CombatStat{StatType::AttractionSpeed, charm->Value / OfCharm});
        stats = sum.combatStats;
    });
    // The power is measured again after the speed was added; the lower bound of 1 prevents a
    // division by zero.
    const float less = power / float(std::max(1, GetSumOfPowerEstimates(team)));
    change([less](std::vector<CombatStat>& stats) {
        for (auto& stat : stats)
            if (stat.Key == StatType::BaseAttraction ||
                CombatStatContainer::GetStatCategory(stat.Key) == StatCategory::Trend)
                stat.Value = int(float(stat.Value) * less + 0.5f);
    });
    return team;
}

}  // namespace tundrel
