#include "ui/characters/widgets/counter_item.h"

#include <algorithm>

#include "core/event_bus.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"

namespace tundrel {

engine::Shared<Item> CounterItem(const std::string& type) {
    if (const auto there = Inventory::Instance().GetFirstItem(type)) return there;
    return ResourceItem::Create(0, 0, type, true, InventoryOwner::Me);
}

int CounterAmount(const std::string& type) { return int(CounterItem(type)->Level()); }

void ChangeCounter(const std::string& type, int by) {
    CounterItem(type)->ChangeLevel(uint(std::max(0, CounterAmount(type) + by)));
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

}  // namespace tundrel
