#pragma once

#include <map>
#include <optional>
#include <vector>

namespace engine {

/// The atlas packer: finds room for pictures on equal pages. They stand side by side on shelves, and free places are
/// used again.
class Shelves {
public:
    struct Spot {
        int layer, x, y;
        auto operator<=>(const Spot&) const = default;
    };
    Shelves(int pageWidth, int pageHeight) : m_width(pageWidth), m_height(pageHeight) {}

    /// A further page when nothing else is left. Many at once fill their shelves best with the high ones first.
    Spot Take(int width, int height);
    std::optional<Spot> TakeFromPages(int width, int height);  ///< only from those that are there
    void Give(Spot spot);
    bool IsEmpty() const { return m_widths.empty(); }

private:
    struct Shelf {
        int y, height;
        std::map<int, int> gaps;  // x and width
    };
    bool Place(int layer, int width, int height, Spot& spot);

    int m_width, m_height;
    std::vector<std::vector<Shelf>> m_pages;
    std::map<Spot, int> m_widths;  // of what stands there
};

}  // namespace engine
