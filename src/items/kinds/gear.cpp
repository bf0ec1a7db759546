#include "items/kinds/gear.h"

#include "core/calls.h"
#include "items/inventory.h"

namespace tundrel {

Gear::Gear(uint level, const std::string& typeName, InventoryOwner owner) : Storeable(level, typeName, owner) {
    m_skillLevel.CombatLevel = int(level);
}

void Gear::ShowAndRemove(std::vector<engine::Shared<Item>> results) {
    ShowReward(std::move(results));
    Count("RecycleProduct", 1);
    Inventory::Instance().Remove(shared_from_this());
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel
