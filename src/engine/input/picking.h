#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <utility>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

struct RayHit {
    Vec3 point{0};
    float distance = 0;
};

/// An oriented box that rays and points are tested against. It rides on its object.
class BoxCollider : public Component {
public:
    Vec3 Center{0};
    Vec3 Size{1};

    /// Where the ray enters the box, or nothing. Disabled or hidden boxes are never hit.
    std::optional<RayHit> Hit(const Ray& ray) const;
    bool Contains(Vec3 worldPoint) const;
    /// The corners of the upright box around it, right after any move.
    std::pair<Vec3, Vec3> Bounds() const;

private:
    BOOST_DESCRIBE_CLASS(BoxCollider, (Component), (Center, Size), (), ())
};

}  // namespace engine
