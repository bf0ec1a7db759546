/*
 * Holds the records of missions, hikes and the alpaca auction as plain data without logic. Each
 * table wraps a dictionary from a number to a row, or to a further table or list, and
 * MissionTables gathers them all. BOOST_DESCRIBE_STRUCT after each struct publishes its fields by
 * name, so that generic code can go through them. MissionLookups then finds rows by their
 * dictionary keys.
 */
#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

/// A hike: what it always brings, what may be rolled, and for which slots.
struct HikingInformationData {
    // The lookup goes by the dictionary key, not by this field, so changing the number here
    // doesn't move the row.
    int MissionID = 0;
    std::string MissionName;
    int MissionTime = 0, FixedCommon = 0, FixedUnCommon = 0, FixedRare = 0, FixedEpic = 0, FixedLegendary = 0;
    int BoothPossible = 0, StagePossible = 0, AddonPossible = 0, MiniAddonPossible = 0;
    int ChanceCommon = 0, ChanceUnCommon = 0, ChanceRare = 0, ChanceEpic = 0, ChanceLegendary = 0;
    float GoldMultiplier = 0, FoodMultiplier = 0, WoodMultiplier = 0, MetalMultiplier = 0;
    int MaxRolls = 0, RollChance = 0;
};
// A new field has to be named here as well, or code that works through the description won't see
// it. A name that isn't a member doesn't compile.
BOOST_DESCRIBE_STRUCT(HikingInformationData, (),
                      (MissionID, MissionName, MissionTime, FixedCommon, FixedUnCommon, FixedRare, FixedEpic,
                       FixedLegendary, BoothPossible, StagePossible, AddonPossible, MiniAddonPossible, ChanceCommon,
                       ChanceUnCommon, ChanceRare, ChanceEpic, ChanceLegendary, GoldMultiplier, FoodMultiplier,
                       WoodMultiplier, MetalMultiplier, MaxRolls, RollChance))

struct HikingInformationTable {
    // The field has the name of its row type, which it hides inside this struct; the tundrel:: in
    // front keeps the type reachable. The other tables here that share a name do the same.
    SerializableDictionary<int, tundrel::HikingInformationData> HikingInformationData;
};
BOOST_DESCRIBE_STRUCT(HikingInformationTable, (), (HikingInformationData))

struct HikingLevelInfoData {
    // SkillLevel is what GetHikingLevelInfoData compares with the skill asked for; the rewards
    // come along with the row it picks.
    int SkillLevel = 0, GoldReward = 0, FoodReward = 0, WoodReward = 0, MetalReward = 0;
};
BOOST_DESCRIBE_STRUCT(HikingLevelInfoData, (), (SkillLevel, GoldReward, FoodReward, WoodReward, MetalReward))

struct HikingLevelInfoDataTable {
    // The key is the headquarters level, and each level has a list of rows. The list must ascend
    // by SkillLevel, as the lookup scans it from the front and takes the last row when none is
    // high enough. An empty list counts as a missing level.
    SerializableDictionary<uint, std::vector<tundrel::HikingLevelInfoData>> HikingLevelInfoData;
};
BOOST_DESCRIBE_STRUCT(HikingLevelInfoDataTable, (), (HikingLevelInfoData))

struct HikeDropInfoData {
    uint HQLevel = 0;
    // The spelling of a field is the name that the description publishes, QuallityDrop included;
    // renaming one changes what generic code sees.
    int GoldDrop = 0, FoodDrop = 0, WoodDrop = 0, MetalDrop = 0, WoolDrop = 0, AuctionDrop = 0, QuallityDrop = 0;
    int CommonPercentage = 0, UnCommonPercentage = 0, RarePercentage = 0, EpicPercentage = 0, LegendaryPercentage = 0;
    int BoothPercentage = 0, AddonPercentage = 0, StagePercentage = 0, MiniAddonPercentage = 0, AlpacaAccPercentage = 0;
};
BOOST_DESCRIBE_STRUCT(HikeDropInfoData, (),
                      (HQLevel, GoldDrop, FoodDrop, WoodDrop, MetalDrop, WoolDrop, AuctionDrop, QuallityDrop,
                       CommonPercentage, UnCommonPercentage, RarePercentage, EpicPercentage, LegendaryPercentage,
                       BoothPercentage, AddonPercentage, StagePercentage, MiniAddonPercentage, AlpacaAccPercentage))

struct HikeDropInfo {
    SerializableDictionary<uint, tundrel::HikeDropInfoData> HikeDropInfoData;
};
BOOST_DESCRIBE_STRUCT(HikeDropInfo, (), (HikeDropInfoData))

struct HikeInitInfoData {
    // Repeats the number for reading along with the row; GetHikeInitInfoData searches by key
    // alone.
    uint HikeNumber = 0;
    float DurationHours = 0;
    int GoldPossible = 0, FoodPossible = 0, WoodPossible = 0, MetalPossible = 0, WoolPossible = 0,
        AuctionTicketsPossible = 0, QuallityPatchesPossible = 0;
    int CommonItemPossible = 0, UnCommonItemPossible = 0, RareItemPossible = 0, RandomBoothPossible = 0,
        RandomAddonPossible = 0, RandomStagePossible = 0, RandomMiniAddonPossible = 0, RandomAlpacaAccPossible = 0;
    std::string FinalLootbox;
};
BOOST_DESCRIBE_STRUCT(HikeInitInfoData, (),
                      (HikeNumber, DurationHours, GoldPossible, FoodPossible, WoodPossible, MetalPossible, WoolPossible,
                       AuctionTicketsPossible, QuallityPatchesPossible, CommonItemPossible, UnCommonItemPossible,
                       RareItemPossible, RandomBoothPossible, RandomAddonPossible, RandomStagePossible,
                       RandomMiniAddonPossible, RandomAlpacaAccPossible, FinalLootbox))

