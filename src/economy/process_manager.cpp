#include "economy/process_manager.h"

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/jobs/walks.h"
#include "engine/base/numbers.h"
#include "engine/scene/type.h"
#include "items/inventory.h"

namespace tundrel {

static const engine::KnownType<ProcessManager> known("ProcessManager");
engine::Ref<ProcessManager> ProcessManager::Instance;

void ProcessManager::Created() {
    Instance = this;
    SaveOwners::Register(CallbackSaveN, this, [this](bool resetData) { RemoveAllEvents(resetData); });
    Inventory::QueueAction(*this, [this] { RemoveAllEvents(false); });
}

void ProcessManager::RemoveAllEvents(bool resetData) {
    if (resetData) FileBasedPrefs::Store(CallbackSaveN, TimeCallProcessTable{}, true);
    timeCallProcess = FileBasedPrefs::LoadOrNew<TimeCallProcessTable>(CallbackSaveN);
}

void ProcessManager::Save() const { FileBasedPrefs::Store(CallbackSaveN, timeCallProcess, true); }

void ProcessManager::SaveOnDestroy() { Save(); }

int ProcessManager::CompleteQueueTime(const IDRef& key) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    if (!jobs || jobs->empty()) return 0;
    if (key.IsCreature() && Holds(*jobs, DynamicProcess::Shearing)) {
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

}  // namespace tundrel
