#include "engine/render/shelves.h"

#include <algorithm>

namespace engine {

std::optional<Shelves::Spot> Shelves::TakeFromPages(int width, int height) {
    Spot spot{};
    for (int layer = 0; layer < int(m_pages.size()); ++layer)
        if (Place(layer, width, height, spot)) return spot;
    return std::nullopt;
}

Shelves::Spot Shelves::Take(int width, int height) {
    if (const auto spot = TakeFromPages(width, height)) return *spot;
    Spot spot{};
    m_pages.emplace_back();
    Place(int(m_pages.size()) - 1, width, height, spot);
    return spot;
}

bool Shelves::Place(int layer, int width, int height, Spot& spot) {
    auto& shelves = m_pages[layer];
    auto standOn = [&](Shelf& shelf) {
        for (auto [x, room] : shelf.gaps) {
            if (room < width) continue;
            shelf.gaps.erase(x);
            if (room > width) shelf.gaps[x + width] = room - width;
            spot = {layer, x, shelf.y};
            m_widths[spot] = width;
            return true;
        }
        return false;
    };
    for (Shelf& shelf : shelves)
        if (shelf.height >= height && standOn(shelf)) return true;
    const int top = shelves.empty() ? 0 : shelves.back().y + shelves.back().height;
    if (top + height > m_height) return false;
    shelves.push_back({top, height, {{0, m_width}}});
    return standOn(shelves.back());
}

void Shelves::Give(Spot spot) {
    auto stood = m_widths.find(spot);
    if (stood == m_widths.end()) return;
    const int width = stood->second;
    m_widths.erase(stood);

    auto& shelves = m_pages[spot.layer];
    auto shelf = std::find_if(shelves.begin(), shelves.end(), [&](const Shelf& at) { return at.y == spot.y; });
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
    while (!shelves.empty() && shelves.back().gaps.size() == 1 && shelves.back().gaps.begin()->second == m_width)
        shelves.pop_back();
}

}  // namespace engine
