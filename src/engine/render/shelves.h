#pragma once

#include <map>
#include <vector>

namespace engine {

/// Finds room for pictures on equal square pages: they stand side by side on shelves, and free places are used again.
class Shelves {
public:
    struct Spot {
        int layer, x, y;
        auto operator<=>(const Spot&) const = default;
    };
    Shelves(int pageSize, int grid) : m_size(pageSize), m_grid(grid) {}

    Spot Take(int width, int height);   ///< a further page when nothing else is left
    void Give(Spot spot);

private:
    struct Shelf {
        int y, height;
        std::map<int, int> gaps;        // x and width
    };
    bool Place(int layer, int width, int height, bool anyShelf, Spot& spot);

    int m_size;
    int m_grid;
    std::vector<std::vector<Shelf>> m_pages;
    std::map<Spot, int> m_widths;       // of what stands there
};

}  // namespace engine
