#include "framework/ask_to_proceed.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"

namespace tundrel {

void AskPlayer(const std::string& question, std::function<void()> confirmed) {
    KVREventManager::TriggerEventGeneric(EventName::OpenValidationPopupPanel,
                                         {EventArgSpec(std::move(confirmed), {.valueString = question})});
}

void AskToProceed(const std::string& thing, int price, std::function<void()> proceed, const std::string& currency) {
    const std::string words = LocaHelper::GetFeedbackMessageText("AreYouSureToProceedWithPurchase");
    AskPlayer(texts::Insert(
                  words, {thing, LocaHelper::GetItemName(currency), BaseRessourcesManager::RessourceFormating(price)}),
              std::move(proceed));
}

}  // namespace tundrel
