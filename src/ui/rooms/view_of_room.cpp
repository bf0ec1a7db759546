#include "ui/rooms/view_of_room.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/rooms/room_slot.h"
#include "items/kinds/building.h"
#include "scenes/camera_behavior.h"
#include "ui/framework/beside_sheet.h"
#include "ui/framework/subject_light.h"

namespace tundrel {

namespace {

/// Its middle and size, with all that belong to it; no size for one that stands nowhere.
std::pair<engine::Vec3, engine::Vec2> PlaceOf(const Building& room) {
    const auto grids = BaseGridSystem::Instance;
    if (!grids || room.GetGridIndicies().empty()) return {};
    const int controller = room.controllerRoom();
    const auto leader = controller >= 0 ? grids->getRoom(RoomId(controller), room.GetGridID()) : nullptr;
    const Building& shown = leader ? *leader : room;
    const int cells = std::max(shown.GetUsedCells(), int(shown.GetGridIndicies().size()));
    const engine::Vec2 size = grids->cellSize * engine::Vec2(cells, 1);
    const auto first = grids->GetCoordsByCellID(shown.GetRoomID(), shown.GetGridID());
    const engine::Vec3 corner = grids->GetRealPosByGridcoords(first, shown.GetGridID(), cells);
    return {corner + engine::Vec3(size / 2.0f, 0), size};
}

}  // namespace

void ShowBesideSheet(const Building& room, bool hasShelf) {
    if (const auto [middle, size] = PlaceOf(room); size.x > 0) ShowBesideSheet(middle, size, hasShelf);
}

void LookInBesideSheet(const Building& room, bool hasShelf) {
    const auto [middle, size] = PlaceOf(room);
    if (size.x == 0) return;
    std::vector<float> people;
    if (const auto view = BaseRoom::Of(room))
        for (const auto& slot : view->GetAllRoomSlots())
            if (slot->assignedDynamic()) people.push_back(slot->object().WorldPosition().x);
    if (people.empty()) return ShowBesideSheet(middle, size, hasShelf);
    const auto [first, last] = std::ranges::minmax_element(people);
    LookInBesideSheet(middle, size, (*first + *last) / 2, hasShelf);
}

void ShowBesideSpeaker(const Building& room, SubjectLight& light) {
    constexpr float Speaker = 480, Paper = 232, Number = 200;
    constexpr engine::Vec3 Upstairs(0, 0.7f, 0);
    constexpr engine::Vec2 WithNeighbours(1.28f, 1.5f);  // whole ones: nobody upstairs loses his head
    const auto [middle, size] = PlaceOf(room);
    if (size.x > 0) ShowBetweenPapers(middle + Upstairs, size * WithNeighbours, Speaker, Paper, Number);
    light.FallOn(middle, size);
}

void ShowAboveBar(const Building& room, float height) {
    constexpr float Least = 720;  // the interface is at least so high
    const auto view = engine::world::Find<CameraBehavior>();
    const auto camera = engine::Camera::Main();
    if (!view || !camera) return;
    const float screen = std::max(Least, 1280 / camera->Aspect());
    if (const auto [middle, size] = PlaceOf(room); size.x > 0)
        view->RiseAbovePaper(middle.y - size.y / 2, height / screen);
}

void BarIsGone() {
    if (const auto view = engine::world::Find<CameraBehavior>()) view->PaperIsGone();
}

}  // namespace tundrel
