#pragma once

#include <string>

#include "data/building_tables.h"

namespace tundrel {

/// Prices, levels and numbers of rooms.
class BuildingLookups {
public:
    static constexpr int MAX_HQ_LEVEL = 10;

    static const BuildingInfoData& GetBuildingInfoData(const std::string& type, uint level);
    static uint MaxBuildingLevel(const std::string& type);

    static int GetBuildingHQCap(const std::string& type, uint hqLevel);
    static int CurrentMaxRoomLimit(const std::string& type, uint hqLevel) { return GetBuildingHQCap(type, hqLevel); }
    static int MaxRoomLimit(const std::string& type);

    static int GetStableSize(uint level);
    static int GetLivingSize(uint level);
    static int GetBoothSize(const std::string& itemTypeName);
};

}  // namespace tundrel
