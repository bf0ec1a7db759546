/*
 * Carries the behaviour shared by all items: entering and leaving the inventory, and changes of
 * owner or level that are followed by a save. Most of it goes through shared_from_this, so an item
 * must already be held by a shared pointer, which rules out calls from a constructor.
 */
#include "items/item.h"

#include "economy/progress_manager.h"
#include "engine/base/log.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"

namespace tundrel {

Item::Item(uint level, std::string typeName, InventoryOwner owner)
    : m_level(level), m_itemTypeName(std::move(typeName)), m_owner(owner) {}

void Item::ApplyToInventory() {
    auto& inventory = Inventory::Instance();
    inventory.Add(shared_from_this(), true);
    inventory.SaveInventory(false);
}

void Item::ChangeOwner(InventoryOwner newOwner, bool save) {
    const bool isCounted = dynamic_cast<Alpaca*>(this) || dynamic_cast<Worker*>(this);
    // Only alpacas and workers are counted, and only when they go to Me; passing one to another
    // owner subtracts nothing here.
    if (newOwner == InventoryOwner::Me && isCounted) Count(m_itemTypeName, 1);
    m_owner = newOwner;
    if (save) Inventory::Instance().SaveInventory(false);
}

void Item::ChangeLevel(uint newLevel) {
    m_level = newLevel;
    Inventory::Instance().SaveInventory(false);
}

void Item::Delete() {
    // Marked before removal, so whoever still holds the item can see that it is gone.
    IsDeleted = true;
    Inventory::Instance().Remove(shared_from_this());
}

void Item::Count(const std::string& key, int change) {
    if (ProgressManager::Instance) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, key, change);
}

bool Item::Store(uint uniqueID, bool validate) {
    // The id has to be in place before Add, which gets only the item and the validate flag.
    UniqueID = uniqueID;
    if (Inventory::Instance().Add(shared_from_this(), validate)) return true;
    engine::log::Error("Can not add Item type " + m_itemTypeName);
    return false;
}

}  // namespace tundrel
