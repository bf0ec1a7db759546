#include "economy/price_lookups.h"

#include <algorithm>

#include "data/crafting_lookups.h"
#include "data/game_data.h"
#include "data/item_types.h"
#include "data/row.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_lookups.h"
#include "economy/resources.h"
#include "engine/base/numbers.h"
#include "engine/base/strings.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

namespace {

uint HQLevel() { return Inventory::Instance().GetHQLevel(); }

int PriceOf(const auto& row, Rarity rarity) {
    return OfRarity(rarity, {row.CommonPrice, row.UncommonPrice, row.RarePrice, row.EpicPrice, row.LegendaryPrice});
}

bool IsSameIgnoringCase(const std::string& a, const std::string& b) { return engine::Lower(a) == engine::Lower(b); }

}  // namespace

uint PriceLookups::GetDecoCraftingLevel(uint workshopLevel) {
    if (!Tables().decoCraftingRoomInfo.DecoCraftingRoomInfoData.ContainsKey(workshopLevel)) return 0;
    const int level = ProgressLookups::GetPlayerLevel().Level;
    return level < 1 ? 1 : std::min(uint(level), CraftingLookups::GetDecoMaxLevel(workshopLevel));
}

float PriceLookups::GetDecoCraftingTime(const Building& workshop, Rarity rarity) {
    const auto& row =
        RowOrZeros(Tables().craftingDecoInfo.CraftingDecoInfoData, GetDecoCraftingLevel(workshop.Level()));
    return OfRarity(rarity, {row.CraftingTimeCommon, row.CraftingTimeUnCommon, row.CraftingTimeRare,
                             row.CraftingTimeEpic, row.CraftingTimeLegendary});
}

int PriceLookups::GetItemRessouceCost(const std::string& product, uint level, const std::string& kind) {
    const auto& row = CraftingLookups::GetItemProductCraftingInfo(product, level);
    const auto parts = engine::SplitWords(row.RessourceCost, ':');
    if (parts.size() < 2) return 0;
    if (kind == "Wool") return CraftingLookups::AmountIn(parts[0], "W").value_or(0);
    if (kind == "Yarn") return CraftingLookups::AmountIn(parts[1], "Y").value_or(0);
    if (kind == "PremiumCoin") {
        const bool isVariant = GameDataManager::Instance && GameDataManager::Instance->BalancingID != 0;
        return isVariant ? row.DiamondCostVariant : row.DiamondCost;
    }
    return 0;
}

const GeneratingInfoData& PriceLookups::GetGeneratingInfoData() {
    return RowOrZeros(Tables().GeneratingInfoDataTable.GeneratingInfoData, Inventory::Instance().GetHQLevel());
}

const PremiumTransferData& PriceLookups::GetPremiumTransferData(bool useHQforPricing, bool isOffice) {
    const auto& inventory = Inventory::Instance();
    const auto storage = inventory.GetStorage();
    uint limit = storage ? storage->Level() + 1 : 0;
    if (useHQforPricing) limit = inventory.GetHQLevel() + 1;
    limit += isOffice;
    const auto& rows = Tables().premiumInfoTable.PremiumTransferData;
    uint key = 1;
    while (key + 1 < limit && rows.ContainsKey(key) && rows.ContainsKey(key + 1)) ++key;
    return RowOrZeros(rows, key);
}

int PriceLookups::GetStorageFillFreeRessource(ResourceType type) {
    const auto* kind = BaseRessourcesManager::Instance ? Resource::Of(type) : nullptr;
    return kind ? engine::ToInt(float(kind->Limit()) * 0.05f) : 0;
}

bool PriceLookups::IsAllowed(const std::string& skin, const std::string& category) {
    for (const auto& [key, type] : ItemTypes::styleTypeInfosPossibleByName)
        if (IsSameIgnoringCase(type.PackageName, category) && IsSameIgnoringCase(type.Name, skin)) return true;
    return false;
}

std::vector<StyleSave> PriceLookups::GetAllSkinning(const std::string& specialCategory) {
    std::vector<StyleSave> offered;
    const auto offer = [&](const auto& skins) {
        for (const auto& [name, row] : skins)
            if (IsAllowed(row.SkinName, row.Category)) offered.push_back({row.Category, row.SkinName});
    };
    if (!specialCategory.empty()) {
        offer(Tables().SkinningInfoDataTable.StyleInfoDataTable[specialCategory].StyleInfoData);
        return offered;
    }
    for (const auto& [category, skins] : Tables().SkinningInfoDataTable.StyleInfoDataTable) offer(skins.StyleInfoData);
    return offered;
}

const AuctionSaleInfoData& PriceLookups::GetAuctionSaleData() {
    return RowOrZeros(Tables().AuctionSaleInfoDataTable.AuctionSaleInfoData, HQLevel());
}

const AuctionBuyInfoData& PriceLookups::GetAuctionBuyData() {
    return RowOrZeros(Tables().AuctionBuyInfoDataTable.AuctionBuyInfoData, HQLevel());
}

int PriceLookups::GetAuctionBuyDataByRarity(Rarity rarity) { return PriceOf(GetAuctionBuyData(), rarity); }

int PriceLookups::GetAuctionTicketSellValuebyRarity(Rarity rarity) { return PriceOf(GetAuctionSaleData(), rarity); }

}  // namespace tundrel
