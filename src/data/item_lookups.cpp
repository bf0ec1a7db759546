/*
 * Answers questions about item strength, effects and roll lists from the tables in force. Most
 * functions pick a row by level, name or id through RowOrZeros, so a missing row gives zeros and
 * not a failure. Functions that return a reference point into the tables, and it should not be
 * kept across SetTables or a reset. The one state is RandomRollItems, a filtered copy that
 * LoadAllGameData builds and a reset empties.
 */
#include "data/item_lookups.h"

#include "data/game_data.h"
#include "data/item_types.h"
#include "data/row.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"

namespace tundrel {

static const engine::world::OnReset s_onReset([] { ItemLookups::RandomRollItems.clear(); });

void ItemLookups::LoadAllGameData() {
    RandomRollItems.clear();
    // The item types have to be loaded before this, or their names would be missing and the list
    // would end up empty.
    for (const auto& name : Tables().itemDecorationTable.RandomRollItems)
        if (ItemTypes::itemTypeInfosByName.ContainsKey(name)) RandomRollItems.push_back(name);
}

namespace {

// Shared by items and alpacas, which differ only in the table they pass. The scores are listed
// from common to unique and have to stay in that order.
int Score(const GearScoreInfo& table, uint level, Rarity rarity) {
    const auto& row = RowOrZeros(table.GearScoreInfoData, level);
    return OfRarity(rarity, {row.CommonScore, row.UnCommonScore, row.RareScore, row.EpicScore, row.LegendaryScore,
                             row.UniqueScore});
}

}  // namespace

std::pair<int, int> ItemLookups::GetGearScoreDistributionPercentage(const std::string& type) {
    const auto& row = RowOrZeros(Tables().gearScoreMatrix.GearScoreMatrixData, type);
    return {row.PrimartyPercentage, row.SecondaryPercentage};
}

int ItemLookups::GetGearScoreStats(uint level, Rarity rarity) {
    // Unique items get 0 here without a look at the table; the alpaca version below does read
    // UniqueScore.
    return rarity == Rarity::unique ? 0 : Score(Tables().gearScoreInfo, level, rarity);
}

int ItemLookups::GetGearScoreStatsAlpaca(uint level, Rarity rarity) {
    return Score(Tables().gearScoreInfoAlpaca, level, rarity);
}

const TrendStatInfo& ItemLookups::GetTrendInfo(uint level) {
    return RowOrZeros(Tables().TrendStatInfoTable.TrendStatInfo, level);
}

const ItemStatTemplateData& ItemLookups::GetItemStatTemplateData(const std::string& name) {
    return RowOrZeros(Tables().itemDecorationTable.ItemDecorationData, name);
}

const ItemStatTemplateData& ItemLookups::GetAlpacaStatTemplateData(int level) {
    // Rows are keyed 1, 11 and 21. Level 15 gives bracket 1 and key 11; from level 20 on it is 21.
    // A negative level turns into a huge unsigned number and also ends at 21.
    const uint bracket = uint(level) / 10;
    return RowOrZeros(Tables().ItemAlpacaTable.ItemAlpacaData, bracket < 3 ? bracket * 10 + 1 : 21);
}

EffectData ItemLookups::GetEffectData(int id) {
    const auto& row = RowOrZeros(Tables().effectDataTable.EffectData, id);
    // A copy, so the caller can fill in values without touching the shared table. value1 to value6
    // stay 0 even if the row has numbers there.
    EffectData copy;
    copy.ID = row.ID;
    copy.Name = row.Name;
    copy.Description = row.Description;
    copy.LevelDepency = row.LevelDepency;
    return copy;
}

const EffectValue& ItemLookups::GetEffectValue(uint level) {
    return RowOrZeros(Tables().effectValueTable.EffectValue, level);
}

int ItemLookups::GetEffectDataCount() { return Tables().effectDataTable.EffectData.Count(); }

Rarity ItemLookups::GetLootboxRarity() {
    const int draw = engine::random::RangeInclusive(0, 100);
    // The limits are cumulative, since a test sees only the draws that the ones before let
    // through: 41 to 70 is uncommon, 71 to 87 rare, 88 to 96 epic and anything above legendary.
    if (draw <= 40) return Rarity::common;
    if (draw <= 70) return Rarity::uncommon;
    if (draw <= 87) return Rarity::rare;
    return draw <= 96 ? Rarity::epic : Rarity::legendary;
}

const std::vector<std::string>& ItemLookups::GetItemsPerBiom(int biomIndex) {
    // The list comes as it stands in the table; names without a loaded item type are not filtered
    // out.
    return RowOrZeros(Tables().itemDecorationTable.BiomItemTable, biomIndex);
}

}  // namespace tundrel
