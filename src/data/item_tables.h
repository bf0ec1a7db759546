/*
 * Describes the data behind item strength, effects and lootboxes: structs for single rows, structs
 * that hold rows in dictionaries, and ItemTables, which gathers them for GameData. LoadGameData
 * fills the fields of ItemTables through their descriptions, and ItemLookups reads many of them by
 * level, name or id. The structs check nothing themselves: ranges, sums and matching names are up
 * to the data.
 */
#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// The shares of an item's gear score that go to primary and to secondary stats.
struct GearScoreMatrixData {
    // Both numbers are handed out as they are; nothing makes them add up to 100.
    int PrimartyPercentage = 0, SecondaryPercentage = 0;
};
BOOST_DESCRIBE_STRUCT(GearScoreMatrixData, (), (PrimartyPercentage, SecondaryPercentage))

struct GearScoreMatrix {
    // The key is the name of the item's type, as passed to GetGearScoreDistributionPercentage.
    SerializableDictionary<std::string, tundrel::GearScoreMatrixData> GearScoreMatrixData;
};
BOOST_DESCRIBE_STRUCT(GearScoreMatrix, (), (GearScoreMatrixData))

/// How much gear score an item of a level has, by rarity.
struct GearScoreInfoData {
    // UniqueScore counts for alpacas alone: GetGearScoreStats answers 0 for unique before it reads
    // a row.
    int CommonScore = 0, UnCommonScore = 0, RareScore = 0, EpicScore = 0, LegendaryScore = 0, UniqueScore = 0;
};
BOOST_DESCRIBE_STRUCT(GearScoreInfoData, (),
                      (CommonScore, UnCommonScore, RareScore, EpicScore, LegendaryScore, UniqueScore))

struct GearScoreInfo {
    // ItemTables has two fields of this type, one for items and one for alpacas, so a change to
    // the row affects both.
    SerializableDictionary<uint, tundrel::GearScoreInfoData> GearScoreInfoData;
};
BOOST_DESCRIBE_STRUCT(GearScoreInfo, (), (GearScoreInfoData))

/// How a type rolls its stats: 0 is rolled, a number is fixed, -1 never comes.
struct ItemStatTemplateData {
    std::string Name;
    int MinLevel = 0, MaxLevel = 0;
    int BaseAttraction = 0, PrestigeAttraction = 0, EntertainmentAttraction = 0, SustainabilityAttraction = 0,
        AttractionSpeed = 0, CritChance = 0, CritBonus = 0, AttractionBonus = 0;
    // Rarity starts at -1, so a row made without data is not all zeros. The field also hides the
    // enum of that name inside this struct, where the enum would have to be written
    // tundrel::Rarity.
    int Rarity = -1, MinBiom = 0;
    std::string MeshToLoad;
    int MaterialIndex = 0, RenderSize = 0, Ability = 0;
};
BOOST_DESCRIBE_STRUCT(ItemStatTemplateData, (),
                      (Name, MinLevel, MaxLevel, BaseAttraction, PrestigeAttraction, EntertainmentAttraction,
                       SustainabilityAttraction, AttractionSpeed, CritChance, CritBonus, AttractionBonus, Rarity,
                       MinBiom, MeshToLoad, MaterialIndex, RenderSize, Ability))

struct ItemDecorationTable {
    // The raw list from the data. Rolls should use ItemLookups::RandomRollItems, which leaves out
    // names without a loaded item type.
    std::vector<std::string> RandomRollItems;
    // A list of type names for each biom index; an index without an entry is answered with an
    // empty list.
    SerializableDictionary<int, std::vector<std::string>> BiomItemTable;
    // Keyed by the name that GetItemStatTemplateData is asked for. The Name inside the row is a
    // separate field and is not compared with the key.
    SerializableDictionary<std::string, ItemStatTemplateData> ItemDecorationData;
};
BOOST_DESCRIBE_STRUCT(ItemDecorationTable, (), (RandomRollItems, BiomItemTable, ItemDecorationData))

struct ItemProductTable {
    SerializableDictionary<std::string, ItemStatTemplateData> ItemProductData;
};
BOOST_DESCRIBE_STRUCT(ItemProductTable, (), (ItemProductData))

struct ItemAlpacaTable {
    // GetAlpacaStatTemplateData asks for the keys 1, 11 and 21 and no others, so a row under
    // another key is not reached through it.
    SerializableDictionary<uint, ItemStatTemplateData> ItemAlpacaData;
};
BOOST_DESCRIBE_STRUCT(ItemAlpacaTable, (), (ItemAlpacaData))

