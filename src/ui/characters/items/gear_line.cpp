#include "ui/characters/items/gear_line.h"

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "items/kinds/alpaca_accessory.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

void gear_line::Show(engine::Object& button, engine::Text& level, const Item& item) {
    const auto* outfit = dynamic_cast<const AlpacaAccessoirieItem*>(&item);
    button.SetActive(outfit && outfit->Owner() == InventoryOwner::Me);
    if (outfit)
        level.SetText(std::to_string(outfit->InfusedPower.PowerLevel) + "/" +
                      std::to_string(GamedataHandler::GetAlpacaAccessoireMaxLevel(outfit->ItemRarity())));
}

void gear_line::Open(const engine::Shared<Item>& item, bool whileComparing) {
    constexpr int GearStep = -80;
    const auto outfit = engine::Cast<AlpacaAccessoirieItem>(item);
    const bool isTaught = TutorialManager::HasCompleted(TutorialManager::alpacaAccessoryTutorialIndex);
    if (!outfit || outfit->Owner() != InventoryOwner::Me || (TutorialManager::IsRunning() && !isTaught)) return;
    KVREventManager::TriggerEventGeneric(
        EventName::OpenAlpacaGear,
        {EventArgSpec(outfit,
                      {.ID = int(item->UniqueID), .valueString = item->ItemTypeName(), .valueBool = whileComparing})});
    KVREventManager::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = GearStep}});
}

}  // namespace tundrel
