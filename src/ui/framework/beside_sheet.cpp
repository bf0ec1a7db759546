#include "ui/framework/beside_sheet.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/world.h"
#include "scenes/camera_behavior.h"

namespace tundrel {

using namespace engine;

void ShowBesideSheet(Vec3 middle, Vec2 size, bool hasShelf) {
    constexpr float Sheet = 588, Shelf = 148;
    ShowBetweenPapers(middle, size, Sheet, hasShelf ? Shelf : 0);
}

void ShowBetweenPapers(Vec3 middle, Vec2 size, float right, float below, float left) {
    constexpr float Purse = 66, Margin = 1.1f;  // of an interface at least 1280 x 720
    const auto camera = Camera::Main();
    if (!camera) return;
    const float aspect = camera->Aspect(), width = std::max(1280.0f, 720 * aspect), height = width / aspect;
    const Vec2 free((width - left - right) / width, (height - Purse - below) / height);
    const Vec2 freeMiddle(left / width + free.x / 2, below / height + free.y / 2);

    const float seen = Margin * std::max(size.y / free.y, size.x / free.x / aspect);
    const float distance = seen / (2 * std::tan(glm::radians(camera->FieldOfView) / 2));
    const Vec2 place = Vec2(middle) + (Vec2(0.5f) - freeMiddle) * Vec2(seen * aspect, seen);
    if (const auto view = world::Find<CameraBehavior>()) view->Visit(Vec3(place, -distance), below / height);
}

}  // namespace tundrel
