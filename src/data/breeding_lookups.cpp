#include "data/breeding_lookups.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/gamedata_handler.h"
#include "data/row.h"
#include "engine/base/random.h"
#include "items/kinds/building.h"

namespace tundrel {

static const GameData& Data() { return GamedataHandler::gameData(); }

const BreedingInfoData& BreedingLookups::GetBreedingInfoData(uint level) {
    return RowOrZeros(Data().breedingInfoTable.BreedingInfoData, level);
}

std::vector<Rarity> BreedingLookups::GetPossibleAlpacaRaritiesOnBreedingRoomLevel(uint roomLevel) {
    std::vector<Rarity> possible;
    for (const auto& row : RowOrZeros(Data().breedingProbabilityInfoTable.BreedingProbabilityInfoData, roomLevel)) {
        const float chances[] = {row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary};
        for (int rarity = 0; rarity < 5; ++rarity)
            if (chances[rarity] != 0 && !std::ranges::count(possible, Rarity(rarity)))
                possible.push_back(Rarity(rarity));
    }
    return possible;
}

Rarity BreedingLookups::GetBreedingProbabilityInfoData(Rarity a, Rarity b, const Building& room) {
    for (const auto& row : RowOrZeros(Data().breedingProbabilityInfoTable.BreedingProbabilityInfoData, room.Level())) {
        const bool fits = (row.RarityA == a && row.RarityB == b) || (row.RarityA == b && row.RarityB == a);
        if (!fits) continue;
        const float draw = 100 * engine::random::Range(0.0f, 1.0f);
        const float chances[] = {row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary};
        Rarity result = Rarity::common;
        float below = 0;
        for (int rarity = 1; rarity < 5; ++rarity) {
            below += chances[rarity - 1];
            if (draw > below && chances[rarity] != 0) result = Rarity(rarity);
        }
        return result;
    }
    return Rarity::common;
}

std::pair<int, int> BreedingLookups::BreedingLevelRange(uint roomLevel, int breedingSkill) {
    const auto& rows = RowOrZeros(Data().breedingLevelInfoDataTable.BreedingLevelInfoData, roomLevel);
    if (rows.empty()) return {0, 0};
    std::size_t row = 0;
    while (row + 1 < rows.size() && breedingSkill >= rows[row + 1].SkillLevel) ++row;
    return {rows[row].MinLevel, rows[row].MaxLevel};
}

int BreedingLookups::GetMaxBreedingLevelByRoomLevel(uint roomLevel) {
    const auto& rows = RowOrZeros(Data().breedingLevelInfoDataTable.BreedingLevelInfoData, roomLevel);
    return rows.empty() ? 0 : rows.back().MaxLevel;
}

float BreedingLookups::GetTrainingTime(uint level) {
    return RowOrZeros(Data().alpacaTrainingInfo.AlpacaTrainingInfoData, level).AlpacaTrainingTime;
}

const ShearingResultInfoData& BreedingLookups::GetShearingInfoData(uint productionLevel) {
    return RowOrZeros(Data().shearingResultInfoData.ShearingResultInfoData, productionLevel);
}

uint BreedingLookups::GetShearingContainerCapacity(const Building& room, uint offset) {
    return RowOrZeros(Data().shearingRoomContainerInfo.ShearingRoomContainerInfoData, room.Level() + offset).Capacity;
}

}  // namespace tundrel
