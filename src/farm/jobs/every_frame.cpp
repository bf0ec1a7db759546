#include "core/unbiased_time.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/dress/style_factory.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "farm/room_timer.h"
#include "farm/rooms/capabilities.h"
#include "farm/rooms/types/breeding_room.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"
#include "items/kinds/worker.h"

/// What happens to jobs while the player looks: they become ready and ask for a tap, some end by themselves.
namespace tundrel {

namespace {

template <class... Processes>
bool IsOneOf(const TimeCallLockProcess& job, Processes... processes) {
    return (job.Is(processes) || ...);
}

/// The room that leads at this key; none while another one does, or while it isn't shown.
engine::Ref<BaseRoom> LeadingRoom(const engine::Shared<Building>& building, const IDRef& key) {
    const bool leads = building && building->GetRoomID() == key.RID && building->controllerRoom() == key.RID;
    return leads ? BaseRoom::Of(building) : nullptr;
}

/// Each worker in a workshop takes a part of the time off.
int SecondsSavedByWorkers(const TimeCallLockProcess& job, const Building& building) {
    using enum RoomProcess;
    if (!IsOneOf(job, Produce, CraftingUseable, CraftingDeco, CraftingSpindle)) return job.TI;
    const auto room = BaseRoom::Of(building);
    if (!room) return job.TI;
    const auto workers =
        std::ranges::count_if(room->workerSlots, [](auto& slot) { return slot->assignedDynamic() != nullptr; });
    return engine::ToInt(float(workers) * Worker::ProduceImprovement * float(job.MS));
}

}  // namespace

void ProcessManager::Frame() {
    const auto grids = BaseGridSystem::Instance;
    const bool isDressing = StyleFactory::Instance && StyleFactory::Instance->IsInBaseSkinning;
    if (!GameDataManager::IsFarmReady() || isDressing || !PressableButtonSubmitManager::Instance || !grids ||
        grids->IsEditing())
        return;

    if (Now() < std::exchange(m_lastFrame, Now())) FollowClock();

    // Whoever hears of something may change the table: all that calls out waits until the walk is over.
    Afterwards actions;
    bool hasNews = false;
    auto& table = timeCallProcess.timeCallProcess;
    for (auto& [key, jobs] : table.list) {
        for (auto& job : jobs) {
            const bool wasReady = job.REA;
            const uint had = job.ED;
            if (key.IsFeature())
                ProcessExternalEvents(job);
            else if (key.IsCreature())
                ProcessDynamicEvents(key, job, actions);
            else
                ProcessRoomEvents(key, job, actions);
            hasNews |= job.REA != wasReady || (job.ED != had && job.ED == job.ED2);  // there is no more to hurry
        }
        if (!jobs.empty()) continue;
        table.Remove(IDRef(key));
        break;  // the others wait for the next frame
    }
    for (const auto& action : actions) engine::Guarded("a job", action);
    if (hasNews) Bus::TriggerEvent(EventName::UpdateUI);
}

void ProcessManager::ProcessExternalEvents(TimeCallLockProcess& job) {
    if (!job.IsReady()) return;
    job.REA = true;
    if (IsOneOf(job, ExternalProcess::EndlessTicketCounter, ExternalProcess::TalentTicketCounter))
        job.CountUp(uint(TicketCounter::Of(ExternalProcess(job.ET)).MAX_TICKET_COUNTER));
}

void ProcessManager::ProcessRoomEvents(const IDRef& key, TimeCallLockProcess& job, Afterwards& actions) {
    using enum RoomProcess;
    const GridId grid(key.GID);
    const RoomId id(key.RID);
    const auto building = BaseGridSystem::Instance->getRoom(id, grid);
    if (!building) return;
    if (!job.IsReady() && building->GetRoomID() == id) job.TI = SecondsSavedByWorkers(job, *building);
    if (job.IsReady()) {  // for good, even if the workers go
        job.MS -= job.TI;
        job.TI = 0;
    }
    const auto room = LeadingRoom(building, key);
    const bool isGenerating = !job.IsReady() && job.Is(GenerateResources);
    if (!room || (!job.IsReady() && !isGenerating)) return;

    const bool isNew = !job.REA;
    job.REA = true;
    if (isNew && job.Is(Breeding))
        actions.push_back([room] {
            if (const auto nest = room->object().Get<BreedingRoom>()) nest->BreedByRoom();
        });
    if (IsOneOf(job, CraftingUseable, UpgradeUseable)) {
        actions.push_back([this, key, process = RoomProcess(job.ET)] { HandOutUseables(key, process); });
        return;
    }
    if (isGenerating) {
        const auto generator = room->object().Get<IGenerateable>();
        if (!generator || !generator->ReachedMinPopup()) return;
    }
    actions.push_back([=] {
        PressableButtonSubmitManager::Instance->AddPressableToRoom(building, grid, id, job.ET, job.ED, job.ED2);
    });
}

void ProcessManager::HandOutUseables(const IDRef& key, RoomProcess process) {
    const bool isUpgrade = process == RoomProcess::UpgradeUseable;
    std::vector<uint> rooms;
    for (const auto& job : GetTimeCallLockQueueElements(key, int(process))) {
        if (!job.REA) continue;
        RemoveRoomEvent(process, GridId(key.GID), RoomId(key.RID));
        if (!isUpgrade || !std::ranges::count(rooms, job.ED)) rooms.push_back(job.ED);
    }
    if (rooms.empty()) return;  // an earlier one of this frame took all
    if (const auto timers = TimerDrawer::Instance) timers->RemoveRoomTimer(GridId(key.GID), RoomId(key.RID));
    Bus::TriggerEventGeneric(EventName::CompleteCraftItem, {EventArgSpec(std::move(rooms), {.valueBool = isUpgrade})});
    Bus::TriggerEvent(isUpgrade ? EventName::UpdateCompleteCraftingQueue : EventName::UpdateUseableQueue);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void ProcessManager::ProcessDynamicEvents(const IDRef& key, TimeCallLockProcess& job, Afterwards& actions) {
    using enum DynamicProcess;
    const auto creature = engine::Cast<Character>(Inventory::Instance().GetItemByID(key.DID));
    if (!creature) return;
    if (job.IsReady()) {
        if (job.Is(Exhausted)) {
            actions.push_back([this, creature] { EndRest(creature); });
            return;
        }
        if (job.Is(Shearing) && job.ED < job.ED2) return job.CountUp(job.ED2);
        if (!job.Is(Shearing)) job.REA = true;
    } else if (IsOneOf(job, Exhausted, BaseEmote)) {
        job.REA = true;
    } else if (!job.Is(Shearing) || job.ED == 0) {
        return;
    }
    actions.push_back(
        [=] { PressableButtonSubmitManager::Instance->AddDynamicPressable(key.DID, job.ET, job.ED, job.ED2); });
}

void ProcessManager::EndRest(const engine::Shared<Character>& creature) {
    RemoveDynamicEvent(DynamicProcess::Exhausted, creature->UniqueID);
    PressableButtonSubmitManager::Instance->RemoveDynamicSubmitButton(creature->UniqueID);
    const auto building = creature->GetPlacedBuilding();
    if (const auto room = BaseRoom::Of(building)) room->UpdateExhaustedState(creature);
    Bus::TriggerEvent(EventName::UpdateUI);
}

}  // namespace tundrel
