/*
 * Answers questions about making goods, such as prices, level caps, costs, times and stats, from
 * the shared tables that Tables() returns. The methods keep no state: each call finds a row by
 * product, level or useable and picks or reshapes its columns. Simple lookups go through
 * RowOrZeros, while those that need another result for a missing row call Find and test the
 * pointer. Useable costs are stored as text, so GetUseableCostModul splits them and has AmountIn
 * read each number.
 */
#include "data/crafting_lookups.h"

#include <algorithm>

#include "data/breeding_lookups.h"
#include "data/game_data.h"
#include "data/products.h"
#include "data/row.h"
#include "engine/base/strings.h"

namespace tundrel {

// Two lookups in a row: the product name finds its table of levels, then the level finds the row.
const ProductInfoData& CraftingLookups::GetProductInfoData(const std::string& product, uint level) {
    return RowOrZeros(RowOrZeros(Tables().productInfoTable.ProductInfo, product).ProductInfoData, level);
}

float CraftingLookups::GetProductInfoData(const std::string& product, uint level, Rarity rarity) {
    const auto& row = GetProductInfoData(product, level);
    // The braces follow the order of Rarity from common to legendary. CommonValue is passed once
    // more for a rarity outside those five, such as unique.
    return float(OfRarity(rarity, {row.CommonValue, row.UnCommonValue, row.RareValue, row.EpicValue, row.LegendValue},
                          row.CommonValue));
}

// Builds one recipe for each product of the room, named like the product, with a stack of 1 and no
// materials. The level does not affect the result.
std::vector<CraftingRecepieceData> CraftingLookups::GetCraftingRecipies(const std::string& roomType, uint) {
    std::vector<CraftingRecepieceData> recipes;
    for (const auto& product : ProductsOf(roomType)) recipes.push_back({product, product, 1, {}});
    return recipes;
}

// A type other than the three workshops gets a cap of 0. The level is cast to the table's unsigned
// key, so a negative one turns into a huge key.
uint CraftingLookups::GetProductLevelCap(int workshopLevel, const std::string& type) {
    const auto& row = RowOrZeros(Tables().recipeMaxInfo.RecipeMaxInfoData, uint(workshopLevel));
    return type == "Knittery"    ? row.MaxKnittery
           : type == "Stitchery" ? row.MaxStichery
           : type == "Tailor"    ? row.MaxTailor
                                 : 0;
}

const ItemProductCraftingInfo& CraftingLookups::GetItemProductCraftingInfo(const std::string& product, uint level) {
    const auto& levels = RowOrZeros(Tables().ItemProductCraftingTable.ItemProductCraftingInfoData, product);
    return RowOrZeros(levels.ItemProductCraftingInfo, level);
}

// Erases the letters wherever they stand, so "G5" and "5G" both give 5 with the letters "GWOM".
// "3Y" keeps its Y and so is not a plain number.
std::optional<int> CraftingLookups::AmountIn(std::string_view part, std::string_view letters) {
    std::string digits(part);
    std::erase_if(digits, [&](char c) { return letters.find(c) != letters.npos; });
    return engine::ToNumber<int>(digits);
}

std::vector<CombatStat> CraftingLookups::GetProductInfoDataStats(const std::string& product, uint level) {
    const auto& row = GetItemProductCraftingInfo(product, level);
    std::vector<CombatStat> stats{
        {StatType::BaseAttraction, row.BaseAttraction},      {StatType::EntertainmentAttraction, row.EntAttraction},
        {StatType::ConsciousAttraction, row.ConsAttraction}, {StatType::PrestigeAttraction, row.PrestAttraction},
        {StatType::AttractionSpeed, row.AttractionSpeed},    {StatType::CriticalAttractionChance, row.CritChance},
        {StatType::CriticalAttractionBonus, row.CritBonus},  {StatType::AttractionBonus, row.AttractionBonus}};
    // A 0 in the table means the item lacks that stat, so a row with only BaseAttraction 5 yields
    // a single entry.
    std::erase_if(stats, [](const CombatStat& stat) { return stat.Value == 0; });
    return stats;
}

// Returns the level reached and the next one, or the last level alone when no row needs more. With
// levels 1, 2 and 3 at 0, 10 and 30, an xp of 15 gives (2, 10) and (3, 30). The walk stops at the
// first row above xp, so thresholds must rise in the order of iteration.
std::vector<CraftingLookups::RecipeStep> CraftingLookups::GetRecipieLevel(int xp) {
    const auto& rows = Tables().recipeUpgradesInfo.RecipeUpgradesInfoData;
    // Experience beyond level 99 counts as exactly the amount that level 99 needs.
    xp = std::min(xp, rows[99].XPNeeded);
    RecipeStep current{1, 0};
    for (const auto& [level, row] : rows) {
        const RecipeStep step{int(level), row.XPNeeded};
        if (row.XPNeeded > xp) return {current, step};
        current = step;
    }
    return {current};
}

// Lists the levels passed between two experience totals, framed by the starting level and the next
// one not yet reached. In a longer table with levels 1 to 4 at 0, 10, 30 and 60, going from 5 to
// 35 gives levels 1, 2, 3 and 4.
std::vector<CraftingLookups::RecipeStep> CraftingLookups::GetRecipieLevel(int oldXP, int xp) {
    const auto& rows = Tables().recipeUpgradesInfo.RecipeUpgradesInfoData;
    oldXP = std::min(oldXP, rows[99].XPNeeded);
    xp = std::min(xp, rows[99].XPNeeded);
    std::vector<RecipeStep> crossed;
    for (int level = 1; level + 1 < rows.Count(); ++level) {
        const int needed = rows[uint(level)].XPNeeded;
        // A threshold equal to oldXP was already reached, so it is not reported again.
        if (needed <= oldXP) continue;
        crossed.emplace_back(level, needed);
        if (needed <= xp) continue;
        // The first level above oldXP follows the one held before, so subtracting 1 gives the
        // starting level. It is read before the insert, which changes the front.
        const int before = crossed.front().first - 1;
        crossed.insert(crossed.begin(), {before, rows[uint(before)].XPNeeded});
        break;
    }
    return crossed;
}

std::string CraftingLookups::GetProductPrefix(uint recipeLevel) {
    const auto& prefix = RowOrZeros(Tables().recipeCostInfo.RecipeCostInfoData, recipeLevel).ItemNamePrefix;
    // The table writes "0" for a recipe level without a prefix.
    return prefix == "0" ? "" : prefix;
}

std::vector<MaterialData> CraftingLookups::GetRecipieMaterials(uint recipeLevel) {
    const int wool = RowOrZeros(Tables().recipeCostInfo.RecipeCostInfoData, recipeLevel).WoolCost;
    // A cost of 0 gives an empty list, not an entry for zero wool.
    return wool ? std::vector<MaterialData>{{"Wool", wool}} : std::vector<MaterialData>{};
}

float CraftingLookups::GetRecipieCraftTime(uint recipeLevel) {
    const auto* row = Tables().recipeCostInfo.RecipeCostInfoData.Find(recipeLevel);
    // A missing row means a time of 1 here, which is why this does not use RowOrZeros.
    return row ? row->CraftingTime : 1;
}

Rarity CraftingLookups::GetRecipieRarity(uint recipeLevel) {
    return RowOrZeros(Tables().recipeCostInfo.RecipeCostInfoData, recipeLevel).Rarity;
}

uint CraftingLookups::GetUpgradeMaterialXP(const std::string& material) {
    return RowOrZeros(Tables().upgradeMaterialXP.RecipeCostInfoData, material);
}

const ProductRecipeInfoData& CraftingLookups::GetProductRecipeInfoData(const std::string& product) {
    return RowOrZeros(Tables().ProductRecipeInfo.ProductRecipeInfoData, product);
}

int CraftingLookups::GetProductRecipeInfoDataLevel(const std::string& roomType, const std::string& product) {
    const auto& row = GetProductRecipeInfoData(product);
    // Any room type other than Stitchery and Tailor reads the Knittery column, unlike
    // GetProductLevelCap, which gives 0 for unknown types.
    return roomType == "Stitchery" ? row.StitcheryLevel : roomType == "Tailor" ? row.TailorLevel : row.KnitteryLevel;
}

// Value1 holds the main effect and Value2 its duration, or 0 if there is none to report. For
// SleepingPowder the main effect is itself a time, so it sits in Value1.
ValueBundle CraftingLookups::GetUseableParameter(const std::string& useable) {
    const auto& power = Tables().UseableRecipeInfo.UseableRecipePowerData;
    if (useable == "Confetti") return {power.ConfettiDMGPercentage, power.ConfettiTime};
    if (useable == "Megaphone") return {power.MegaphoneDMGPercentage, 0};
    if (useable == "RainCloud") return {power.RainAttractionReducePercentage, power.RainTime};
    if (useable == "SleepingPowder") return {power.SleepTime, 0};
    if (useable == "Treats") return {power.TreatsAttSpeedPercentage, power.TreatsTime};
    return {};
}

CostModul CraftingLookups::GetUpgradeModul(const std::string& useable, int level) {
    const auto* row = Tables().UseableRecipeUpgradeInfo.UseableRecipeUpgradeInfoData.Find(level);
    if (!row) return {};
    // Upgrades cost only wood and metal; the zeros fill coins, food and wool in the constructor's
    // order.
    const auto cost = [](int wood, int metal, float time) { return CostModul(0, 0, wood, metal, 0, time); };
    if (useable == "Megaphone") return cost(row->MegaphoneWoodCost, row->MegaphoneMetalCost, row->UpgradeTimeMegaphon);
    if (useable == "SleepingPowder") return cost(row->SleepWoodCost, row->SleepMetalCost, row->UpgradeTimeSleeping);
    if (useable == "Treats") return cost(row->TreatsWoodCost, row->TreatsMetalCost, row->UpgradeTimeTreats);
    if (useable == "RainCloud") return cost(row->RainWoodCost, row->RainMetalCost, row->UpgradeTimeRainCloud);
    if (useable == "Confetti") return cost(row->ConfettiWoodCost, row->ConfettiMetalCost, row->UpgradeTimeConfetti);
    return {};
}

// The cost depends on the level, but the time comes from one record shared by all levels. A
// missing row or an unknown useable gives an empty cost.
CostModul CraftingLookups::GetUseableCostModul(const std::string& useable, uint hqLevel) {
    const auto& table = Tables().UseableRecipeInfo;
    const auto* row = table.UseableRecipeCostInfoData.Find(int(hqLevel));
    if (!row) return {};
    const auto& times = table.UseableRecipeTimeInfoData;
    const struct {
        const char* useable;
        // Refers to the string inside the table row, so no cost text is copied for the recipes
        // that are not asked for.
        const std::string& cost;
        float time;
    } recipes[] = {{"Megaphone", row->MegaphoneCost, times.MegaphoneTime},
                   {"SleepingPowder", row->SleepCost, times.SleepTime},
                   {"Treats", row->TreatsCost, times.TreatsTime},
                   {"RainCloud", row->RainCost, times.RainTime},
                   {"Confetti", row->ConfettiCost, times.ConfettiTime}};
    for (const auto& recipe : recipes) {
        if (useable != recipe.useable) continue;
        CostModul cost(0, 0, 0, 0, 0, recipe.time);
        for (const auto part : engine::SplitWords(recipe.cost, ':')) {
            const auto amount = AmountIn(part, "GWOM");
            // Letters other than G, W, O and M stop the lookup with an exception instead of
            // yielding a partial cost.
            if (!amount) throw std::invalid_argument("no cost: " + recipe.cost);
            // "WO" must be tested before 'W', or wool would be booked as wood. "G5:WO3:W2:M1"
            // gives 5 coins, 3 wool, 2 wood and 1 metal. A repeated kind replaces the earlier
            // amount and does not add to it.
            if (part.find('G') != part.npos)
                cost.AlpacaCoinCost = *amount;
            else if (part.find("WO") != part.npos)
                cost.WoolCost = *amount;
            else if (part.find('W') != part.npos)
                cost.WoodCost = *amount;
            else if (part.find('M') != part.npos)
                cost.MetalCost = *amount;
        }
        return cost;
    }
    return {};
}

const UseableRoomInfoData& CraftingLookups::GetUseableRoomInfo(uint roomLevel) {
    return RowOrZeros(Tables().UseableRoomInfo.UseableRoomInfoData, roomLevel);
}

float CraftingLookups::GetGrowupTimeByLevel(uint level) {
    return BreedingLookups::GetBreedingInfoData(level).GrowUpTime;
}

uint CraftingLookups::GetDecoMaxLevel(uint workshopLevel) {
    return RowOrZeros(Tables().decoCraftingRoomInfo.DecoCraftingRoomInfoData, workshopLevel).LevelMax;
}

int CraftingLookups::GetDecoCraftingCost(Rarity rarity) {
    const auto& cost = Tables().decocraftingCost;
    // The values must stay in the order of Rarity, common first. No fallback is passed here,
    // unlike for product prices.
    return OfRarity(rarity, {cost.CommonCost, cost.UnCommonCost, cost.RareCost, cost.EpicCost, cost.LegendaryCost});
}

int CraftingLookups::GetDecoScraps(Rarity rarity) {
    const auto& cost = Tables().decocraftingCost;
    return OfRarity(rarity,
                    {cost.CommonScrap, cost.UnCommonScrap, cost.RareScrap, cost.EpicScrap, cost.LegendaryScrap});
}

}  // namespace tundrel
