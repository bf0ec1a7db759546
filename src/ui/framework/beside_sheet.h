#pragma once

#include "engine/base/math.h"

namespace tundrel {

/// Moves the farm until this stands in the middle of what a sheet, and a shelf below, leave free. It goes back with the
/// sheet.
void ShowBesideSheet(engine::Vec3 middle, engine::Vec2 size, bool hasShelf = false);
/// Looks into it instead: it fills what the papers leave free, what is beside and above it stays out of sight. Somebody
/// inside is as near to the middle as its walls allow.
void LookInBesideSheet(engine::Vec3 middle, engine::Vec2 size, float somebody, bool hasShelf = false);
/// All that stands on the ground between two places, up to this height, above a shelf. The sky has the rest.
void ShowLandBesideSheet(float left, float right, float top);
/// The farm beside papers that take so much of the right and lower side, and for whoever stands at the left.
void ShowBetweenPapers(engine::Vec3 middle, engine::Vec2 size, float right, float below, float left = 0);

}  // namespace tundrel
