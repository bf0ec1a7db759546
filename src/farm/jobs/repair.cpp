#include <algorithm>
#include <iterator>

#include "core/unbiased_time.h"
#include "data/products.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

/// What a saved game says of jobs may not fit its rooms and creatures any more.
namespace tundrel {

namespace {

IDRef KeyOf(const Building& building) { return IDRef::Room(building.GetGridID(), building.GetRoomID()); }

/// Takes the jobs out that belong elsewhere.
class Mover {
public:
    std::vector<SwitchedEvents> moves;

    /// `targetOf` answers the job's right key; the old one lets it stay, none drops it.
    void Sort(const IDRef& key, Jobs& jobs, auto targetOf) {
        std::erase_if(jobs, [&](const TimeCallLockProcess& job) {
            const std::optional<IDRef> target = targetOf(job);
            if (target == key) return false;
            if (target) Move(key, *target, job);
            return true;
        });
    }

private:
    void Move(const IDRef& from, const IDRef& to, const TimeCallLockProcess& job) {
        if (moves.empty() || moves.back().from != from || moves.back().to != to) moves.push_back({from, to, {}});
        moves.back().jobs.push_back(job);
    }
};

/// Work goes on where the alpaca is; out of all rooms there is none.
std::optional<IDRef> WorkPlace(const IDRef& key, const TimeCallLockProcess& job) {
    const bool isWork = job.Is(DynamicProcess::Shearing) || job.Is(DynamicProcess::TrainingCombat) ||
                        job.Is(DynamicProcess::TrainingProduce);
    if (!isWork) return key;
    if (!RoomAt(key)) return std::nullopt;
    const auto alpaca = engine::Cast<Alpaca>(Inventory::Instance().GetItemByID(key.DID));
    if (!alpaca) return key;
    const auto room = alpaca->GetPlacedBuilding();
    if (!room) return std::nullopt;
    return IDRef::Creature(key.DID, room->GetGridID(), room->GetRoomID());
}

/// Crafts follow the workshop that they were begun in.
std::optional<IDRef> RoomOfJob(const IDRef& key, const Building* room, const TimeCallLockProcess& job) {
    const auto process = RoomProcess(job.ET);
    if (room && MayHold(room->ItemTypeName(), process)) return key;
    if (!room || process == RoomProcess::Breeding || process == RoomProcess::GenerateResources) return std::nullopt;
    const auto workshop = engine::Cast<Building>(Inventory::Instance().GetItemByID(job.ED));
    return workshop ? KeyOf(*workshop) : key;
}

void KeepOnly(Jobs& jobs, RoomProcess process) {
    if (Holds(jobs, process)) std::erase_if(jobs, [&](auto& job) { return !job.Is(process); });
}

void KeepLastGenerator(Jobs& jobs) {
    if (jobs.empty()) return;
    const auto last = jobs.end() - 1;
    const auto isGenerating = [](auto& job) { return job.Is(RoomProcess::GenerateResources); };
    jobs.erase(std::remove_if(jobs.begin(), last, isGenerating), last);
}

bool IsKnown(const IDRef& key, const TimeCallLockProcess& job) {
    const int last = key.IsFeature()    ? int(ExternalProcess::TalentTicketCounter)
                     : key.IsCreature() ? int(DynamicProcess::BaseEmote)
                                        : int(RoomProcess::CraftingSpindle);
    return job.ET >= 1 && job.ET <= last;
}

/// The clock was ahead when it was begun. It begins now, and its queue behind it: nobody waits longer than he would
/// then.
void BringBackFromTheFuture(Jobs& jobs) {
    for (std::size_t i = 0; i < jobs.size(); ++i) {
        auto& job = jobs[i];
        job.MS = std::max(job.MS, 0);
        const auto first = std::ranges::find(jobs, job.ET, &TimeCallLockProcess::ET);
        if (&*first == &job && job.ST > Now()) job.ST = Now();
        if (&*first == &job) continue;
        const auto before = std::find_if(std::make_reverse_iterator(jobs.begin() + std::ptrdiff_t(i)), jobs.rend(),
                                         [&](auto& other) { return other.ET == job.ET; });
        if (job.ST > std::max(before->EndTicks(), Now())) job.Follow(*before);
    }
}

/// The same for rooms that make something all the time: they would stand still until then.
void BringBackRoomsFromTheFuture() {
    bool wasAny = false;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me))
        for (auto& stretch : building->roomInformation->enterLists) {
            if (stretch.EnterTime <= Now()) continue;
            stretch.EnterTime = Now();
            wasAny = true;
        }
    if (wasAny) Inventory::Instance().SaveInventory(false);
}

}  // namespace

