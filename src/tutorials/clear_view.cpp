#include "tutorials/clear_view.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/input/picking.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/on_screen.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr float Unseen = 0.02f;  // so little may be missing

float Common(const Box& a, const Box& b) {
    const Vec2 size = glm::min(a.max(), b.max()) - glm::max(a.min, b.min);
    return std::max(size.x, 0.f) * std::max(size.y, 0.f);
}

clear_view::Front FrontOf(const Object& thing) {
    const auto box = thing.GetInChildren<BoxCollider>();
    const auto [low, high] = box ? box->Bounds() : std::pair(thing.WorldPosition(), thing.WorldPosition());
    constexpr float OfAPoint = 0.2f, NoseAndTail = 0.9f;  // the boxes of alpacas and people are narrow
    const Vec2 size = glm::max(Vec2(high - low), Vec2(std::max(OfAPoint, (high.y - low.y) * NoseAndTail), OfAPoint));
    return {{Vec2(low + high) * 0.5f - size * 0.5f, size}, low.z};
}

/// On which the lowest of them stands, or over which it hangs.
float FloorOf(const std::vector<clear_view::Front>& fronts) {
    constexpr float Storey = 3, InTheGrass = 0.9f;
    float lowest = std::numeric_limits<float>::max();
    for (const auto& front : fronts) lowest = std::min(lowest, front.area.min.y);
    return Storey * std::floor((lowest + InTheGrass) / Storey);
}

/// Of a long room half is enough: the one that is nearer to who is carried there, and what stands beyond its middle.
void Shorten(clear_view::Front& room, const clear_view::Front& who) {
    constexpr float Long = 8, BeyondItsMiddle = 3.2f;
    Box& area = room.area;
    if (area.size.x < Long) return;
    const float width = area.size.x / 2 + BeyondItsMiddle;
    if (who.area.center().x > area.center().x) area.min.x = area.max().x - width;
    area.size.x = width;
}

/// Over a head are its bubble and the arrow, and beside it should be something, too.
clear_view::Front WithRoom(clear_view::Front front) {
    constexpr float Tall = 2.8f, Above = 2.9f, Aside = 1.5f;
    if (front.area.size.y < Tall) {
        front.area.min.x -= Aside;
        front.area.size += Vec2(2 * Aside, Above);
    }
    return front;
}

/// The farm's own interface, as far as a finger meets it.
std::vector<Box> Buttons() {
    std::vector<Box> all;
    const auto interface = ui::FindShown("InGame");
    if (!interface) return all;
    const Vec2 screen = ui::ScreenSize();
    const float air = screen.y * 0.02f;  // for the rim of the light
    for (const auto& image : interface->GetAllInChildren<Image>()) {
        const auto area = image->TakesPresses ? ui::AreaOf(image->object()) : std::nullopt;
        if (area && area->size.x * area->size.y < screen.x * screen.y / 2)
            all.push_back({area->min - air, area->size + 2 * air});
    }
    return all;
}

}  // namespace

float clear_view::Hidden(const Front& front, Vec3 eye, const Screen& screen) {
    constexpr float Edge = 0.05f;
    const float scale =
        screen.size.y / 2 / CameraBehavior::HalfTangent(screen.fieldOfView) / std::max(front.depth - eye.z, 0.1f);
    const Box seen{(front.area.min - Vec2(eye)) * scale + screen.size * 0.5f, front.area.size * scale};
    const float all = seen.size.x * seen.size.y, edge = screen.size.y * Edge;
    float hidden = all - Common(seen, {Vec2(edge), screen.size - 2 * edge});
    for (const Box& button : screen.covered) hidden += Common(seen, button);
    return std::min(hidden / all, 1.f);
}

float clear_view::EyeHeight(float floor, float away, float fieldOfView) {
    constexpr float BelowIt = 0.25f;  // of the picture
    return floor + away * CameraBehavior::HalfTangent(fieldOfView) * (1 - 2 * BelowIt);
}

