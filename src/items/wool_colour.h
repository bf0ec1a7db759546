#pragma once

#include "engine/base/math.h"
#include "items/look.h"

namespace tundrel {

/// Which of its three colours most of the wool has: its gradient says so. What is left is for hair and pattern.
int WoolSlot(int gradientType, int gradient);
engine::Color WoolColour(const FullLook& look);

}  // namespace tundrel
