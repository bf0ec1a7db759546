#include "data/breeding_lookups.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/row.h"

namespace tundrel {

const BreedingInfoData& BreedingLookups::GetBreedingInfoData(uint level) {
    return RowOrZeros(Tables().breedingInfoTable.BreedingInfoData, level);
}

std::vector<Rarity> BreedingLookups::GetPossibleAlpacaRaritiesOnBreedingRoomLevel(uint roomLevel) {
    std::vector<Rarity> possible;
    for (const auto& row : RowOrZeros(Tables().breedingProbabilityInfoTable.BreedingProbabilityInfoData, roomLevel)) {
        const float chances[] = {row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary};
        for (int rarity = 0; rarity < 5; ++rarity)
            if (chances[rarity] != 0 && !std::ranges::count(possible, Rarity(rarity)))
                possible.push_back(Rarity(rarity));
    }
    return possible;
}

std::pair<int, int> BreedingLookups::BreedingLevelRange(uint roomLevel, int breedingSkill) {
    const auto& rows = RowOrZeros(Tables().breedingLevelInfoDataTable.BreedingLevelInfoData, roomLevel);
    if (rows.empty()) return {0, 0};
    std::size_t row = 0;
    while (row + 1 < rows.size() && breedingSkill >= rows[row + 1].SkillLevel) ++row;
    return {rows[row].MinLevel, rows[row].MaxLevel};
}

int BreedingLookups::GetMaxBreedingLevelByRoomLevel(uint roomLevel) {
    const auto& rows = RowOrZeros(Tables().breedingLevelInfoDataTable.BreedingLevelInfoData, roomLevel);
    return rows.empty() ? 0 : rows.back().MaxLevel;
}

float BreedingLookups::GetTrainingTime(uint level) {
    return RowOrZeros(Tables().alpacaTrainingInfo.AlpacaTrainingInfoData, level).AlpacaTrainingTime;
}

const ShearingResultInfoData& BreedingLookups::GetShearingInfoData(uint productionLevel) {
    return RowOrZeros(Tables().shearingResultInfoData.ShearingResultInfoData, productionLevel);
}

}  // namespace tundrel