bool MayHold(const std::string& roomType, RoomProcess process) {
    using enum RoomProcess;
    switch (process) {
        case Breeding:
            return roomType == "LoveShack";
        case Produce:
            return !ProductsOf(roomType).empty();
        case GenerateResources:
            return Resource::MadeIn(roomType);
        case CraftingDeco:
            return roomType == "DecorationWorkshop";
        case CraftingUseable:
            return roomType == "Research";
        default:
            return true;
    }
}

engine::Shared<Building> RoomAt(const IDRef& key) {
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (building->Owner() != InventoryOwner::Editor && building->GridID == key.GID &&
            building->GetRoomID() == key.RID)
            return building;
    return nullptr;
}

void ProcessManager::SanityChecks() {
    Mover mover;
    auto& table = timeCallProcess.timeCallProcess;
    for (auto& [key, jobs] : table.list) {
        std::erase_if(jobs, [&](auto& job) { return !IsKnown(key, job); });
        BringBackFromTheFuture(jobs);
        if (key.IsCreature()) {
            mover.Sort(key, jobs, [&](auto& job) { return WorkPlace(key, job); });
        } else if (key.IsRoom()) {
            KeepOnly(jobs, RoomProcess::Building);
            KeepOnly(jobs, RoomProcess::Upgrade);
            KeepLastGenerator(jobs);
            const auto room = RoomAt(key);
            mover.Sort(key, jobs, [&](auto& job) { return RoomOfJob(key, room.get(), job); });
        } else if (key.DID == 0 && key.EXTPID >= int(ExternalProcess::EndlessTicketCounter)) {
            const auto tickets = TicketCounter::Of(ExternalProcess(key.EXTPID));
            for (auto& job : jobs) {
                job.ED2 = uint(tickets.MAX_TICKET_COUNTER);
                job.MS = tickets.REFRESH_TICKET_MIN * 60;
            }
        }
    }
    if (!mover.moves.empty()) {
        ApplySwitchingEvents(std::move(mover.moves));
        Save();
    }
    BringBackRoomsFromTheFuture();
    RemoveLostBabies();
    Start(ValidateCrafts());
    Start(EvaluateAbsence());
}

/// The clock was ahead, and has been set right while the player looks.
void ProcessManager::FollowClock() {
    for (auto& [key, jobs] : timeCallProcess.timeCallProcess.list) BringBackFromTheFuture(jobs);
    BringBackRoomsFromTheFuture();
    Save();
}

/// A baby whose parents' job is gone would never be handed out.
void ProcessManager::RemoveLostBabies() {
    bool wasAny = false;
    for (const auto& baby : Inventory::Instance().GetAlpacas(false, InventoryOwner::Breeding)) {
        const auto room = baby->GetPlacedBuilding();
        if (room && HasRoomEvent(RoomProcess::Breeding, room->GetRoomID(), room->GetGridID())) continue;
        baby->Delete();
        wasAny = true;
    }
    if (wasAny) Inventory::Instance().SaveInventory(false);
}

engine::Routine ProcessManager::ValidateCrafts() {
    co_await engine::Until([] { return bool(CraftingBehavior::Instance); });
    CraftingBehavior::Instance->ValidateProcesses();
}

engine::Routine ProcessManager::EvaluateAbsence() {
    co_await engine::Until([] { return bool(ProgressManager::Instance); });
    auto& progress = *ProgressManager::Instance;
    const auto lastSeen = progress.LastSeen();
    if (lastSeen == 0) co_return;
    const auto now = UnbiasedTime::GetNetworkTime(true).Ticks;
    OfflineEvaluation(ToSeconds(now - lastSeen), lastSeen);
    progress.SetLastSeen(now);
}

}  // namespace tundrel
