#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "items/combat_stats.h"
#include "items/look.h"
#include "items/skill_level.h"

namespace tundrel {

enum class TradingElementType : int { Wares, Deco, Worker, Alpaca, Booth, AlpacaAccessorie };

/// Somebody or something of one side of a trading match, before it is made into an item.
struct SpawnElement {
    static constexpr const char* ClassName = "TradingSequence+SpawnElement";

    tundrel::TradingElementType TradingElementType{};
    std::string Name, TypeName;
    uint ItemLevel = 0;
    tundrel::Rarity Rarity{};
    LookStats lookStats;
    tundrel::HumanSkinning HumanSkinning;
    std::vector<CombatStat> combatStats;
    int SpecialAbility = -1;  // none
    SkillLevel skillLevel;
    int SpecialIndex = 0;  // hero of an alpaca, profession of a worker
    bool Reynholm = false;
};
BOOST_DESCRIBE_STRUCT(SpawnElement, (),
                      (TradingElementType, Name, TypeName, ItemLevel, Rarity, lookStats, HumanSkinning, combatStats,
                       SpecialAbility, skillLevel, SpecialIndex, Reynholm))

/// One that carries others: a worker his wares, the booth its decorations.
struct EquippableSpawnElement : SpawnElement {
    static constexpr const char* ClassName = "TradingSequence+EquippableSpawnElement";

    std::vector<SpawnElement> equipedSpawnElements;
};
BOOST_DESCRIBE_STRUCT(EquippableSpawnElement, (SpawnElement), (equipedSpawnElements))

/// One side of a match.
struct TradingSet {
    static constexpr const char* ClassName = "TradingSequence+TradingSet";

    std::vector<EquippableSpawnElement> spawnElements;
};
BOOST_DESCRIBE_STRUCT(TradingSet, (), (spawnElements))

}  // namespace tundrel
