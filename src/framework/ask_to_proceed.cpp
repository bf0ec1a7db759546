#include "framework/ask_to_proceed.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/texts.h"
#include "economy/base_ressources_manager.h"
#include "economy/overflow.h"

namespace tundrel {

void AskPlayer(const std::string& question, std::function<void()> confirmed) {
    Bus::TriggerEventGeneric(EventName::OpenValidationPopupPanel,
                             {EventArgSpec(std::move(confirmed), {.valueString = question})});
}

void AskToProceed(const std::string& thing, int price, std::function<void()> proceed, const std::string& currency) {
    const std::string words = LocaHelper::GetFeedbackMessageText("AreYouSureToProceedWithPurchase");
    AskPlayer(texts::Insert(
                  words, {thing, LocaHelper::GetItemName(currency), BaseRessourcesManager::RessourceFormating(price)}),
              std::move(proceed));
}

void AskIfTooMuch(const Supplies& reward, std::function<void()> take) {
    const bool isTooMuch = std::ranges::any_of(
        reward, [](const auto& supply) { return Overflow::WouldLose(supply.first, supply.second) > 0; });
    if (!isTooMuch || IsTaught()) return take();
    AskPlayer(LocaHelper::GetFeedbackMessageText("FullStorageWarning"), std::move(take));
}

void AskIfTooMuch(const ILootboxable::Result& inEachBox, int boxes, std::function<void()> open) {
    Supplies most;
    for (const auto& [content, span] : inEachBox) most.emplace_back(content.Type, boxes * span.second);
    AskIfTooMuch(most, std::move(open));
}

}  // namespace tundrel
