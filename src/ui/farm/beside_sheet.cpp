#include "ui/farm/beside_sheet.h"

#include <algorithm>
#include <utility>

#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "farm/scene/camera_behavior.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float Sheet = 588, Shelf = 148, Purse = 66;

/// What papers leave free of the screen, in its units. They keep clear of a notch, and push further into the farm.
Box FreeOf(const Camera& camera, float left, float right, float below, float above) {
    const Vec2 unit = UnitsOf(camera) / ui::ScreenSize();
    const Box safe = ui::SafeAreaPixels();
    return {safe.min * unit + Vec2(left, below), safe.size * unit - Vec2(left + right, below + above)};
}

/// A place of the farm in the middle of the screen, where `unit` is one of its own. Papers leave that much free.
void Visit(const Camera& camera, Vec2 place, float unit, const Box& free) {
    const Vec2 units = UnitsOf(camera), hidden(units.x - free.max().x, free.min.y);
    const float distance = units.y / unit / (2 * CameraBehavior::HalfTangent(camera.FieldOfView));
    if (const auto view = world::Find<CameraBehavior>()) view->Visit(Vec3(place, -distance), hidden / units);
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
        const Box free = FreeOf(camera, 0, Sheet, hasShelf ? Shelf : Floor, Ceiling);
        const float across = free.size.x / size.x, unit = std::clamp(free.size.y / size.y, across, MostHidden * across);
        const float reach = std::max(0.0f, size.x - free.size.x / unit) / 2 + BesideWall;
        const float x = std::clamp(at, middle.x - reach, middle.x + reach);
        const float rest = std::max(0.0f, free.size.y - size.y * unit) / 2;
        const Vec2 aside = (units / 2.0f - Vec2(free.center().x, free.min.y + rest)) / unit;
        Visit(camera, Vec2(x, middle.y - size.y / 2) + aside, unit, free);
        if (const auto view = body ? world::Find<CameraBehavior>() : nullptr)
            view->StayWith(*body, aside.x, middle.x - reach, middle.x + reach);
    });
}

void ShowAbovePaper(Vec2 from, Vec2 to, float right, float below) {
    Show([=](const Camera& camera) {
        const Vec2 units = UnitsOf(camera);
        const Box free = FreeOf(camera, 0, right, below, Purse);
        const float farthest = -CameraBehavior::HARD_BOUND_Z_MAX * 2 * CameraBehavior::HalfTangent(camera.FieldOfView);
        const float unit =
            std::max(units.y / farthest, std::min(free.size.x / (to.x - from.x), free.size.y / (to.y - from.y)));
        const Vec2 aside = (units / 2.0f - Vec2(free.center().x, free.min.y)) / unit;
        Visit(camera, Vec2((from.x + to.x) / 2, from.y) + aside, unit, free);
    });
}

void ShowBetweenPapers(Vec3 middle, Vec2 size, float right, float below, float left) {
    constexpr float Margin = 1.1f;
    Show([=](const Camera& camera) {
        const Vec2 units = UnitsOf(camera);
        const Box free = FreeOf(camera, left, right, below, Purse);
        const float unit = std::min(free.size.x / size.x, free.size.y / size.y) / Margin;
        Visit(camera, Vec2(middle) + (units / 2.0f - free.center()) / unit, unit, free);
    });
}

}  // namespace tundrel
