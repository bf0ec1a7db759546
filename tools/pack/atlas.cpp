#include "atlas.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <numeric>
#include <sstream>

#include "engine/data/json.h"
#include "engine/render/shelves.h"

using engine::Picture;
using engine::Sheet;
using engine::SpriteInfo;

namespace {

constexpr int Width = 2032, Height = 1008;  // with the 8 pixels round it, a full page of the game's,
constexpr int HalfHeight = 496;             // and half of one
constexpr int Grid = 4;  // smaller versions of a page mix up to so many neighbours: so much stays free between two

/// An entry of sprites.json.
struct Baked {
    std::string name;
    std::string file;
    std::vector<float> pivot;  // pixels from the upper left corner
    float scale = 1;           // pixels in a unit of the drawing
    std::vector<float> slice;  // left, top, right, bottom
};
BOOST_DESCRIBE_STRUCT(Baked, (), (name, file, pivot, scale, slice))

std::string Load(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream bytes;
    bytes << stream.rdbuf();
    if (!stream) throw std::runtime_error(file.filename().string() + " can't be read");
    return std::move(bytes).str();
}

Picture LoadPicture(std::string_view bytes) {
    auto picture = Picture::FromPng(bytes);
    if (!picture) throw std::runtime_error("is no picture");
    return std::move(*picture);
}

void Lay(const Picture& picture, Picture& page, int x, int y) {
    for (int row = 0; row < picture.height; ++row)
        std::memcpy(&page.pixels[(std::size_t(y + row) * page.width + x) * 4],
                    &picture.pixels[std::size_t(row) * picture.width * 4], std::size_t(picture.width) * 4);
}

/// Fills in where each picture lies. Pages are wide and no higher than they need, so that the game can stack them
/// without gaps.
std::vector<Picture> Arrange(const std::vector<Picture>& pictures, std::vector<SpriteInfo>& sprites) {
    std::vector<int> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](int i) { return pictures[i].height; });
    auto round = [](int length) { return (length + 2 * Grid - 1) / Grid * Grid; };
    const bool isLow =
        std::ranges::all_of(pictures, [&](auto& picture) { return round(picture.height) <= HalfHeight; });
    engine::Shelves shelves(Width, isLow ? HalfHeight : Height);
    std::vector<glm::ivec2> used;
    for (int i : order) {
        const int width = round(pictures[i].width), height = round(pictures[i].height);
        if (width > Width || height > Height) throw std::runtime_error(sprites[i].name + " is too large");
        const auto spot = shelves.Take(width, height);
        sprites[i].page = spot.layer;
        sprites[i].x = spot.x;
        sprites[i].y = spot.y;
        if (int(used.size()) <= spot.layer) used.resize(spot.layer + 1, glm::ivec2(0));
        used[spot.layer] = glm::max(used[spot.layer], glm::ivec2(spot.x + width, spot.y + height));
    }
    std::vector<Picture> pages;
    for (auto corner : used) pages.emplace_back(corner.x, corner.y);
    for (int i : order) Lay(pictures[i], pages[sprites[i].page], sprites[i].x, sprites[i].y);
    return pages;
}

/// Panels are as large as their paper: what the shadow adds to a picture must be known.
void FindAir(const Picture& picture, SpriteInfo& info) {
    constexpr int Solid = 160;  // shadows are paler
    int left = picture.width, right = 0, top = picture.height, bottom = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            if (picture.pixels[(std::size_t(y) * picture.width + x) * 4 + 3] < Solid) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    if (right == 0) return;
    info.airLeft = float(left);
    info.airRight = float(picture.width - right);
    info.airTop = float(top);
    info.airBottom = float(picture.height - bottom);
}

}  // namespace

Sheet BakedSheet(const std::filesystem::path& folder) {
    std::string error;
    auto list = engine::json::Read<std::vector<Baked>>(Load(folder / "sprites.json"), &error);
    if (!list) throw std::runtime_error("sprites.json: " + error);
    Sheet sheet;
    std::vector<Picture> pictures;
    for (const Baked& baked : *list) {
        const Picture& picture = pictures.emplace_back(LoadPicture(Load(folder / baked.file)));
        SpriteInfo& info = sheet.sprites.emplace_back();
        info.name = baked.name;
        info.w = picture.width;
        info.h = picture.height;
        info.scale = baked.scale;
        if (baked.pivot.size() == 2) {
            info.pivotX = baked.pivot[0] / float(picture.width);
            info.pivotY = 1 - baked.pivot[1] / float(picture.height);
        }
        if (baked.slice.size() == 4) {
            info.left = baked.slice[0];
            info.top = baked.slice[1];
            info.right = baked.slice[2];
            info.bottom = baked.slice[3];
        }
        FindAir(picture, info);
    }
    sheet.pages = Arrange(pictures, sheet.sprites);
    return sheet;
}

Sheet SinglePicture(const std::filesystem::path& file, std::string_view bytes) {
    Sheet sheet;
    const Picture& picture = sheet.pages.emplace_back(LoadPicture(bytes));
    sheet.sprites.push_back({.name = file.stem().string(), .w = picture.width, .h = picture.height});
    return sheet;
}
