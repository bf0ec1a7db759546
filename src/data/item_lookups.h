#pragma once

#include <string>
#include <utility>
#include <vector>

#include "data/item_tables.h"

namespace tundrel {

/// What opening a lootbox draws from: the box and the worth of resources at the player's level.
struct CombinedDropTable {
    DropChanceTable dropTable;
    DropRessourceTable ressTable;
};

/// How strong items are, which ones may be rolled, and what boxes and the wheel hold.
class ItemLookups {
public:
    /// Types that random rolls may give; those without a loaded item type are left out.
    static inline std::vector<std::string> RandomRollItems;
    static void LoadAllGameData();  ///< takes the list over, once the item types are loaded

    static std::pair<int, int> GetGearScoreDistributionPercentage(const std::string& type);  ///< primary, secondary
    static int GetGearScoreStats(uint level, Rarity rarity);
    static int GetGearScoreStatsAlpaca(uint level, Rarity rarity);
    static const TrendStatInfo& GetTrendInfo(uint level);

    static const ItemStatTemplateData& GetItemStatTemplateData(const std::string& name);
    static const ItemStatTemplateData& GetAlpacaStatTemplateData(int level);

    static EffectData GetEffectData(int id);
    static const EffectValue& GetEffectValue(uint level);
    static int GetEffectDataCount();

    static Rarity GetLootboxRarity();

    static const std::vector<std::string>& GetItemsPerBiom(int biomIndex);
};

}  // namespace tundrel
