/*
 * Registers both navigators with the engine and binds three panel events to each through one
 * template, so that opening and closing behave alike. A cancel goes through closeUIPanelLogic,
 * which the trading navigator overrides.
 */
#include "ui/ui_director_trading.h"

#include "engine/scene/type.h"
#include "framework/panel_event.h"

namespace tundrel {

using engine::KnownType;
using engine::Ref;

namespace {

const KnownType<UI_DirectorTrading> knownTrading;
const KnownType<UI_DirectorTalentShow> knownTalentShow;

/// What both do in the same way.
template <class Navigator>
struct CommonEvents {
    PanelEvent<Navigator> closes{EventName::ScreenCancel, [](Navigator& ui) { ui.closeUIPanelLogic(); }};
    PanelEvent<Navigator> closesAll{EventName::CloseAllPanels, [](Navigator& ui) { ui.closeAllOpenPanels(); }};
    PanelEvent<Navigator> opens{EventName::OpenUIPanel, [](Navigator& ui, const EventArgs& args) {
                                    ui.setActiveMenuPanel(*args.Value<Ref<UIPanel>>(0));
                                }};
};
const CommonEvents<UI_DirectorTrading> trading;
const CommonEvents<UI_DirectorTalentShow> talentShow;

}  // namespace

void UI_DirectorTrading::closeUIPanelLogic() {
    // A panel opened over the result is still closed by the base class; only with the result
    // itself on top does closing end the level.
    if (IsOnTop(ResultUIPanel)) return Bus::TriggerEvent(EventName::ExitLevel);
    PanelNavigator::closeUIPanelLogic();
}

}  // namespace tundrel
