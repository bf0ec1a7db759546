#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "items/kinds/character.h"
#include "items/skill_level.h"

namespace tundrel {

struct EffectData;
struct ItemStatTemplateData;

struct AlpacaEffect {
    int EffectID = 0;
};
BOOST_DESCRIBE_STRUCT(AlpacaEffect, (), (EffectID))

/// An alpaca: its age, look, skills and stats, what it wears and where it stands.
class Alpaca : public Character, public ICustomviewed, public IRarity, public IEquippable, public IStatable {
public:
    static constexpr std::string_view BABY_KEY = "Alpaca Baby", CHILD_KEY = "Alpaca Child", ADAULT_KEY = "Alpaca";

    using AlpacaEffect = tundrel::AlpacaEffect;

    /// For views and previews; Create puts one into the inventory.
    Alpaca(uint level, const std::string& typeName, std::optional<Customview> look, InventoryOwner owner);
    static engine::Shared<Alpaca> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                         std::optional<Customview> look, InventoryOwner owner);

    std::optional<AlpacaEffect> alpacaEffect;
    bool InstantGrowup = false;  // the next growing up takes seconds
    int PowerInfused = 0;        // bonbons eaten
    int HeroIndex = 0;           // 0 for an ordinary alpaca
    bool SimpleRoomAnimation = false;

    bool isAdult() const { return ItemTypeName() == ADAULT_KEY; }
    bool IsHeroAlpaca() const { return HeroIndex != 0; }
    bool IsBusy(bool includeBoothWorkshopRooms, bool ignoreBaseEmote) const;  ///< farm/jobs/busy.cpp
    bool IsExpecting() const;                                                 ///< a foal, if both stay in their nest
    void changeItemType(const std::string& newType, engine::Vec3 position);   ///< grows up: characters/growing_up.cpp
    void SetInstantGrowUp(bool instant) { InstantGrowup = instant; }

    // Look and rarity
    int GetStatID() const override;
    std::optional<tundrel::Customview> GetCustomView() const override { return m_customview; }
    void SetStats(const tundrel::Customview& look) { m_customview = look; }
    Rarity ItemRarity() const override { return m_Rarity; }
    void SetRarity(Rarity rarity) { m_Rarity = rarity; }

    // Skills and stats
    const std::vector<CombatStat>& CombatStats() const override { return m_combatStats; }
    void SetCombatStats(std::vector<CombatStat> stats) { m_combatStats = std::move(stats); }
    const tundrel::SkillLevel& SkillLevel() const { return m_skillLevel; }
    tundrel::SkillLevel& SkillLevel() { return m_skillLevel; }
    void SetSkillLevel(const tundrel::SkillLevel& skill) { m_skillLevel = skill; }
    void ChangeSkillLevel(tundrel::SkillLevel skill);  ///< the stats grow with it
    int GetTradingPower() const;
    uint TradingPowerLevel() const override { return uint(m_skillLevel.CombatLevel); }
    static std::vector<CombatStat> GetCombatValues(bool hasTertiaryStat, Rarity rarity, uint tradingSkill,
                                                   const ItemStatTemplateData& itemTemplate, bool forceTrend);

    // Effect
    void SetEffect(std::optional<AlpacaEffect> effect) { alpacaEffect = effect; }
    std::optional<EffectData> GetEffect() const;
    static void SetEffectData(uint level, EffectData& row);
    static std::optional<AlpacaEffect> GetRandomEffect(Rarity rarity, int level) { return std::nullopt; }

    // Accessories
    EquippedItems& Equipment() override { return m_Equipment; }
    void SetEquipment(EquippedItems equipment) { m_Equipment = std::move(equipment); }
    void EquipItem(const engine::Shared<Item>& item) override;
    void UnequipItem(const engine::Shared<Item>& item) override;
    void ResizeEquipment(int slots);
    std::vector<engine::Shared<Item>> GetEquippedItem() const;
    std::vector<CombatStat> GetEquippedCombatStats() const;
    int GetBadestSlot(uint playerLevel, const std::string& checkedType) const;  ///< -1 while there is room
    bool CheckItemImprovementOnSlot(const EquippedItems&, uint, int) const override { return true; }

    static const SavedKind Saved;

private:
    void RollSkills();
    void GrowStats(int newCombatLevel);

    std::optional<tundrel::Customview> m_customview;
    Rarity m_Rarity = Rarity::common;
    EquippedItems m_Equipment;
    std::vector<CombatStat> m_combatStats;
    tundrel::SkillLevel m_skillLevel;
};

}  // namespace tundrel
