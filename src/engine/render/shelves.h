#pragma once

#include <map>
#include <optional>
#include <vector>

namespace engine {

/// The atlas packer: finds room for pictures on a page. They stand side by side on shelves; free places are used again,
/// and free shelves are laid anew.
class Shelves {
public:
    struct Spot {
        int x, y;
        auto operator<=>(const Spot&) const = default;
    };
    Shelves(int pageWidth, int pageHeight) : m_width(pageWidth), m_shelves{Shelf{0, pageHeight, {{0, pageWidth}}}} {}

    /// None when the page is full. Many at once fill their shelves best with the high ones first.
    std::optional<Spot> Take(int width, int height);
    void Give(Spot spot);
    bool IsEmpty() const { return m_widths.empty(); }

private:
    struct Shelf {
        int y, height;
        std::map<int, int> gaps;  // x and width
    };
    bool IsFree(const Shelf& shelf) const { return shelf.gaps.size() == 1 && shelf.gaps.begin()->second == m_width; }

    int m_width;
    std::vector<Shelf> m_shelves;  // from top to bottom, without room between them
    std::map<Spot, int> m_widths;  // of what stands there
};

}  // namespace engine
