#pragma once

#include <array>
#include <string_view>

namespace tundrel {

/// Offers of the shop that don't come from boxes.
struct SpecialOfferManager {
    /// The golden booths, by biome. They can't be recycled.
    static constexpr std::array<std::string_view, 9> goldenBoothKeys{
        "Booth Truck Premium",    "Booth Mobile 3 Premium",  "Booth Lake Premium",
        "Booth Temple Premium",   "Booth Mystical Premium",  "Booth FjordHouse Premium",
        "Booth Fortress Premium", "Booth Japanese1 Premium", "Booth FerrisWheel Premium"};
};

}  // namespace tundrel
