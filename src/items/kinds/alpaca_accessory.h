#pragma once

#include <array>
#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "items/kinds/gear.h"

namespace tundrel {

struct InfusedPower {
    int PowerLevel = 1;
    int UpgradeStep = 0;
};
BOOST_DESCRIBE_STRUCT(InfusedPower, (), (PowerLevel, UpgradeStep))

struct InfusedPowerShortData {
    int P = 0, U = 0;
};
BOOST_DESCRIBE_STRUCT(InfusedPowerShortData, (), (P, U))

/// A hat, glasses or the like. Magic fabric makes it stronger.
class AlpacaAccessoirieItem : public Gear {
public:
    AlpacaAccessoirieItem(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<AlpacaAccessoirieItem> Create(uint uniqueID, uint level, const std::string& typeName,
                                                        bool validate, InventoryOwner owner);

    tundrel::InfusedPower InfusedPower;

    /// By chance, as likely as the five weights say. What weighs nothing never comes.
    static Rarity RollRarity(const std::array<int, 5>& weights);
    /// Any type, or one of those that the player finds already, at his level. None if there are none.
    static engine::Shared<AlpacaAccessoirieItem> MakeRandom(Rarity rarity, bool justUnlocked, InventoryOwner owner);
    static std::vector<CombatStat> GetCombatValues(Rarity rarity, uint level, const std::string& typeName);
    std::vector<CombatStat> UpgradeStats();  ///< one power level more; gives what was gained

    bool CheckItemImprovementOnSlot(const EquippedItems& equipment, uint playerLevel,
                                    int ownerAttraction) const override;
    int GetCompareValue() const;
    int CompareTo(const Item* other) const override;

    bool CanSalvage() const override;
    void SalvageObject() override;
    std::vector<engine::Shared<Item>> GetSalvageResultItems() override;  ///< to be credited by the caller

    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;
};

}  // namespace tundrel
