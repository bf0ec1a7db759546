#pragma once

#include <string>
#include <utility>

#include "data/resource_tables.h"
#include "economy/base_ressources_manager.h"

namespace tundrel {

/// One of the four things that the farm makes, stores and pays with: all that the game has to know of it.
struct Resource {
    ResourceType type;
    const char *item, *icon;
    const char* room;  ///< where it is made
    int BaseRessourcesManager::Purse::*held, BaseRessourcesManager::Purse::*limit;
    int CostModul::* cost;
    int RessourceInfoData::* capacity;
    float PremiumTransferData::* perDiamond;

    int Held() const;   ///< by the player
    int Limit() const;  ///< the most he can store; 0 while it is locked

    /// What is promised for now: as long as there is no shelf for it, coins of the same worth. The item, and how many.
    std::pair<const char*, int> Payable(int amount) const;

    static const Resource* Of(ResourceType type);        ///< none for wool
    static const Resource* Of(const std::string& item);  ///< none for diamonds and all other things
    static const Resource* MadeIn(const std::string& room);
};

/// In the order of ResourceType, and of the skills of those who make them.
inline constexpr Resource Resources[] = {
    {ResourceType::AlpacaCoin, BaseRessourcesManager::ALPACACOINKEY, "icon-coin", "OnlineShop",
     &BaseRessourcesManager::Purse::AlpacaCoins, &BaseRessourcesManager::Purse::lastSettedCoinMax,
     &CostModul::AlpacaCoinCost, &RessourceInfoData::GoldCapacity, &PremiumTransferData::GoldDiamond},
    {ResourceType::Food, BaseRessourcesManager::FOODKEY, "icon-food", "Kitchen", &BaseRessourcesManager::Purse::Food,
     &BaseRessourcesManager::Purse::lastSettedFoodMax, &CostModul::FoodCost, &RessourceInfoData::FoodCapacity,
     &PremiumTransferData::FoodDiamond},
    {ResourceType::Wood, BaseRessourcesManager::WOODKEY, "icon-wood", "LumberMill", &BaseRessourcesManager::Purse::Wood,
     &BaseRessourcesManager::Purse::lastSettedWoodMax, &CostModul::WoodCost, &RessourceInfoData::WoodCapacity,
     &PremiumTransferData::WoodDiamond},
    {ResourceType::Metal, BaseRessourcesManager::METALKEY, "item-Metal", "RecyclingYard",
     &BaseRessourcesManager::Purse::Metal, &BaseRessourcesManager::Purse::lastSettedMetalMax, &CostModul::MetalCost,
     &RessourceInfoData::MetalCapacity, &PremiumTransferData::MetalDiamond},
};

}  // namespace tundrel
