#include "ui/rooms/view_of_room.h"

#include <algorithm>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"
#include "ui/framework/beside_sheet.h"

namespace tundrel {

void ShowBesideSheet(const Building& room, bool hasShelf) {
    const auto grids = BaseGridSystem::Instance;
    if (!grids || room.GetGridIndicies().empty()) return;
    const int controller = room.controllerRoom();
    const auto leader = controller >= 0 ? grids->getRoom(RoomId(controller), room.GetGridID()) : nullptr;
    const Building& shown = leader ? *leader : room;
    const int cells = std::max(shown.GetUsedCells(), int(shown.GetGridIndicies().size()));
    const engine::Vec2 size = grids->cellSize * engine::Vec2(cells, 1);
    const auto first = grids->GetCoordsByCellID(shown.GetRoomID(), shown.GetGridID());
    const engine::Vec3 corner = grids->GetRealPosByGridcoords(first, shown.GetGridID(), cells);
    ShowBesideSheet(corner + engine::Vec3(size / 2.0f, 0), size, hasShelf);
}

}  // namespace tundrel
