#pragma once

#include <optional>
#include <vector>

#include "engine/scene/object.h"
#include "farm/scene/camera_behavior.h"

/// Whatever a lesson points at on the farm is seen whole, and none of the farm's own buttons lies over it.
namespace tundrel::clear_view {

/// The nearest place from where all of them are; none if one sees them well from here. Of several the first one is
/// carried into the second: both are seen as large as the screen allows.
std::optional<engine::Vec3> Of(const std::vector<engine::Ref<engine::Object>>& things);

/// From where one looks at who or what is spoken of.
engine::Vec3 Near(const engine::Object& thing);

// The rule, without a scene

/// The side of a thing that one looks at.
struct Front {
    engine::Box area;
    float depth = 0;
};
struct Screen {
    engine::Vec2 size;
    float fieldOfView;
    std::vector<engine::Box> covered;  ///< by buttons and papers
};
/// From where a floor stands at three quarters of the picture, counted from above: a little lawn, and no more sky than
/// there is house.
float EyeHeight(float floor, float away, float fieldOfView);
/// 0: all of it is seen; 1: nothing.
float Hidden(const Front& front, engine::Vec3 eye, const Screen& screen);
engine::Vec3 Best(const std::vector<Front>& fronts, engine::Vec3 from, const Screen& screen,
                  const CameraBehavior::Bounds& bounds);

}  // namespace tundrel::clear_view
