#pragma once

#include <array>
#include <cstdint>
#include <optional>

namespace engine {

/// The atlas packer: which cells of a page are taken. Many pictures at once lie closest with the large ones first.
class PagePlan {
public:
    static constexpr int Columns = 256, Rows = 64, Size = Columns * Rows;
    struct Cells {
        int x, y, width, height;
        bool operator==(const Cells&) const = default;
    };

    std::optional<Cells> Take(int width, int height);  ///< none when the page has no such place
    void Give(const Cells& cells);
    int Taken() const { return m_count; }  ///< cells

private:
    std::array<std::uint64_t, Columns> m_taken{};  // a bit for each row
    int m_count = 0;
};

}  // namespace engine
