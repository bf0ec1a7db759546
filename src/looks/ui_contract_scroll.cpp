#include "looks/ui_contract_scroll.h"

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "engine/scene/type.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "online/farm_name.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<UI_ContractScroll>().Call<&UI_ContractScroll::SignDocument>();
static const PanelExample example("FarmName", [] {
    const auto panels = PanelNavigator::Instance;
    panels->setActiveMenuPanel(panels->Find("FarmName"));
});

void UI_ContractScroll::Created() {
    NameText->OnEnd.Add([this](const std::string& name) { OnNameChanged(name); });
}

void UI_ContractScroll::Shown() { NameText->SetText(originName = FarmNameOnSigns()); }

void UI_ContractScroll::OnNameChanged(const std::string& name) {
    if (!KVRUtils::IsLongEnoughName(name)) {
        TellInPanel("NameTooShort");
        return NameText->SetText(originName);
    }
    if (name == originName) return;
    SetFarmName(originName = name);
    Bus::TriggerEvent(EventName::UpdateStyle);
}

void UI_ContractScroll::SignDocument() {
    Tell(Trigger::TRIGGERCONTRACTSIGN);
    ScreenCancel();
}

}  // namespace tundrel
