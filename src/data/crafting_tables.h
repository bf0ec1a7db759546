/*
 * Defines the rows and tables for products, recipes, useables and decorations, and gathers them in
 * CraftingTables. Most tables are a thin struct around a dictionary keyed by a level or a name,
 * whose values are plain row structs; products nest two such layers. Each struct is followed by a
 * Boost.Describe list that makes its members visible to reflection under their own names.
 * CraftingLookups reads many of these tables and gives meaning to their special values, such as a
 * "0" prefix or a cost text.
 */
#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

// Farm products and recipes

struct ProductInfoData {
    // The initialisers matter throughout these rows: a row created without data reads as zeros,
    // not as indeterminate values.
    float ProduceTime = 0;
    // One price for each rarity from common to legendary; unique has no column, and
    // CraftingLookups passes CommonValue as its substitute.
    int CommonValue = 0, UnCommonValue = 0, RareValue = 0, EpicValue = 0, LegendValue = 0;
};
// The empty parentheses are the list of bases, the second ones the members. A new field must be
// added here too, or code that walks the described members will not see it.
BOOST_DESCRIBE_STRUCT(ProductInfoData, (), (ProduceTime, CommonValue, UnCommonValue, RareValue, EpicValue, LegendValue))

struct ProductInfo {
    // Keyed by product level. The type needs its namespace because the member has the same name,
    // which would otherwise change meaning inside the struct.
    SerializableDictionary<uint, tundrel::ProductInfoData> ProductInfoData;
};
BOOST_DESCRIBE_STRUCT(ProductInfo, (), (ProductInfoData))

struct ProductInfoTable {
    // Keyed by product name, so a price takes two steps: the product first, then its level.
    SerializableDictionary<std::string, tundrel::ProductInfo> ProductInfo;
};
BOOST_DESCRIBE_STRUCT(ProductInfoTable, (), (ProductInfo))

struct MaterialData {
    // GetRecipieMaterials fills this by position, as in {"Wool", 12}, so the order of the two
    // fields matters.
    std::string MaterialType;
    int Count = 0;
};
BOOST_DESCRIBE_STRUCT(MaterialData, (), (MaterialType, Count))

struct CraftingRecepieceData {
    // GetCraftingRecipies fills these fields by position and passes the product for both strings.
    // Swapping the two would compile without complaint, so keep their order.
    std::string RecepiceName, ItemToCraft;
    // How many pieces one run makes; GetCraftingRecipies sets 1, while a default row has 0.
    int produceStackSize = 0;
    // An empty list means that no materials are asked for.
    std::vector<MaterialData> RequiredMaterials;
};
BOOST_DESCRIBE_STRUCT(CraftingRecepieceData, (), (RecepiceName, ItemToCraft, produceStackSize, RequiredMaterials))

struct ProduceRecipies {
    // One key leads to a whole list of recipes, not to a single row.
    SerializableDictionary<uint, std::vector<tundrel::CraftingRecepieceData>> CraftingRecepieceData;
};
BOOST_DESCRIBE_STRUCT(ProduceRecipies, (), (CraftingRecepieceData))

struct ProduceRecipiesTable {
    SerializableDictionary<std::string, ProduceRecipies> ProductRecipieTable;
};
BOOST_DESCRIBE_STRUCT(ProduceRecipiesTable, (), (ProductRecipieTable))

struct RecipeCostInfoData {
    // Value-initialised to common, the enumerator with value 0. The namespace is needed because
    // the member shares its type's name.
    tundrel::Rarity Rarity{};
    // "0" stands for no prefix; GetProductPrefix turns it into an empty string.
    std::string ItemNamePrefix;
    // A row that exists is taken as it is, even with 0; only a missing row makes
    // GetRecipieCraftTime answer 1.
    float CraftingTime = 0;
    // The only material cost of a recipe level here; 0 makes GetRecipieMaterials return an empty
    // list.
    int WoolCost = 0;
    std::string SalvageType;
    int SalvageMax = 0;
};
BOOST_DESCRIBE_STRUCT(RecipeCostInfoData, (), (Rarity, ItemNamePrefix, CraftingTime, WoolCost, SalvageType, SalvageMax))

