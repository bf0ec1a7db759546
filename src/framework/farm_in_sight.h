#pragma once

namespace tundrel {

// What lies over the farm
bool IsFarmFree();        ///< nothing, or a small card about something on it
bool DoesSomebodyTalk();  ///< in a lesson, say: the farm is seen above him
bool IsTalkShown();       ///< also below another panel, or while it goes

}  // namespace tundrel
