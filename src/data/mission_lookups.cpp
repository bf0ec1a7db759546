/*
 * Fetches rows of missions and hikes from the game's tables by key. A missing key ends in a shared
 * row of zeros, so callers get a reference either way.
 */
#include "data/mission_lookups.h"

#include "data/game_data.h"
#include "data/row.h"

namespace tundrel {

const HikingInformationData& MissionLookups::GetHikingInformationData(int missionId) {
    return RowOrZeros(Tables().HikingInformationTable.HikingInformationData, missionId);
}

const HikingLevelInfoData& MissionLookups::GetHikingLevelInfoData(uint hqLevel, int skill) {
    static const HikingLevelInfoData none;
    const auto& rows = RowOrZeros(Tables().HikingLevelInfoDataTable.HikingLevelInfoData, hqLevel);
    if (rows.empty()) return none;
    // The rows must ascend by SkillLevel. With rows for 10, 20 and 30, skill 10 gets the first, 15
    // the second, 20 the third, and 35 the last one too.
    if (rows.front().SkillLevel >= skill) return rows.front();
    for (std::size_t row = 1; row < rows.size(); ++row)
        if (rows[row].SkillLevel > skill) return rows[row];
    return rows.back();
}

const HikeInitInfoData& MissionLookups::GetHikeInitInfoData(uint hikeIndex) {
    // The index counts from 0, the keys from 1: index 0 reads row 1.
    return RowOrZeros(Tables().HikeInitInfo.HikeInitInfoData, hikeIndex + 1);
}

const TradingMissionInfoData& MissionLookups::GetTradingMissionInfoData(uint biom, uint mission) {
    return RowOrZeros(RowOrZeros(Tables().biomMissionInfoTable.BiomMissionInfo, biom).TradingMissionInfoData, mission);
}

}  // namespace tundrel
