#pragma once

#include <functional>
#include <vector>

#include "data/ids.h"
#include "farm/grid/grid_system.h"

namespace tundrel {

/// A farm seen from outside: where walls, roofs and fences come, as corners of its cells. Both asks both grids.
class Outline {
public:
    using Places = std::vector<engine::Vec3>;

    static Outline OfOwnFarm();  ///< while it is rearranged, as it stands then
    Outline() = default;
    explicit Outline(engine::Vec2 cellSize) : m_cellSize(cellSize) {}
    void Add(const GridShape& grid, const CellGrid& cells);

    Places GetTops(BuildingType side, bool addInside) const;
    Places GetTopsInsides(BuildingType side, int checkDir) const;  ///< 1 right, -1 left, 0 in between
    Places GetLeftTops(BuildingType side) const;
    Places GetRightTops(BuildingType side) const;
    Places GetLeftSides(BuildingType side, int height, bool basementAdd) const;
    Places GetRightSides(BuildingType side, int height, bool basementAdd) const;
    Places GetMaxLeftSideUps(BuildingType side) const;
    Places GetRoomsInSize(int size, BuildingType side, bool basementAdd) const;
    /// Free ground: 0 all, 1 with a room only before it, 2 only after it, 3 on both sides, 4 on neither.
    Places GetFieldsPos(int stateCheck, GridId grid) const;
    Places GetNonFieldsPos(BuildingType side) const;
    Places GetGroundPos(int depth, int groundOverSize, bool all, int blockedState) const;

    // Just outside of the farm, where the garden and the gate stand
    engine::Vec3 GetLeftGrid() const;
    engine::Vec3 GetRightGrid() const;

    /// Does another room stand beside the one at this place?
    bool IsConnectedOnLeft(engine::Vec3 position, BuildingType side) const;
    bool IsConnectedOnRight(engine::Vec3 position, BuildingType side) const;

private:
    struct Grid;
    void ForEachGrid(BuildingType side, const std::function<void(const Grid&)>& look) const;
    Places Tops(BuildingType side, bool backwards, const std::function<bool(const Grid&, int x, int y)>& fits) const;
    Places TopEnds(BuildingType side, int step) const;
    engine::Vec3 Outside(bool isLeft) const;
    bool IsConnected(engine::Vec3 position, BuildingType side, bool onRight) const;

    struct Grid : GridShape {
        CellGrid cells;
        engine::Vec2 cellSize;

        int Width() const { return cells.Size().x; }
        int Floors() const { return cells.Size().y; }
        bool Stands(int x, int y) const { return cells.At({x, y}) && cells.StateOf({x, y}) == CellState::Occupied; }
        bool IsEmpty(int x, int y) const { return cells.At({x, y}) && cells.StateOf({x, y}) == CellState::Empty; }
        bool IsTop(int y) const { return y == Floors() - 1; }
        engine::Vec3 Place(int x, int y, bool lowered = false, int size = 1) const;
    };
    std::vector<Grid> m_grids;
    engine::Vec2 m_cellSize{2.5f, 3};
};

}  // namespace tundrel
