#include "ui/farm/beside_sheet.h"

#include <algorithm>
#include <utility>

#include "engine/scene/world.h"
#include "farm/scene/camera_behavior.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float Sheet = 588, Shelf = 148, Purse = 66;

/// A place of the farm in the middle of the screen, which is so high there. Papers hide this share of it below.
void Visit(const Camera& camera, Vec2 place, float height, float hidden) {
    const float distance = height / (2 * CameraBehavior::HalfTangent(camera.FieldOfView));
    if (const auto view = world::Find<CameraBehavior>()) view->Visit(Vec3(place, -distance), hidden);
}

}  // namespace

Vec2 UnitsOf(const Camera& camera) {
    const float width = std::max(1280.0f, 720 * camera.Aspect());  // the interface is at least so large
    return {width, width / camera.Aspect()};
}

void ShowInAnyShape(std::function<void()> show) {
    show();
    if (const auto view = world::Find<CameraBehavior>())
        view->OnNewShape([show = std::move(show)] { ShowInAnyShape(show); });
}

/// What `look` leads the view to depends on the screen's shape.
static void Show(std::function<void(const Camera&)> look) {
    ShowInAnyShape([look = std::move(look)] {
        if (const auto camera = Camera::Main()) look(*camera);
    });
}

void ShowBesideSheet(Vec3 middle, Vec2 size, bool hasShelf) {
    ShowBetweenPapers(middle, size, Sheet, hasShelf ? Shelf : 0);
}

void LookInBesideSheet(Vec3 middle, Vec2 size, float at, Object& somebody, bool hasShelf) {
    constexpr float Floor = 56, Ceiling = 20;  // below hangs a room's clock, above lie the boards of the next floor
    constexpr float MostHidden = 2.2f;         // this much wider it may be
    constexpr float BesideWall = 0.8f;         // so far one sees past it: nobody's neighbour stands there
    Show([=, body = Ref<Object>(&somebody)](const Camera& camera) {
        const Vec2 units = UnitsOf(camera);
        const float below = hasShelf ? Shelf : Floor;
        const Vec2 free(units.x - Sheet, units.y - below - Ceiling);
        const float unit = std::clamp(free.y / size.y, free.x / size.x, MostHidden * free.x / size.x);
        const float reach = std::max(0.0f, size.x - free.x / unit) / 2 + BesideWall;
        const float x = std::clamp(at, middle.x - reach, middle.x + reach);
        const float rest = std::max(0.0f, free.y - size.y * unit) / 2;
        Visit(camera, {x + Sheet / 2 / unit, middle.y - size.y / 2 + (units.y / 2 - below - rest) / unit},
              units.y / unit, below / units.y);
        if (const auto view = body ? world::Find<CameraBehavior>() : nullptr)
            view->StayWith(*body, Sheet / 2 / unit, middle.x - reach, middle.x + reach);
    });
}

void ShowAbovePaper(Vec2 from, Vec2 to, float right, float below) {
    Show([=](const Camera& camera) {
        const Vec2 units = UnitsOf(camera), free = units - Vec2(right, Purse + below);
        const float farthest = -CameraBehavior::HARD_BOUND_Z_MAX * 2 * CameraBehavior::HalfTangent(camera.FieldOfView);
        const float unit = std::max(units.y / farthest, std::min(free.x / (to.x - from.x), free.y / (to.y - from.y)));
        Visit(camera, Vec2((from.x + to.x + right / unit) / 2, from.y + (units.y / 2 - below) / unit), units.y / unit,
              below / units.y);
    });
}

void ShowBetweenPapers(Vec3 middle, Vec2 size, float right, float below, float left) {
    constexpr float Margin = 1.1f;
    Show([=](const Camera& camera) {
        const Vec2 units = UnitsOf(camera);
        const float aspect = camera.Aspect();
        const Vec2 free = (units - Vec2(left + right, Purse + below)) / units;
        const Vec2 freeMiddle = Vec2(left, below) / units + free / 2.0f;

        const float seen = Margin * std::max(size.y / free.y, size.x / free.x / aspect);
        Visit(camera, Vec2(middle) + (Vec2(0.5f) - freeMiddle) * Vec2(seen * aspect, seen), seen, below / units.y);
    });
}

}  // namespace tundrel
