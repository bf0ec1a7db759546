#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "items/kinds/gear.h"
#include "items/spawnable.h"

namespace tundrel {

/// A piece of the booth: the stand itself, a stage, an add-on or a small one.
class DecorationItem : public Gear, public Spawnable {
public:
    DecorationItem(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<DecorationItem> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                 InventoryOwner owner);

    static bool IsPremium(const std::string& typeName) { return typeName.find("Premium") != std::string::npos; }

    SlotPosition m_slotPosition{};  // given by the type
    bool m_isEquipped = false;

    static std::vector<CombatStat> GetCombatValues(Rarity rarity, uint level, const std::string& typeName);
    bool CheckItemImprovementOnSlot(const EquippedItems& equipment, uint playerLevel,
                                    int ownerAttraction) const override;
    float PowerInEquipment(const EquippedItems& equipment, uint controllerLevel) const;
    int GetCompareValue() const;
    int CompareTo(const Item* other) const override;
    void ChangeType(const std::string& newType, bool validate);

    bool CanSalvage() const override;
    SalvageResult GetSalvageResult() const;
    void SalvageObject() override;
    std::vector<engine::Shared<Item>> GetSalvageResultItems() override;

    void Delete() override;
    engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const override;
    static const SavedKind Saved;
};

}  // namespace tundrel
