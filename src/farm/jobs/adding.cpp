#include "core/lessons.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "farm/rooms/types/breeding_room.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

/// How jobs begin, how long they take, and how they go without a result.
namespace tundrel {

namespace {

constexpr int SecondsPerDay = 86400;
constexpr int GeneratingSeconds = 9999 * SecondsPerDay + 300;  // goes on for good
constexpr int EmoteSeconds = 2000 * SecondsPerDay + 30;        // waits for the player
constexpr int UnknownRoomSeconds = 300;

int SecondsOf(float minutes) {
    const int whole = engine::ToInt(minutes);
    return engine::ToInt(whole * 60.0 + engine::ToInt((minutes - float(whole)) * 60.0f));
}

int BuildingSeconds(const Building& building, uint level) {
    const auto& row = GamedataHandler::GetBuildingInfoData(building.ItemTypeName(), level);
    return SecondsOf(row.BuildingTime * float(building.combinedRooms->size()));
}

float MinutesPerWool(const Alpaca& alpaca) {
    constexpr int FastWool = 11;  // an effect
    if (IsLearning(Lesson::Crafting)) return 5;
    const auto effect = alpaca.GetEffect();
    return effect && effect->ID == FastWool ? 0.5f - 0.5f * effect->value1 : 0.5f;
}

uint WoolCapacity(const Alpaca& alpaca) {
    const auto room = alpaca.GetPlacedBuilding();
    return room ? GamedataHandler::GetShearingContainerCapacity(*room, 0) : 0;
}

}  // namespace

void ProcessManager::AddEvent(const IDRef& key, int eventType, uint eventData, uint eventData2, int seconds,
                              bool saveData) {
    auto& table = timeCallProcess.timeCallProcess;
    if (!table.ContainsKey(key)) table.Add(key, {});
    auto& jobs = table[key];

    std::int64_t start = Now();
    const auto last = std::find_if(jobs.rbegin(), jobs.rend(), [&](auto& job) { return job.ET == eventType; });
    if (last != jobs.rend()) start = std::max(start, last->EndTicks());
    jobs.push_back({.ST = start, .MS = seconds, .ET = eventType, .ED = eventData, .ED2 = eventData2});
    if (saveData) Save();
}

void ProcessManager::AddRoomEvent(RoomProcess process, GridId grid, RoomId room,
                                  const engine::Shared<Building>& building, const EventArgs& eventArgs) {
    const auto add = [&](int seconds, uint data, uint data2 = 0) {
        AddEvent(IDRef::Room(grid, room), int(process), data, data2, seconds, true);
    };
    const auto craft = [&](float minutes) { add(SecondsOf(minutes), building->UniqueID); };
    switch (process) {
        case RoomProcess::Breeding: {
            const uint level = BreedingRoom::GetCalculatedBabyLevel(grid, room, building->Level());
            const auto [first, second] = BreedingRoom::GetParentIDs(grid, room);
            return add(SecondsOf(GamedataHandler::GetBreedingInfoData(level).BreedingTime), first, second);
        }
        case RoomProcess::Building: {
            const int seconds = BuildingSeconds(*building, building->Level());
            if (seconds > 0) return add(seconds, 0);
            return PutIntoUse(building);
        }
        case RoomProcess::Upgrade:
            return add(BuildingSeconds(*building, building->Level() + 1), 0);
        case RoomProcess::Produce:
            return craft(
                GamedataHandler::GetItemProductCraftingInfo(eventArgs[0].valueString, uint(eventArgs[0].valueInt))
                    .CraftingTime);
        case RoomProcess::GenerateResources:
            return add(GeneratingSeconds, building->UniqueID);
        case RoomProcess::CraftingDeco:
            return craft(GamedataHandler::GetDecoCraftingTime(*building, Rarity(eventArgs[0].valueInt)));
        case RoomProcess::CraftingUseable:
            return craft(GamedataHandler::GetUseableCostModul(eventArgs[0].valueString).BuildingTime);
        case RoomProcess::UpgradeUseable:
            return craft(
                GamedataHandler::GetUpgradeModul(eventArgs[0].valueString, eventArgs[0].valueInt).BuildingTime);
        case RoomProcess::CraftingSpindle:
            return craft(GamedataHandler::GetSpindleInfoData(*building, 0).TimeToProduce);
    }
    add(UnknownRoomSeconds, 0);
}

void ProcessManager::AddDynamicEvent(const IDRef& key, DynamicProcess process) {
    const auto creature = Inventory::Instance().GetItemByID(key.DID);
    if (!creature || HasDynamicEvent(process, key.DID)) return;
    const auto alpaca = engine::Cast<Alpaca>(creature);

    int seconds = MIN_SEC;
    uint capacity = 0;
    if (process == DynamicProcess::GrowingUp) {
        seconds = alpaca->InstantGrowup ? 5 : SecondsOf(GamedataHandler::GetGrowupTimeByLevel(alpaca->Level()));
    } else if (process == DynamicProcess::Shearing) {
        seconds = SecondsOf(MinutesPerWool(*alpaca));
        capacity = WoolCapacity(*alpaca);
    } else if (process == DynamicProcess::TrainingCombat) {
        seconds = SecondsOf(GamedataHandler::GetTrainingTime(uint(alpaca->SkillLevel().CombatLevel)));
    } else if (process == DynamicProcess::TrainingProduce) {
        seconds = SecondsOf(GamedataHandler::GetTrainingTime(uint(alpaca->SkillLevel().Making(ResourceType::Wool))));
    } else if (process == DynamicProcess::BaseEmote) {
        seconds = EmoteSeconds;
    }
    AddEvent(key, int(process), 0, capacity, seconds, process != DynamicProcess::BaseEmote);
}

void ProcessManager::AddExternalEvent(ExternalProcess process, uint id, uint eventData) {
    const auto add = [&](int seconds, uint data, uint data2) {
        AddEvent(IDRef::Feature(process, id), int(process), data, data2, seconds, true);
    };
    if (process == ExternalProcess::EndlessTicketCounter || process == ExternalProcess::TalentTicketCounter) {
        const auto tickets = TicketCounter::Of(process);
        return add(tickets.REFRESH_TICKET_MIN * 60, uint(tickets.MAX_TICKET_COUNTER), uint(tickets.MAX_TICKET_COUNTER));
    }
    const bool isHike = process == ExternalProcess::HikingEvent;
    add(isHike ? SecondsOf(GamedataHandler::GetHikingInformationData(int(id)).MissionTime) : MIN_SEC, eventData, 0);
}

// --- They go

void ProcessManager::RemoveRoomEvent(RoomProcess process, GridId grid, RoomId room) {
    const IDRef key = IDRef::Room(grid, room);
    auto& table = timeCallProcess.timeCallProcess;
    auto* jobs = table.Find(key);
    if (!jobs) return;
    if (const auto job = std::ranges::find(*jobs, int(process), &TimeCallLockProcess::ET); job != jobs->end())
        jobs->erase(job);
    if (jobs->empty()) table.Remove(key);
    Save();
}

void ProcessManager::RemoveRoomEventWithID(GridId grid, RoomId room, int place, RoomProcess process) {
    auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Room(grid, room));
    if (!jobs || place < 0) return;
    TimeCallLockProcess* before = nullptr;
    auto job = jobs->begin();
    for (;; ++job) {
        if (job == jobs->end()) return;
        if (!job->Is(process)) continue;
        if (place-- == 0) break;
        before = &*job;
    }
    for (job = jobs->erase(job); job != jobs->end(); ++job) {
        if (!job->Is(process)) continue;
        job->Follow(before ? *before : TimeCallLockProcess{.ST = Now()});
        before = &*job;
    }
    Save();
}

