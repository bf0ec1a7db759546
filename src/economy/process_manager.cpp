#include "economy/process_manager.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "data/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

static const engine::KnownType<ProcessManager> known("ProcessManager");
engine::Ref<ProcessManager> ProcessManager::Instance;

namespace {

bool Holds(const std::vector<ProcessManager::TimeCallLockProcess>& jobs, int type) {
    return std::ranges::any_of(jobs, [&](auto& job) { return job.ET == type; });
}

int SecondsOfMinutes(float minutes) { return engine::ToInt(minutes * 60.0f); }

}  // namespace

std::int64_t TimeCallLockProcess::EndTicks() const { return ST + std::int64_t(MS - TI) * DateTime::PerSecond; }

void ProcessManager::Created() {
    Instance = this;
    SaveOwners::Register(CallbackSaveN, this, [this](bool resetData) { RemoveAllEvents(resetData); });
    Inventory::QueueAction(*this, [this] { RemoveAllEvents(false); });
}

void ProcessManager::RemoveAllEvents(bool resetData) {
    if (resetData) FileBasedPrefs::Store(CallbackSaveN, TimeCallProcessTable{}, true);
    timeCallProcess = FileBasedPrefs::LoadOrNew<TimeCallProcessTable>(CallbackSaveN);
}

void ProcessManager::SaveOnDestroy() { FileBasedPrefs::Store(CallbackSaveN, timeCallProcess, true); }

void ProcessManager::AddDynamicEvent(const IDRef& key, DynamicProcess process) {
    if (HasDynamicEvent(process, key.DID)) return;
    int seconds = 0;
    if (process == DynamicProcess::GrowingUp) {
        const auto alpaca = engine::Cast<Alpaca>(Inventory::Instance().GetItemByID(key.DID));
        if (!alpaca) return;
        seconds = alpaca->InstantGrowup ? 5 : SecondsOfMinutes(GamedataHandler::GetGrowupTimeByLevel(alpaca->Level()));
    }
    auto& table = timeCallProcess.timeCallProcess;
    if (!table.ContainsKey(key)) table.Add(key, {});
    table[key].push_back({.ST = UnbiasedTime::GetNetworkTime().Ticks, .MS = seconds, .ET = int(process)});
    SaveOnDestroy();
}

void ProcessManager::RemoveDynamicEvent(DynamicProcess process, UniqueId id) {
    auto& table = timeCallProcess.timeCallProcess;
    for (const IDRef& key : table.Keys()) {
        if (key.DID != id || key.EXTPID != 0) continue;
        auto& jobs = table[key];
        std::erase_if(jobs, [&](auto& job) { return job.ET == int(process); });
        if (jobs.empty()) table.Remove(key);
    }
    SaveOnDestroy();
}

bool ProcessManager::HasDynamicEvent(DynamicProcess process, UniqueId id) const {
    return std::ranges::any_of(timeCallProcess.timeCallProcess, [&](auto& entry) {
        return entry.Key.EXTPID == 0 && entry.Key.DID == id && Holds(entry.Value, int(process));
    });
}

bool ProcessManager::DynamicHasEventLock(uint uniqueID, bool ignoreBaseEmote) const {
    const auto creature = Inventory::Instance().GetDynamic(uniqueID);
    const bool isAlpaca = engine::Cast<Alpaca>(creature) != nullptr;
    const auto now = UnbiasedTime::GetNetworkTime().Ticks;
    for (const auto& [key, jobs] : timeCallProcess.timeCallProcess) {
        if (key.EXTPID != 0 || jobs.empty()) continue;
        const bool isOwn = key.DID == uniqueID;
        if (isOwn && !ignoreBaseEmote) return true;
        if (isOwn && std::ranges::any_of(jobs, [](auto& job) { return job.ET != int(DynamicProcess::BaseEmote); }))
            return true;
        const bool isItsRoom =
            creature && key.GID == creature->GetPlacedGridID() && key.RID == creature->GetPlacedGridCellID();
        if (isItsRoom && isAlpaca && Holds(jobs, int(RoomProcess::Breeding)) &&
            jobs.back().EndTicks() - now >= DateTime::PerSecond)
            return true;
    }
    return false;
}

bool ProcessManager::CheckUpgradingState(const Building& building) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find({0, building.GetRoomID(), building.GridID, 0});
    return jobs && Holds(*jobs, int(RoomProcess::Upgrade));
}

int ProcessManager::CompleteQueueTime(const IDRef& key) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    if (!jobs || jobs->empty()) return 0;
    if (key.EXTPID == 0 && key.DID != 0 && Holds(*jobs, int(DynamicProcess::Shearing))) {
        const auto& rates = GamedataHandler::GetPremiumTransferData(true, false);
        return engine::ToInt(rates.MinDiamond * float(rates.ShearingFullFill) * 60.0f);
    }
    return int(std::max<std::int64_t>(0, ToSeconds(jobs->back().EndTicks() - UnbiasedTime::GetNetworkTime().Ticks)));
}

void ProcessManager::ReduceRelativPercentage(const IDRef& key, float percentage) {
    const int left = CompleteQueueTime(key);
    if (left == 0) return;
    const float cap = GamedataHandler::GetAdValueInfoData(Inventory::Instance().GetHQLevel()).timeSkipValueMax;
    float share = percentage / 100.0f;
    if (cap != -1.0f && cap * 60.0f < float(engine::ToInt((1.0f - share) * float(left))))
        share = cap * 60.0f / float(left);
    SetleftTime(key, -engine::ToInt(share * float(left)));
}

void ProcessManager::SetleftTime(const IDRef& key, int seconds) {
    auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    if (!jobs || jobs->empty()) return;
    auto& last = jobs->back();
    last.ST += std::int64_t(seconds - last.TI) * DateTime::PerSecond;
}

uint ProcessManager::GetExternalEventData(ExternalProcess process, uint data) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find({data, 0, 0, int(process)});
    return jobs && !jobs->empty() ? jobs->front().ED : 0;
}

}  // namespace tundrel
