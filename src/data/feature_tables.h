/*
 * Describes the data of the side features in layers: a struct for one row, mostly a second struct
 * that holds such rows in a dictionary, and FeatureTables, which gathers the tables. GameData
 * inherits FeatureTables, and LoadGameData fills its fields one by one through the Boost.Describe
 * descriptions, so the structs carry no code of their own. Numbers begin at zero and dictionaries
 * empty, and that is what remains when a table has no text. A field and its entry in the
 * description have to be changed together.
 */
#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

// Accessories

struct AlpacaAccessoriesInfoData {
    // The initialisers give a row made without data defined values instead of leftovers, and since
    // C++14 they still leave the struct an aggregate.
    int StartMinCoolness = 0, StartMaxCoolness = 0, UpgradeMinCoolness = 0, UpgradeMaxCoolness = 0,
        CostPerFullUpgrade = 0, RecylePerFullUpgrade = 0, UpgradeMinTrend = 0, UpgradeMaxTrend = 0,
        StartTrendCoolness = 0;
};
// The empty second argument says that the struct has no bases; the last one names its public
// members. The description has to stand in the struct's own namespace, where Boost.Describe finds
// it by argument-dependent lookup. A listed name that is no member does not compile, but a member
// left out of the list goes unnoticed by the compiler.
BOOST_DESCRIBE_STRUCT(AlpacaAccessoriesInfoData, (),
                      (StartMinCoolness, StartMaxCoolness, UpgradeMinCoolness, UpgradeMaxCoolness, CostPerFullUpgrade,
                       RecylePerFullUpgrade, UpgradeMinTrend, UpgradeMaxTrend, StartTrendCoolness))

struct AlpacaAccessoriesInfo {
    // The type is written with tundrel:: because the field bears the same name. Unqualified, that
    // name would mean the type at first and the field afterwards within one class, which C++ does
    // not allow.
    SerializableDictionary<uint, tundrel::AlpacaAccessoriesInfoData> AlpacaAccessoriesInfoData;
};
BOOST_DESCRIBE_STRUCT(AlpacaAccessoriesInfo, (), (AlpacaAccessoriesInfoData))

struct AccessoriesRarityInfoData {
    int UpgradeCap = 0, TrendChance = 0;
};
BOOST_DESCRIBE_STRUCT(AccessoriesRarityInfoData, (), (UpgradeCap, TrendChance))

struct AccessoriesRarityInfo {
    SerializableDictionary<int, tundrel::AccessoriesRarityInfoData> AccessoriesRarityInfoData;
};
BOOST_DESCRIBE_STRUCT(AccessoriesRarityInfo, (), (AccessoriesRarityInfoData))

struct AccessoriesInfoData {
    // A row of one number is still a struct, so another field can be added without changing the
    // type of the dictionary.
    int ItemState = 0;
};
BOOST_DESCRIBE_STRUCT(AccessoriesInfoData, (), (ItemState))

struct AccessoriesInfo {
    // The list and the dictionary are filled independently. Nothing here checks that a name in the
    // list also has a row, so whoever edits one should look at the other.
    std::vector<std::string> rollableItems;
    SerializableDictionary<std::string, tundrel::AccessoriesInfoData> AccessoriesInfoData;
};
BOOST_DESCRIBE_STRUCT(AccessoriesInfo, (), (rollableItems, AccessoriesInfoData))

// Bus rush and talent show

struct BusRushInfoData {
    // The struct does not check that HumanAmountMin is at most HumanAmountMax; that order is up to
    // the data.
    int HumanHealth = 0, Reward = 0, HumanAmountMin = 0, HumanAmountMax = 0, AlpacaAccessorieDropChance = 0,
        ToCommon = 0, ToUnCommon = 0, ToRare = 0, ToEpic = 0, ToLegendary = 0;
};
BOOST_DESCRIBE_STRUCT(BusRushInfoData, (),
                      (HumanHealth, Reward, HumanAmountMin, HumanAmountMax, AlpacaAccessorieDropChance, ToCommon,
                       ToUnCommon, ToRare, ToEpic, ToLegendary))

