#pragma once

#include <utility>
#include <vector>

#include "data/breeding_tables.h"

namespace tundrel {

class Building;

/// How alpacas are bred, trained and shorn.
class BreedingLookups {
public:
    static const BreedingInfoData& GetBreedingInfoData(uint level);
    static std::vector<Rarity> GetPossibleAlpacaRaritiesOnBreedingRoomLevel(uint roomLevel);
    static Rarity GetBreedingProbabilityInfoData(Rarity a, Rarity b, const Building& room);  ///< rolls a baby's rarity
    static std::pair<int, int> BreedingLevelRange(uint roomLevel, int breedingSkill);
    static int GetMaxBreedingLevelByRoomLevel(uint roomLevel);
    static float GetTrainingTime(uint level);  ///< minutes; the fraction counts seconds
    static const ShearingResultInfoData& GetShearingInfoData(uint productionLevel);
    static uint GetShearingContainerCapacity(const Building& room, uint offset);
};

}  // namespace tundrel
