#include "core/tell_player.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"

namespace tundrel {

void TellPlayer(const std::string& words) {
    Bus::TriggerEventGeneric(EventName::SpawnFloatingText, {EventArg{.valueString = words}});
}

void TellGladly(const std::string& words) {
    Bus::TriggerEventGeneric(EventName::SpawnFloatingText, {EventArg{.valueString = words, .valueBool = true}});
}

void TellInPanel(const std::string& message, int kind) {
    TellInPanel(LocaHelper::GetFeedbackMessageHeader(message), LocaHelper::GetFeedbackMessageText(message), kind);
}

void TellInPanel(const std::string& header, const std::string& words, int kind) {
    Bus::TriggerEventGeneric(EventName::PopupMessage,
                             {EventArg{.ID = kind, .valueString = header}, EventArg{.valueString = words}});
}

}  // namespace tundrel