struct BusRushInfo {
    SerializableDictionary<int, tundrel::BusRushInfoData> BusRushInfoData;
};
BOOST_DESCRIBE_STRUCT(BusRushInfo, (), (BusRushInfoData))

struct WeeklyRewardInfoData {
    int BusTarget = 0, DustReward = 0, UnlockSlotReward = 0, AlpacaAccessorieReward = 0;
    // Unlike the rewards above it this one is a text, and it is empty unless the data sets it.
    std::string LootBoxReward;
};
BOOST_DESCRIBE_STRUCT(WeeklyRewardInfoData, (),
                      (BusTarget, DustReward, UnlockSlotReward, AlpacaAccessorieReward, LootBoxReward))

struct WeeklyRewardInfo {
    // The ids are kept apart from the rows, so the list can give an order of its own. It has the
    // same number type as the dictionary's key, and an id without a row is not caught here.
    std::vector<int> RewardIds;
    SerializableDictionary<int, tundrel::WeeklyRewardInfoData> WeeklyRewardInfoData;
};
BOOST_DESCRIBE_STRUCT(WeeklyRewardInfo, (), (RewardIds, WeeklyRewardInfoData))

struct TalentShowRewardInfoData {
    // An ordinary field of the row: changing it does not move the row to another key of the
    // dictionary.
    uint HQLevel = 0;
    int CommonGold = 0, CommonFood = 0, CommonWood = 0, CommonMetal = 0, CommonWool = 0, CommonAuctionTickets = 0,
        CommonQuallityPatches = 0, CommonYarn = 0;
    int UnCommonGold = 0, UnCommonFood = 0, UnCommonWood = 0, UnCommonMetal = 0, UnCommonWool = 0,
        UnCommonAuctionTickets = 0, UnCommonQuallityPatches = 0, UnCommonBerries = 0, UnCommonYarn = 0;
    // The goods differ from rarity to rarity, so code can't treat the groups alike: pigments and
    // the mystery box exist for rare alone, and wool ends with uncommon.
    int RareGold = 0, RareFood = 0, RareWood = 0, RareMetal = 0, RareMysterieBox = 0, RareAuctionTickets = 0,
        RarePigments = 0, RareBerries = 0, RareYarn = 0;
    int EpicBerries = 0, EpicDiamonds = 0, EpicMegaphone = 0, LegendaryDiamonds = 0, LegendaryKey = 0;
    // The spelling ChanceLegenary is repeated in the description below, so a new name has to be
    // put in both places.
    int ChanceCommon = 0, ChanceUnCommon = 0, ChanceRare = 0, ChanceEpic = 0, ChanceLegenary = 0;
};
BOOST_DESCRIBE_STRUCT(TalentShowRewardInfoData, (),
                      (HQLevel, CommonGold, CommonFood, CommonWood, CommonMetal, CommonWool, CommonAuctionTickets,
                       CommonQuallityPatches, CommonYarn, UnCommonGold, UnCommonFood, UnCommonWood, UnCommonMetal,
                       UnCommonWool, UnCommonAuctionTickets, UnCommonQuallityPatches, UnCommonBerries, UnCommonYarn,
                       RareGold, RareFood, RareWood, RareMetal, RareMysterieBox, RareAuctionTickets, RarePigments,
                       RareBerries, RareYarn, EpicBerries, EpicDiamonds, EpicMegaphone, LegendaryDiamonds, LegendaryKey,
                       ChanceCommon, ChanceUnCommon, ChanceRare, ChanceEpic, ChanceLegenary))

struct TalentShowRewardInfo {
    SerializableDictionary<uint, tundrel::TalentShowRewardInfoData> TalentShowRewardInfoData;
};
BOOST_DESCRIBE_STRUCT(TalentShowRewardInfo, (), (TalentShowRewardInfoData))

