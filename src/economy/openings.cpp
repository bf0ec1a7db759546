#include "economy/openings.h"

#include <string_view>
#include <utility>

#include "economy/progress_manager.h"
#include "items/inventory.h"

namespace tundrel {

bool Opening::IsReached() const {
    if (office > 1 && Inventory::Instance().GetHQLevel() < office) return false;
    return market.Level < 0 || ProgressManager::Instance->AllreadyCompleted(market.Biom, market.Level);
}

bool Opening::WasReachedLast() const {
    return ProgressManager::Instance->GetHighestCompletedLevel(false) == std::pair(market.Biom, market.Level);
}

Opening opens::OfRoom(const std::string& roomType) {
    constexpr std::pair<std::string_view, Opening> Rooms[] = {
        {"Kitchen", Kitchen}, {"OnlineShop", OnlineShop}, {"Barbershop", Barbershop}};
    for (const auto& [room, opening] : Rooms)
        if (room == roomType) return opening;
    return {};
}

std::string NameKeyOf(BiomLevel market) {
    return "Missions/Names/" + std::to_string(market.Biom + 1) + "-" + std::to_string(market.Level + 1);
}

}  // namespace tundrel
