#include "farm/grid/outline.h"

#include <algorithm>
#include <functional>

#include "farm/base_grid_system.h"
#include "items/kinds/building.h"

namespace tundrel::outline {

namespace {

/// One grid, looked at from outside. Beyond its edges nothing stands.
struct Grid {
    const GridSystem& grid;
    const CellGrid& cells;
    int width = cells.Size().x, floors = cells.Size().y, ground = grid.BasementSize;

    bool IsIn(int x, int y) const { return cells.At({x, y}) != nullptr; }
    bool Stands(int x, int y) const { return IsIn(x, y) && cells.StateOf({x, y}) == CellState::Occupied; }
    bool IsEmpty(int x, int y) const { return IsIn(x, y) && cells.StateOf({x, y}) == CellState::Empty; }
    bool IsTop(int y) const { return y == floors - 1; }

    engine::Vec3 Place(int x, int y, bool lowered = false, int size = 1) const {
        auto place = BaseGridSystem::Instance->GetRealPosByGridcoords({x, y}, GridId(grid.GridID), size);
        if (lowered) place.y -= grid.GroundBasementOffset;
        return place;
    }
};

void ForEachGrid(BuildingType side, const std::function<void(const Grid&)>& look) {
    const auto& grids = *BaseGridSystem::Instance;
    for (const auto& grid : grids.gridSystems)
        if (side == BuildingType::Both || grid->buildingType == side)
            look({*grid, grids.IsEditing() ? grid->m_EditcellGrid : grid->m_cellGrid});
}

/// All cells that stand above the ground, column by column; the place is the one on top of them.
Places Tops(BuildingType side, bool backwards, const std::function<bool(const Grid&, int x, int y)>& fits) {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        for (int i = 0; i < grid.width; ++i)
            for (int y = grid.ground; y < grid.floors; ++y)
                if (const int x = backwards ? grid.width - 1 - i : i; grid.Stands(x, y) && fits(grid, x, y))
                    places.push_back(grid.Place(x, y + 1));
    });
    return places;
}

}  // namespace

Places GetTops(BuildingType side, bool addInside) {
    return Tops(side, false, [addInside](const Grid& grid, int x, int y) {
        if (grid.IsTop(y)) return true;
        const bool isInside = grid.Stands(x - 1, y + 1) || grid.Stands(x + 1, y + 1);
        return grid.IsEmpty(x, y + 1) && (addInside || !isInside);
    });
}

Places GetTopsInsides(BuildingType side, int checkDir) {
    return Tops(side, false, [checkDir](const Grid& grid, int x, int y) {
        if (grid.IsTop(y)) return true;
        const bool left = grid.Stands(x - 1, y + 1), right = grid.Stands(x + 1, y + 1);
        return grid.IsEmpty(x, y + 1) && left == (checkDir <= 0) && right == (checkDir >= 0);
    });
}

/// Where a roof ends towards the next column in this direction.
static Places TopEnds(BuildingType side, int step) {
    return Tops(side, step < 0, [step](const Grid& grid, int x, int y) {
        const int next = x + step;
        const bool isOpen = grid.IsTop(y) || grid.IsEmpty(x, y + 1);
        if (next < 0 || next >= grid.width) return isOpen;
        return !grid.Stands(next, y) && isOpen && (grid.IsTop(y) || grid.IsEmpty(next, y + 1));
    });
}

Places GetRightTops(BuildingType side) { return TopEnds(side, 1); }
Places GetLeftTops(BuildingType side) { return TopEnds(side, -1); }

static bool IsLowered(const Grid& grid, int height, bool basementAdd) {
    return basementAdd && height == 0 && grid.grid.buildingType == BuildingType::Farmhouse;
}

Places GetLeftSides(BuildingType side, int height, bool basementAdd) {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        const int floor = grid.ground + height;
        for (int x = grid.width - 1; x >= 0 && floor < grid.floors; --x)
            if (grid.Stands(x, floor) && (x == grid.width - 1 || grid.IsEmpty(x + 1, floor)))
                places.push_back(grid.Place(x, floor, IsLowered(grid, height, basementAdd)));
    });
    return places;
}

Places GetRightSides(BuildingType side, int height, bool basementAdd) {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        const int floor = grid.ground + height;
        if (floor >= grid.floors) return;
        const auto add = [&](int x) { places.push_back(grid.Place(x, floor, IsLowered(grid, height, basementAdd))); };
        for (int x = 1; x < grid.width; ++x)
            if (grid.Stands(x, floor) && !grid.Stands(x - 1, floor)) add(x);
        if (grid.Stands(0, floor)) add(0);
    });
    return places;
}

