/*
 * Packs rectangles onto a page in rows. Take cuts a piece from a gap of the best shelf, and Give
 * puts it back and joins it with its free neighbours. Both share m_widths, which remembers how
 * wide each taken spot is, so the spot alone is enough to give it back.
 */
#include "engine/render/shelves.h"

#include <algorithm>
#include <tuple>

namespace engine {

std::optional<Shelves::Spot> Shelves::Take(int width, int height) {
    const auto gapIn = [width](auto& shelf) {
        return std::ranges::find_if(shelf.gaps, [width](auto& gap) { return gap.second >= width; });
    };
    auto best = m_shelves.end();
    // Shelves in use come before free ones, then the lowest that is high enough; among equals the
    // upper one stays.
    const auto rank = [this](const Shelf& shelf) { return std::tuple(IsFree(shelf), shelf.height); };
    for (auto shelf = m_shelves.begin(); shelf != m_shelves.end(); ++shelf)
        if (shelf->height >= height && gapIn(*shelf) != shelf->gaps.end() &&
            (best == m_shelves.end() || rank(*shelf) < rank(*best)))
            best = shelf;
    if (best == m_shelves.end()) return std::nullopt;
    if (const int rest = best->height - height; rest > 0 && IsFree(*best)) {
        best->height = height;
        // On a fresh page of 256 by 256, a height of 30 leaves a shelf at 0 and a free one of 226
        // at 30. Inserting may move the vector, so best is taken anew.
        best = m_shelves.insert(best + 1, {best->y + height, rest, {{0, m_width}}}) - 1;
    }
    // A copy, since erasing the gap destroys its node.
    const auto [x, room] = *gapIn(*best);
    best->gaps.erase(x);
    if (room > width) best->gaps[x + width] = room - width;
    m_widths[{x, best->y}] = width;
    return Spot{x, best->y};
}

void Shelves::Give(Spot spot) {
    const auto stood = m_widths.extract(spot);
    if (!stood) return;
    const int width = stood.mapped();
    auto shelf = std::ranges::find(m_shelves, spot.y, &Shelf::y);
    auto [gap, added] = shelf->gaps.emplace(spot.x, width);
    if (auto next = std::next(gap); next != shelf->gaps.end() && gap->first + gap->second == next->first) {
        gap->second += next->second;
        shelf->gaps.erase(next);
    }
    if (gap != shelf->gaps.begin())
        if (auto before = std::prev(gap); before->first + before->second == gap->first) {
            before->second += gap->second;
            shelf->gaps.erase(gap);
        }

    if (!IsFree(*shelf)) return;
    if (const auto below = shelf + 1; below != m_shelves.end() && IsFree(*below)) {
        shelf->height += below->height;
        m_shelves.erase(below);
    }
    if (shelf != m_shelves.begin() && IsFree(*(shelf - 1))) {
        (shelf - 1)->height += shelf->height;
        m_shelves.erase(shelf);
    }
}

}  // namespace engine
