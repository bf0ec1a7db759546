#include "core/unbiased_time.h"
#include "engine/base/numbers.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

/// Questions about jobs. None of them changes anything.
namespace tundrel {

namespace {

bool HasJobs(auto& entry) { return !entry.Value.empty(); }

/// All jobs of a kind under the keys that fit.
template <class Process>
Jobs Collect(const TimeCallProcessTable& table, bool (IDRef::*fits)() const, Process process) {
    Jobs found;
    for (const auto& [key, jobs] : table.timeCallProcess)
        if ((key.*fits)())
            std::ranges::copy_if(jobs, std::back_inserter(found), [&](auto& job) { return job.Is(process); });
    return found;
}

}  // namespace

// --- Is it there?

bool ProcessManager::HasRoomEvent(RoomProcess process, RoomId room, GridId grid) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Room(grid, room));
    return jobs && Holds(*jobs, process);
}

bool ProcessManager::HasDynamicEvent(DynamicProcess process, UniqueId id) const {
    return std::ranges::any_of(OfCreature(timeCallProcess, id),
                               [&](auto& entry) { return Holds(entry.Value, process); });
}

bool ProcessManager::HasDynamicEvent(UniqueId id) const {
    return std::ranges::any_of(OfCreature(timeCallProcess, id), [](auto& entry) { return HasJobs(entry); });
}

bool ProcessManager::HasExternalEvent(ExternalProcess process, uint id) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Feature(process, id));
    return jobs && !jobs->empty();
}

bool ProcessManager::DynamicHasExternalEvent(ExternalProcess process, UniqueId id) const {
    return std::ranges::any_of(OfFeature(timeCallProcess, process), [&](auto& entry) {
        return std::ranges::count(entry.Value, uint(id), &TimeCallLockProcess::ED);
    });
}

uint ProcessManager::DynamicIndexExternalEvent(ExternalProcess process, UniqueId id) const {
    for (const auto& [key, jobs] : OfFeature(timeCallProcess, process))
        if (std::ranges::count(jobs, uint(id), &TimeCallLockProcess::ED)) return key.DID;
    return 0;
}

bool ProcessManager::DynamicHasEventLock(uint uniqueID, bool ignoreBaseEmote) const {
    const auto isWork = [&](auto& job) { return !ignoreBaseEmote || !job.Is(DynamicProcess::BaseEmote); };
    for (const auto& [key, jobs] : OfCreature(timeCallProcess, uniqueID))
        if (std::ranges::any_of(jobs, isWork)) return true;

    // Parents stay until the baby is there
    const auto alpaca = engine::Cast<Alpaca>(Inventory::Instance().GetItemByID(uniqueID));
    if (!alpaca) return false;
    const GridId grid(alpaca->GetPlacedGridID());
    const RoomId room(alpaca->GetPlacedGridCellID());
    return HasRoomEvent(RoomProcess::Breeding, room, grid) && !IsReady(IDRef::Room(grid, room));
}

bool ProcessManager::CheckUpgradingState(const Building& building) const {
    return HasRoomEvent(RoomProcess::Upgrade, building.GetRoomID(), building.GetGridID());
}

bool ProcessManager::CheckExhaustedState(UniqueId id) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Creature(id));
    return jobs && Holds(*jobs, DynamicProcess::Exhausted);
}

bool ProcessManager::RoomIslocked(GridId grid, RoomId room) const { return GetRoomEventCount(grid, room) > 0; }

bool ProcessManager::RoomHasEventRunning(GridId grid, RoomId room) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Room(grid, room));
    return jobs && std::ranges::any_of(*jobs, [](auto& job) { return job.MS >= job.TI; });
}

int ProcessManager::GetRoomEventCount(GridId grid, RoomId room) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Room(grid, room));
    return jobs ? int(jobs->size()) : 0;
}

bool ProcessManager::RoomHasTimer(RoomProcess process) {
    using enum RoomProcess;
    return process >= Breeding && process <= CraftingSpindle && process != GenerateResources &&
           process != UpgradeUseable;
}

bool ProcessManager::DynamicHasTimer(DynamicProcess process) {
    using enum DynamicProcess;
    return process >= Shearing && process <= TrainingProduce;
}

// --- Is it ready?

bool ProcessManager::IsReady(const IDRef& key) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    // Time that workers save doesn't count here
    return !jobs || std::ranges::all_of(*jobs, [now = Now(), isCreature = key.IsCreature()](auto& job) {
        const bool isFull = isCreature && job.Is(DynamicProcess::Shearing) && job.ED >= job.ED2;
        return isFull || job.ST + job.MS * DateTime::PerSecond - now < DateTime::PerSecond;
    });
}

bool ProcessManager::IsReady(const IDRef& key, int index) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    return !jobs || index < 0 || index >= int(jobs->size()) || (*jobs)[std::size_t(index)].IsReady();
}

bool ProcessManager::IsReady(const IDRef& key, int index, int elementCount) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    return !jobs || index < 0 || index >= int(jobs->size()) ||
           std::int64_t((*jobs)[std::size_t(index)].ED) >= elementCount;
}

