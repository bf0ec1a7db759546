#include <algorithm>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"

// Cells, and what stands on them.
namespace tundrel {

using engine::Shared;

RoomId BaseGridSystem::GetCellID(int x, int y, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    return RoomId(grid ? y + x * grid->gridDimension.y : 0);
}

GridPos BaseGridSystem::GetCoordsByCellID(RoomId cellID, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid || grid->gridDimension.y <= 0) return {};
    return {cellID / grid->gridDimension.y, cellID % grid->gridDimension.y};
}

const BaseGridSystem::RoomDic* BaseGridSystem::FindRegistry(GridId grid) const {
    const auto& registries = IsEditing() ? editRoomDics : roomDics;
    const auto found = registries.find(grid);
    return found == registries.end() ? nullptr : &found->second;
}

const CellGrid* BaseGridSystem::CellsOf(GridId gridID) const {
    auto* grid = GetGridSystem(gridID);
    return grid ? &CellsOf(*grid) : nullptr;
}

Shared<Building> BaseGridSystem::getRoom(RoomId cell, GridId grid) const {
    const auto* registry = FindRegistry(grid);
    if (!registry) return nullptr;
    const auto found = registry->m_rooms.find(cell);
    return found == registry->m_rooms.end() ? nullptr : found->second;
}

std::vector<Shared<Building>> BaseGridSystem::GetBuildingsFromGrid(GridId grid, const std::string& typePart) const {
    const auto* registry = FindRegistry(grid);
    auto rooms = registry ? registry->m_roomIndices : std::vector<Shared<Building>>{};
    std::erase_if(rooms, [&](auto& room) { return room->ItemTypeName().find(typePart) == std::string::npos; });
    return rooms;
}

CellState BaseGridSystem::GetCellState(int x, int y, GridId grid) const {
    const auto* cells = CellsOf(grid);
    return cells ? cells->StateOf({x, y}) : CellState::Empty;
}

LevelType BaseGridSystem::GetLevelTypeByCellID(RoomId cell, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid) return LevelType::Ground;
    const auto [x, y] = GetCoordsByCellID(cell, gridID);
    if (y > 0 && grid->m_cellGrid.StateOf({x, y - 1}) != CellState::Empty) return LevelType::Upstairs;
    return y == grid->BasementSize ? LevelType::Ground : LevelType::Basement;
}

BuildingType BaseGridSystem::GetBuildingTypeOfGrid(GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    return grid ? grid->buildingType : BuildingType::Both;
}

Shared<Building> BaseGridSystem::GetLastBuilding(GridId gridID, int floor) const {
    const auto* grid = GetGridSystem(gridID);
    const auto* cell = grid ? grid->m_cellGrid.At({grid->gridDimension.x - 1, floor}) : nullptr;
    return cell ? cell->room : nullptr;
}

GridPos BaseGridSystem::GetGridDim(GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    return grid ? grid->gridDimension : GridPos{};
}

GridId BaseGridSystem::GetFieldGridID() const {
    const auto found =
        std::ranges::find(gridSystems, BuildingType::Field, [](auto& grid) { return grid->buildingType; });
    return GridId(found == gridSystems.end() ? 0 : (*found)->GridID);
}

void BaseGridSystem::SetCells(const Shared<Building>& room, CellState state, bool wholeColumns) {
    auto* grid = GetGridSystem(room->GridID);
    if (!grid) return;
    auto& cells = CellsOf(*grid);
    for (const int id : room->GetGridIndicies()) {
        const auto pos = GetCoordsByCellID(RoomId(id), room->GetGridID());
        if (wholeColumns)
            for (int y = 0; y < cells.Size().y; ++y) cells.At({pos.x, y})->cellState = CellState::Locked;
        if (auto* cell = cells.At(pos)) *cell = {state, room};
    }
}

void BaseGridSystem::FreeCells(const std::vector<int>& ids, GridId gridID) {
    auto* grid = GetGridSystem(gridID);
    if (!grid) return;
    for (const int id : ids)
        if (auto* cell = CellsOf(*grid).At(GetCoordsByCellID(RoomId(id), gridID))) *cell = {};
}

}  // namespace tundrel
