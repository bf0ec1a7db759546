#pragma once

#include "engine/base/shared.h"

namespace tundrel {

class Item;
class UI_InventoryContainer;

/// What somebody's sheet does when a thing on its shelf is tapped: it opens the comparison with what he wears.
class EquipChoice {
public:
    void Reset() { *this = {}; }
    /// A tap. The best slot is the one that gains most by it, or -1.
    void Pick(const engine::Shared<Item>& wearer, const engine::Shared<Item>& item, int bestSlot,
              const UI_InventoryContainer& shelf);
    /// The player wants to compare with what is in another slot.
    void ChangeSelectionSlot(const engine::Shared<Item>& wearer, int slot, const UI_InventoryContainer& shelf);
    /// What is worn already, alone.
    static void ShowWorn(const engine::Shared<Item>& wearer, const engine::Shared<Item>& item);
    bool IsChosen(const engine::Shared<Item>& item) const { return item && item == selectedItem; }

private:
    void Compare(const engine::Shared<Item>& wearer, const UI_InventoryContainer& shelf);

    int SelectedCompareSlot = 0;
    engine::Shared<Item> selectedItem;
};

}  // namespace tundrel
