/*
 * Answers questions about rooms by combining the data tables with the current state of the
 * inventory, mostly the headquarters level or the level of a given room. Nothing is cached, so
 * each answer follows the farm as it is at the time of the call.
 */
#include "items/room_lookups.h"

#include <algorithm>

#include "data/building_lookups.h"
#include "data/crafting_lookups.h"
#include "data/game_data.h"
#include "data/resource_lookups.h"
#include "data/row.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

// Counts the rows before the first one that needs a higher headquarters. With requirements 1, 1, 3
// and 5 and a headquarters of 3, the fourth row is closed and the result is 3. A type without a
// table entry gives 1.
uint RoomLookups::GetMaxBuildingLevelByHQ(const std::string& type) {
    const auto* levels = Tables().buildingInfoTable.BuildingInfos.Find(type);
    if (!levels) return 1;
    const uint hq = Inventory::Instance().GetHQLevel();
    const auto& rows = levels->BuildingInfoData.list;
    const auto closed = std::ranges::find_if(rows, [&](const auto& row) { return row.Value.RequiredHQLevel > hq; });
    return uint(closed - rows.begin());
}

int RoomLookups::CurrentMaxRoomLimit(const std::string& type) {
    return BuildingLookups::GetBuildingHQCap(type, Inventory::Instance().GetHQLevel());
}

// Tries the levels above the present one, below the maximum of the office, until the cap grows.
// With caps of 2, 2 and 3 at levels 3, 4 and 5, level 3 leads to 5. The present level as the
// result means that none was found.
uint RoomLookups::GetNextRoomUpgradeHQLVL(const std::string& type) {
    const uint hq = Inventory::Instance().GetHQLevel();
    const uint top = Tables().buildingInfoTable.BuildingInfos["Office"].MaxLevel;
    const int cap = BuildingLookups::GetBuildingHQCap(type, hq);
    for (uint level = hq + 1; level < top; ++level)
        if (BuildingLookups::GetBuildingHQCap(type, level) > cap) return level;
    return hq;
}

// Without any showcase the result is 0, and GetMaxItemLevel looks up that level too.
uint RoomLookups::GetMaxBoothShowcaseLevel() {
    uint highest = 0;
    for (const auto& room : Inventory::Instance().GetItemByName("BoothShowcase"))
        highest = std::max(highest, room->Level());
    return highest;
}

uint RoomLookups::GetMaxItemLevel() {
    const auto* row = Tables().boothItemInfo.BoothItemInfoData.Find(GetMaxBoothShowcaseLevel());
    return row ? row->MaxItemBoothLevel : 110;
}

Rarity RoomLookups::GetBreedingProbabilityInfoData(Rarity a, Rarity b, const Building& room) {
    for (const auto& row :
         RowOrZeros(Tables().breedingProbabilityInfoTable.BreedingProbabilityInfoData, room.Level())) {
        // The order of the parents doesn't matter, and the first fitting row decides.
        const bool fits = (row.RarityA == a && row.RarityB == b) || (row.RarityA == b && row.RarityB == a);
        if (!fits) continue;
        const float draw = 100 * engine::random::Range(0.0f, 1.0f);
        const float chances[] = {row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary};
        Rarity result = Rarity::common;
        float below = 0;
        for (int rarity = 1; rarity < 5; ++rarity) {
            below += chances[rarity - 1];
            // Adds up the chances and moves on each time the draw lies above the sum. With 50, 30,
            // 20, 0 and 0, a draw of 85 passes 50 and 80 but not 100, so it gives rare. The test
            // for 0 keeps impossible rarities out even if rounding leaves the sum slightly below
            // the draw.
            if (draw > below && chances[rarity] != 0) result = Rarity(rarity);
        }
        return result;
    }
    return Rarity::common;
}

uint RoomLookups::GetShearingContainerCapacity(const Building& room, uint offset) {
    // The offset looks ahead: a room of level 3 with offset 1 reads the row of level 4.
    return RowOrZeros(Tables().shearingRoomContainerInfo.ShearingRoomContainerInfoData, room.Level() + offset).Capacity;
}

std::vector<std::string> RoomLookups::GetAllAvailableProducts() {
    std::vector<std::string> available;
    const auto& inventory = Inventory::Instance();
    for (const auto& type : inventory.GetAllBuildingTypes()) {
        // Only the requirement for level 1 counts here, as only recipes of that level are listed.
        if (BuildingLookups::GetBuildingInfoData(type.Name, 1).RequiredHQLevel > inventory.GetHQLevel()) continue;
        for (const auto& recipe : CraftingLookups::GetCraftingRecipies(type.Name, 1))
            if (!std::ranges::count(available, recipe.ItemToCraft)) available.push_back(recipe.ItemToCraft);
    }
    return available;
}

CostModul RoomLookups::GetUseableCostModul(const std::string& useable) {
    return CraftingLookups::GetUseableCostModul(useable, Inventory::Instance().GetHQLevel());
}

const SpindleInfoData& RoomLookups::GetSpindleInfoData(const Building& spindle, uint lookupIncrease) {
    return RowOrZeros(Tables().SpindleInfoDataTable.SpindleInfoData, spindle.Level() + lookupIncrease);
}

const RessourceInfoData& RoomLookups::GetResourceData(const Building& building) {
    return ResourceLookups::GetResourceData(building.ItemTypeName(), building.Level());
}

}  // namespace tundrel
