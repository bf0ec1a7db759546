#pragma once

/// What lies over what on the farm. Characters sort themselves between -20000 and -200.
namespace tundrel::farm_layers {

constexpr int Walls = -30000, Shells = -29000, Roofs = -28000;

}  // namespace tundrel::farm_layers
