#pragma once

#include <string>

namespace tundrel {

class Character;

/// A place for everybody: a room, the gate, the meadow, or a hike.
std::string WhereIs(const Character& who);

}  // namespace tundrel
