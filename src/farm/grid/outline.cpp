#include "farm/grid/outline.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"

namespace tundrel {

using Places = Outline::Places;

Outline Outline::OfOwnFarm() {
    const auto& grids = *BaseGridSystem::Instance;
    Outline outline(grids.cellSize);
    for (const auto& grid : grids.gridSystems)
        outline.Add(*grid, grids.IsEditing() ? grid->m_EditcellGrid : grid->m_cellGrid);
    return outline;
}

void Outline::Add(const GridShape& grid, const CellGrid& cells) { m_grids.push_back({grid, cells, m_cellSize}); }

engine::Vec3 Outline::Grid::Place(int x, int y, bool lowered, int size) const {
    return {gridOrigin.x + cellSize.x * float(isLeft ? -(x + size) : x),
            gridOrigin.y + cellSize.y * float(y) + (y >= BasementSize && !lowered ? GroundBasementOffset : 0), 0};
}

void Outline::ForEachGrid(BuildingType side, const std::function<void(const Grid&)>& look) const {
    for (const auto& grid : m_grids)
        if (side == BuildingType::Both || grid.buildingType == side) look(grid);
}

/// All cells that stand above the ground, column by column; the place is the one on top of them.
Places Outline::Tops(BuildingType side, bool backwards,
                     const std::function<bool(const Grid&, int x, int y)>& fits) const {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        for (int i = 0; i < grid.Width(); ++i)
            for (int y = grid.BasementSize; y < grid.Floors(); ++y)
                if (const int x = backwards ? grid.Width() - 1 - i : i; grid.Stands(x, y) && fits(grid, x, y))
                    places.push_back(grid.Place(x, y + 1));
    });
    return places;
}

Places Outline::GetTops(BuildingType side, bool addInside) const {
    return Tops(side, false, [addInside](const Grid& grid, int x, int y) {
        if (grid.IsTop(y)) return true;
        const bool isInside = grid.Stands(x - 1, y + 1) || grid.Stands(x + 1, y + 1);
        return grid.IsEmpty(x, y + 1) && (addInside || !isInside);
    });
}

Places Outline::GetTopsInsides(BuildingType side, int checkDir) const {
    return Tops(side, false, [checkDir](const Grid& grid, int x, int y) {
        if (grid.IsTop(y)) return true;
        const bool left = grid.Stands(x - 1, y + 1), right = grid.Stands(x + 1, y + 1);
        return grid.IsEmpty(x, y + 1) && left == (checkDir <= 0) && right == (checkDir >= 0);
    });
}

/// Where a roof ends towards the next column in this direction.
Places Outline::TopEnds(BuildingType side, int step) const {
    return Tops(side, step < 0, [step](const Grid& grid, int x, int y) {
        const int next = x + step;
        const bool isOpen = grid.IsTop(y) || grid.IsEmpty(x, y + 1);
        if (next < 0 || next >= grid.Width()) return isOpen;
        return !grid.Stands(next, y) && isOpen && (grid.IsTop(y) || grid.IsEmpty(next, y + 1));
    });
}

Places Outline::GetRightTops(BuildingType side) const { return TopEnds(side, 1); }
Places Outline::GetLeftTops(BuildingType side) const { return TopEnds(side, -1); }

static bool IsLowered(const GridShape& grid, int height, bool basementAdd) {
    return basementAdd && height == 0 && grid.buildingType == BuildingType::Farmhouse;
}

Places Outline::GetLeftSides(BuildingType side, int height, bool basementAdd) const {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        const int floor = grid.BasementSize + height, last = grid.Width() - 1;
        for (int x = last; x >= 0 && floor < grid.Floors(); --x)
            if (grid.Stands(x, floor) && (x == last || grid.IsEmpty(x + 1, floor)))
                places.push_back(grid.Place(x, floor, IsLowered(grid, height, basementAdd)));
    });
    return places;
}

Places Outline::GetRightSides(BuildingType side, int height, bool basementAdd) const {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        const int floor = grid.BasementSize + height;
        if (floor >= grid.Floors()) return;
        const auto add = [&](int x) { places.push_back(grid.Place(x, floor, IsLowered(grid, height, basementAdd))); };
        for (int x = 1; x < grid.Width(); ++x)
            if (grid.Stands(x, floor) && !grid.Stands(x - 1, floor)) add(x);
        if (grid.Stands(0, floor)) add(0);
    });
    return places;
}

