#pragma once

#include <optional>
#include <string>

#include "engine/ui/rect.h"

namespace tundrel {

/// What the player gets flies from its place on the screen to where it is counted, or into his bag. So many pictures.
void FlyHome(engine::Vec3 from, const std::string& itemType, int pieces, std::optional<engine::Vec3> target = {});

/// One thing that is seen already, such as the picture on a card: first it shows itself, large and over all else, for
/// so long. Meanwhile its panel can leave.
void FlyHome(const engine::Rect& picture, const std::string& itemType, engine::Vec3 showsItselfAt, float staysFor);

}  // namespace tundrel
