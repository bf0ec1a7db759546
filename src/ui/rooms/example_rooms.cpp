#include "ui/rooms/example_rooms.h"

#include <algorithm>
#include <utility>

#include "economy/gamedata_handler.h"
#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

engine::Shared<Building> ExampleRoom(const std::string& type, uint level) {
    if (const auto room = engine::Cast<Building>(Inventory::Instance().GetFirstItem(type))) return room;
    const auto office = Inventory::Instance().GetFirstItem("Office");
    while (GamedataHandler::GetMaxBuildingLevelByHQ(type) < level && office->Level() < GamedataHandler::MAX_HQ_LEVEL)
        office->ChangeLevel(office->Level() + 1);
    auto& grids = *BaseGridSystem::Instance;
    const auto room = Building::Create(0, level, type, true, InventoryOwner::Me);
    room->IsBuilded = true;
    const auto before = std::exchange(grids.RoomType, type);
    for (const auto& grid : grids.gridSystems) {
        const auto spaces = grids.GetSlotSpaces(GridId(grid->GridID));
        if (spaces.empty()) continue;
        auto cells = spaces.front().cellsIDs;
        std::ranges::sort(cells);
        room->GridID = grid->GridID;
        room->GridIndicies->assign(cells.begin(), cells.end());
        grids.addRoom(room);
        grids.SetCells(room, CellState::Occupied);
        grids.SetMeshToGridPos(room, {});
        break;
    }
    grids.RoomType = before;
    return room;
}

}  // namespace tundrel
