#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

/// Red, green, blue and alpha from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color Hex(std::uint32_t rrggbb, float alpha = 1) {
        return {float(rrggbb >> 16 & 255) / 255, float(rrggbb >> 8 & 255) / 255, float(rrggbb & 255) / 255, alpha};
    }
    bool operator==(const Color&) const = default;
};

/// A rectangle given by its lower left corner and its size.
struct Box {
    Vec2 min{0};
    Vec2 size{0};

    Vec2 max() const { return min + size; }
    Vec2 center() const { return min + size * 0.5f; }
    bool Contains(Vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max().x && p.y < max().y; }
};

/// A half-line into the world, as a camera sends it through a point of the screen. The direction has length 1.
struct Ray {
    Vec3 origin{0};
    Vec3 direction{0, 0, 1};
};

/// The next place on a straight way, at most `step` further; the last step lands exactly on the target.
inline Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
    const float distance = glm::distance(from, to);
    return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
}

}  // namespace engine
