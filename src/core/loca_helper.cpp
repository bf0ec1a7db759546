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

std::string LocaHelper::ForAnyNumber(std::string_view questKey) {
    return std::string(questKey.substr(0, questKey.rfind('-') + 1)) + "X";
}

std::string LocaHelper::OfTask(std::string_view path, std::string_view questKey) {
    const auto own = std::string(path).append(questKey), shared = std::string(path) + ForAnyNumber(questKey);
    return texts::Get(texts::Find(own) || !texts::Find(shared) ? own : shared);
}

}  // namespace tundrel
