#pragma once

#include <functional>

#include "engine/base/math.h"
#include "engine/render/camera.h"
#include "engine/scene/object.h"

namespace tundrel {

/// The screen's size in the units of the panels.
engine::Vec2 UnitsOf(const engine::Camera& camera);

/// Calls what shows a place beside papers: now, and again when the screen gets another shape while it is shown.
void ShowInAnyShape(std::function<void()> show);

/// Moves the farm until this stands in the middle of what a sheet, and a shelf below, leave free. It goes back with the
/// sheet.
void ShowBesideSheet(engine::Vec3 middle, engine::Vec2 size, bool hasShelf = false);
/// Looks into it instead: it fills what the papers leave free, what is beside and above it stays out of sight. That
/// place inside is as near to the middle as the walls allow, and somebody who walks about stays in the picture.
void LookInBesideSheet(engine::Vec3 middle, engine::Vec2 size, float at, engine::Object& somebody,
                       bool hasShelf = false);
/// What lies between these corners stands right on a paper that takes so much of the lower side, and left of another.
/// The sky has the rest.
void ShowAbovePaper(engine::Vec2 from, engine::Vec2 to, float right, float below);
/// The farm beside papers that take so much of the right and lower side, and for whoever stands at the left.
void ShowBetweenPapers(engine::Vec3 middle, engine::Vec2 size, float right, float below, float left = 0);

}  // namespace tundrel
