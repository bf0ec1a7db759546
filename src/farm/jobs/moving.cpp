#include <cstdint>

#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "farm/room_timer.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

/// Jobs go with their rooms, end sooner, and go on while the player is away.
namespace tundrel {

// --- To another place

std::vector<SwitchedEvents> ProcessManager::SwitchEvents(GridId originGrid, RoomId originRoom, GridId newGrid,
                                                         RoomId newRoom) {
    std::vector<SwitchedEvents> switches;
    for (auto& [key, jobs] : OfRoom(timeCallProcess, originGrid, originRoom))
        switches.push_back({key, {key.DID, newRoom, newGrid, 0}, std::move(jobs)});
    for (const auto& moved : switches) timeCallProcess.timeCallProcess.Remove(moved.from);
    return switches;
}

void ProcessManager::ApplySwitchingEvents(std::vector<SwitchedEvents> switches) {
    auto& table = timeCallProcess.timeCallProcess;
    for (auto& [from, to, jobs] : switches) {
        if (!table.ContainsKey(to)) {
            table.Add(to, std::move(jobs));
            continue;
        }
        auto& there = table[to];
        for (auto& job : jobs)
            if (!to.IsCreature() || !Holds(there, job.ET)) there.push_back(job);  // creatures do each thing once
    }
    if (const auto bubbles = PressableButtonSubmitManager::Instance) bubbles->ResetAllButton();
    if (const auto timers = TimerDrawer::Instance) timers->ResetTimer();
}

void ProcessManager::SwitchRoomID(const std::vector<std::pair<uint, uint>>& oldAndNew) {
    const auto carriesRoom = [](auto& job) { return job.ET >= int(RoomProcess::Produce); };
    for (auto& [key, jobs] : timeCallProcess.timeCallProcess.list) {
        if (!key.IsRoom()) continue;
        for (auto& job : jobs) {
            const auto pair = std::ranges::find(oldAndNew, job.ED, &std::pair<uint, uint>::first);
            if (carriesRoom(job) && pair != oldAndNew.end()) job.ED = pair->second;
        }
    }
    Save();
}

void ProcessManager::FollowLeader(const Building& room) {
    const IDRef from = IDRef::Room(room.GetGridID(), room.GetRoomID());
    const IDRef to = IDRef::Room(room.GetGridID(), RoomId(room.controllerRoom()));
    auto* jobs = timeCallProcess.timeCallProcess.Find(from);
    const auto leader = jobs ? RoomAt(to) : nullptr;
    if (!leader) return;
    SwitchedEvents crafts{from, to, {}};
    std::erase_if(*jobs, [&](auto& job) {
        const bool isCraft = job.ET >= int(RoomProcess::Produce) && !job.Is(RoomProcess::GenerateResources);
        if (isCraft) crafts.jobs.push_back(job);
        return isCraft;
    });
    if (crafts.jobs.empty()) return;
    ApplySwitchingEvents({std::move(crafts)});
    CraftingBehavior::Instance->SwitchRoomID({{room.UniqueID, leader->UniqueID}});
}

// --- In less time

void ProcessManager::ChangeTimeIntervall(const IDRef& key, int seconds) {
    if (auto* jobs = timeCallProcess.timeCallProcess.Find(key))
        for (auto& job : *jobs) job.MS = seconds;
}

void ProcessManager::ReduceRelativPercentage(const IDRef& key, float percentage) {
    const int left = CompleteQueueTime(key);
    if (left == 0) return;
    const float most = GamedataHandler::GetAdValueInfoData(Inventory::Instance().GetHQLevel()).timeSkipValueMax;
    float share = percentage / 100.0f;
    // Who takes nearly all may take all
    if (most != -1.0f && most * 60.0f < float(engine::ToInt((1.0f - share) * float(left))))
        share = std::min(share, most * 60.0f / float(left));
    SetleftTime(key, -engine::ToInt(share * float(left)));
}

void ProcessManager::SetleftTime(const IDRef& key, int seconds) {
    auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    if (!jobs || jobs->empty()) return;
    auto& last = jobs->back();
    last.ST += (std::int64_t(seconds) - last.TI) * DateTime::PerSecond;
}

// --- While the player is away

void ProcessManager::OfflineEvaluation(std::int64_t secsBetweenSessions, std::int64_t) {
    constexpr std::int64_t MostCredited = 2'147'483'648;
    if (secsBetweenSessions < 10) return;
    const std::int64_t beyond =
        (secsBetweenSessions - std::min(secsBetweenSessions, MostCredited)) * DateTime::PerSecond;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me))
        if (MayHold(building->ItemTypeName(), RoomProcess::GenerateResources))
            for (auto& stretch : building->roomInformation->enterLists) stretch.EnterTime += beyond;
    Inventory::Instance().SaveInventory(false);
}

engine::Routine ProcessManager::delayedSpawn(int order, engine::Shared<Alpaca> alpaca) {
    co_await engine::Seconds(1.5f * float(order));
    co_await engine::Until([] { return bool(DynamicManager::Instance); });
    const auto farm = DynamicManager::Instance;
    alpaca->ChangeOwner(InventoryOwner::Me, true);
    alpaca->GridID = farm->EnterenceGrid;
    alpaca->GridCellIndex = farm->EntranceCell;
    alpaca->SetLoadedAction(*farm, [alpaca = std::weak_ptr(alpaca)] {  // the action waits in the alpaca itself
        const auto here = alpaca.lock();
        const auto grids = BaseGridSystem::Instance;
        if (auto* grid = here && grids ? grids->GetGridSystem(here->GridID) : nullptr)
            grid->ApplyMoveableToInvisableRoom(here, true);
    });
    farm->SpawnDynamic(alpaca, true);
}

// --- What the farm shows of them

void ProcessManager::EnableViews() {
    if (const auto bubbles = PressableButtonSubmitManager::Instance) bubbles->EnableButtons();
    if (const auto timers = TimerDrawer::Instance) timers->EnableTimer();
}

void ProcessManager::DisableViews() {
    if (const auto bubbles = PressableButtonSubmitManager::Instance) bubbles->DisableButtons();
    if (const auto timers = TimerDrawer::Instance) timers->DisableTimer();
}

}  // namespace tundrel
