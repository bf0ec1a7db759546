#pragma once

#include <array>
#include <string_view>

namespace tundrel {

/// Saved numbers count in this list. They can't be recycled.
inline constexpr std::array<std::string_view, 10> GoldenBooths{
    "Booth Truck Premium",     "Booth Mobile 3 Premium",   "Booth Lake Premium",       "Booth Temple Premium",
    "Booth Mystical Premium",  "Booth Truck Premium",      "Booth FjordHouse Premium", "Booth Fortress Premium",
    "Booth Japanese1 Premium", "Booth FerrisWheel Premium"};

}  // namespace tundrel
