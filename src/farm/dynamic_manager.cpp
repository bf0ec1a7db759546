#include "farm/dynamic_manager.h"

namespace tundrel {

engine::Ref<DynamicManager> DynamicManager::Instance;
LookStats DynamicManager::DefaultLookstats;

}  // namespace tundrel
