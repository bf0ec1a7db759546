#pragma once

#include <vector>

#include "engine/scene/object.h"

/// What lies on the world map lies close: a light on one place leaves the names of all others whole. Boxes are pixels.
namespace tundrel {

class PlaceOnMap;

namespace light_on_map {

std::vector<engine::Box> Names(const PlaceOnMap* except = nullptr);
engine::Box Around(const PlaceOnMap& place, const engine::Box& area);  ///< and its own name
bool IsOnMap(const engine::Object& sign);
/// Who has come along, and stands beside one of the signs: he is lit whole, or not at all.
std::vector<engine::Ref<engine::Object>> Visitors(const engine::Object& sign);

}  // namespace light_on_map
}  // namespace tundrel
