#pragma once

#include <optional>
#include <string_view>

#include "engine/base/math.h"
#include "engine/scene/object.h"

/// Where things are on the screen: elements of the interface and things of the world alike.
namespace engine::ui {

/// The thing of that name that is shown, be it only after scrolling a list; the topmost one if there are several. In a
/// path, "Info/FarmName", each name lies somewhere below the one before. Tests, scripts and lessons name a button by
/// it.
Ref<Object> FindShown(std::string_view path);

/// Where the player sees a point of the thing: by the camera that draws last of those that show it there.
std::optional<Vec2> PlaceOf(const Object& thing, Vec3 point);

/// The part of the screen that it takes, in pixels. Things of the world, such as a room or a sign on a map, take that
/// of their box; what has none is a point. None if no camera shows it.
std::optional<Box> AreaOf(const Object& thing);

}  // namespace engine::ui
