/*
 * Finds capacities by type and level, and the prices of skins by category and name. What has no
 * row reads as zeros, so a cost of 0 can also mean an unknown skin.
 */
#include "data/resource_lookups.h"

#include "data/game_data.h"
#include "data/row.h"

namespace tundrel {

namespace {

const auto& SkinsOf(const std::string& category) {
    return Tables().SkinningInfoDataTable.StyleInfoDataTable[category].StyleInfoData;
}

const StyleInfoData& Skin(const std::string& category, const std::string& skin) {
    static const StyleInfoData none;
    // Compares the SkinName in each row, not the key of the dictionary; the first match wins.
    for (const auto& [name, row] : SkinsOf(category))
        if (row.SkinName == skin) return row;
    return none;
}

}  // namespace

const RessourceInfoData& ResourceLookups::GetResourceData(const std::string& type, uint level) {
    return RowOrZeros(RowOrZeros(Tables().ressourceInfoTable.RessourceInfo, type).RessourceInfoData, level);
}

int ResourceLookups::SkinningCost(const std::string& category, const std::string& skin) {
    return Skin(category, skin).DiamondCost;
}

int ResourceLookups::SkinningVoucherCostCost(const std::string& category, const std::string& skin) {
    return Skin(category, skin).VoucherCost;
}

}  // namespace tundrel
