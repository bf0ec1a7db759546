#pragma once

#include <string>
#include <vector>

#include "data/breeding_tables.h"
#include "data/costs.h"
#include "data/crafting_tables.h"
#include "data/resource_tables.h"

namespace tundrel {

class Building;

/// What the tables say about the rooms that stand on the farm, and what the headquarters allows now.
class RoomLookups {
public:
    static uint GetMaxBuildingLevelByHQ(const std::string& type);
    static int CurrentMaxRoomLimit(const std::string& type);
    static uint GetNextRoomUpgradeHQLVL(const std::string& type);  ///< the headquarters level that allows one more
    static uint GetMaxBoothShowcaseLevel();
    static uint GetMaxItemLevel();

    static std::vector<std::string> GetAllAvailableProducts();
    static CostModul GetUseableCostModul(const std::string& useable);

    static Rarity GetBreedingProbabilityInfoData(Rarity a, Rarity b, const Building& room);  ///< rolls a baby's rarity
    static uint GetShearingContainerCapacity(const Building& room, uint offset);
    static const SpindleInfoData& GetSpindleInfoData(const Building& spindle, uint lookupIncrease);
    static const RessourceInfoData& GetResourceData(const Building& building);
};

}  // namespace tundrel
