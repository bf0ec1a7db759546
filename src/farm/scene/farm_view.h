#pragma once

#include <vector>

#include "farm/scene/houses.h"

namespace engine {
class Object;
}

namespace tundrel {

class CameraBehavior;

/// How much of a farm one sees.
namespace farm_view {

/// Squarer screens show less of the house, never smaller faces: the yard with its herd stays where it is.
void StepAside(CameraBehavior& view);
/// One can look a little beyond the outermost rooms, but never lose sight of the farm.
void Fit(engine::Object& bounds, const std::vector<RoomPlace>& rooms);
/// As high as the roofs are where one looks; for each frame.
void LookOverRoofs(CameraBehavior& view, const std::vector<RoomPlace>& rooms);

}  // namespace farm_view
}  // namespace tundrel