struct TalentRewardRateInfo {
    // One field for each result from zero to five wins; a sixth win would need a new field here
    // and in the description.
    int ChanceToZeroWins = 0, ChanceToOneWins = 0, ChanceToTwoWins = 0, ChanceToThreeWins = 0, ChanceToFourWins = 0,
        ChanceToFiveWins = 0;
};
BOOST_DESCRIBE_STRUCT(TalentRewardRateInfo, (),
                      (ChanceToZeroWins, ChanceToOneWins, ChanceToTwoWins, ChanceToThreeWins, ChanceToFourWins,
                       ChanceToFiveWins))

// Daily gifts, adverts and bonbons

struct AdValueInfoData {
    uint hqLevel = 0;
    // These are floats, so a fraction such as 2.5 is kept, which the int limits below could not
    // hold.
    float MinFinishInstantBuild = 0, MinFinishInstantUsual = 0, MinFinishInstantWares = 0, skipPercentage = 0,
          timeSkipValueMax = 0;
    int dailyBreedingLimit = 0, dailyBusLimit = 0;
};
BOOST_DESCRIBE_STRUCT(AdValueInfoData, (),
                      (hqLevel, MinFinishInstantBuild, MinFinishInstantUsual, MinFinishInstantWares, skipPercentage,
                       timeSkipValueMax, dailyBreedingLimit, dailyBusLimit))

struct AdValueInfo {
    SerializableDictionary<uint, tundrel::AdValueInfoData> AdValueInfoData;
};
BOOST_DESCRIBE_STRUCT(AdValueInfo, (), (AdValueInfoData))

/// An amount for every kind of reward on the wheel, and the chances of its rarities.
struct SpinningWheelInfoData {
    // RareColorPigment and RareBerrys come after the legendary field, outside the order of
    // rarities. Anyone who fills the struct by position has to count them there.
    int CommonGold = 0, CommonFood = 0, CommonWood = 0, CommonMetal = 0, UnCommonWool = 0, UnCommonAuctionTickets = 0,
        UnCommonMagicFabric = 0, RareSplendid = 0, RareSupply = 0, RareMystery = 0, EpicMegaphone = 0, EpicDiamonds = 0,
        LegendaryDiamonds = 0, RareColorPigment = 0, RareBerrys = 0;
    int ChancesCommon = 0, ChancesUnCommon = 0, ChancesRare = 0, ChancesEpic = 0, ChancesLegenary = 0;
};
BOOST_DESCRIBE_STRUCT(SpinningWheelInfoData, (),
                      (CommonGold, CommonFood, CommonWood, CommonMetal, UnCommonWool, UnCommonAuctionTickets,
                       UnCommonMagicFabric, RareSplendid, RareSupply, RareMystery, EpicMegaphone, EpicDiamonds,
                       LegendaryDiamonds, RareColorPigment, RareBerrys, ChancesCommon, ChancesUnCommon, ChancesRare,
                       ChancesEpic, ChancesLegenary))

struct SpinningWheelInfo {
    // The field is spelled differently from its type, so the type needs no tundrel:: here. The
    // description uses the field's spelling.
    SerializableDictionary<uint, SpinningWheelInfoData> SpnningWheelInfoData;
};
BOOST_DESCRIBE_STRUCT(SpinningWheelInfo, (), (SpnningWheelInfoData))

struct DailyLoginInfoData {
    // Used directly as a field of FeatureTables, without a dictionary around it: there is a single
    // row and no key to look it up by.
    int MysteryBox = 0, SupplyCrate = 0, AuctionTickets = 0, CrownAccessoire = 0, Pigments = 0, Diamonds = 0,
        OrangeCat = 0, SmallDiamond = 0, SmallPigment = 0, PremiumPhone = 0, SplendidBox = 0, PowerBonbon = 0;
};
BOOST_DESCRIBE_STRUCT(DailyLoginInfoData, (),
                      (MysteryBox, SupplyCrate, AuctionTickets, CrownAccessoire, Pigments, Diamonds, OrangeCat,
                       SmallDiamond, SmallPigment, PremiumPhone, SplendidBox, PowerBonbon))

