#pragma once

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <cstdint>
#include <string>

/// Kinds of things, as tables and saved games number them. Layouts may write the values of described ones as words.
namespace tundrel {

using uint = std::uint32_t;

/// The value's own name, as keys of texts and pictures hold it: "epic" in "SingleWords/epic" and "kit-frame-epic".
template <class Enum>
std::string NameOf(Enum value) {
    return boost::describe::enum_to_string(value, "");
}

BOOST_DEFINE_FIXED_ENUM_CLASS(Rarity, int, common, uncommon, rare, epic, legendary, unique)

/// The category of an item type.
enum class ItemType : int { Useable, Resource, Decoration, Product, RawMat, Alpaca, Worker, Lootbox };

/// On which grid a room type may stand.
enum class BuildingType : int { Field, Farmhouse, Both, Nothing };
enum class BuildingCategory : int { Production, Ressource, Support, Other };
enum class UseableType : int { Trading, Base };

/// Where a piece of equipment goes.
enum class SlotPosition : int { Booth, Stage, Addon, MiniAddon, Wares, Useables, AlpacaAccessoirie };

enum class HumanType : int {
    Employee,
    Entertainment,
    Green,
    Prestige,
    Ordinary,
    Golden,
    SpecialEmployee,
    ReynholmEmployee
};

/// Who holds an item. All is a wildcard of queries.
enum class InventoryOwner : int {
    All,
    Me,
    Init,
    Editor,
    Crafting,
    TradingMission,
    TradingResultPlayer,
    TradingResultEnemy,
    TradingObjects,
    AuctionHouse,
    DeleteOnInit,
    Hikeing,
    Breeding,
    RecipeLevel,
    MissingBundle,
    ReplaySetup,
    OnlineSet,
    AdUnlockable,
    Offers
};

BOOST_DEFINE_FIXED_ENUM_CLASS(ResourceType, int, AlpacaCoin, Food, Wood, Metal, Wool)

enum class StatType : int {
    None,
    BaseAttraction,
    CriticalAttractionChance,
    EntertainmentAttraction,
    PrestigeAttraction,
    ConsciousAttraction,
    AttractionSpeed,
    CriticalAttractionBonus,
    AttractionBonus,
    Coolness
};
BOOST_DESCRIBE_ENUM(StatType, None, BaseAttraction, CriticalAttractionChance, EntertainmentAttraction,
                    PrestigeAttraction, ConsciousAttraction, AttractionSpeed, CriticalAttractionBonus, AttractionBonus,
                    Coolness)
enum class StatCategory : int { None, Primary, Secondary, Trend };

enum class CustomerTrend : int { NoSpecial, Entertainment, Prestige, Conscious, Boss };

enum class QuestType : int {
    Mission,
    Daily,
    DailyAd,
    DailyHike,
    DailyEndless,
    DailyTalent,
    DailyRecyle,
    ChapterEnd,
    Extra,
    Build,
    Upgrade,
    Craft,
    Alpacas,
    Collect,
    Reward,
    None
};

/// The kinds of rewards on the spinning wheel.
BOOST_DEFINE_FIXED_ENUM_CLASS(RewardTag, int, CommonGold, CommonFood, CommonWood, CommonMetal, UnCommonWool,
                              UnCommonAuctionTickets, UnCommonMagicFabric, RareSplendid, RareSupply, RareMystery,
                              EpicMegaphone, EpicDiamonds, LegendaryDiamonds, RareColorPigment, RareBerrys)

}  // namespace tundrel