/// Chimneys stand on the outermost column.
Places Outline::GetMaxLeftSideUps(BuildingType side) const {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        if (!places.empty()) return;
        const int ground = grid.BasementSize;
        for (int x = grid.Width() - 1; x >= 0 && places.empty(); --x) {
            const bool isEnd = x == grid.Width() - 1 || grid.IsEmpty(x + 1, ground);
            if (!grid.Stands(x, ground) || !isEnd) continue;
            for (int y = ground; y < grid.Floors(); ++y)
                if (grid.Stands(x, y)) places.push_back(grid.Place(x, y));
        }
    });
    return places;
}

Places Outline::GetRoomsInSize(int size, BuildingType side, bool basementAdd) const {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        const bool isLowered = basementAdd && grid.buildingType == BuildingType::Farmhouse;
        std::set<const Building*> seen;
        for (int x = 0; x < grid.Width(); ++x)
            for (int y = 0; y < grid.Floors(); ++y) {
                const auto& room = grid.cells.At({x, y})->room;
                if (!room || !seen.insert(room.get()).second || room->GetUsedCells() != size) continue;
                const auto& type = room->ItemTypeName();
                if (Building::IsField(type) || type == "Entrance") continue;
                places.push_back(grid.Place(x, y, isLowered, size));
            }
    });
    return places;
}

Places Outline::GetFieldsPos(int stateCheck, GridId gridID) const {
    Places places;
    const auto fits = [stateCheck](bool left, bool right) {
        return stateCheck == 0 || (stateCheck == 1 && left && !right) || (stateCheck == 2 && right && !left) ||
               (stateCheck == 3 && left && right) || (stateCheck == 4 && !left && !right);
    };
    ForEachGrid(BuildingType::Both, [&](const Grid& grid) {
        if (gridID != -1 && grid.GridID != gridID) return;
        const int ground = grid.BasementSize, width = grid.Width();
        for (int x = 0; x < width; ++x)
            if (grid.IsEmpty(x, ground) && fits(grid.Stands(x - 1, ground), grid.Stands(x + 1, ground)))
                places.push_back(grid.Place(x, ground, true));
        if (grid.buildingType == BuildingType::Field && fits(grid.Stands(width - 1, ground), false))
            places.push_back(grid.Place(width, ground, true));
    });
    return places;
}

Places Outline::GetNonFieldsPos(BuildingType side) const {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        for (int x = 0; x < grid.Width(); ++x)
            if (grid.Stands(x, grid.BasementSize)) places.push_back(grid.Place(x, grid.BasementSize, true));
    });
    return places;
}

Places Outline::GetGroundPos(int depth, int groundOverSize, bool all, int blockedState) const {
    Places places;
    ForEachGrid(BuildingType::Both, [&](const Grid& grid) {
        const int floor = grid.BasementSize - depth;
        for (int x = 0; x < grid.Width() + groundOverSize; ++x) {
            const bool isTaken = grid.Stands(x, floor), isGroundTaken = grid.Stands(x, 0);
            const bool fits = blockedState == 0   ? !isTaken
                              : blockedState == 1 ? !isTaken && !isGroundTaken
                              : blockedState == 2 ? !isTaken && isGroundTaken
                                                  : false;
            if (all || fits) places.push_back(grid.Place(x, floor));
        }
    });
    return places;
}

engine::Vec3 Outline::Outside(bool isLeft) const {
    const auto grid = std::ranges::find(m_grids, isLeft, &Grid::isLeft);
    if (grid == m_grids.end()) return engine::Vec3(0);
    return grid->Place(grid->gridDimension.x + (isLeft ? 0 : 1), grid->BasementSize, true, 2);
}

engine::Vec3 Outline::GetLeftGrid() const { return Outside(true); }
engine::Vec3 Outline::GetRightGrid() const { return Outside(false); }

/// Columns count on from the first or from the last one of the room.
bool Outline::IsConnected(engine::Vec3 position, BuildingType side, bool onRight) const {
    const auto grid = std::ranges::find(m_grids, side, &Grid::buildingType);
    if (grid == m_grids.end()) return false;
    const engine::Vec2 way = (engine::Vec2(position) - grid->gridOrigin) / m_cellSize;
    const int x = int(std::floor(grid->isLeft ? -way.x : way.x)), y = int(std::floor(way.y));
    const auto roomAt = [&](int column) {
        const auto* cell = grid->cells.At({column, y});
        return cell ? cell->room : nullptr;
    };
    const auto room = roomAt(x);
    if (!room) return false;
    int next = x;
    while (roomAt(next) == room) next += onRight ? 1 : -1;
    return roomAt(next) != nullptr;
}

bool Outline::IsConnectedOnLeft(engine::Vec3 position, BuildingType side) const {
    return IsConnected(position, side, false);
}
bool Outline::IsConnectedOnRight(engine::Vec3 position, BuildingType side) const {
    return IsConnected(position, side, true);
}

}  // namespace tundrel