struct RecipeCostInfo {
    // Keyed by recipe level; prefix, materials, time and rarity are all read from the same row.
    SerializableDictionary<uint, tundrel::RecipeCostInfoData> RecipeCostInfoData;
};
BOOST_DESCRIBE_STRUCT(RecipeCostInfo, (), (RecipeCostInfoData))

/// The whole experience at which a recipe reaches the level.
struct RecipeUpgradesInfoData {
    // This is a running total, not the step from the level before: with 10 for level 2 and 30 for
    // level 3, the step between them is 20.
    int XPNeeded = 0;
};
BOOST_DESCRIBE_STRUCT(RecipeUpgradesInfoData, (), (XPNeeded))

struct RecipeUpgradesInfo {
    // Keyed by recipe level. Totals must rise with the level, since GetRecipieLevel stops at the
    // first one above the given experience, and the row of level 99 serves as the cap.
    SerializableDictionary<uint, tundrel::RecipeUpgradesInfoData> RecipeUpgradesInfoData;
};
BOOST_DESCRIBE_STRUCT(RecipeUpgradesInfo, (), (RecipeUpgradesInfoData))

/// The highest product level that each workshop makes at one of its own levels.
struct RecipeMaxInfoData {
    // GetProductLevelCap picks one column by the workshop's type.
    uint MaxKnittery = 0, MaxStichery = 0, MaxTailor = 0;
};
BOOST_DESCRIBE_STRUCT(RecipeMaxInfoData, (), (MaxKnittery, MaxStichery, MaxTailor))

struct RecipeMaxInfo {
    // Keyed by the level of the workshop, not by that of the product.
    SerializableDictionary<uint, tundrel::RecipeMaxInfoData> RecipeMaxInfoData;
};
BOOST_DESCRIBE_STRUCT(RecipeMaxInfo, (), (RecipeMaxInfoData))

struct UpgradeMaterialXP {
    // Maps a material's name straight to its experience. Despite the member's name, the values are
    // plain numbers and not the rows of RecipeCostInfo.
    SerializableDictionary<std::string, uint> RecipeCostInfoData;
};
BOOST_DESCRIBE_STRUCT(UpgradeMaterialXP, (), (RecipeCostInfoData))

/// One level of a crafted product; the cost reads "12W:3Y": wool and yarn.
struct ItemProductCraftingInfo {
    int ProductLevel = 0;
    Rarity ProductRarity{};
    std::string ProductPrefix;
    float CraftingTime = 0;
    // Parts are separated by ':' and each ends in a letter for its material. AmountIn reads one
    // part at a time: "12W" with the letter "W" gives 12.
    std::string RessourceCost;
    int DiamondCost = 0, DiamondCostVariant = 0, RecycleWool = 0;
    // GetProductInfoDataStats turns these eight columns into a list and drops those that are 0, so
    // 0 means that the item lacks the stat.
    int BaseAttraction = 0, EntAttraction = 0, ConsAttraction = 0, PrestAttraction = 0, AttractionSpeed = 0,
        CritChance = 0, CritBonus = 0, AttractionBonus = 0;
};
BOOST_DESCRIBE_STRUCT(ItemProductCraftingInfo, (),
                      (ProductLevel, ProductRarity, ProductPrefix, CraftingTime, RessourceCost, DiamondCost,
                       DiamondCostVariant, RecycleWool, BaseAttraction, EntAttraction, ConsAttraction, PrestAttraction,
                       AttractionSpeed, CritChance, CritBonus, AttractionBonus))

struct ItemProductCraftingInfoData {
    // Keyed by product level.
    SerializableDictionary<uint, tundrel::ItemProductCraftingInfo> ItemProductCraftingInfo;
};
BOOST_DESCRIBE_STRUCT(ItemProductCraftingInfoData, (), (ItemProductCraftingInfo))

struct ItemProductCraftingTable {
    // Keyed by product name; GetItemProductCraftingInfo goes through this table and then through
    // the levels inside it.
    SerializableDictionary<std::string, tundrel::ItemProductCraftingInfoData> ItemProductCraftingInfoData;
};
BOOST_DESCRIBE_STRUCT(ItemProductCraftingTable, (), (ItemProductCraftingInfoData))

