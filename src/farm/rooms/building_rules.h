#pragma once

#include <string>

#include "data/costs.h"
#include "data/enums.h"

namespace tundrel {

/// Why one more room of a type can't be built yet.
enum class BuildingLock { None, Mission, RoomLimit, OfficeLevel };

BuildingLock LockOf(const std::string& roomType);
BiomLevel MissionFor(const std::string& roomType);  ///< that has to be won first
int OwnedRooms(const std::string& roomType);
int AllowedRooms(const std::string& roomType);  ///< by the present office
int RoomsLeftToBuild(BuildingType side);        ///< of all types that stand on that side only

}  // namespace tundrel
