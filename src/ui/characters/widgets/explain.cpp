#include "ui/characters/widgets/explain.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"

namespace tundrel {

void Explain(engine::Rect& thing, const std::string& title, const std::string& words,
             UI_InfoPopupPanel::AnchorDirection side) {
    Bus::TriggerEventGeneric(
        EventName::OpenInfoPopupPanel,
        {EventArgSpec(&thing, {.valueString = title, .valueInt = int(side)}), EventArg{.valueString = words}});
}

void ExplainPower(engine::Rect& number) {
    constexpr auto Power = "TradingPowerSummary";
    Explain(number, LocaHelper::GetStatName(Power), LocaHelper::GetStatDescription(Power));
}

}  // namespace tundrel