bool ProcessManager::IsReady(UniqueId id) const {
    for (const auto& [key, jobs] : OfCreature(timeCallProcess, id))
        if (!jobs.empty()) return jobs.front().IsReady();
    return false;
}

bool ProcessManager::IsReady(UniqueId id, int index, int elementCount) const {
    for (const auto& [key, jobs] : OfCreature(timeCallProcess, id))
        if (index >= 0 && index < int(jobs.size())) return IsReady(key, index, elementCount);
    return false;
}

bool ProcessManager::HasEarned(UniqueId id) const {
    const auto isPaid = [](auto& job) {
        if (job.Is(DynamicProcess::Shearing)) return job.ED > 0;
        return DynamicHasTimer(DynamicProcess(job.ET)) && job.IsReady();
    };
    return std::ranges::any_of(OfCreature(timeCallProcess, id),
                               [&](auto& entry) { return std::ranges::any_of(entry.Value, isPaid); });
}

int ProcessManager::CompletedQueueElements(const IDRef& key) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    return jobs ? int(std::ranges::count(*jobs, true, &TimeCallLockProcess::REA)) : 0;
}

// --- How long?

int ProcessManager::GetProcessFullTime(const IDRef& key) const {
    double seconds = 0;
    if (const auto* jobs = timeCallProcess.timeCallProcess.Find(key))
        for (const auto& job : *jobs) seconds += job.MS;
    return engine::ToInt(seconds);
}

int ProcessManager::GetElementTimeByIndex(const IDRef& key, int eventType, int index) const {
    const auto jobs = GetTimeCallLockQueueElements(key, eventType);
    if (index < 0 || index >= int(jobs.size())) return 0;
    return int(ToSeconds(jobs[std::size_t(index)].EndTicks() - Now()));
}

std::int64_t ProcessManager::GetEndingTimeStamp(DynamicProcess process, UniqueId id) const {
    for (const auto& [key, jobs] : OfCreature(timeCallProcess, id))
        if (const auto* job = FirstOf(jobs, process)) return job->EndTicks();
    return 0;
}

std::int64_t ProcessManager::GetEndingTimeStamp(ExternalProcess process, uint id) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Feature(process, id));
    return jobs && !jobs->empty() ? jobs->front().EndTicks() : 0;
}

uint ProcessManager::GetExternalEventData(ExternalProcess process, uint id) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Feature(process, id));
    return jobs && !jobs->empty() ? jobs->front().ED : 0;
}

// --- Which ones?

std::vector<IDRef> ProcessManager::GetProcessesByRoom(GridId grid, RoomId room, bool JustBuildAndUpgrade) const {
    const auto counts = [&](const IDRef& key, const Jobs& jobs) {
        if (!JustBuildAndUpgrade) return !jobs.empty();
        return std::ranges::any_of(jobs, [&](auto& job) {
            return key.IsCreature() ? DynamicHasTimer(DynamicProcess(job.ET))
                                    : job.Is(RoomProcess::Building) || job.Is(RoomProcess::Upgrade);
        });
    };
    std::vector<IDRef> keys;
    for (const auto& [key, jobs] : OfRoom(timeCallProcess, grid, room))
        if (counts(key, jobs)) keys.push_back(key);
    return keys;
}

std::vector<engine::Shared<Building>> ProcessManager::GetProcessesByType(RoomProcess process) const {
    std::vector<engine::Shared<Building>> rooms;
    if (!BaseGridSystem::Instance) return rooms;
    for (const auto& [key, jobs] : timeCallProcess.timeCallProcess)
        if (key.IsRoom() && Holds(jobs, process))
            if (auto room = BaseGridSystem::Instance->getRoom(RoomId(key.RID), GridId(key.GID)))
                rooms.push_back(std::move(room));
    return rooms;
}

Jobs ProcessManager::GetTimeCallLockQueueElements(const IDRef& key, int eventType) const {
    Jobs queue;
    if (const auto* jobs = timeCallProcess.timeCallProcess.Find(key))
        std::ranges::copy_if(*jobs, std::back_inserter(queue), [&](auto& job) { return job.ET == eventType; });
    return queue;
}

Jobs ProcessManager::GetRoomProccessByType(RoomProcess process) const {
    return Collect(timeCallProcess, &IDRef::IsRoom, process);
}

Jobs ProcessManager::GetDynamicProccessByType(DynamicProcess process) const {
    return Collect(timeCallProcess, &IDRef::IsCreature, process);
}

Jobs ProcessManager::GetExternalProccessByType(ExternalProcess process) const {
    return Collect(timeCallProcess, &IDRef::IsFeature, process);
}

std::vector<TimeCallLockItEvent> ProcessManager::GetListOfCall() const {
    std::vector<TimeCallLockItEvent> calls;
    for (const auto& [key, jobs] : timeCallProcess.timeCallProcess)
        if (!key.IsFeature())
            for (const auto& job : jobs) calls.push_back({key, job});
    return calls;
}

}  // namespace tundrel