struct LootBoxInfoData {
    // Changing these does not affect ItemLookups::GetLootboxRarity, which has its limits written
    // in the function.
    int CommonPer = 0, UnCommonPer = 0, RarePer = 0, EpicPer = 0, LegendaryPer = 0;
};
BOOST_DESCRIBE_STRUCT(LootBoxInfoData, (), (CommonPer, UnCommonPer, RarePer, EpicPer, LegendaryPer))

struct LootBoxInfo {
    SerializableDictionary<uint, tundrel::LootBoxInfoData> LootBoxInfoData;
};
BOOST_DESCRIBE_STRUCT(LootBoxInfo, (), (LootBoxInfoData))

/// A special effect of an alpaca. The values are filled for a level when somebody asks for them.
struct EffectData {
    // GetEffectData returns this ID and not the number it was asked for, so a missing row can be
    // told by an ID of 0 as long as no real effect uses 0.
    int ID = 0;
    std::string Name, Description;
    int LevelDepency = 0;
    // GetEffectData does not copy these, so numbers written for them in the data do not reach its
    // callers.
    float value1 = 0, value2 = 0, value3 = 0, value4 = 0, value5 = 0, value6 = 0;
};
BOOST_DESCRIBE_STRUCT(EffectData, (),
                      (ID, Name, Description, LevelDepency, value1, value2, value3, value4, value5, value6))

struct EffectDataTable {
    SerializableDictionary<int, tundrel::EffectData> EffectData;
};
BOOST_DESCRIBE_STRUCT(EffectDataTable, (), (EffectData))

struct EffectValue {
    // One row holds the numbers of many effects side by side. The table is keyed by level, so a
    // new effect needs a field here, an entry in the description and a number in the rows.
    int SparkleAttraction = 0, RapidHits = 0, RapidPerc = 0, RecoupAttraction = 0, ProcHits = 0, ProcAttraction = 0,
        SpectacleBonus = 0, ToxicPer = 0, BuildUpPerc = 0, VulnPer = 0, VulnDMG = 0, AscensDMG = 0, NoCritDMG = 0,
        LevelUpPer = 0, LightSpeedPer = 0, DropPer = 0, RarityUpsPer = 0, MilkItFood = 0, PiggyBankGold = 0,
        WMPFood = 0, WMPGold = 0, FinalForm = 0, MoneyTime = 0, QualiPer = 0, BreedForSpeedPer = 0,
        LevelsForDaysPer = 0, GrowUpPer = 0;
};
BOOST_DESCRIBE_STRUCT(EffectValue, (),
                      (SparkleAttraction, RapidHits, RapidPerc, RecoupAttraction, ProcHits, ProcAttraction,
                       SpectacleBonus, ToxicPer, BuildUpPerc, VulnPer, VulnDMG, AscensDMG, NoCritDMG, LevelUpPer,
                       LightSpeedPer, DropPer, RarityUpsPer, MilkItFood, PiggyBankGold, WMPFood, WMPGold, FinalForm,
                       MoneyTime, QualiPer, BreedForSpeedPer, LevelsForDaysPer, GrowUpPer))

struct EffectValueTable {
    SerializableDictionary<uint, tundrel::EffectValue> EffectValue;
};
BOOST_DESCRIBE_STRUCT(EffectValueTable, (), (EffectValue))

/// What a kind of lootbox gives: fixed pieces, rolls whose chance halves, and amounts.
struct DropChanceTable {
    // Holds a rarity for each piece, so the same rarity may stand here several times. No field of
    // this struct is called Rarity, which is why the enum needs no tundrel:: here.
    std::vector<Rarity> fixItems;
    int rolledItemCount = 0, rollStartPercentage = 0;
    std::vector<std::string> specialReward;
    int percentageToCommon = 0, percentageToUncommon = 0, percentageToRare = 0, percentageToEpic = 0,
        percentageToLegendary = 0;
    // Amounts in units, not in resources: the worth of a unit is kept in DropRessourceTable, and
    // CombinedDropTable carries the two together. As floats they allow parts of a unit, such as
    // 0.5.
    float CoinUnits = 0, FoodUnits = 0, WoodUnits = 0, MetalUnits = 0;
    int AlpacaAccRolls = 0, AlpacaAccChance = 0, AlpacaAccToCommon = 0, AlpacaAccToUncommon = 0, AlpacaAccToRare = 0,
        AlpacaAccToEpic = 0, AlpacaAccToLegendary = 0;
    int TicketCount = 0, DiamondCount = 0, BerryCount = 0, PigmentCount = 0, SkinVoucherCount = 0;
};
BOOST_DESCRIBE_STRUCT(DropChanceTable, (),
                      (fixItems, rolledItemCount, rollStartPercentage, specialReward, percentageToCommon,
                       percentageToUncommon, percentageToRare, percentageToEpic, percentageToLegendary, CoinUnits,
                       FoodUnits, WoodUnits, MetalUnits, AlpacaAccRolls, AlpacaAccChance, AlpacaAccToCommon,
                       AlpacaAccToUncommon, AlpacaAccToRare, AlpacaAccToEpic, AlpacaAccToLegendary, TicketCount,
                       DiamondCount, BerryCount, PigmentCount, SkinVoucherCount))

