#pragma once

#include <utility>
#include <vector>

#include "data/breeding_tables.h"

namespace tundrel {

/// How alpacas are bred, trained and shorn.
class BreedingLookups {
public:
    static const BreedingInfoData& GetBreedingInfoData(uint level);
    static std::vector<Rarity> GetPossibleAlpacaRaritiesOnBreedingRoomLevel(uint roomLevel);
    static std::pair<int, int> BreedingLevelRange(uint roomLevel, int breedingSkill);
    static int GetMaxBreedingLevelByRoomLevel(uint roomLevel);
    static float GetTrainingTime(uint level);  ///< minutes; the fraction counts seconds
    static const ShearingResultInfoData& GetShearingInfoData(uint productionLevel);
};

}  // namespace tundrel
