/*
 * Declares static lookups into the mission tables; they return references to rows, not copies, and
 * a row of zeros where the key has none.
 */
#pragma once

#include "data/mission_tables.h"

namespace tundrel {

/// Missions and hikes.
class MissionLookups {
public:
    static const HikingInformationData& GetHikingInformationData(int missionId);
    static const HikingLevelInfoData& GetHikingLevelInfoData(uint hqLevel, int skill);
    static int GetHikeMissionCount() { return 6; }
    static const HikeInitInfoData& GetHikeInitInfoData(uint hikeIndex);

    static const TradingMissionInfoData& GetTradingMissionInfoData(uint biom, uint mission);
};

}  // namespace tundrel
