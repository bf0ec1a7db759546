#pragma once

#include <string>
#include <vector>

#include "data/costs.h"
#include "data/mission_tables.h"
#include "data/resource_tables.h"

namespace tundrel {

class Building;

/// What things are worth to the player at the present level, and what is on offer.
class PriceLookups {
public:
    static const GeneratingInfoData& GetGeneratingInfoData();
    static const PremiumTransferData& GetPremiumTransferData(bool useHQforPricing, bool isOffice);
    static int GetStorageFillFreeRessource(ResourceType type);

    static const AuctionSaleInfoData& GetAuctionSaleData();
    static const AuctionBuyInfoData& GetAuctionBuyData();
    static int GetAuctionBuyDataByRarity(Rarity rarity);
    static int GetAuctionTicketSellValuebyRarity(Rarity rarity);

    static uint GetDecoCraftingLevel(uint workshopLevel);
    static float GetDecoCraftingTime(const Building& workshop, Rarity rarity);

    /// One step of a recipe: of "Wool", "Yarn" or "PremiumCoin".
    static int GetItemRessouceCost(const std::string& product, uint level, const std::string& kind);

    static bool IsAllowed(const std::string& skin, const std::string& category);
    static std::vector<StyleSave> GetAllSkinning(const std::string& specialCategory);  ///< "" for all
};

}  // namespace tundrel
