/*
 * Tests rays and points against oriented boxes by bringing them into the box's own space, where
 * each axis can be checked alone. Hit narrows the ray to the stretch that lies between all three
 * pairs of faces; Bounds goes the other way and wraps the turned box in world space.
 */
#include "engine/input/picking.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {

static const KnownType<BoxCollider> known;

std::optional<RayHit> BoxCollider::Hit(const Ray& ray) const {
    if (!IsAlive() || !IsActiveAndEnabled()) return std::nullopt;
    // In the box's own space it is upright, however its object is turned. The ray's parameter stays the same there.
    const Mat4& toWorld = object().WorldMatrix();
    // A box scaled to nothing along an axis has no inverse matrix.
    if (glm::determinant(glm::mat3(toWorld)) == 0) return std::nullopt;
    const Mat4 toBox = glm::inverse(toWorld);
    const Vec3 origin = Vec3(toBox * Vec4(ray.origin, 1)) - Center;
    const Vec3 direction = Vec3(toBox * Vec4(ray.direction, 0));
    const Vec3 half = glm::abs(Size) * 0.5f;
    // Starting at 0 rules out boxes behind the ray; a ray that begins inside hits at distance 0.
    float enter = 0, leave = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis) {
        if (direction[axis] == 0) {
            if (std::abs(origin[axis]) > half[axis]) return std::nullopt;
            continue;
        }
        const float a = (-half[axis] - origin[axis]) / direction[axis];
        const float b = (half[axis] - origin[axis]) / direction[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    if (enter > leave) return std::nullopt;
    // `enter` counts lengths of ray.direction: 3 with a direction of length 2 is a distance of 6.
    return RayHit{ray.origin + ray.direction * enter, enter * glm::length(ray.direction)};
}

bool BoxCollider::Contains(Vec3 worldPoint) const {
    const Vec3 point = glm::abs(Vec3(glm::inverse(object().WorldMatrix()) * Vec4(worldPoint, 1)) - Center);
    return glm::all(glm::lessThanEqual(point, glm::abs(Size) * 0.5f));
}

std::pair<Vec3, Vec3> BoxCollider::Bounds() const {
    const Mat4& toWorld = object().WorldMatrix();
    const Vec3 center = Vec3(toWorld * Vec4(Center, 1));
    Vec3 reach(0);
    // Absolute values add up the reach of all three half edges: a 2 by 2 square turned by 45
    // degrees reaches 1.41 each way.
    for (int axis = 0; axis < 3; ++axis) reach += glm::abs(Vec3(toWorld[axis]) * Size[axis] * 0.5f);
    return {center - reach, center + reach};
}

}  // namespace engine
