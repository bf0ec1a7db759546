#include "farm/scene/farm_view.h"

#include <algorithm>
#include <cmath>

#include "core/event_bus.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "scenes/camera_behavior.h"

namespace tundrel {

using namespace engine;

void farm_view::StepAside(CameraBehavior& view) {
    constexpr float widest = 16.0f / 9;
    const Camera& camera = view.MainCamera();
    if (camera.Aspect() >= widest) return;
    Object& eye = world::Find<ViewPoint>()->object();
    const Vec3 from = eye.WorldPosition();
    const float halfHeight = -from.z * std::tan(glm::radians(camera.FieldOfView) / 2);
    eye.SetWorldPosition({from.x + halfHeight * (widest - camera.Aspect()), from.y, from.z});
}

void farm_view::Fit(Object& bounds, const std::vector<RoomPlace>& rooms) {
    if (rooms.empty()) return;
    constexpr float beside = 5.5f;
    const float left = std::ranges::min(rooms, {}, [](auto& room) { return room.corner.x; }).corner.x - beside;
    const float right = std::ranges::max(rooms, {}, &RoomPlace::Right).Right() + beside;
    const Vec3 place = bounds.WorldPosition(), size = bounds.Scale();
    bounds.SetWorldPosition({(left + right) / 2, place.y, place.z});
    bounds.SetScale({right - left, size.y, size.z});
    KVREventManager::TriggerEvent(EventName::UpdateGridSize);
}

void farm_view::LookOverRoofs(CameraBehavior& view, const std::vector<RoomPlace>& rooms) {
    const Camera& camera = view.MainCamera();
    const Vec3 eye = camera.object().WorldPosition();
    const float halfWidth = std::abs(eye.z) * std::tan(glm::radians(camera.FieldOfView) / 2) * camera.Aspect();
    view.CameraBounds.top = SightOver(rooms, eye.x, halfWidth);
}

}  // namespace tundrel
