#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/picture.h"

namespace engine {

/// What a picture takes on a page when its sides were halved so often. Its own edge is repeated round it, unless it is
/// as large as the page.
struct PagePicture {
    static constexpr int PageWidth = 2048, PageHeight = 512;  // 4 MB: larger pages take too long to make for one frame,
                                                              // and more of them stays unused
    PagePicture(int drawnWidth, int drawnHeight, int halved);

    int halved;
    bool fitsOnPage;
    int left, top;  // width of the repeated edge
    int width, height;

    /// Its pixels, colour times alpha. Any thread may ask for them.
    std::vector<std::uint32_t> Pixels(const Picture& picture) const;
};

/// All pixels of a picture as the graphics side takes them: colour times alpha.
std::vector<std::uint32_t> Multiplied(const Picture& picture);

}  // namespace engine
