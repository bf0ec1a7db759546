#include "engine/render/page_plan.h"

#include <algorithm>
#include <bit>

namespace engine {
namespace {

std::uint64_t Bits(const PagePlan::Cells& cells) { return ~0ull >> (PagePlan::Rows - cells.height) << cells.y; }

/// Calls `join` with distances that make each place speak for itself and the `count - 1` places behind it.
template <class Join>
void JoinNeighbours(int count, Join join) {
    for (int joined = 1, more; joined < count; joined += more) join(more = std::min(joined, count - joined));
}

}  // namespace

std::optional<PagePlan::Cells> PagePlan::Take(int width, int height) {
    if (width * height > Size - m_count) return std::nullopt;
    auto taken = m_taken;
    JoinNeighbours(width, [&](int next) {
        for (int x = 0; x + next < Columns; ++x) taken[x] |= taken[x + next];
    });
    for (int x = 0; x + width <= Columns; ++x) {
        std::uint64_t free = ~taken[x];
        JoinNeighbours(height, [&](int next) { free &= free >> next; });
        if (!free) continue;
        const Cells cells{x, std::countr_zero(free), width, height};
        for (int i = x; i < x + width; ++i) m_taken[i] |= Bits(cells);
        m_count += width * height;
        return cells;
    }
    return std::nullopt;
}

void PagePlan::Give(const Cells& cells) {
    for (int x = cells.x; x < cells.x + cells.width; ++x) m_taken[x] &= ~Bits(cells);
    m_count -= cells.width * cells.height;
}

}  // namespace engine
