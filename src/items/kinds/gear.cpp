#include "items/kinds/gear.h"

#include "core/event_bus.h"
#include "items/inventory.h"

namespace tundrel {

void Gear::ShowAndRemove(std::vector<engine::Shared<Item>> results) {
    KVREventManager::TriggerEventGeneric(EventName::OpenRewardPanel, {EventArgSpec(std::move(results))});
    Count("RecycleProduct", 1);
    Inventory::Instance().Remove(shared_from_this());
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel
