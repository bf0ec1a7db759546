#include "farm/rooms/harvest.h"

#include "core/event_bus.h"
#include "engine/base/numbers.h"
#include "farm/characters/base_happiness_manager.h"
#include "framework/cost_text.h"

namespace tundrel {

Harvest Harvest::Of(int amount) {
    const auto happiness = BaseHappinessManager::Instance;
    const float percent = happiness ? happiness->GetProductionImprovePercentage() : 0;
    return {amount, engine::ToInt(percent * float(amount) / 100)};
}

void Harvest::Show(engine::Vec3 place, int picture) const {
    std::string text = ShortAmount(amount);
    if (bonus != 0) text += " +" + ShortAmount(bonus);
    Bus::TriggerEventGeneric(EventName::DisplayFloatingText,
                             {EventArgSpec(place, {.valueString = text, .valueInt = picture})});
}

}  // namespace tundrel
