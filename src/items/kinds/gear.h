#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/shared.h"
#include "items/kinds/storeable.h"
#include "items/skill_level.h"

namespace tundrel {

/// What is worn or shown in a match and can be recycled: decorations, farm products and accessories.
class Gear : public Storeable, public IRarity, public IStatable, public ISalvageable {
public:
    Gear(uint level, const std::string& typeName, InventoryOwner owner);

    Rarity ItemRarity() const override { return m_Rarity; }
    void SetRarity(Rarity rarity) { m_Rarity = rarity; }
    const std::vector<CombatStat>& CombatStats() const override { return m_combatStats; }
    void SetCombatStats(std::vector<CombatStat> stats) { m_combatStats = std::move(stats); }
    const tundrel::SkillLevel& SkillLevel() const { return m_skillLevel; }
    void SetSkillLevel(const tundrel::SkillLevel& skill) { m_skillLevel = skill; }

    /// A material and the least and most of it that recycling gives.
    using SalvageResult = std::vector<std::pair<std::string, std::pair<int, int>>>;

protected:
    /// The end of a recycled piece: shows what came of it, counts it and takes the piece out of the inventory.
    void ShowAndRemove(std::vector<engine::Shared<Item>> results);

    Rarity m_Rarity = Rarity::common;
    std::vector<CombatStat> m_combatStats;
    tundrel::SkillLevel m_skillLevel;
};

}  // namespace tundrel
