#include "core/loca_helper.h"

#include <array>

namespace tundrel {

std::string LocaHelper::GetBiomName(int biomIdx) {
    constexpr std::array Names{
        "Backwoods", "MountAlpaca",         "LakeTown", "Jungle", "Desert", "NationalPark", "Fjord",
        "Castle",    "CherryBlossomValley", "City"};
    if (biomIdx < 0 || biomIdx >= int(Names.size())) return {};
    return At("Biom/Names/", Names[std::size_t(biomIdx)]);
}

}  // namespace tundrel