struct ProductRecipeInfoData {
    // The first three are alternatives, one for each workshop; GetProductRecipeInfoDataLevel
    // chooses among them by room type.
    int KnitteryLevel = 0, StitcheryLevel = 0, TailorLevel = 0, GoldCost = 0, WoodCost = 0, MetalCost = 0,
        InitialLevel = 0;
};
BOOST_DESCRIBE_STRUCT(ProductRecipeInfoData, (),
                      (KnitteryLevel, StitcheryLevel, TailorLevel, GoldCost, WoodCost, MetalCost, InitialLevel))

struct ProductRecipeInfo {
    SerializableDictionary<std::string, tundrel::ProductRecipeInfoData> ProductRecipeInfoData;
};
BOOST_DESCRIBE_STRUCT(ProductRecipeInfo, (), (ProductRecipeInfoData))

struct SpindleInfoData {
    // Wool goes in and yarn comes out, so the two amounts need not match.
    int WoolCost = 0, ProducedYarn = 0;
    float TimeToProduce = 0;
};
BOOST_DESCRIBE_STRUCT(SpindleInfoData, (), (WoolCost, ProducedYarn, TimeToProduce))

struct SpindleInfoDataTable {
    SerializableDictionary<uint, tundrel::SpindleInfoData> SpindleInfoData;
};
BOOST_DESCRIBE_STRUCT(SpindleInfoDataTable, (), (SpindleInfoData))

// Useables

struct UseableEffectInfoData {
    // One row holds the effects of all five useables. GetUseableParameter does not read these but
    // the similar fields of UseableRecipePowerData.
    float MegaphoneDMG = 0, SleepTime = 0, TreatsSpeedValue = 0, TreatsTime = 0, RainTime = 0, RainPercentage = 0,
          ConfettiDMG = 0, ConfettiTime = 0;
};
BOOST_DESCRIBE_STRUCT(UseableEffectInfoData, (),
                      (MegaphoneDMG, SleepTime, TreatsSpeedValue, TreatsTime, RainTime, RainPercentage, ConfettiDMG,
                       ConfettiTime))

struct UseableEffectInfo {
    // Keys are signed here, unlike in the product tables. The row type needs no namespace, as the
    // member has a different name.
    SerializableDictionary<int, UseableEffectInfoData> UseableEffectParameterInfoData;
};
BOOST_DESCRIBE_STRUCT(UseableEffectInfo, (), (UseableEffectParameterInfoData))

struct UseableRecipeUpgradeInfoData {
    // Wood, metal and time for one useable are spread over three groups of columns.
    // GetUpgradeModul puts them together, so a new useable needs a column in each group and a
    // branch there.
    int MegaphoneWoodCost = 0, SleepWoodCost = 0, TreatsWoodCost = 0, RainWoodCost = 0, ConfettiWoodCost = 0;
    int MegaphoneMetalCost = 0, SleepMetalCost = 0, TreatsMetalCost = 0, RainMetalCost = 0, ConfettiMetalCost = 0;
    float UpgradeTimeMegaphon = 0, UpgradeTimeSleeping = 0, UpgradeTimeTreats = 0, UpgradeTimeRainCloud = 0,
          UpgradeTimeConfetti = 0;
};
BOOST_DESCRIBE_STRUCT(UseableRecipeUpgradeInfoData, (),
                      (MegaphoneWoodCost, SleepWoodCost, TreatsWoodCost, RainWoodCost, ConfettiWoodCost,
                       MegaphoneMetalCost, SleepMetalCost, TreatsMetalCost, RainMetalCost, ConfettiMetalCost,
                       UpgradeTimeMegaphon, UpgradeTimeSleeping, UpgradeTimeTreats, UpgradeTimeRainCloud,
                       UpgradeTimeConfetti))

struct UseableRecipeUpgradeInfo {
    // Keyed by the level passed to GetUpgradeModul; a level without a row gives an empty cost.
    SerializableDictionary<int, tundrel::UseableRecipeUpgradeInfoData> UseableRecipeUpgradeInfoData;
};
BOOST_DESCRIBE_STRUCT(UseableRecipeUpgradeInfo, (), (UseableRecipeUpgradeInfoData))

