#include "core/tell_player.h"

#include "core/event_bus.h"

namespace tundrel {

void TellPlayer(const std::string& words) {
    KVREventManager::TriggerEventGeneric(EventName::SpawnFloatingText, {EventArg{.valueString = words}});
}

}  // namespace tundrel