struct BonbonPricingInfoData {
    // A row does not say which key it is stored under, so code that needs the key later has to
    // keep it beside the row.
    int BonbonCount = 0, TicketPrice = 0, DiamondPrice = 0;
};
BOOST_DESCRIBE_STRUCT(BonbonPricingInfoData, (), (BonbonCount, TicketPrice, DiamondPrice))

struct BonbonPricingInfo {
    SerializableDictionary<int, tundrel::BonbonPricingInfoData> BonbonPricingInfoData;
};
BOOST_DESCRIBE_STRUCT(BonbonPricingInfo, (), (BonbonPricingInfoData))

struct CoolnessBonbonBuffInfoData {
    int CoolnessIncrease = 0;
};
BOOST_DESCRIBE_STRUCT(CoolnessBonbonBuffInfoData, (), (CoolnessIncrease))

struct CoolnessBonbonBuffInfo {
    SerializableDictionary<int, tundrel::CoolnessBonbonBuffInfoData> CoolnessBonbonBuffInfoData;
};
BOOST_DESCRIBE_STRUCT(CoolnessBonbonBuffInfo, (), (CoolnessBonbonBuffInfoData))

struct DailyRessourceRewardInfoData {
    // The amounts are unsigned, unlike the int amounts of the other rows. Subtracting a larger
    // number wraps round to a huge one instead of going below zero, so compare before subtracting.
    uint StorageLVL = 0, Gold = 0, Wood = 0, Metal = 0;
};
BOOST_DESCRIBE_STRUCT(DailyRessourceRewardInfoData, (), (StorageLVL, Gold, Wood, Metal))

struct DailyRessourceRewardInfo {
    SerializableDictionary<uint, tundrel::DailyRessourceRewardInfoData> DailyRessourceRewardInfoData;
};
BOOST_DESCRIBE_STRUCT(DailyRessourceRewardInfo, (), (DailyRessourceRewardInfoData))

/// The tables of the side features.
struct FeatureTables {
    // The field's name, not its type's, decides where a table is read from: BusRushInfo comes from
    // "balance/BusRushInfo". Renaming a field therefore means renaming its text as well.
    tundrel::AlpacaAccessoriesInfo AlpacaAccessoriesInfo;
    tundrel::BusRushInfo BusRushInfo;
    tundrel::AccessoriesRarityInfo AccessoriesRarityInfo;
    tundrel::WeeklyRewardInfo WeeklyRewardInfo;
    tundrel::AccessoriesInfo AccessoriesInfo;
    tundrel::AdValueInfo AdValueInfo;
    tundrel::SpinningWheelInfo SpinningWheelInfo;
    // A single row, so its text describes the row itself and not a dictionary of rows.
    tundrel::DailyLoginInfoData DailyLoginInfoData;
    tundrel::BonbonPricingInfo BonbonPricingInfo;
    tundrel::CoolnessBonbonBuffInfo CoolnessBonbonBuffInfo;
    tundrel::TalentShowRewardInfo TalentShowRewardInfo;
    // Also a single row: its six chances are the same whatever the level.
    tundrel::TalentRewardRateInfo TalentRewardRateInfo;
    tundrel::DailyRessourceRewardInfo DailyRessourceRewardInfo;
};
// LoadGameData and WriteGameData walk the described members, so a table missing from this list
// would be neither read nor written. Names must also differ from those in the other groups that
// GameData inherits, because two equal names would share one place in the package.
BOOST_DESCRIBE_STRUCT(FeatureTables, (),
                      (AlpacaAccessoriesInfo, BusRushInfo, AccessoriesRarityInfo, WeeklyRewardInfo, AccessoriesInfo,
                       AdValueInfo, SpinningWheelInfo, DailyLoginInfoData, BonbonPricingInfo, CoolnessBonbonBuffInfo,
                       TalentShowRewardInfo, TalentRewardRateInfo, DailyRessourceRewardInfo))

}  // namespace tundrel
