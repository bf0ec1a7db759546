#pragma once

#include <string>

#include "engine/scene/template.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

/// A bare room with one place for a worker. One can walk through it, and up and down where it is a staircase.
inline engine::Shared<Building> PutUp(const std::string& type, GridId grid, GridPos cell) {
    auto& grids = *BaseGridSystem::Instance;
    const auto building = Building::Create(0, 1, type, true, InventoryOwner::Me);
    const int width = Inventory::Instance().GetTypeSlotSize(type);
    building->GridID = grid;
    building->IsBuilded = true;
    auto& cells = grids.GetGridSystem(grid)->m_cellGrid;
    cells.Resize(grids.GetGridSystem(grid)->gridDimension);
    for (int i = 0; i < width; ++i) {
        building->GridIndicies->push_back(grids.GetCellID(cell.x + i, cell.y, grid));
        *cells.At({cell.x + i, cell.y}) = {CellState::Occupied, building};
    }
    building->SetControllerRoom(building->GetRoomID());

    const auto place = [&](const std::string& side) {
        const float right = 2.5f * float(width), middle = right / 2;
        const float x = side == "Left" ? 0 : side == "Right" ? right : middle, y = side == "Top" ? 3.0f : 0;
        return std::to_string(x) + "," + std::to_string(y);
    };
    std::string ways;
    for (const std::string in : {"Center", "Left", "Right", "Top", "Bottom"})
        for (const std::string out : {"Left", "Right", "Top", "Bottom"}) {
            const bool climbs = in == "Top" || in == "Bottom" || out == "Top" || out == "Bottom";
            if (in == out || (climbs && type != "Stairs")) continue;
            const auto begin = in == "Center" ? "" : place(in) + "; ";
            ways += "<object name='" + in + out + "'> <ConnectionPath in='" + in + "' out='" + out + "' elements='" +
                    begin + (in == "Center" ? place("") : place(out)) + "'/> </object>";
        }
    auto& view = engine::ReadTemplate(
                     "<object name='Room'> <BaseRoom/> <NavRoomModul/> <object name='WorkerSlots'>"
                     "<object name='Spot' position='1,0'> <RoomSlot/> </object> </object>"
                     "<object name='Paths'>" +
                         ways + "</object> </object>",
                     type)
                     .Copy();
    const float x = grids.cellSize.x * float(cell.x);
    view.SetPosition({grid == 2 ? -x - 2.5f * float(width) : x, grids.cellSize.y * float(cell.y), 0});
    building->SetSpawnedMesh(&view);
    view.Get<NavRoomModul>()->SetGrid(*grids.GetGridSystem(grid));
    view.Get<BaseRoom>()->m_buildingData = building;
    view.Get<BaseRoom>()->GridID = grid;
    view.Get<BaseRoom>()->RoomID = building->GetRoomID();
    return building;
}

}  // namespace tundrel
