#include "farm/dynamic_manager.h"

#include "core/event_bus.h"
#include "core/farm_steps.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/character.h"

namespace tundrel {

static const engine::KnownType<DynamicManager> known("DynamicManager");
engine::Ref<DynamicManager> DynamicManager::Instance;
LookStats DynamicManager::DefaultLookstats;

void DynamicManager::Created() {
    Instance = this;
    KVREventManager::StartIDListening(EventName::removeAlpaca, this, &DynamicManager::OnRemoveAlpaca);
    KVREventManager::StartListening(EventName::Loading_Complete, this, &DynamicManager::ReadyWithLoading);
    FarmSteps::Join(FarmStep::ReleaseSpawn, this, [this] { delayedSpawned.clear(); });
    FarmSteps::Join(FarmStep::StartUpManager, this, [this] { StartUpManager = false; });
}

void DynamicManager::Frame() {
    ShowQueued();
    WatchStart();
}

}  // namespace tundrel
