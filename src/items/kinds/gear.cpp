#include "items/kinds/gear.h"

#include "core/event_bus.h"
#include "items/inventory.h"

namespace tundrel {

bool Gear::GetNewState() const {
    return Inventory::Instance().checkUsedID(UniqueID);
}

void Gear::SetNewState(bool state, bool save) {
    auto& inventory = Inventory::Instance();
    if (state)
        inventory.AddUsedID(*this);
    else
        inventory.RemoveUsedID(*this);
    if (save) inventory.SaveInventory(false);
}

void Gear::ShowAndRemove(std::vector<std::shared_ptr<Item>> results) {
    KVREventManager::TriggerEventGeneric(EventName::OpenRewardPanel, {EventArgSpec(std::move(results))});
    Count("RecycleProduct", 1);
    Inventory::Instance().Remove(shared_from_this());
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel
