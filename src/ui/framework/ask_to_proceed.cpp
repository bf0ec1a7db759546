#include "ui/framework/ask_to_proceed.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"

namespace tundrel {

void AskToProceed(std::function<void()> proceed) {
    KVREventManager::TriggerEventGeneric(
        EventName::OpenValidationPopupPanel,
        {EventArgSpec(std::move(proceed),
                      {.valueString = LocaHelper::GetFeedbackMessageText("AreYouSureToProceedWithPurchase")})});
}

}  // namespace tundrel
