#include <algorithm>

#include "engine/render/gl.h"
#include "engine/render/texture_store.h"

namespace engine {
namespace {

constexpr int Cell = 1 << TextureStore::MostHalved;  // a pixel where it lies smallest

/// Which cells of a picture are alike.
struct Cells {
    int across, down;
    std::vector<char> are;
};

/// The largest rectangle of them: the highest one above each row's cells is found with a stack of rising columns.
Area Largest(const Cells& cells) {
    std::vector<int> high(std::size_t(cells.across) + 1, 0), rising;
    Area best;
    int most = 0;
    for (int row = 0; row < cells.down; ++row) {
        for (int x = 0; x < cells.across; ++x)
            high[x] = cells.are[std::size_t(row * cells.across + x)] ? high[x] + 1 : 0;
        rising.clear();
        for (int x = 0; x <= cells.across; ++x) {
            while (!rising.empty() && high[rising.back()] >= high[x]) {
                const int tall = high[rising.back()];
                rising.pop_back();
                const int left = rising.empty() ? 0 : rising.back() + 1;
                if ((x - left) * tall <= most) continue;
                most = (x - left) * tall;
                best = {left, row + 1 - tall, x, row + 1};
            }
            rising.push_back(x);
        }
    }
    return best;
}

/// A cell less where others follow: what is drawn smaller is mixed with its neighbours.
Vec4 Within(const Area& area, const Picture& picture, const Cells& cells) {
    if (area.IsEmpty()) return Vec4(0);
    const int left = area.left + (area.left > 0), upper = area.low + (area.low > 0);
    const int right = area.right - (area.right < cells.across), lower = area.high - (area.high < cells.down);
    if (left >= right || upper >= lower) return Vec4(0);
    return {left * Cell, upper * Cell, std::min(right * Cell, picture.width), std::min(lower * Cell, picture.height)};
}

}  // namespace

PictureShape PictureShape::Of(const Picture& picture) {
    const int across = (picture.width + Cell - 1) / Cell, down = (picture.height + Cell - 1) / Cell;
    Cells solid{across, down, std::vector<char>(std::size_t(across * down), 1)}, empty = solid;
    const std::uint8_t* alpha = picture.pixels.data() + 3;
    for (int y = 0; y < picture.height; ++y)
        for (int cell = 0; cell < across; ++cell) {
            std::uint8_t all = 255, any = 0;
            for (int x = cell * Cell; x < std::min((cell + 1) * Cell, picture.width); ++x, alpha += 4)
                all &= *alpha, any |= *alpha;
            const std::size_t index = std::size_t(y / Cell * across + cell);
            solid.are[index] &= all == 255;
            empty.are[index] &= any == 0;
        }
    return {Within(Largest(solid), picture, solid), Within(Largest(empty), picture, empty)};
}

}  // namespace engine
