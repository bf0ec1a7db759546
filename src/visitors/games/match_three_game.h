#pragma once

#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "farm/grid/grid_system.h"

namespace tundrel {

/// A patch of the quilt. Its place is counted in fields, as that of the fields is: 0,0 is the lower left one.
struct GridGameElement {
    int Type = 0;
    tundrel::GridPos GridPos;
    engine::Vec2 position{0};  // on its way to its field
    bool isMoving = true;
    bool isGone = false;
};

/// Three in a row: two neighbours change places, three or more alike in a line go, and what lies above falls down.
/// The rules of the game; UI_Patches shows it.
class MatchThreeGame {
public:
    using Piece = std::shared_ptr<GridGameElement>;
    using Pieces = std::vector<Piece>;
    static constexpr int None = -1, Right = 0, Left = 1, Up = 2, Down = 3;

    /// The kinds of the first pieces, the lowest row first; new ones are of the first so many kinds.
    MatchThreeGame(const std::vector<std::vector<int>>& StartUp, int RandomTypeMAx);

    /// All move on, and one that rests is examined.
    void Frame(float seconds);

    // Under the finger: the way since it went down, in fields
    void SetDragElement(const Piece& dragingElement) { DragingElement = dragingElement; }
    void Drag(engine::Vec2 way, bool isUp);

    const Pieces& All() const { return m_pieces; }
    const Piece& At(tundrel::GridPos cell) const;  ///< none outside and on an empty field
    const Piece& Dragged() const { return DragingElement; }
    const Piece& Partner() const { return ElementOnSwitch; }
    int LastDir() const { return m_lastDir; }
    tundrel::GridPos GridSize() const { return m_size; }
    int Score = 0;

    /// The line of its kind through this piece, along the row (0) or the column (1).
    Pieces CheckNeighbour(const Piece& piece, int axis) const;

private:
    Piece& Cell(tundrel::GridPos cell) { return CellMember[std::size_t(cell.y * m_size.x + cell.x)]; }
    void setElementDirty(const Piece& piece);
    void ExamineOne();
    void Settle(const std::vector<int>& cleared);

    tundrel::GridPos m_size;
    Pieces m_pieces, CellMember, dirtyElements;
    Piece DragingElement, ElementOnSwitch;
    int m_lastDir = None;
    float TargetLerp = 0;  // the pull: above a half they change places
    int m_kinds;
};

}  // namespace tundrel