struct HikeInitInfo {
    // Keys start at 1, since GetHikeInitInfoData adds 1 to an index that counts from 0: the sixth
    // hike has index 5 and key 6.
    SerializableDictionary<uint, tundrel::HikeInitInfoData> HikeInitInfoData;
};
BOOST_DESCRIBE_STRUCT(HikeInitInfo, (), (HikeInitInfoData))

/// Tickets for a sold alpaca, by rarity.
struct AuctionSaleInfoData {
    int CommonPrice = 0, UncommonPrice = 0, RarePrice = 0, EpicPrice = 0, LegendaryPrice = 0;
};
BOOST_DESCRIBE_STRUCT(AuctionSaleInfoData, (), (CommonPrice, UncommonPrice, RarePrice, EpicPrice, LegendaryPrice))

struct AuctionSaleInfoDataTable {
    SerializableDictionary<uint, tundrel::AuctionSaleInfoData> AuctionSaleInfoData;
};
BOOST_DESCRIBE_STRUCT(AuctionSaleInfoDataTable, (), (AuctionSaleInfoData))

/// Prices of offered alpacas, and how often each rarity is offered.
struct AuctionBuyInfoData {
    int CommonPrice = 0, UncommonPrice = 0, RarePrice = 0, EpicPrice = 0, LegendaryPrice = 0;
    // The hero has a chance here but no price column beside the five rarities.
    float ToCommon = 0, ToUnCommon = 0, ToRare = 0, ToEpic = 0, ToLegendary = 0, HeroChance = 0;
};
BOOST_DESCRIBE_STRUCT(AuctionBuyInfoData, (),
                      (CommonPrice, UncommonPrice, RarePrice, EpicPrice, LegendaryPrice, ToCommon, ToUnCommon, ToRare,
                       ToEpic, ToLegendary, HeroChance))

struct AuctionBuyInfoDataTable {
    SerializableDictionary<uint, tundrel::AuctionBuyInfoData> AuctionBuyInfoData;
};
BOOST_DESCRIBE_STRUCT(AuctionBuyInfoDataTable, (), (AuctionBuyInfoData))

struct TradingMissionInfoData {
    std::string MissionName;
    int FoodCost = 0, HumanHealth = 0;
    // The braces set the value 0; without them a row made without an initialiser would hold an
    // undefined trend.
    CustomerTrend customerTrend{};
    std::string ObjectTrend;
    int Time = 0, RequiredCustomer = 0, GoldReward = 0, WoodReward = 0, MetalReward = 0;
    std::string LootboxReward;
    int GemReward = 0, BerryReward = 0;
    std::string FixedReward;
};
BOOST_DESCRIBE_STRUCT(TradingMissionInfoData, (),
                      (MissionName, FoodCost, HumanHealth, customerTrend, ObjectTrend, Time, RequiredCustomer,
                       GoldReward, WoodReward, MetalReward, LootboxReward, GemReward, BerryReward, FixedReward))

struct TradingMissionInfo {
    // Keyed by the mission within its biome, so the same number may occur in several biomes.
    SerializableDictionary<uint, tundrel::TradingMissionInfoData> TradingMissionInfoData;
};
BOOST_DESCRIBE_STRUCT(TradingMissionInfo, (), (TradingMissionInfoData))

struct BiomMissionInfoTable {
    // The outer of two steps: biome 2, mission 3 is BiomMissionInfo at 2, then
    // TradingMissionInfoData at 3. A missing biome gives an empty inner table, in which the
    // mission is missing too, so the result is still a row of zeros.
    SerializableDictionary<uint, TradingMissionInfo> BiomMissionInfo;
};
BOOST_DESCRIBE_STRUCT(BiomMissionInfoTable, (), (BiomMissionInfo))

/// The tables of missions, hikes and the auction house.
struct MissionTables {
    // This field differs from its type in the first letter, so it needs no tundrel:: in front,
    // unlike those below.
    BiomMissionInfoTable biomMissionInfoTable;
    tundrel::HikingInformationTable HikingInformationTable;
    tundrel::HikingLevelInfoDataTable HikingLevelInfoDataTable;
    tundrel::AuctionSaleInfoDataTable AuctionSaleInfoDataTable;
    tundrel::AuctionBuyInfoDataTable AuctionBuyInfoDataTable;
    tundrel::HikeDropInfo HikeDropInfo;
    tundrel::HikeInitInfo HikeInitInfo;
};
BOOST_DESCRIBE_STRUCT(MissionTables, (),
                      (biomMissionInfoTable, HikingInformationTable, HikingLevelInfoDataTable, AuctionSaleInfoDataTable,
                       AuctionBuyInfoDataTable, HikeDropInfo, HikeInitInfo))

}  // namespace tundrel
