/*
 * Finds cameras and converts between pixels, rays and points in the world. Every camera enters
 * itself in a global list for as long as it lives, and Main and ThatShows search that list. The
 * conversions rest on View and Projection, which are worked out anew at each call, in a
 * left-handed space with depths from -1 to 1.
 */
#include "engine/render/camera.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/device.h"
#include "engine/render/gl.h"
#include "engine/render/painter.h"
#include "engine/render/render_texture.h"
#include "engine/scene/object.h"
#include "engine/scene/type.h"

namespace engine {

bool FromText(std::string_view text, std::shared_ptr<RenderTexture>& texture) {
    Vec2 size{0};
    // On failure the texture stays as it was. Fractions of a pixel are cut off below.
    if (!FromText(text, size) || size.x < 1 || size.y < 1 || size.x > 4096 || size.y > 4096) return false;
    texture = RenderTexture::Later(int(size.x), int(size.y));
    return true;
}

template <>
void detail::CopyField(const std::shared_ptr<RenderTexture>& from, std::shared_ptr<RenderTexture>& to) {
    // The copy gets a texture of its own with the same size, so two cameras don't draw into one.
    to = from ? RenderTexture::Later(from->Width(), from->Height()) : nullptr;
}

namespace {

const KnownType<Camera> known;

}  // namespace

std::vector<Camera*>& Cameras() {
    // Never freed, so that cameras destroyed at the very end of the program still find the list.
    static auto* cameras = new std::vector<Camera*>;
    return *cameras;
}

Camera::Camera() { Cameras().push_back(this); }
Camera::~Camera() { std::erase(Cameras(), this); }

Vec2 Camera::PixelSize() const { return Target ? Vec2(Target->Width(), Target->Height()) : device::Size(); }

float Camera::Aspect() const {
    const Vec2 size = PixelSize();
    return size.x / std::max(size.y, 1.f);
}

Vec3 Camera::Forward() const { return glm::normalize(Vec3(object().WorldMatrix()[2])); }

Mat4 Camera::View() const {
    // The camera's own scale must not scale what it sees.
    Mat4 pose = object().WorldMatrix();
    for (int axis = 0; axis < 3; ++axis) {
        const float length = glm::length(Vec3(pose[axis]));
        if (length > 0) pose[axis] /= length;
    }
    return glm::inverse(pose);
}

Mat4 Camera::Projection() const {
    // Size is half the visible height: 5 at an aspect of 2 shows 20 by 10 units.
    if (Orthographic) return glm::orthoLH_NO(-Size * Aspect(), Size * Aspect(), -Size, Size, Near, Far);
    return glm::perspectiveLH_NO(glm::radians(FieldOfView), Aspect(), Near, Far);
}

Ray Camera::ScreenRay(Vec2 pixel) const { return ViewportRay(pixel / PixelSize()); }

Ray Camera::ViewportRay(Vec2 point) const {
    const Mat4 back = glm::inverse(Projection() * View());
    auto unproject = [&](float depth) {
        const Vec4 at = back * Vec4(point * 2.f - 1.f, depth, 1);
        return Vec3(at) / at.w;
    };
    // The ray starts on the near plane, not at the camera itself.
    const Vec3 start = unproject(-1);
    return {start, glm::normalize(unproject(1) - start)};
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
    const Vec4 seen = View() * Vec4(world, 1);
    const Vec4 clip = Projection() * seen;
    // A point level with the camera would divide by zero.
    const float w = clip.w == 0 ? 1e-6f : clip.w;
    return {(Vec2(clip) / w + 1.f) * 0.5f * PixelSize(), seen.z};
}

Vec3 Camera::ScreenToWorld(Vec2 pixel, float distance) const {
    const Ray ray = ScreenRay(pixel);
    const float along = glm::dot(ray.direction, Forward());
    const float start = glm::dot(ray.origin - object().WorldPosition(), Forward());
    // `distance` is measured along Forward, while the ray runs at a slant from the near plane. For
    // a distance of 10, a start of 1 and `along` of 0.9, the ray goes (10 - 1) / 0.9 = 10 units.
    return ray.origin + ray.direction * ((distance - start) / along);
}

void Camera::RenderNow() {
    // The local pointer keeps the texture alive even if Target changes while drawing.
    if (const auto target = Target; target && BringGl()) Painter::DrawInto(*target, *this);
}

Ref<Camera> Camera::Main() {
    Ref<Camera> first;
    for (Camera* camera : Cameras()) {
        if (!camera->IsActiveAndEnabled() || camera->Target || !camera->Layers) continue;
        if (camera->object().Tag == "MainCamera") return camera;
        // Without the tag, the camera created first wins.
        if (!first) first = camera;
    }
    return first;
}

Ref<Camera> Camera::ThatShows(const Object& thing, Vec3 point) {
    Ref<Camera> top;
    for (Camera* camera : Cameras()) {
        if (!camera->IsActiveAndEnabled() || camera->Target || !(camera->Layers >> thing.Layer & 1)) continue;
        const Vec3 at = camera->WorldToScreen(point);
        const bool isSeen = at.z > 0 && Box{Vec2(0), camera->PixelSize()}.Contains(at);
        // At equal Depth the camera created later wins.
        if (isSeen && (!top || camera->Depth >= top->Depth)) top = camera;
    }
    return top;
}

PlaneHit OnPlane(const Ray& ray, float depth) {
    // A ray almost parallel to the plane gives its own origin and false. A plane behind the ray
    // also gives false, but with the true crossing point.
    if (std::abs(ray.direction.z) < 1e-6f) return {ray.origin, false};
    const float distance = (depth - ray.origin.z) / ray.direction.z;
    return {ray.origin + ray.direction * distance, distance >= 0};
}

}  // namespace engine
