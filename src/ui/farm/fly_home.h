#pragma once

#include <optional>
#include <string>

#include "engine/ui/rect.h"

namespace tundrel {

/// What the player gets flies from its place on the screen to where it is counted, or into his bag. So many pictures.
void FlyHome(engine::Vec3 from, const std::string& itemType, int pieces, std::optional<engine::Vec3> target = {});

/// One thing that is seen already, such as the picture on a card: it leaves its place as it is, over all that lies
/// there.
void FlyHome(const engine::Rect& picture, const std::string& itemType);

}  // namespace tundrel