void ProcessManager::RemoveDynamicEvent(DynamicProcess process, UniqueId id) {
    for (auto& [key, jobs] : OfCreature(timeCallProcess, id))
        std::erase_if(jobs, [&](auto& job) { return job.Is(process); });
    auto& table = timeCallProcess.timeCallProcess;
    for (const IDRef& key : table.Keys())
        if (key.IsCreature() && key.DID == id && table[key].empty()) table.Remove(key);
    Save();
}

void ProcessManager::RemoveAllEventsDynamicID(UniqueId id) {
    for (auto& [key, jobs] : OfCreature(timeCallProcess, id)) {
        for (std::size_t i = 0; i < jobs.size(); ++i) engine::log::Info("Removed call");
        jobs.clear();
    }
    if (const auto bubbles = PressableButtonSubmitManager::Instance) bubbles->RemoveDynamicSubmitButton(id);
    Save();
}

void ProcessManager::RemoveExternalEvent(ExternalProcess process, uint id) {
    auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Feature(process, id));
    if (!jobs) return;
    jobs->clear();
    Save();
}

void ProcessManager::ValidateDynamicEvent(const IDRef& key, DynamicProcess process, int targetCount) {
    std::ptrdiff_t surplus = -targetCount;
    for (auto& [own, jobs] : OfCreature(timeCallProcess, key.DID))
        surplus += std::ranges::count(jobs, int(process), &TimeCallLockProcess::ET);
    if (surplus <= 0) return;
    for (auto& [own, jobs] : OfCreature(timeCallProcess, key.DID))
        std::erase_if(jobs, [&](auto& job) { return job.Is(process) && surplus-- > 0; });
    Save();
}

void ProcessManager::RemoveAllEventsFromRoom(GridId grid, RoomId room) {
    const auto bubbles = PressableButtonSubmitManager::Instance;
    for (auto& [key, jobs] : OfRoom(timeCallProcess, grid, room)) {
        const int kept = key.IsCreature() ? int(DynamicProcess::GrowingUp) : int(RoomProcess::Building);
        std::erase_if(jobs, [&](auto& job) { return job.ET != kept; });
        if (bubbles) bubbles->RemoveRoomSubmitButton(grid, room);
        if (bubbles && key.IsCreature()) bubbles->RemoveDynamicSubmitButton(key.DID);
    }
    Save();
}

void ProcessManager::ResetStartTime(RoomProcess process, GridId grid, RoomId room) {
    auto* jobs = timeCallProcess.timeCallProcess.Find(IDRef::Room(grid, room));
    if (!jobs) return;
    if (auto* job = FirstOf(*jobs, process)) {
        job->ST = Now();
        job->MS = std::numeric_limits<int>::max();
        job->REA = false;
    }
    Save();
}

}  // namespace tundrel
