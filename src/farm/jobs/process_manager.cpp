#include "farm/jobs/process_manager.h"

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "engine/scene/type.h"
#include "farm/room_timer.h"
#include "items/inventory.h"

namespace tundrel {

static const engine::KnownType<ProcessManager> known;

void ProcessManager::Created() {
    Instance = this;
    SaveOwners::Register(CallbackSaveN, this, [this](bool resetData) { RemoveAllEvents(resetData); });
    Inventory::Instance().OnRemoved(this, [this](uint id) {
        if (HasDynamicEvent(id)) RemoveAllEventsDynamicID(id);  // another one may get its id
    });
    Inventory::QueueAction(*this, [this] { ReadyWithLoading(true); });
}

void ProcessManager::ReadyWithLoading(bool init) {
    timeCallProcess = FileBasedPrefs::LoadOrNew<TimeCallProcessTable>(CallbackSaveN);
    for (auto& [key, jobs] : timeCallProcess.timeCallProcess.list)
        if (key.IsCreature()) std::erase_if(jobs, [](auto& job) { return job.Is(DynamicProcess::BaseEmote); });
    if (!init) return;
    SanityChecks();
    Save();
}

void ProcessManager::RemoveAllEvents(bool resetData) {
    if (resetData) FileBasedPrefs::Store(CallbackSaveN, TimeCallProcessTable{}, true);
    ReadyWithLoading(false);
    if (const auto timers = TimerDrawer::Instance) timers->ResetTimer();
}

void ProcessManager::Save() const { FileBasedPrefs::Store(CallbackSaveN, timeCallProcess, true); }

void ProcessManager::SaveOnDestroy() { Save(); }

}  // namespace tundrel
