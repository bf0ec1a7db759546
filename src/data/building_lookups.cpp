#include "data/building_lookups.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/gamedata_handler.h"
#include "data/row.h"
#include "items/inventory.h"
#include "items/item.h"

namespace tundrel {

static const BuildingInfo* LevelsOf(const std::string& type) {
    return GamedataHandler::gameData().buildingInfoTable.BuildingInfos.Find(type);
}

const BuildingInfoData& BuildingLookups::GetBuildingInfoData(const std::string& type, uint level) {
    static const BuildingInfo none;
    const auto* levels = LevelsOf(type);
    return RowOrZeros((levels ? *levels : none).BuildingInfoData, level);
}

uint BuildingLookups::MaxBuildingLevel(const std::string& type) {
    const auto* levels = LevelsOf(type);
    return levels ? levels->MaxLevel : 0;
}

uint BuildingLookups::GetMaxBuildingLevelByHQ(const std::string& type) {
    const auto* levels = LevelsOf(type);
    if (!levels) return 1;
    const uint hq = Inventory::Instance().GetHQLevel();
    const auto& rows = levels->BuildingInfoData.list;
    const auto closed = std::ranges::find_if(rows, [&](const auto& row) { return row.Value.RequiredHQLevel > hq; });
    return uint(closed - rows.begin());
}

int BuildingLookups::GetBuildingHQCap(const std::string& type, uint hqLevel) {
    const auto& row = RowOrZeros(GamedataHandler::gameData().hqInfoTable.BuildingSettingInfoData, hqLevel);
    return RowOrZeros(row.BuildCap, type);
}

int BuildingLookups::CurrentMaxRoomLimit(const std::string& type) {
    return GetBuildingHQCap(type, Inventory::Instance().GetHQLevel());
}

int BuildingLookups::MaxRoomLimit(const std::string& type) {
    const uint last = uint(GamedataHandler::gameData().hqInfoTable.BuildingSettingInfoData.Count());
    if (GetBuildingHQCap(type, last) == 0) return 0;
    return GetBuildingHQCap(type, std::min(last, uint(GamedataHandler::MAX_HQ_LEVEL)));
}

uint BuildingLookups::GetNextRoomUpgradeHQLVL(const std::string& type) {
    const uint hq = Inventory::Instance().GetHQLevel();
    const uint top = GamedataHandler::gameData().buildingInfoTable.BuildingInfos["Office"].MaxLevel;
    const int cap = GetBuildingHQCap(type, hq);
    for (uint level = hq + 1; level < top; ++level)
        if (GetBuildingHQCap(type, level) > cap) return level;
    return hq;
}

int BuildingLookups::GetStableSize(uint level) {
    return RowOrZeros(GamedataHandler::gameData().stableInfo.StableInfoData, level).AlpacaSize;
}

int BuildingLookups::GetLivingSize(uint level) {
    return RowOrZeros(GamedataHandler::gameData().livingRoomInfo.LivingRoomInfoData, level).WorkerSize;
}

uint BuildingLookups::GetMaxBoothShowcaseLevel() {
    uint highest = 0;
    for (const auto& room : Inventory::Instance().GetItemByName("BoothShowcase"))
        highest = std::max(highest, room->Level());
    return highest;
}

int BuildingLookups::GetBoothSize(const std::string& itemTypeName) {
    return GamedataHandler::GetItemStatTemplateData(itemTypeName).RenderSize;
}

}  // namespace tundrel
