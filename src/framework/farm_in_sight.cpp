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

}  // namespace tundrel
