#pragma once

#include <vector>

#include "data/ids.h"
#include "engine/base/math.h"

/// Where walls, roofs and fences come: corners along the outline of all rooms. Both asks both grids.
namespace tundrel::outline {

using Places = std::vector<engine::Vec3>;

Places GetTops(BuildingType side, bool addInside);
Places GetTopsInsides(BuildingType side, int checkDir);  ///< 1 right, -1 left, 0 in between
Places GetLeftTops(BuildingType side);
Places GetRightTops(BuildingType side);
Places GetLeftSides(BuildingType side, int height, bool basementAdd);
Places GetRightSides(BuildingType side, int height, bool basementAdd);
Places GetMaxLeftSideUps(BuildingType side);
Places GetRoomsInSize(int size, BuildingType side, bool basementAdd);
Places GetFieldsPos(int stateCheck, GridId grid);
Places GetNonFieldsPos(BuildingType side);
Places GetGroundPos(int depth, int groundOverSize, bool all, int blockedState);

// Just outside of the farm, where the garden and the gate stand
engine::Vec3 GetLeftGrid();
engine::Vec3 GetRightGrid();

/// Does another room stand beside the one at this place?
bool IsConnectedOnLeft(engine::Vec3 position, BuildingType side);
bool IsConnectedOnRight(engine::Vec3 position, BuildingType side);

}  // namespace tundrel::outline
