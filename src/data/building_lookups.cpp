#include "data/building_lookups.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/item_lookups.h"
#include "data/row.h"

namespace tundrel {

static const BuildingInfo* LevelsOf(const std::string& type) {
    return Tables().buildingInfoTable.BuildingInfos.Find(type);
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

int BuildingLookups::GetBuildingHQCap(const std::string& type, uint hqLevel) {
    const auto& row = RowOrZeros(Tables().hqInfoTable.BuildingSettingInfoData, hqLevel);
    return RowOrZeros(row.BuildCap, type);
}

int BuildingLookups::MaxRoomLimit(const std::string& type) {
    const uint last = uint(Tables().hqInfoTable.BuildingSettingInfoData.Count());
    if (GetBuildingHQCap(type, last) == 0) return 0;
    return GetBuildingHQCap(type, std::min(last, uint(MAX_HQ_LEVEL)));
}

int BuildingLookups::GetStableSize(uint level) {
    return RowOrZeros(Tables().stableInfo.StableInfoData, level).AlpacaSize;
}

int BuildingLookups::GetLivingSize(uint level) {
    return RowOrZeros(Tables().livingRoomInfo.LivingRoomInfoData, level).WorkerSize;
}

int BuildingLookups::GetBoothSize(const std::string& itemTypeName) {
    return ItemLookups::GetItemStatTemplateData(itemTypeName).RenderSize;
}

}  // namespace tundrel
