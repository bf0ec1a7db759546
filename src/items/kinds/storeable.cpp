/*
 * Keeps the new mark as an entry among the inventory's used ids, so the item itself holds no state
 * for it.
 */
#include "items/kinds/storeable.h"

#include "items/inventory.h"

namespace tundrel {

bool Storeable::GetNewState() const { return Inventory::Instance().checkUsedID(UniqueID); }

void Storeable::SetNewState(bool state, bool save) {
    auto& inventory = Inventory::Instance();
    if (state)
        inventory.AddUsedID(*this);
    else
        inventory.RemoveUsedID(*this);
    if (save) inventory.SaveInventory(false);
}

}  // namespace tundrel
