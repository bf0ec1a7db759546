#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/combat_stat.h"
#include "data/costs.h"
#include "data/crafting_tables.h"

namespace tundrel {

struct ValueBundle {
    float Value1 = 0, Value2 = 0;
};

/// What workshops make, from what, for how much and how long.
class CraftingLookups {
public:
    // Products
    static const ProductInfoData& GetProductInfoData(const std::string& product, uint level);
    static float GetProductInfoData(const std::string& product, uint level, Rarity rarity);  ///< what it sells for
    static std::vector<CraftingRecepieceData> GetCraftingRecipies(const std::string& roomType, uint level);
    static uint GetProductLevelCap(int workshopLevel, const std::string& type);
    static const ItemProductCraftingInfo& GetItemProductCraftingInfo(const std::string& product, uint level);
    /// Costs are written as "12W:3Y". The number of one part without these letters; none if something else is left.
    static std::optional<int> AmountIn(std::string_view part, std::string_view letters);
    static std::vector<CombatStat> GetProductInfoDataStats(const std::string& product, uint level);

    // Recipes; levels come as (level, whole experience it needs)
    using RecipeStep = std::pair<int, int>;
    static std::vector<RecipeStep> GetRecipieLevel(int xp);
    static std::vector<RecipeStep> GetRecipieLevel(int oldXP, int xp);
    static std::string GetProductPrefix(uint recipeLevel);
    static std::vector<MaterialData> GetRecipieMaterials(uint recipeLevel);
    static float GetRecipieCraftTime(uint recipeLevel);
    static Rarity GetRecipieRarity(uint recipeLevel);
    static uint GetUpgradeMaterialXP(const std::string& material);
    static const ProductRecipeInfoData& GetProductRecipeInfoData(const std::string& product);
    static const ProductRecipeInfoData& GetProductRecipeInfo(const std::string& product) {
        return GetProductRecipeInfoData(product);
    }
    static int GetProductRecipeInfoDataLevel(const std::string& roomType, const std::string& product);

    // Useables
    static ValueBundle GetUseableParameter(const std::string& useable);
    static CostModul GetUpgradeModul(const std::string& useable, int level);
    static CostModul GetUseableCostModul(const std::string& useable, uint hqLevel);
    static const UseableRoomInfoData& GetUseableRoomInfo(uint roomLevel);

    // Babies and decorations
    static float GetGrowupTimeByLevel(uint level);
    static uint GetDecoMaxLevel(uint workshopLevel);
    static int GetDecoCraftingCost(Rarity rarity);
    static int GetDecoScraps(Rarity rarity);
};

}  // namespace tundrel
