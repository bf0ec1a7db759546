/*
 * Describes a human who has a look, skills, own combat stats and gear in slots. The constructor
 * can roll the skills itself, while Create stores the worker first and rolls them afterwards.
 * Stats and slots both depend on the combat level: ChangeSkillLevel refreshes the stats, but
 * ResizeEquipment must follow it when the slot count has to keep up. Gear is changed through
 * EquipItem and UnequipItem, which also keep the wearer's id in the item.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "items/kinds/character.h"
#include "items/skill_level.h"

namespace tundrel {

// Enough here, as the class is used by reference only.
class FarmProduct;

/// A human: works in rooms, stands in the booth, or comes to a match as a customer.
class Worker : public Character, public IEquippable, public IStatable, public IRarity {
public:
    static constexpr std::string_view WORKER = "Worker", CUSTOMER_STANDARD = "Customer",
                                      CUSTOMER_PRESTIGE = "CustomerPres", CUSTOMER_CONSCIOUS = "CustomerCons",
                                      CUSTOMER_ENTERTAINMENT = "CustomerEnt";
    static constexpr float ProduceImprovement = 0.05f;
    static constexpr float CostReduceImprovement = 0.02f;

    /// Customers and previews; without a roll the skills stay at their start.
    Worker(uint level, const std::string& typeName, const HumanSkinning& look, InventoryOwner owner, bool rollSkills);
    static engine::Shared<Worker> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                         const HumanSkinning& look, InventoryOwner owner, bool countStatistic);

    int ProfessionID = 0;   // 1 food, 2 coins, 3 trading, 4 wood, 5 metal
    bool Reynholm = false;  // wears the rival's look; not saved

    const HumanSkinning& GetSkinning() const { return m_humanSkinning; }
    void SetSkinning(const HumanSkinning& look) { m_humanSkinning = look; }
    // Rarity is derived, not stored: any profession makes a worker legendary.
    Rarity ItemRarity() const override { return ProfessionID != 0 ? Rarity::legendary : Rarity::common; }
    bool IsBusy(bool includeBoothWorkshopRooms, bool ignoreBaseEmote) const;  ///< farm/jobs/busy.cpp

    const std::vector<CombatStat>& CombatStats() const override { return m_combatStats; }
    void SetCombatStats(std::vector<CombatStat> stats) { m_combatStats = std::move(stats); }
    // The return type is qualified because the method of the same name hides it inside the class.
    const tundrel::SkillLevel& SkillLevel() const { return m_skillLevel; }
    tundrel::SkillLevel& SkillLevel() { return m_skillLevel; }
    // Only assigns. ChangeSkillLevel also renews the combat stats and saves the inventory.
    void SetSkillLevel(const tundrel::SkillLevel& skill) { m_skillLevel = skill; }
    void ChangeSkillLevel(tundrel::SkillLevel skill);

    // Gear: farm products, one of each type
    EquippedItems& Equipment() override { return m_Equipment; }
    const EquippedItems& Equipment() const { return m_Equipment; }
    void SetEquipment(EquippedItems equipment) { m_Equipment = std::move(equipment); }
    void EquipItem(const engine::Shared<Item>& item) override;
    void UnequipItem(const engine::Shared<Item>& item) override;
    void ResizeEquipment(int combatLevel);
    std::vector<engine::Shared<Item>> GetEquippedItem() const;
    // Own stats and gear merged, where CombatStats gives the own ones alone.
    std::vector<CombatStat> GetEquippedCombatStats() const;
    int GetBadestSlot(const std::string& checkedType) const;
    int GetBestSlotForSwap(const FarmProduct& product) const;
    bool CheckItemImprovementOnSlot(const EquippedItems&, uint, int) const override { return true; }
    uint TradingPowerLevel() const override;  ///< the mean level of the gear

    void ChangeLevel(uint newLevel) override;
    static const SavedKind Saved;

private:
    HumanSkinning m_humanSkinning;
    EquippedItems m_Equipment;
    // Replaced as a whole by a single base attraction when the combat level changes through
    // ChangeSkillLevel.
    std::vector<CombatStat> m_combatStats;
    tundrel::SkillLevel m_skillLevel;
};

}  // namespace tundrel
