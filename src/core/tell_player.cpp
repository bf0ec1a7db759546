#include "core/tell_player.h"

#include "core/event_bus.h"

namespace tundrel {

void TellPlayer(const std::string& words) {
    KVREventManager::TriggerEventGeneric(EventName::SpawnFloatingText, {EventArg{.valueString = words}});
}

void TellGladly(const std::string& words) {
    KVREventManager::TriggerEventGeneric(EventName::SpawnFloatingText,
                                         {EventArg{.valueString = words, .valueBool = true}});
}

}  // namespace tundrel