struct UseableProduceInfoData {
    // Producing is priced in wool alone, while upgrades are priced in wood and metal.
    int MegaphoneWoolCost = 0, SleepWoolCost = 0, TreatsWoolCost = 0, RainWoolCost = 0, ConfettiWoolCost = 0;
    float MegaphoneProduceTime = 0, SleepProduceTime = 0, TreatsProduceTime = 0, RainProduceTime = 0,
          ConfettiProduceTime = 0;
};
BOOST_DESCRIBE_STRUCT(UseableProduceInfoData, (),
                      (MegaphoneWoolCost, SleepWoolCost, TreatsWoolCost, RainWoolCost, ConfettiWoolCost,
                       MegaphoneProduceTime, SleepProduceTime, TreatsProduceTime, RainProduceTime, ConfettiProduceTime))

struct UseableProduceInfo {
    SerializableDictionary<int, tundrel::UseableProduceInfoData> UseableProduceInfoData;
};
BOOST_DESCRIBE_STRUCT(UseableProduceInfo, (), (UseableProduceInfoData))

/// Which useables a research room makes at one of its levels, and how many slots it has.
struct UseableRoomInfoData {
    // The states are integers, one for each useable, and share the row with the slot count.
    int MegaphoneState = 0, SleepState = 0, TreatsState = 0, RainState = 0, ConfettiState = 0, SlotSize = 0;
};
BOOST_DESCRIBE_STRUCT(UseableRoomInfoData, (),
                      (MegaphoneState, SleepState, TreatsState, RainState, ConfettiState, SlotSize))

struct UseableRoomInfo {
    SerializableDictionary<uint, tundrel::UseableRoomInfoData> UseableRoomInfoData;
};
BOOST_DESCRIBE_STRUCT(UseableRoomInfo, (), (UseableRoomInfoData))

/// Costs read "G5:WO3:W2:M1": coins, wool, wood, metal.
struct UseableRecipeCostInfoData {
    // The order of the parts does not matter, because the letters decide the kind: "WO3" is 3 wool
    // and "W3" is 3 wood. A kind that is left out costs 0, and any other letter makes
    // GetUseableCostModul throw.
    std::string MegaphoneCost, SleepCost, TreatsCost, RainCost, ConfettiCost;
};
BOOST_DESCRIBE_STRUCT(UseableRecipeCostInfoData, (), (MegaphoneCost, SleepCost, TreatsCost, RainCost, ConfettiCost))

struct UseableRecipeTimeInfoData {
    // GetUseableCostModul pairs each of these times with the cost text of the same useable.
    float MegaphoneTime = 0, SleepTime = 0, TreatsTime = 0, RainTime = 0, ConfettiTime = 0;
    int StackSize = 0;
};
BOOST_DESCRIBE_STRUCT(UseableRecipeTimeInfoData, (),
                      (MegaphoneTime, SleepTime, TreatsTime, RainTime, ConfettiTime, StackSize))

struct UseableRecipePowerData {
    // GetUseableParameter returns these in pairs, such as ConfettiDMGPercentage with ConfettiTime.
    // Megaphone and sleep have one field each, so their second value is 0.
    float MegaphoneDMGPercentage = 0, SleepTime = 0, TreatsAttSpeedPercentage = 0, TreatsTime = 0, RainTime = 0,
          RainAttractionReducePercentage = 0, ConfettiDMGPercentage = 0, ConfettiTime = 0;
};
BOOST_DESCRIBE_STRUCT(UseableRecipePowerData, (),
                      (MegaphoneDMGPercentage, SleepTime, TreatsAttSpeedPercentage, TreatsTime, RainTime,
                       RainAttractionReducePercentage, ConfettiDMGPercentage, ConfettiTime))

struct UseableRecipeInfo {
    // Only the costs vary by level, here the hqLevel of GetUseableCostModul; times and powers
    // below are single records for all levels.
    SerializableDictionary<int, tundrel::UseableRecipeCostInfoData> UseableRecipeCostInfoData;
    tundrel::UseableRecipeTimeInfoData UseableRecipeTimeInfoData;
    tundrel::UseableRecipePowerData UseableRecipePowerData;
};
BOOST_DESCRIBE_STRUCT(UseableRecipeInfo, (),
                      (UseableRecipeCostInfoData, UseableRecipeTimeInfoData, UseableRecipePowerData))

