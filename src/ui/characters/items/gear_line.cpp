#include "ui/characters/items/gear_line.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/gamedata_handler.h"
#include "items/kinds/alpaca_accessory.h"

namespace tundrel {

void gear_line::Show(engine::Object& button, engine::Text& level, const Item& item) {
    const auto* outfit = dynamic_cast<const AlpacaAccessoirieItem*>(&item);
    button.SetActive(outfit && outfit->Owner() == InventoryOwner::Me);
    if (outfit)
        level.SetText(std::to_string(outfit->InfusedPower.PowerLevel) + "/" +
                      std::to_string(GamedataHandler::GetAlpacaAccessoireMaxLevel(outfit->ItemRarity())));
}

void gear_line::Open(const engine::Shared<Item>& item, bool whileComparing) {
    const auto outfit = engine::Cast<AlpacaAccessoirieItem>(item);
    const bool isTaught = HasLearned(Lesson::AlpacaAccessory);
    if (!outfit || outfit->Owner() != InventoryOwner::Me || (IsTaught() && !isTaught)) return;
    Bus::TriggerEventGeneric(
        EventName::OpenAlpacaGear,
        {EventArgSpec(outfit,
                      {.ID = int(item->UniqueID), .valueString = item->ItemTypeName(), .valueBool = whileComparing})});
    Tell(Trigger::TRIGGERQUALLITYBUTTON);
}

}  // namespace tundrel
