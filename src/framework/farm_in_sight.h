#pragma once

namespace tundrel {

// What lies over the farm
bool IsFarmFree();          ///< nothing, or a small card about something on it
bool IsFarmBeingCovered();  ///< by a sheet that has not quite arrived: whoever taps past it means the sheet
bool DoesSomebodyTalk();    ///< in a lesson, say: the farm is seen above him
bool IsFarmAtHand();        ///< it is free, or somebody talks: not beside a sheet
bool IsTalkShown();         ///< also below another panel, or while it goes

}  // namespace tundrel
