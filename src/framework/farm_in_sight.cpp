#include "framework/farm_in_sight.h"

#include "framework/panel_navigator.h"

namespace tundrel {

bool IsFarmFree() {
    const auto panels = PanelNavigator::Instance;
    return !panels || !panels->HasOpenPanels() || panels->currentActivePanel == panels->Made("InfoPopup");
}

bool IsFarmBeingCovered() {
    const auto panels = PanelNavigator::Instance;
    return panels && !panels->HasArrived() && !IsFarmFree();
}

bool DoesSomebodyTalk() {
    const auto panels = PanelNavigator::Instance;
    return panels && panels->currentActivePanel && panels->currentActivePanel == panels->Made("Dialog");
}

bool IsFarmAtHand() { return IsFarmFree() || DoesSomebodyTalk(); }

bool IsTalkShown() {
    const auto panels = PanelNavigator::Instance;
    const auto talk = panels ? panels->Made("Dialog") : nullptr;
    return talk && talk->object().IsActive();
}

}  // namespace tundrel
