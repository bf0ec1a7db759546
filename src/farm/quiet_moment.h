#pragma once

namespace tundrel {

bool IsQuiet();  ///< no lesson, no hint and no parcel talks to the player
bool IsIdle();   ///< nor does he do anything on his farm

}  // namespace tundrel
