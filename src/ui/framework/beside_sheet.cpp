#include "ui/framework/beside_sheet.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/world.h"
#include "scenes/camera_behavior.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float Sheet = 588, Shelf = 148;

/// The interface is at least so large.
Vec2 UnitsOf(const Camera& camera) {
    const float width = std::max(1280.0f, 720 * camera.Aspect());
    return {width, width / camera.Aspect()};
}

/// A place of the farm in the middle of the screen, which is so high there. Papers hide this share of it below.
void Visit(const Camera& camera, Vec2 place, float height, float hidden) {
    const float distance = height / (2 * std::tan(glm::radians(camera.FieldOfView) / 2));
    if (const auto view = world::Find<CameraBehavior>()) view->Visit(Vec3(place, -distance), hidden);
}

}  // namespace

void ShowBesideSheet(Vec3 middle, Vec2 size, bool hasShelf) {
    ShowBetweenPapers(middle, size, Sheet, hasShelf ? Shelf : 0);
}

void LookInBesideSheet(Vec3 middle, Vec2 size, float somebody, bool hasShelf) {
    constexpr float Floor = 54, MostHidden = 2.2f;  // below it a room's sign hangs; this much wider it may be
    const auto camera = Camera::Main();
    if (!camera) return;
    const Vec2 units = UnitsOf(*camera);
    const float below = hasShelf ? Shelf : Floor;
    const Vec2 free(units.x - Sheet, units.y - below);
    const float unit = std::clamp(free.y / size.y, free.x / size.x, MostHidden * free.x / size.x);
    const float reach = std::max(0.0f, size.x - free.x / unit) / 2;
    const float x = std::clamp(somebody, middle.x - reach, middle.x + reach);
    const float rest = std::max(0.0f, free.y - size.y * unit) / 2;
    Visit(*camera, {x + Sheet / 2 / unit, middle.y - size.y / 2 + (units.y / 2 - below - rest) / unit}, units.y / unit,
          below / units.y);
}

void ShowBetweenPapers(Vec3 middle, Vec2 size, float right, float below, float left) {
    constexpr float Purse = 66, Margin = 1.1f;  // of an interface at least 1280 x 720
    const auto camera = Camera::Main();
    if (!camera) return;
    const Vec2 units = UnitsOf(*camera);
    const float aspect = camera->Aspect();
    const Vec2 free = (units - Vec2(left + right, Purse + below)) / units;
    const Vec2 freeMiddle = Vec2(left, below) / units + free / 2.0f;

    const float seen = Margin * std::max(size.y / free.y, size.x / free.x / aspect);
    Visit(*camera, Vec2(middle) + (Vec2(0.5f) - freeMiddle) * Vec2(seen * aspect, seen), seen, below / units.y);
}

}  // namespace tundrel
