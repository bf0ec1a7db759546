/*
 * Declares an item that carries other items in slots and can be levelled, saved and loaded. Its
 * slot count is derived from the level, so a level change must go through ChangeLevel.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "items/interfaces.h"
#include "items/item.h"

namespace tundrel {

/// The useables that the player takes into matches, one slot per level.
class UseablesLoadout : public Item, public IEquippable {
public:
    UseablesLoadout(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<UseablesLoadout> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                  InventoryOwner owner);

    EquippedItems& Equipment() override { return m_Equipment; }
    // Replaces the slots as they are: neither their number nor the wearer ids in the items are
    // adjusted.
    void SetEquipment(EquippedItems equipment) { m_Equipment = std::move(equipment); }
    void EquipItem(const engine::Shared<Item>& item) override;
    void UnequipItem(const engine::Shared<Item>& item) override;
    std::vector<engine::Shared<Item>> GetEquippedItem() const;
    engine::Shared<Item> GetEquippedItem(int index) const;
    void ResizeEquipment(int slots);

    void ChangeLevel(uint newLevel) override;
    static const SavedKind Saved;

private:
    EquippedItems m_Equipment;
};

}  // namespace tundrel
