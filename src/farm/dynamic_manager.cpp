#include "farm/dynamic_manager.h"

#include "items/kinds/character.h"

namespace tundrel {

engine::Ref<DynamicManager> DynamicManager::Instance;
LookStats DynamicManager::DefaultLookstats;

void DynamicManager::SpawnDynamic(const engine::Shared<Character>& character, bool wasCurrentSpawn,
                                  std::optional<engine::Vec3> overrideSpawnPos) {
    delayedSpawned.push_back({character, wasCurrentSpawn, overrideSpawnPos});
}

void DynamicManager::DestroyDynamicView(engine::Object& view) {
    std::erase_if(*dynamicViews, [&](auto& shown) { return shown == &view; });
}

}  // namespace tundrel
