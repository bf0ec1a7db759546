#include "engine/render/page_picture.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace engine {
namespace {

/// Colour times alpha, for the four bytes of a pixel.
std::uint32_t Multiplied(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 255) return pixel;
    if (alpha == 0) return 0;
    const auto times = [&](std::uint32_t color) {
        const std::uint32_t product = (color & 255) * alpha + 128;
        return (product + (product >> 8)) >> 8;  // the same as / 255, rounded
    };
    return times(pixel) | times(pixel >> 8) << 8 | times(pixel >> 16) << 16 | alpha << 24;
}

/// Halves a picture whose sides are even; every pixel is the mean of four.
void Halve(std::vector<std::uint32_t>& from, std::vector<std::uint32_t>& to, int width, int height) {
    constexpr std::uint32_t Even = 0x00FF00FF, Half = 0x00020002;  // two bytes at a time, with room for their sum
    to.resize(std::size_t(width / 2) * (height / 2));
    std::uint32_t* out = to.data();
    for (int y = 0; y < height; y += 2) {
        const std::uint32_t* upper = &from[std::size_t(y) * width];
        const std::uint32_t* lower = upper + width;
        for (int x = 0; x < width; x += 2) {
            const std::uint32_t a = upper[x], b = upper[x + 1], c = lower[x], d = lower[x + 1];
            const std::uint32_t even = (a & Even) + (b & Even) + (c & Even) + (d & Even) + Half;
            const std::uint32_t odd = (a >> 8 & Even) + (b >> 8 & Even) + (c >> 8 & Even) + (d >> 8 & Even) + Half;
            *out++ = (even >> 2 & Even) | (odd >> 2 & Even) << 8;
        }
    }
    std::swap(from, to);
}

}  // namespace

std::vector<std::uint32_t> Multiplied(const Picture& picture) {
    std::vector<std::uint32_t> pixels(picture.pixels.size() / 4);
    std::memcpy(pixels.data(), picture.pixels.data(), picture.pixels.size());
    for (std::uint32_t& pixel : pixels) pixel = Multiplied(pixel);
    return pixels;
}

PagePicture::PagePicture(int drawnWidth, int drawnHeight, int halvings) : halved(halvings) {
    const int last = (1 << halved) - 1;
    width = (drawnWidth + last) >> halved, height = (drawnHeight + last) >> halved;
    fitsOnPage = width <= PageWidth && height <= PageHeight;
    left = fitsOnPage && width + 2 <= PageWidth, top = fitsOnPage && height + 2 <= PageHeight;
    width += 2 * left, height += 2 * top;
}

std::vector<std::uint32_t> PagePicture::Pixels(const Picture& picture) const {
    constexpr int Band = 32;  // rows that are made together: few enough to stay in the processor's cache
    const int edge = left << halved, above = top << halved;
    std::vector<std::uint32_t> all, pixels, smaller;
    all.reserve(std::size_t(width) * height);
    for (int first = 0; first < height; first += Band >> halved) {
        int across = width << halved, down = std::min(Band, (height - first) << halved);
        pixels.resize(std::size_t(across) * down);
        for (int y = 0; y < down; ++y) {
            std::uint32_t* out = &pixels[std::size_t(y) * across];
            const int row = std::clamp((first << halved) + y - above, 0, picture.height - 1);
            std::memcpy(out + edge, &picture.pixels[std::size_t(row) * picture.width * 4],
                        std::size_t(picture.width) * 4);
            std::uint32_t* end = out + edge + picture.width;
            for (std::uint32_t* pixel = out + edge; pixel < end; ++pixel) *pixel = Multiplied(*pixel);
            std::fill(out, out + edge, out[edge]);
            std::fill(end, out + across, end[-1]);
        }
        for (int i = 0; i < halved; ++i, across /= 2, down /= 2) Halve(pixels, smaller, across, down);
        all.insert(all.end(), pixels.begin(), pixels.begin() + std::ptrdiff_t(across) * down);
    }
    return all;
}

}  // namespace engine
