#include "farm/grid/grid_system.h"

#include <algorithm>
#include <utility>

namespace tundrel {

RoomDirection Opposite(RoomDirection side) {
    using enum RoomDirection;
    return side == Bottom ? Top : side == Left ? Right : side == Right ? Left : Bottom;
}

Cell* CellGrid::At(GridPos cell) { return const_cast<Cell*>(std::as_const(*this).At(cell)); }

const Cell* CellGrid::At(GridPos cell) const {
    if (cell.x < 0 || cell.y < 0 || cell.x >= m_size.x || cell.y >= m_size.y) return nullptr;
    return &m_cells[std::size_t(cell.y + cell.x * m_size.y)];
}

CellState CellGrid::StateOf(GridPos cell) const {
    const auto* found = At(cell);
    return found ? found->cellState : CellState::Locked;
}

void CellGrid::Resize(GridPos size) {
    CellGrid resized;
    resized.m_size = {std::max(size.x, 0), std::max(size.y, 0)};
    resized.m_cells.resize(std::size_t(resized.m_size.x) * std::size_t(resized.m_size.y));
    for (int x = 0; x < resized.m_size.x; ++x)
        for (int y = 0; y < resized.m_size.y; ++y)
            if (auto* old = At({x, y})) *resized.At({x, y}) = std::move(*old);
    *this = std::move(resized);
}

}  // namespace tundrel
