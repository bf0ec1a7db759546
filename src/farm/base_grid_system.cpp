#include "farm/base_grid_system.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "farm/new_farm.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

static const engine::KnownType<BaseGridSystem> known("BaseGridSystem");
engine::Ref<BaseGridSystem> BaseGridSystem::Instance;

void BaseGridSystem::Created() {
    if (!Instance) Instance = this;
    SetGrids(LoadGrids());
}

void BaseGridSystem::SetGrids(const std::vector<GridShape>& grids) {
    for (const auto& grid : gridSystems) grid->object().Destroy();
    gridSystems.clear();
    for (const auto& shape : grids) {
        auto& grid = engine::Object::Make("Grid " + std::to_string(shape.GridID), &object()).Add<GridSystem>();
        static_cast<GridShape&>(grid) = shape;
        grid.gridDimensionOrigin = shape.gridDimension;
        gridSystems.push_back(&grid);
    }
}

GridSystem* BaseGridSystem::GetGridSystem(int gridID) const {
    const auto found = std::ranges::find(gridSystems, gridID, [](auto& grid) { return grid->GridID; });
    return found == gridSystems.end() ? nullptr : found->Get();
}

RoomId BaseGridSystem::GetCellID(int x, int y, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    return RoomId(grid ? y + x * grid->gridDimension.y : 0);
}

GridPos BaseGridSystem::GetCoordsByCellID(RoomId cellID, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid || grid->gridDimension.y <= 0) return {};
    return {cellID / grid->gridDimension.y, cellID % grid->gridDimension.y};
}

engine::Shared<Building> BaseGridSystem::getRoom(RoomId cellID, GridId gridID) const {
    for (auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (!room->IsDeleted && room->GridID == gridID && std::ranges::count(room->GetGridIndicies(), int(cellID)))
            return room;
    return nullptr;
}

engine::Shared<Building> BaseGridSystem::GetNeighbours(const Building& building, RoomDirection side,
                                                       RoomDirection& comeIn) const {
    const auto* grid = GetGridSystem(building.GridID);
    if (!grid || building.GetGridIndicies().empty()) return nullptr;
    const GridPos first = GetCoordsByCellID(building.GetRoomID(), building.GetGridID());
    const GridPos last = GetCoordsByCellID(RoomId(building.GetGridIndicies().back()), building.GetGridID());

    if (side == RoomDirection::Left && !grid->GridEntryPoints.empty() && grid->GridEntryPoints[0].OwnCell == first) {
        if (comeIn == RoomDirection::Left)
            comeIn = RoomDirection::Right;
        else if (comeIn == RoomDirection::Right)
            comeIn = RoomDirection::Left;
        const auto& entry = grid->GridEntryPoints[0];
        const GridId other(entry.ConnectedGridID);
        return getRoom(GetCellID(entry.CellTarget.x, entry.CellTarget.y, other), other);
    }

    GridPos cell = first;
    if (side == RoomDirection::Top)
        ++cell.y;
    else if (side == RoomDirection::Bottom)
        --cell.y;
    else if (side == RoomDirection::Left)
        --cell.x;
    else if (side == RoomDirection::Right)
        cell = {last.x + 1, last.y};
    else
        return nullptr;
    if (cell.x < 0 || cell.y < 0 || cell.x >= grid->gridDimension.x || cell.y >= grid->gridDimension.y) return nullptr;
    return getRoom(GetCellID(cell.x, cell.y, building.GetGridID()), building.GetGridID());
}

}  // namespace tundrel
