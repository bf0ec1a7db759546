#include "farm/dynamic_manager.h"

#include "core/event_bus.h"
#include "core/farm_steps.h"
#include "core/loading_progress.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "items/inventory.h"
#include "items/kinds/character.h"

namespace tundrel {

static const engine::KnownType<DynamicManager> known;

void DynamicManager::Created() {
    Instance = this;
    Bus::StartIDListening(EventName::removeAlpaca, this, &DynamicManager::OnRemoveAlpaca);
    Bus::StartListening(EventName::Loading_Complete, this, &DynamicManager::ReadyWithLoading);
    FarmSteps::Join(FarmStep::ReleaseSpawn, this, [this] { delayedSpawned.clear(); });
    FarmSteps::Join(FarmStep::StartUpManager, this, [this] { StartUpManager = false; });
    static const engine::world::OnReset onReset([] { LoadingProgress::Characters = {}; });
    LoadingProgress::Characters = []() -> std::optional<LoadingProgress::Elements> {
        if (!Instance) return std::nullopt;
        LoadingProgress::Elements all;
        for (const auto& queued : Instance->delayedSpawned) all.required.push_back(queued.dynamicObj->ItemTypeName());
        for (const auto& view : *Instance->dynamicViews) {
            if (!view) continue;
            all.required.push_back(view->Name());
            if (view->Name() != "Proxy") all.loaded.push_back(view->Name());
        }
        return all;
    };
}

void DynamicManager::Frame() {
    ShowQueued();
    WatchStart();
}

}  // namespace tundrel
