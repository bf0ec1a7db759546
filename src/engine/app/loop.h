#pragma once

#include "engine/base/math.h"

/// The frame, the same one for a window, a test and a script.
namespace engine::app {

/// The screen that the game thinks it has, in pixels; `safe` is the part without notches and round corners.
void SetScreen(Vec2 pixels, const Box& safe);

/// Some phones take all pictures off a game that rests. Brings back what was on the screen; snapshots are taken anew by
/// whoever shows them.
void RestoreScreen();

/// Clock, fingers, elements, scene, sound, drawing, and last the end of what was destroyed.
/// Seconds below 0 are read off the real clock.
void RunFrame(double seconds = -1);

void Leave();  ///< the player goes to another app, or ends this one
void Return();

}  // namespace engine::app
