#pragma once

#include <vector>

#include "farm/scene/houses.h"

namespace engine {
class Camera;
class Object;
}  // namespace engine

namespace tundrel {

class CameraBehavior;

/// How much of a farm one sees.
namespace farm_view {

constexpr float AboveTheBank = 150;  ///< high enough that its things hide no clock of a room

/// Where one stands to see the houses round x whole: from the near bank up to the ridge, but never nearer than a farm
/// of two floors needs, and never so far that nobody has a face any more. The ground lies so far above the lower edge.
engine::Vec3 Whole(const engine::Camera& camera, const std::vector<RoomPlace>& rooms, float x, float ground = 118);
/// The first view: beside the houses, the yard with its herd stays in sight, on squarer screens, too. Tells from where.
engine::Vec3 Begin(const CameraBehavior& view, const std::vector<RoomPlace>& rooms);
/// One can look a little beyond the outermost rooms, but never lose sight of the farm.
void Fit(engine::Object& bounds, const std::vector<RoomPlace>& rooms);
/// As high as the roofs are where one looks, and a floor higher while a place is chosen; below low ones more lawn is
/// seen than sky above. For each frame.
void LookOverRoofs(CameraBehavior& view, const std::vector<RoomPlace>& rooms);
/// A finger has led the view to other houses: before low ones it comes nearer, before high ones it steps back. For each
/// frame.
void StepUpToHouses(CameraBehavior& view, const std::vector<RoomPlace>& rooms);

}  // namespace farm_view
}  // namespace tundrel
