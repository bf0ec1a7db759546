#include "items/item.h"

#include "economy/progress_manager.h"
#include "engine/base/log.h"
#include "items/inventory.h"
#include "items/item_table.h"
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
    if (newOwner == InventoryOwner::Me && isCounted) Count(m_itemTypeName, 1);
    m_owner = newOwner;
    if (save) Inventory::Instance().SaveInventory(false);
}

void Item::ChangeLevel(uint newLevel) {
    m_level = newLevel;
    Inventory::Instance().SaveInventory(false);
}

void Item::Delete() {
    IsDeleted = true;
    Inventory::Instance().Remove(shared_from_this());
}

void Item::Count(const std::string& key, int change) {
    if (ProgressManager::Instance) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, key, change);
}

bool Item::Store(uint uniqueID, bool validate) {
    UniqueID = uniqueID;
    if (Inventory::Instance().Add(shared_from_this(), validate)) return true;
    engine::log::Error("Can not add Item type " + m_itemTypeName);
    return false;
}

std::string Item::Pair(std::string_view key, std::string_view value) {
    std::string pair;
    pair.reserve(key.size() + 1 + value.size());
    return pair.append(key).append(1, sep).append(value);
}

std::vector<std::string> Item::ItemToPairs() const {
    return {Pair(ITEMLEVEL, m_level), Pair(ITEMNAME, m_itemTypeName), Pair(ITEMOWNER, std::int64_t(m_owner)),
            Pair(UNIQUEID, UniqueID), Pair(ASSIGNEDUNIQUEID, AssignedUniqueID)};
}

IBM Item::GetIBM() const {
    return {.L = m_level, .O = m_owner, .UI = UniqueID, .AI = AssignedUniqueID, .TI = ITEMTABLE::Get(m_itemTypeName)};
}

}  // namespace tundrel
