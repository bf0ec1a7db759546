#pragma once

#include "engine/scene/object.h"

namespace tundrel {

/// A thing comes from where another one lies, into its own place: off a shelf, out of a pocket.
void Leap(engine::Object& thing, const engine::Object& from);

}  // namespace tundrel
