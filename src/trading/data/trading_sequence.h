#pragma once

#include <string>
#include <vector>

#include "items/line_up.h"

namespace tundrel {

class FarmProduct;

/// Something that a booth sells.
struct TradingPoduct {
    std::string ProductName;
    uint ItemLevel = 0;
    tundrel::Rarity Rarity{};
    uint LookID = 0;
};

/// A tool that somebody brings to the match.
struct TradingUseableElement {
    std::string Name;
    uint ItemLevel = 0;
};
BOOST_DESCRIBE_STRUCT(TradingUseableElement, (), (Name, ItemLevel))

struct TradingUsableSpawnSet {
    std::vector<TradingUseableElement> tradingUsableElements;
};
BOOST_DESCRIBE_STRUCT(TradingUsableSpawnSet, (), (tradingUsableElements))

/// Guests who come at a given second; in a boss mission the first one is the boss.
struct SpawnSet {
    struct SpecialSpawn {
        std::string SpecialCustomer;
        int SpawnTimeInSec = 0;

        bool operator==(const SpecialSpawn&) const = default;
    };
    std::vector<SpecialSpawn> specialSpawns;
};
BOOST_DESCRIBE_STRUCT(SpawnSet::SpecialSpawn, (), (SpecialCustomer, SpawnTimeInSec))
BOOST_DESCRIBE_STRUCT(SpawnSet, (), (specialSpawns))

enum class RewardType : int { Resource, Deco, Alpaca, Worker, Products, Rawmaterial, Lootbox };

/// One line of a reward. Of resources the level is the amount.
struct ItemResult {
    std::string ItemType;
    int Stackcount = 0;
    uint itemLevel = 0;
    RewardType CreatedType{};
    std::string ObjectName;
    tundrel::Rarity Rarity{};
    tundrel::LookStats LookStats;
    HumanSkinning humanSkinning;
};
BOOST_DESCRIBE_STRUCT(ItemResult, (),
                      (ItemType, Stackcount, itemLevel, CreatedType, ObjectName, Rarity, LookStats, humanSkinning))

/// A mission: both sides, who comes, and what it takes and brings.
class TradingSequence {
public:
    using TradingSet = tundrel::TradingSet;
    using TradingUseableElement = tundrel::TradingUseableElement;
    using TradingUsableSpawnSet = tundrel::TradingUsableSpawnSet;
    using SpawnSet = tundrel::SpawnSet;

    static constexpr int Time = 600;  ///< seconds until the market closes

    std::string MissionName = "NO Name";
    std::string objectTrend;  // the product that sells best today
    CustomerTrend customerTrend{};
    SpawnSet spawnSets;
    TradingSet PlayerTraidingSet;
    TradingUsableSpawnSet PlayerTradingUsableElements;
    TradingSet EnemyTraidingSet;
    TradingUsableSpawnSet EnemyTradingUsableElements;
    uint EnemyLevel = 1;
    std::vector<ItemResult> Reward;  // from the balance table, as the food
    std::string fixedLootboxReward;
    int HumanHealth = 0;
    int FoodCost = 0;
    int RequiredCustomer = 0;
    int TriggerStoryDialog = -1;
    std::string NameKey;  ///< of its name among the texts
    bool SpawnHireHuman = false;

    bool IsBossMission() const { return customerTrend == CustomerTrend::Boss; }
    std::string Name() const;  ///< as players read it
    std::string Boss() const;  ///< "Boss3", or empty

    /// What a product brings, more if it is in fashion.
    static int GetItemValue(const TradingPoduct& product, const std::string& objectTrend);
    static int GetItemValue(const FarmProduct& product, const std::string& objectTrend);
};
BOOST_DESCRIBE_STRUCT(TradingSequence, (),
                      (MissionName, objectTrend, customerTrend, spawnSets, EnemyTraidingSet, EnemyTradingUsableElements,
                       EnemyLevel, HumanHealth, RequiredCustomer, TriggerStoryDialog, SpawnHireHuman))

/// Another team of the same power. Two that are the same would strike in the same step, the player's first.
TradingSet QuickerButLessCharming(TradingSet team);

}  // namespace tundrel
