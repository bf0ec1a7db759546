#include "ui/characters/widgets/explain.h"

#include "core/event_bus.h"

namespace tundrel {

void Explain(engine::Rect& thing, const std::string& title, const std::string& words,
             UI_InfoPopupPanel::AnchorDirection side) {
    KVREventManager::TriggerEventGeneric(
        EventName::OpenInfoPopupPanel,
        {EventArgSpec(&thing, {.valueString = title, .valueInt = int(side)}), EventArg{.valueString = words}});
}

}  // namespace tundrel