struct Droptable {
    SerializableDictionary<std::string, tundrel::DropChanceTable> DropChanceTable;
};
BOOST_DESCRIBE_STRUCT(Droptable, (), (DropChanceTable))

/// What one unit of a resource is worth in a lootbox at a player level.
struct DropRessourceTable {
    // Metal comes before wood here, while DropChanceTable has wood before metal. Go by the names
    // when matching the two, not by position.
    int CoinValueMin = 0, CoinValueMax = 0, FoodValueMin = 0, FoodValueMax = 0, MetalValueMin = 0, MetalValueMax = 0,
        WoodValueMin = 0, WoodValueMax = 0;
};
BOOST_DESCRIBE_STRUCT(DropRessourceTable, (),
                      (CoinValueMin, CoinValueMax, FoodValueMin, FoodValueMax, MetalValueMin, MetalValueMax,
                       WoodValueMin, WoodValueMax))

struct RessDroptable {
    // The key is an int, whereas the other tables by level in this file use uint.
    SerializableDictionary<int, DropRessourceTable> RessTable;
};
BOOST_DESCRIBE_STRUCT(RessDroptable, (), (RessTable))

/// The span of a trend stat by rarity, and the chance in percent that an item has one.
struct TrendStatInfo {
    // A minimum and a maximum for each of the six rarities, but one Percentage for the whole row,
    // so the chance depends on the level and not on the rarity.
    int CommonMin = 0, CommonMax = 0, UnCommonMin = 0, UnCommonMax = 0, RareMin = 0, RareMax = 0, EpicMin = 0,
        EpicMax = 0, LegendaryMin = 0, LegendaryMax = 0, UniqueMin = 0, UniqueMax = 0, Percentage = 0;
};
BOOST_DESCRIBE_STRUCT(TrendStatInfo, (),
                      (CommonMin, CommonMax, UnCommonMin, UnCommonMax, RareMin, RareMax, EpicMin, EpicMax, LegendaryMin,
                       LegendaryMax, UniqueMin, UniqueMax, Percentage))

struct TrendStatInfoTable {
    SerializableDictionary<uint, tundrel::TrendStatInfo> TrendStatInfo;
};
BOOST_DESCRIBE_STRUCT(TrendStatInfoTable, (), (TrendStatInfo))

/// The tables of how strong a rolled item is and what boxes hold.
struct ItemTables {
    // The field names, capitals included, become the places of the texts: this one is read from
    // "balance/gearScoreMatrix". The mix of small and capital first letters therefore has to match
    // the package.
    GearScoreMatrix gearScoreMatrix;
    GearScoreInfo gearScoreInfo, gearScoreInfoAlpaca;
    ItemDecorationTable itemDecorationTable;
    ItemProductTable itemProductTable;
    LootBoxInfo lootBoxInfo;
    EffectDataTable effectDataTable;
    EffectValueTable effectValueTable;
    Droptable dropChanceTable;
    RessDroptable RessourceDropTable;
    // These two fields are named like their types, hence the tundrel:: that the fields above do
    // without.
    tundrel::TrendStatInfoTable TrendStatInfoTable;
    tundrel::ItemAlpacaTable ItemAlpacaTable;
};
// A table that is not listed here compiles but stays empty, since loading goes by this list.
BOOST_DESCRIBE_STRUCT(ItemTables, (),
                      (gearScoreMatrix, gearScoreInfo, gearScoreInfoAlpaca, itemDecorationTable, itemProductTable,
                       lootBoxInfo, effectDataTable, effectValueTable, dropChanceTable, RessourceDropTable,
                       TrendStatInfoTable, ItemAlpacaTable))

}  // namespace tundrel
