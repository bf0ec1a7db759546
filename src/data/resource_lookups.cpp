#include "data/resource_lookups.h"

#include "data/game_data.h"
#include "data/gamedata_handler.h"
#include "data/row.h"
#include "economy/base_ressources_manager.h"
#include "engine/base/numbers.h"
#include "engine/base/strings.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "meta/style_factory.h"

namespace tundrel {

namespace {

const GameData& Data() { return GamedataHandler::gameData(); }

const auto& SkinsOf(const std::string& category) {
    return Data().SkinningInfoDataTable.StyleInfoDataTable[category].StyleInfoData;
}

const StyleInfoData& Skin(const std::string& category, const std::string& skin) {
    static const StyleInfoData none;
    for (const auto& [name, row] : SkinsOf(category))
        if (row.SkinName == skin) return row;
    return none;
}

bool IsSameIgnoringCase(const std::string& a, const std::string& b) { return engine::Lower(a) == engine::Lower(b); }

}  // namespace

const RessourceInfoData& ResourceLookups::GetResourceData(const std::string& type, uint level) {
    return RowOrZeros(RowOrZeros(Data().ressourceInfoTable.RessourceInfo, type).RessourceInfoData, level);
}

const RessourceInfoData& ResourceLookups::GetResourceData(const Building& building) {
    return GetResourceData(building.ItemTypeName(), building.Level());
}

const GeneratingInfoData& ResourceLookups::GetGeneratingInfoData() {
    return RowOrZeros(Data().GeneratingInfoDataTable.GeneratingInfoData, Inventory::Instance().GetHQLevel());
}

const PremiumTransferData& ResourceLookups::GetPremiumTransferData(bool useHQforPricing, bool isOffice) {
    const auto& inventory = Inventory::Instance();
    const auto storage = inventory.GetStorage();
    uint limit = storage ? storage->Level() + 1 : 0;
    if (useHQforPricing) limit = inventory.GetHQLevel() + 1;
    limit += isOffice;
    const auto& rows = Data().premiumInfoTable.PremiumTransferData;
    uint key = 1;
    while (key + 1 < limit && rows.ContainsKey(key) && rows.ContainsKey(key + 1)) ++key;
    return RowOrZeros(rows, key);
}

int ResourceLookups::GetStorageFillFreeRessource(ResourceType type) {
    if (!BaseRessourcesManager::Instance) return 0;
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    const auto share = [](int limit) { return engine::ToInt(float(limit) * 0.05f); };
    switch (type) {
        case ResourceType::AlpacaCoin:
            return share(purse.GetAlpacaCoinLimit());
        case ResourceType::Food:
            return share(purse.GetFoodLimit());
        case ResourceType::Wood:
            return share(purse.GetWoodLimit());
        case ResourceType::Metal:
            return share(purse.GetMetalLimit());
        default:
            return 0;
    }
}

int ResourceLookups::SkinningCost(const std::string& category, const std::string& skin) {
    return Skin(category, skin).DiamondCost;
}

int ResourceLookups::SkinningVoucherCostCost(const std::string& category, const std::string& skin) {
    return Skin(category, skin).VoucherCost;
}

bool ResourceLookups::IsAllowed(const std::string& skin, const std::string& category) {
    if (!StyleFactory::m_instance) return true;
    for (const auto& list : StyleFactory::m_instance->styleDatas) {
        if (!IsSameIgnoringCase(list.Category, category)) continue;
        for (const auto& style : list.Styles)
            if (IsSameIgnoringCase(style.SkinName, skin)) return !style.ExcludeFromBuild;
        return false;
    }
    return false;
}

std::vector<StyleSave> ResourceLookups::GetAllSkinning(const std::string& specialCategory) {
    std::vector<StyleSave> offered;
    const auto offer = [&](const auto& skins) {
        for (const auto& [name, row] : skins)
            if (IsAllowed(row.SkinName, row.Category)) offered.push_back({row.Category, row.SkinName});
    };
    if (!specialCategory.empty()) {
        offer(SkinsOf(specialCategory));
        return offered;
    }
    for (const auto& [category, skins] : Data().SkinningInfoDataTable.StyleInfoDataTable) offer(skins.StyleInfoData);
    return offered;
}

}  // namespace tundrel
