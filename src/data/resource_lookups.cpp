#include "data/resource_lookups.h"

#include "data/game_data.h"
#include "data/gamedata_handler.h"
#include "items/kinds/building.h"

namespace tundrel {

const RessourceInfoData& ResourceLookups::GetResourceData(const std::string& type, uint level) {
    static const RessourceInfoData none;
    const auto* levels = GamedataHandler::gameData().ressourceInfoTable.RessourceInfo.Find(type);
    const auto* row = levels ? levels->RessourceInfoData.Find(level) : nullptr;
    return row ? *row : none;
}

const RessourceInfoData& ResourceLookups::GetResourceData(const Building& building) {
    return GetResourceData(building.ItemTypeName(), building.Level());
}

}  // namespace tundrel
