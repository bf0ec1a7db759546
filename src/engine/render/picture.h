#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

/// A picture in memory: rows from top to bottom, 4 bytes a pixel (red first), colour not multiplied by alpha.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels;

    Picture() = default;
    Picture(int width, int height, Color fill = {0, 0, 0, 0});

    Color At(int x, int y) const;  ///< y counts from the top; throws outside
    void Set(int x, int y, Color color);

    static std::optional<Picture> FromPng(std::string_view bytes);  ///< none when it does not read as a PNG
    bool Save(const std::string& path) const;                       ///< as a PNG
};

}  // namespace engine
