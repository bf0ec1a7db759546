#pragma once

#include <boost/describe.hpp>
#include <functional>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "items/grid_setup.h"

namespace tundrel {

class BaseRoom;
class Building;
class Character;
class RoomSlot;

RoomDirection Opposite(RoomDirection side);  ///< of Center it is Bottom

enum class CellState : int { Empty, Occupied, Locked };  // fields stand on empty cells

struct Cell {
    CellState cellState = CellState::Empty;
    engine::Shared<Building> room;
};

/// The cells of a grid. Outside of it nothing is free.
class CellGrid {
public:
    Cell* At(GridPos cell);  ///< none outside
    const Cell* At(GridPos cell) const;
    CellState StateOf(GridPos cell) const;
    GridPos Size() const { return m_size; }
    void Resize(GridPos size);  ///< what lies inside both sizes stays

private:
    GridPos m_size;
    std::vector<Cell> m_cells;
};

/// One of the two grids, and whoever lives on it without a room of his own: he borrows free places here and there.
class GridSystem : public engine::Component, public GridShape {
public:
    CellGrid m_cellGrid, m_EditcellGrid;
    GridPos gridDimensionOrigin;            // on the first day
    engine::Ref<BaseRoom> GridBaseRoom;     // the invisible room beyond the last column
    engine::Shared<Building> GridBuilding;  // it as a building; not in the inventory

    void ApplyMoveableToInvisableRoom(const engine::Shared<Character>& character, bool InstantSetToRoom);
    void RemoveMoveableFromInvisableRoom(const engine::Shared<Character>& character);
    /// He has arrived or waited long enough; what next?
    void MoveableReachedActionTarget(const engine::Shared<Character>& character, engine::Ref<RoomSlot> slot,
                                     const engine::Shared<Building>& building, bool InstantSetToRoom);
    engine::Shared<Building> PickRandomRoom(const Character& character) const;
    engine::Ref<RoomSlot> GetFreeRoomSlot(const Building& building, const Character& character) const;

    void AddHiddenMoveable();  ///< nobody walks about while the farm is rebuilt
    void ReapplyHiddenMoveable();
    void ResetInvisableRoom();

private:
    void Started() override;
    void Frame() override;
    void SetToInvisableRoom(int id);
    engine::Routine StartAfterSpawning(engine::Shared<Character> character, bool InstantSetToRoom);
    engine::Routine StayAndIdle(engine::Ref<RoomSlot> slot, engine::Shared<Building> room, engine::Ref<RoomSlot> place);
    engine::Ref<RoomSlot> SlotOf(const engine::Shared<Character>& character) const;
    engine::Ref<RoomSlot> Borrow(const engine::Shared<Character>& character, const Building& room) const;
    void ClearMoveableFromAllSlots(const engine::Shared<Character>& character) const;
    void ForgetSlots();

    std::vector<engine::Ref<RoomSlot>> freeSlots;  // one for each who has no room
    std::vector<engine::Shared<Character>> hiddenMoveables;
    std::vector<std::function<void()>> delayedLoadedAction;  // as soon as the farm stands
    int LastsettedSize = -1;                                 // columns for which the invisible room has its place
};

}  // namespace tundrel
