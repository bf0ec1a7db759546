#pragma once

#include <span>
#include <string>
#include <utility>
#include <vector>

#include "data/resource_tables.h"
#include "data/slot_tables.h"

namespace tundrel {

class Building;

using StorageValueInfo = RessourceInfoData;
struct ProductValueInfo {
    float Product1WoolCostReduce = 0;
    int Product1MaxItemLevel = 0;
    float Product2WoolCostReduce = 0;
    int Product2MaxItemLevel = 0;
    float Product3WoolCostReduce = 0;
    int Product3MaxItemLevel = 0;
    float HumanMultiplier = 0;
};
struct RessourceValueInfo {
    int ProductionRate = 0, RoomStorage = 0;
    float HumanMultiplier = 0, OfflineProduction = 0;
};
struct ResidentValueInfo {
    float Happieness = 0, ObjectMovementSpeed = 0;
    int SlotSpace = 0;
};
struct ShearingValueInfo {
    int MaxCyles = 0;
    float WoolMulti = 0;
};
struct TrainingValueInfo {
    float TimeReduce = 0;
    int MaxSkill = 0;
};
struct BreedingValueInfo {
    float TimeReduce = 0, GrowUpTimeReduce = 0, RarityModifier = 0;
    int MinBabyLevel = 0;
};
struct DecoCraftingValueInfo {
    int BoothLevel = 0, StageLevel = 0, AddonLevel = 0;
    float MiniAddonLevel = 0, TimeReduce = 0, HumanMultiplier = 0;
};
struct ResearchCraftingValueInfo {
    int WhistleDMG = 0;
    float SleepingPowerTime = 0, TreatsIncrease = 0, RainDebuff = 0, ConfettiDMG = 0, HumanMultiplier = 0;
};
struct SpindleValueInfo {
    float TimeReduce = 0;
    int WoolCost = 0, YarnResult = 0;
    float HumanMultiplier = 0;
};

/// Which slots a type of room has: their number, and where a step keeps them.
struct SlotKind {
    const char* type;
    int count;
    const std::vector<SubUpgradeModul>& (*slots)(const SubUpgradeInfoData& step);
};
std::span<const SlotKind> SlotKinds();

/// Rooms are improved slot by slot; the steps of their slots give the values they work with.
class SlotLookups {
public:
    static const std::vector<SubUpgradeModul>* GetSpecRoomData(const Building& building,
                                                               const SubUpgradeInfoData& step);
    static int GetArraySize(const Building& building);
    static std::vector<int> GetInitArrayByRoom(const Building& building, bool IsNew);
    static int GetSubUpgradeMax(int slot, const Building& building);
    static std::pair<int, int> GetSlotUpgradeSteps(int slot, int subLevel, const Building& building);  ///< done, all
    /// The slot so many steps further, or nullptr past the last one.
    static const SubUpgradeModul* GetSubgradeCostRoomInfoData(const Building& building, int slot, uint stepCheck);
    static bool IsInLastRoomMax(const Building& building);
    static std::pair<ResourceType, int> GetSubgradeCost(const Building& building, int slot);

    // A room whose slots do not fit its type gets the highest steps of its level, and the inventory is saved.
    static StorageValueInfo GetStorageValueInfo(Building& building);
    static ProductValueInfo GetProductValueInfo(Building& building);
    static RessourceValueInfo GetRessourceValueInfo(Building& building);
    static ResidentValueInfo GetResidentValueInfo(const std::string& roomType);
    static ShearingValueInfo GetShearingValueInfo(Building& building, uint offset = 0);
    static TrainingValueInfo GetTrainingValueInfo(Building& building);
    static BreedingValueInfo GetBreedingValueInfo(Building& building);
    static DecoCraftingValueInfo GetDecoCraftingValueInfo(Building& building);
    static ResearchCraftingValueInfo GetResearchCraftingValueInfo(Building& building);
    static SpindleValueInfo GetSpindleValueInfo(Building& building, uint offset = 0);
};

}  // namespace tundrel
