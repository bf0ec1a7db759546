#pragma once

#include "engine/app/options.h"

namespace tundrel {

/// Writes a picture of every panel, with the farm behind it.
void DrawScreens(const engine::app::Options& options);

}  // namespace tundrel