/// Rather a little aside than farther away, rather farther away than half behind a button, and the floor where it
/// belongs.
Vec3 clear_view::Best(const std::vector<Front>& fronts, Vec3 from, const Screen& screen,
                      const CameraBehavior::Bounds& bounds) {
    constexpr float Farthest = -22, Step = 0.5f, ToAndFro = 1.5f, Missing = 200, Lowest = -2, Highest = 4, Off = 6;
    const float aspect = screen.size.x / screen.size.y;
    Vec3 best = from;
    float least = std::numeric_limits<float>::max();
    const float floor = FloorOf(fronts);
    for (float z = from.z; z >= Farthest; z -= Step) {
        const float halfHeight = -z * CameraBehavior::HalfTangent(screen.fieldOfView), halfWidth = halfHeight * aspect;
        const float left = bounds.left + halfWidth, right = std::max(left, bounds.right - halfWidth);
        const float good = EyeHeight(floor, -z, screen.fieldOfView);
        for (float y = good + Lowest; y <= good + Highest; y += Step)
            for (float x = left; x <= right; x += Step) {
                const Vec3 eye(x, y, z);
                float cost = ToAndFro * std::abs(z - from.z) + std::abs(x - from.x) * 0.5f + Off * std::abs(y - good);
                for (const Front& front : fronts) {
                    if (cost >= least) break;
                    const float hidden = Hidden(front, eye, screen);
                    if (hidden > Unseen) cost += Missing * (hidden + 0.1f);
                }
                if (cost < least) least = cost, best = eye;
            }
    }
    return best;
}

Vec3 clear_view::Near(const Object& thing) {
    constexpr float ToAFigure = 7.5f, ToARoom = 9, Tall = 2.8f;
    const Front front = FrontOf(thing);
    const float away = front.area.size.y < Tall ? ToAFigure : ToARoom;
    return {front.area.center().x, EyeHeight(FloorOf({front}), away, Camera::Main()->FieldOfView), -away};
}

std::optional<Vec3> clear_view::Of(const std::vector<Ref<Object>>& things) {
    constexpr float Nearest = -8, NearestOfAWay = -6, Air = 0.4f;
    constexpr float TolerablyOff = 1, TolerablyFar = 1.15f;  // as the farm is seen most of the time
    const auto view = world::Find<CameraBehavior>();
    if (!view) return std::nullopt;
    const Camera& camera = view->MainCamera();
    const Vec3 now = camera.object().WorldPosition();
    const Screen screen{camera.PixelSize(), camera.FieldOfView, Buttons()};
    std::vector<Front> fronts;
    for (const auto& thing : things)
        if (thing) fronts.push_back(FrontOf(*thing));
    const bool isAWay = fronts.size() > 1;
    if (isAWay) {
        Shorten(fronts[1], fronts[0]);
        for (Front& front : fronts)
            if (&front != &fronts[1]) front.area = {front.area.min - Air, front.area.size + 2 * Air};
    }
    const auto find = [&](const std::vector<Front>& wanted) {
        const Vec3 from(now.x, now.y, isAWay ? NearestOfAWay : std::min(now.z, Nearest));
        return Best(wanted, from, screen, view->CameraBounds);
    };
    const auto alone = fronts;
    if (fronts.size() == 1) fronts = {WithRoom(fronts[0])};
    Vec3 best = find(fronts);
    const bool hasNoRoom = fronts.size() == 1 && Hidden(fronts[0], best, screen) > Unseen;
    if (hasNoRoom) best = find(fronts = alone);  // at the end of the meadow
    const auto isSeen = [&](const Front& front) { return Hidden(front, now, screen) <= Unseen; };
    const float off = now.y - EyeHeight(FloorOf(fronts), -now.z, camera.FieldOfView);
    const bool isTooFar = isAWay && now.z < best.z * TolerablyFar;
    if (std::ranges::all_of(fronts, isSeen) && std::abs(off) < TolerablyOff && !isTooFar) return std::nullopt;
    return glm::distance(best, now) > 0.1f ? std::optional(best) : std::nullopt;
}

}  // namespace tundrel
