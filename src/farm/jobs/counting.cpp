#include "core/lessons.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

/// Jobs that count up, from ED to ED2: tickets that come back and wool that grows.
namespace tundrel {

namespace {

/// A full counter stands still: its next unit takes the whole time from now on.
bool IsFull(const TimeCallLockProcess& counter) { return counter.ED == counter.ED2; }

}  // namespace

void ProcessManager::RemoveCounterExternal(uint counter, ExternalProcess process, bool refreshTimer) {
    for (auto& [key, jobs] : OfFeature(timeCallProcess, process))
        for (auto& job : jobs) {
            if (counter >= job.ED || (refreshTimer && IsFull(job))) job.ST = Now();
            job.ED -= std::min(counter, job.ED);
            job.ED2 = uint(TicketCounter::Of(process).MAX_TICKET_COUNTER);
        }
    Save();
}

void ProcessManager::ResetCounterExternal(ExternalProcess process, int setValue) {
    if (process != ExternalProcess::EndlessTicketCounter && process != ExternalProcess::TalentTicketCounter) return;
    for (auto& [key, jobs] : OfFeature(timeCallProcess, process))
        for (auto& job : jobs) {
            job.ED = setValue == -1 ? job.ED2 : uint(std::max(0, setValue));
            if (IsFull(job)) job.ST = Now();
        }
    Save();
}

uint ProcessManager::ResetStack(UniqueId id, DynamicProcess process) {
    const auto creature = engine::Cast<Character>(Inventory::Instance().GetItemByID(id));
    const auto room = creature ? creature->GetPlacedBuilding() : nullptr;
    for (auto& [key, jobs] : OfCreature(timeCallProcess, id)) {
        auto* stack = FirstOf(jobs, process);
        if (!stack) continue;
        const uint gathered = stack->ED;
        if (IsFull(*stack) || stack->ED2 == 0) stack->ST = Now();
        stack->ED = 0;
        if (room && room->ItemTypeName() == "ShearingRoom") {
            stack->ED2 = GamedataHandler::GetShearingContainerCapacity(*room, 0);
            if (!IsLearning(Lesson::Crafting)) stack->MS = std::min(stack->MS, MIN_SEC);  // older farms kept its pace
        }
        Save();
        return gathered;
    }
    if (room && process == DynamicProcess::Shearing)
        AddDynamicEvent(IDRef::Creature(id, room->GetGridID(), room->GetRoomID()), process);
    return 0;
}

int ProcessManager::GetTimeTillLastReset(UniqueId id, DynamicProcess process) const {
    for (const auto& [key, jobs] : OfCreature(timeCallProcess, id))
        if (const auto* stack = FirstOf(jobs, process))
            return int(ToSeconds(Now() - stack->ST) + std::int64_t(stack->ED) * stack->MS);
    return 0;
}

}  // namespace tundrel