// Decorations

struct DecoCraftingRoomInfoData {
    uint LevelMax = 0;
};
BOOST_DESCRIBE_STRUCT(DecoCraftingRoomInfoData, (), (LevelMax))

struct DecoCraftingRoomInfo {
    // Keyed by workshop level; GetDecoMaxLevel reads the cap from it.
    SerializableDictionary<uint, tundrel::DecoCraftingRoomInfoData> DecoCraftingRoomInfoData;
};
BOOST_DESCRIBE_STRUCT(DecoCraftingRoomInfo, (), (DecoCraftingRoomInfoData))

struct CraftingDecoInfoData {
    // Times are split by rarity within a row, with no column for unique.
    float CraftingTimeCommon = 0, CraftingTimeUnCommon = 0, CraftingTimeRare = 0, CraftingTimeEpic = 0,
          CraftingTimeLegendary = 0;
};
BOOST_DESCRIBE_STRUCT(CraftingDecoInfoData, (),
                      (CraftingTimeCommon, CraftingTimeUnCommon, CraftingTimeRare, CraftingTimeEpic,
                       CraftingTimeLegendary))

struct CraftingDecoInfo {
    SerializableDictionary<uint, tundrel::CraftingDecoInfoData> CraftingDecoInfoData;
};
BOOST_DESCRIBE_STRUCT(CraftingDecoInfo, (), (CraftingDecoInfoData))

/// Parts to pay for a piece of a rarity, and parts that a recycled one gives back.
struct DecocraftingCost {
    // Both groups run from common to legendary, the order in which GetDecoCraftingCost and
    // GetDecoScraps hand them to OfRarity.
    int CommonCost = 0, UnCommonCost = 0, RareCost = 0, EpicCost = 0, LegendaryCost = 0;
    int CommonScrap = 0, UnCommonScrap = 0, RareScrap = 0, EpicScrap = 0, LegendaryScrap = 0;
};
BOOST_DESCRIBE_STRUCT(DecocraftingCost, (),
                      (CommonCost, UnCommonCost, RareCost, EpicCost, LegendaryCost, CommonScrap, UnCommonScrap,
                       RareScrap, EpicScrap, LegendaryScrap))

/// The tables of everything that is produced or crafted.
struct CraftingTables {
    ProductInfoTable productInfoTable;
    ProduceRecipiesTable produceRecipiesTable;
    RecipeCostInfo recipeCostInfo;
    RecipeUpgradesInfo recipeUpgradesInfo;
    RecipeMaxInfo recipeMaxInfo;
    UpgradeMaterialXP upgradeMaterialXP;
    DecoCraftingRoomInfo decoCraftingRoomInfo;
    CraftingDecoInfo craftingDecoInfo;
    DecocraftingCost decocraftingCost;
    // Members named exactly like their type need the namespace in front; the ones above start with
    // a small letter and do without it.
    tundrel::ItemProductCraftingTable ItemProductCraftingTable;
    tundrel::ProductRecipeInfo ProductRecipeInfo;
    UseableEffectInfo UseableEffectParameterInfo;
    tundrel::UseableRecipeUpgradeInfo UseableRecipeUpgradeInfo;
    tundrel::UseableProduceInfo UseableProduceInfo;
    tundrel::UseableRoomInfo UseableRoomInfo;
    tundrel::SpindleInfoDataTable SpindleInfoDataTable;
    tundrel::UseableRecipeInfo UseableRecipeInfo;
};
// Reflection reaches a table only if it is listed here, so a new member of CraftingTables needs an
// entry as well.
BOOST_DESCRIBE_STRUCT(CraftingTables, (),
                      (productInfoTable, produceRecipiesTable, recipeCostInfo, recipeUpgradesInfo, recipeMaxInfo,
                       upgradeMaterialXP, decoCraftingRoomInfo, craftingDecoInfo, decocraftingCost,
                       ItemProductCraftingTable, ProductRecipeInfo, UseableEffectParameterInfo,
                       UseableRecipeUpgradeInfo, UseableProduceInfo, UseableRoomInfo, SpindleInfoDataTable,
                       UseableRecipeInfo))

}  // namespace tundrel
