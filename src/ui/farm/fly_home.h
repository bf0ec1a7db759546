#pragma once

#include <optional>
#include <string>

#include "engine/base/math.h"

namespace tundrel {

/// What the player gets flies from its place on the screen to where it is counted, or into his bag. So many pictures.
void FlyHome(engine::Vec3 from, const std::string& itemType, int pieces, std::optional<engine::Vec3> target = {});

}  // namespace tundrel
