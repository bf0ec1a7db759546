/*
 * Works out where the camera stands and how far it may move, from its field of view, its aspect
 * and the places of the rooms. Whole is the base: Begin shifts its result for the first view, and
 * StepUpToHouses blends to it once a swipe has ended. Fit stretches the bounds object over the
 * outermost rooms, while LookOverRoofs resets the upper and lower limits for the spot being looked
 * at.
 */
#include "farm/scene/farm_view.h"

#include <algorithm>
#include <cmath>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/scene/camera_behavior.h"

namespace tundrel {

using namespace engine;

static constexpr float Widest = 16.0f / 9, Nearest = 9.1f;
static constexpr float Ground = -0.23f;

Vec3 farm_view::Whole(const Camera& camera, const std::vector<RoomPlace>& rooms, float x, float ground) {
    constexpr float Roof = 1.45f, Farthest = 17.4f;
    constexpr float Canvas = 720, Above = 76;  // what hangs in the sky
    // Screens narrower than 16:9 get a higher canvas, 960 instead of 720 at 4:3, so the fixed
    // margins take a smaller share of it.
    const float canvas = Canvas * std::max(1.0f, Widest / camera.Aspect());
    const float perUnit = 2 * CameraBehavior::HalfTangent(camera.FieldOfView);
    float away = Nearest;
    // A larger distance widens the view and may bring in further rooms, so the pass repeats until
    // none asks for more. It ends because the distance only grows and is capped at Farthest.
    for (bool isLarger = true; isLarger;) {  // from farther away there may be higher houses
        isLarger = false;
        const float halfWidth = away * perUnit / 2 * camera.Aspect();
        for (const auto& room : rooms) {
            if (room.IsOpenAir() || room.Right() < x - halfWidth || room.corner.x > x + halfWidth) continue;
            // The house has to fit between the two margins. At 16:9 with ground 118, a roof over
            // Top 6 needs 7.68 * 720 / 526, about 10.5 units of view height.
            const float height = (room.Top() + Roof - Ground) * canvas / (canvas - ground - Above);
            const float needed = std::min(height / perUnit, Farthest);
            if (needed > away) away = needed, isLarger = true;
        }
    }
    const float height = away * perUnit;
    // The eye is the middle of the picture, so this puts Ground exactly ground / canvas of the
    // height above the lower edge.
    return {x, Ground + height * (0.5f - ground / canvas), -away};
}

Vec3 farm_view::Begin(const CameraBehavior& view, const std::vector<RoomPlace>& rooms) {
    constexpr float Gate = -2, ToTheHouses = 0.7f;  // so much of what is seen in addition lies there
    const Camera& camera = view.MainCamera();
    const float perUnit = CameraBehavior::HalfTangent(camera.FieldOfView);
    Vec3 eye = Whole(camera, rooms, Gate);
    // Nothing shifts at 16:9 and the nearest distance. A wider stretch of view moves the eye left,
    // a narrower one right.
    eye.x -= ToTheHouses * perUnit * (-eye.z * std::min(camera.Aspect(), Widest) - Nearest * Widest);
    world::Find<ViewPoint>()->object().SetWorldPosition(eye);
    return eye;
}

void farm_view::Fit(Object& bounds, const std::vector<RoomPlace>& rooms) {
    // The minimum of an empty range is undefined, so without rooms the old bounds stay.
    if (rooms.empty()) return;
    constexpr float beside = 5.5f;
    // Rooms from -7.5 to 10 give bounds from -13 to 15.5, with their middle at 1.25.
    const float left = std::ranges::min(rooms, {}, [](auto& room) { return room.corner.x; }).corner.x - beside;
    const float right = std::ranges::max(rooms, {}, &RoomPlace::Right).Right() + beside;
    const Vec3 place = bounds.WorldPosition(), size = bounds.Scale();
    bounds.SetWorldPosition({(left + right) / 2, place.y, place.z});
    bounds.SetScale({right - left, size.y, size.z});
    Bus::TriggerEvent(EventName::UpdateGridSize);
}

/// A low house stands above what one has at hand on the near bank, and not below half a sky.
static float LowestEdge(const Camera& camera, float away) {
    constexpr float Bank = 190.0f / 720;
    const float height = 2 * away * CameraBehavior::HalfTangent(camera.FieldOfView);
    return Ground - height * Bank * std::min(1.0f, camera.Aspect() / Widest);
}

void farm_view::LookOverRoofs(CameraBehavior& view, const std::vector<RoomPlace>& rooms) {
    const Camera& camera = view.MainCamera();
    const Vec3 eye = view.Position();  // where it is led: there it has to fit
    const float halfWidth = std::abs(eye.z) * std::tan(glm::radians(camera.FieldOfView) / 2) * camera.Aspect();
    const auto grids = BaseGridSystem::Instance;  // none on a neighbour's farm
    const float nextFloor = grids && grids->baseState == BaseState::Building ? grids->cellSize.y : 0;
    // Comes before both assignments, since the bottom is only lowered from the value found after
    // this call.
    view.calculateCameraColliderBounds();
    view.CameraBounds.top = SightOver(rooms, eye.x, halfWidth) + nextFloor;
    view.CameraBounds.bottom = std::min(view.CameraBounds.bottom, LowestEdge(camera, std::abs(eye.z)));
}

void farm_view::StepUpToHouses(CameraBehavior& view, const std::vector<RoomPlace>& rooms) {
    constexpr float Worth = 1.1f, Seconds = 0.6f;
    if (!view.HasComeToRest() || IsTaught()) return;
    const Camera& camera = view.MainCamera();
    const Vec3 eye = camera.object().WorldPosition(), better = Whole(camera, rooms, eye.x, AboveTheBank);
    // Half of half the view's width, so only rooms touching the middle half of the picture count
    // for stepping back.
    const float aside = -eye.z * CameraBehavior::HalfTangent(camera.FieldOfView) * camera.Aspect() / 2;
    auto middle = rooms;  // for a high house at the edge nobody steps back
    std::erase_if(middle, [&](auto& room) { return room.Right() < eye.x - aside || room.corner.x > eye.x + aside; });
    // The eye's z is negative, so nearer means greater. From -12 it moves for a better place above
    // -10.9 or a middle that needs less than -13.2; the band between keeps small differences from
    // moving the camera.
    const bool isNearer = better.z > eye.z / Worth;
    const bool isFarther = Whole(camera, middle, eye.x, AboveTheBank).z < eye.z * Worth;
    if (isNearer || isFarther) view.blendCamera(better, Seconds, {});
}

}  // namespace tundrel
