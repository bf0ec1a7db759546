#include "farm/jobs/crafting_jobs.h"

#include <algorithm>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"

namespace tundrel {

IDRef CraftingJobs::Key() const { return IDRef::Room(m_room->GetGridID(), m_room->GetRoomID()); }

const CraftingData* CraftingJobs::At(int index) const {
    return CraftingBehavior::Instance->GetCraftingByID(UniqueId(m_room->UniqueID), index);
}

int CraftingJobs::Count() const {
    int count = 0;
    while (At(count)) ++count;
    return count;
}

bool CraftingJobs::IsReady(int index) const { return ProcessManager::Instance->IsReady(Key(), index); }

bool CraftingJobs::IsAnyRunning() const {
    const int count = Count();
    return count > 0 && !IsReady(count - 1);
}

int CraftingJobs::SecondsLeft(int index) const {
    return ProcessManager::Instance->GetElementTimeByIndex(Key(), int(m_process), index);
}

int CraftingJobs::SecondsNeeded(int index) const {
    return SecondsLeft(index) - (index > 0 ? std::max(0, SecondsLeft(index - 1)) : 0);
}

int CraftingJobs::InstantPrice() const {
    return BaseRessourcesManager::Instance->PremiumTimeCost(ProcessManager::Instance->CompleteQueueTime(Key()));
}

void CraftingJobs::Add(CraftingData craft, const EventArg& job) {
    craft.UniqueRoomID = m_room->UniqueID;
    ProcessManager::Instance->AddRoomEvent(m_process, m_room->GetGridID(), m_room->GetRoomID(), m_room, {job});
    Bus::TriggerEventGeneric(EventName::CraftItem, {EventArgSpec(std::move(craft))});
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

void CraftingJobs::Collect(int index) {
    ProcessManager::Instance->RemoveRoomEventWithID(m_room->GetGridID(), m_room->GetRoomID(), index, m_process);
    Bus::TriggerEventGeneric(EventName::CompleteCraftItemByID,
                             {EventArg{.ID = int(m_room->UniqueID), .valueInt = index}});
}

void CraftingJobs::CallOff(int index) {
    ProcessManager::Instance->RemoveRoomEventWithID(m_room->GetGridID(), m_room->GetRoomID(), index, m_process);
    Bus::TriggerEventGeneric(EventName::InterruptCraftItem, {EventArg{.ID = int(m_room->UniqueID), .valueInt = index}});
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

bool CraftingJobs::FinishAll() {
    if (!IsAnyRunning() || !ProcessManager::Instance->CheckCostByCoin(InstantPrice())) return false;
    ProcessManager::Instance->FinishRoomEvent(Key(), false);
    return true;
}

std::vector<CraftingLink> TakeFromStacks(const std::string& type, int amount) {
    std::vector<CraftingLink> links;
    if (amount <= 0) return links;
    for (const auto& item : Inventory::Instance().ReserveItem(type, amount)) {
        const auto stack = engine::Cast<RawMaterial>(item);
        if (!stack) continue;
        links.push_back({.materialData = {type, stack->GetStackSize()},
                         .itemStats = stack->GetCustomView().value_or(Customview{}),
                         .ItemType = type,
                         .Level = stack->Level(),
                         .count = stack->GetStackSize()});
    }
    return links;
}

CraftingLink TakeFromPurse(const std::string& resource, int amount) {
    return {.ItemType = resource, .Level = uint(amount), .Rtype = 1};
}

}  // namespace tundrel
