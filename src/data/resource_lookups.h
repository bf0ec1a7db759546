#pragma once

#include <string>
#include <vector>

#include "data/costs.h"
#include "data/resource_tables.h"

namespace tundrel {

class Building;

/// Capacities and production, what diamonds buy, and farm skins.
class ResourceLookups {
public:
    static const RessourceInfoData& GetResourceData(const Building& building);
    static const RessourceInfoData& GetResourceData(const std::string& type, uint level);
    static const GeneratingInfoData& GetGeneratingInfoData();
    static const PremiumTransferData& GetPremiumTransferData(bool useHQforPricing, bool isOffice);
    static int GetStorageFillFreeRessource(ResourceType type);

    static int SkinningCost(const std::string& category, const std::string& skin);
    static int SkinningVoucherCostCost(const std::string& category, const std::string& skin);
    static bool IsAllowed(const std::string& skin, const std::string& category);
    static std::vector<StyleSave> GetAllSkinning(const std::string& specialCategory);  ///< "" for all
};

}  // namespace tundrel
