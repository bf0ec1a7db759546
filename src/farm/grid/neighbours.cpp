#include <algorithm>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"

// What lies beside a room.
namespace tundrel {

using engine::Shared;

Shared<Building> BaseGridSystem::GetNeighbours(const Building& building, RoomDirection side,
                                               RoomDirection& comeIn) const {
    const GridId gridID = building.GetGridID();
    const auto* grid = GetGridSystem(gridID);
    if (!grid || building.GetGridIndicies().empty()) return nullptr;
    const GridPos first = GetCoordsByCellID(building.GetRoomID(), gridID);
    const GridPos last = GetCoordsByCellID(RoomId(building.GetGridIndicies().back()), gridID);

    if (side == RoomDirection::Left && !grid->GridEntryPoints.empty() && grid->GridEntryPoints[0].OwnCell == first) {
        if (comeIn == RoomDirection::Left || comeIn == RoomDirection::Right) comeIn = Opposite(comeIn);
        const auto& entry = grid->GridEntryPoints[0];
        const GridId other(entry.ConnectedGridID);
        const auto beyond = getRoom(GetCellID(entry.CellTarget.x, entry.CellTarget.y, other), other);
        if (!beyond || !beyond->IsDeleted) return beyond;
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
    const auto room = getRoom(GetCellID(cell.x, cell.y, gridID), gridID);
    return room && !room->IsDeleted ? room : nullptr;
}

std::vector<Shared<Building>> BaseGridSystem::GetNeighbours(const Building& building) const {
    const GridId gridID = building.GetGridID();
    const GridPos size = GetGridDim(gridID), first = GetCoordsByCellID(building.GetRoomID(), gridID);
    const int right = first.x + int(building.GetGridIndicies().size());
    std::vector<Shared<Building>> rooms;
    for (const GridPos cell :
         {GridPos{first.x, first.y + 1}, {first.x, first.y - 1}, {first.x - 1, first.y}, {right, first.y}})
        if (cell.x >= 0 && cell.y >= 0 && cell.x < size.x && cell.y < size.y)
            rooms.push_back(getRoom(GetCellID(cell.x, cell.y, gridID), gridID));
    return rooms;
}

std::vector<Shared<Building>> BaseGridSystem::GetSurroundedBuildings(const Building& building) const {
    const GridId gridID = building.GetGridID();
    const GridPos size = GetGridDim(gridID), first = GetCoordsByCellID(building.GetRoomID(), gridID);
    const int right = first.x + int(building.GetGridIndicies().size());
    std::vector<Shared<Building>> rooms;
    for (int x = std::max(first.x - 1, 0); x <= std::min(right, size.x - 1); ++x)
        for (int y = std::max(first.y - 1, 0); y <= std::min(first.y + 1, size.y - 1); ++y)
            if (const auto room = getRoom(GetCellID(x, y, gridID), gridID);
                room && room.get() != &building && !std::ranges::count(rooms, room))
                rooms.push_back(room);
    return rooms;
}

bool BaseGridSystem::HasStairsOnTop(RoomId room, GridId grid) const {
    const auto [x, y] = GetCoordsByCellID(room, grid);
    const auto above = y + 1 < GetGridDim(grid).y ? getRoom(GetCellID(x, y + 1, grid), grid) : nullptr;
    return above && above->IsStairs();
}

bool BaseGridSystem::HasStairsOnBottom(RoomId room, GridId grid) const {
    const auto [x, y] = GetCoordsByCellID(room, grid);
    const auto below = y > 0 ? getRoom(GetCellID(x, y - 1, grid), grid) : nullptr;
    return below && below->IsStairs();
}

bool BaseGridSystem::IsUnderFoundation(RoomId room, GridId gridID) const {
    const auto* grid = GetGridSystem(gridID);
    return grid && GetCoordsByCellID(room, gridID).y == grid->BasementSize - 1;
}

}  // namespace tundrel
