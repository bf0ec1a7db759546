/*
 * Turns pictures into the bytes of a sprite sheet, either a folder with its sprites.json or a
 * single PNG. In both cases a picture is decoded, described by a SpriteInfo and handed to a
 * SheetWriter, whose bytes are the result. What can't be read or decoded is thrown as
 * std::runtime_error, so a caller gets a whole sheet or none.
 */
#include "atlas.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "engine/assets/sheet.h"
#include "engine/data/json.h"

using engine::Picture;
using engine::SpriteInfo;

namespace {

constexpr int Width = 2032, Height = 1008;  // with the 8 pixels round it, a full page of the game's

/// An entry of sprites.json.
struct Baked {
    std::string name;
    std::string file;
    std::vector<float> pivot;  // pixels from the upper left corner
    float scale = 1;           // pixels in a unit of the drawing
    std::vector<float> slice;  // left, top, right, bottom
};
// Boost.Describe knows only the members listed here, so a new field of Baked must be added to the
// list as well.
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
            // Rows run downwards, so the latest solid row is the lowest and needs no max. Right
            // and bottom lie one past the last solid pixel: with solid columns 10 to 89 of 100,
            // right is 90 and airRight 10.
            bottom = y + 1;
        }
    if (right == 0) return;
    info.airLeft = float(left);
    info.airRight = float(picture.width - right);
    info.airTop = float(top);
    info.airBottom = float(picture.height - bottom);
}

}  // namespace

std::string BakedSheet(const std::filesystem::path& folder) {
    std::string error;
    auto list = engine::json::Read<std::vector<Baked>>(Load(folder / "sprites.json"), &error);
    if (!list) throw std::runtime_error("sprites.json: " + error);
    engine::SheetWriter sheet;
    for (const Baked& baked : *list) {
        const Picture picture = LoadPicture(Load(folder / baked.file));
        if (picture.width > Width || picture.height > Height) throw std::runtime_error(baked.name + " is too large");
        SpriteInfo info{.name = baked.name, .w = picture.width, .h = picture.height, .scale = baked.scale};
        if (baked.pivot.size() == 2) {
            info.pivotX = baked.pivot[0] / float(picture.width);
            // The file counts from the top, the sprite from the bottom: 30 pixels down in a height
            // of 120 gives 1 - 0.25 = 0.75.
            info.pivotY = 1 - baked.pivot[1] / float(picture.height);
        }
        if (baked.slice.size() == 4) {
            info.left = baked.slice[0];
            info.top = baked.slice[1];
            info.right = baked.slice[2];
            info.bottom = baked.slice[3];
        }
        FindAir(picture, info);
        sheet.Add(info, picture);
    }
    return sheet.ToBytes();
}

// The sprite is named after the file without its ending, hero.png giving hero; pivot, scale, slice
// and air keep the defaults of SpriteInfo.
std::string SinglePicture(const std::filesystem::path& file, std::string_view bytes) {
    engine::SheetWriter sheet;
    const Picture picture = LoadPicture(bytes);
    sheet.Add({.name = file.stem().string(), .w = picture.width, .h = picture.height}, picture);
    return sheet.ToBytes();
}
