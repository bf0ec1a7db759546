#pragma once

namespace tundrel {

bool IsQuiet();  ///< no lesson and no hint talks to the player, nor is he to choose a farm
bool IsIdle();   ///< nor does he do anything on his farm

}  // namespace tundrel