/// Chimneys stand on the outermost column.
Places GetMaxLeftSideUps(BuildingType side) {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        if (!places.empty()) return;
        for (int x = grid.width - 1; x >= 0 && places.empty(); --x) {
            const bool isEnd = x == grid.width - 1 || grid.IsEmpty(x + 1, grid.ground);
            if (!grid.Stands(x, grid.ground) || !isEnd) continue;
            for (int y = grid.ground; y < grid.floors; ++y)
                if (grid.Stands(x, y)) places.push_back(grid.Place(x, y));
        }
    });
    return places;
}

Places GetRoomsInSize(int size, BuildingType side, bool basementAdd) {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        const GridId id(grid.grid.GridID);
        const bool isLowered = basementAdd && grid.grid.buildingType == BuildingType::Farmhouse;
        for (const auto& room : BaseGridSystem::Instance->GetBuildingsFromGrid(id, "")) {
            const auto& type = room->ItemTypeName();
            if (room->GetUsedCells() != size || type.find("Field") != std::string::npos || type == "Entrance") continue;
            const auto first = BaseGridSystem::Instance->GetCoordsByCellID(room->GetRoomID(), id);
            places.push_back(grid.Place(first.x, first.y, isLowered, size));
        }
    });
    return places;
}

Places GetFieldsPos(int stateCheck, GridId gridID) {
    Places places;
    const auto fits = [stateCheck](bool left, bool right) {
        return stateCheck == 0 || (stateCheck == 1 && left && !right) || (stateCheck == 2 && right && !left) ||
               (stateCheck == 3 && left && right) || (stateCheck == 4 && !left && !right);
    };
    ForEachGrid(BuildingType::Both, [&](const Grid& grid) {
        if (gridID != -1 && grid.grid.GridID != gridID) return;
        for (int x = 0; x < grid.width; ++x)
            if (grid.IsEmpty(x, grid.ground) && fits(grid.Stands(x - 1, grid.ground), grid.Stands(x + 1, grid.ground)))
                places.push_back(grid.Place(x, grid.ground, true));
        if (grid.grid.GridID == BaseGridSystem::Instance->GetFieldGridID() &&
            fits(grid.Stands(grid.width - 1, grid.ground), false))
            places.push_back(grid.Place(grid.width, grid.ground, true));
    });
    return places;
}

Places GetNonFieldsPos(BuildingType side) {
    Places places;
    ForEachGrid(side, [&](const Grid& grid) {
        for (int x = 0; x < grid.width; ++x)
            if (grid.Stands(x, grid.ground)) places.push_back(grid.Place(x, grid.ground, true));
    });
    return places;
}

Places GetGroundPos(int depth, int groundOverSize, bool all, int blockedState) {
    Places places;
    ForEachGrid(BuildingType::Both, [&](const Grid& grid) {
        const int floor = grid.ground - depth;
        for (int x = 0; x < grid.width + groundOverSize; ++x) {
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

static engine::Vec3 Outside(bool isLeft) {
    const auto& grids = BaseGridSystem::Instance->gridSystems;
    const auto grid = std::ranges::find(grids, isLeft, [](auto& own) { return own->isLeft; });
    if (grid == grids.end()) return engine::Vec3(0);
    const int column = (*grid)->gridDimension.x + (isLeft ? 0 : 1);
    return Grid{**grid, (*grid)->m_cellGrid}.Place(column, (*grid)->BasementSize, true, 2);
}

engine::Vec3 GetLeftGrid() { return Outside(true); }
engine::Vec3 GetRightGrid() { return Outside(false); }

/// Columns count on from the first or from the last one of the room.
static bool IsConnected(engine::Vec3 position, BuildingType side, bool onRight) {
    const auto& grids = *BaseGridSystem::Instance;
    const auto grid = std::ranges::find(grids.gridSystems, side, [](auto& own) { return own->buildingType; });
    if (grid == grids.gridSystems.end()) return false;
    const GridId id((*grid)->GridID);
    const auto at = grids.GetCoordsByPos(position, id);
    const auto room = (*grid)->m_cellGrid.At(at) ? grids.getRoom(grids.GetCellID(at.x, at.y, id), id) : nullptr;
    if (!room) return false;
    const auto first = grids.GetCoordsByCellID(room->GetRoomID(), id);
    const int column = first.x + (onRight ? int(room->GetGridIndicies().size()) : -1);
    return (*grid)->m_cellGrid.At({column, first.y}) && grids.getRoom(grids.GetCellID(column, first.y, id), id);
}

bool IsConnectedOnLeft(engine::Vec3 position, BuildingType side) { return IsConnected(position, side, false); }
bool IsConnectedOnRight(engine::Vec3 position, BuildingType side) { return IsConnected(position, side, true); }

}  // namespace tundrel::outline
