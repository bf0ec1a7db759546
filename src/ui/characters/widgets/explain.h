#pragma once

#include <string>

#include "ui/messages/ui_info_popup_panel.h"

namespace tundrel {

/// Says in a small paper what a picture or a number means.
void Explain(engine::Rect& thing, const std::string& title, const std::string& words,
             UI_InfoPopupPanel::AnchorDirection side = UI_InfoPopupPanel::AnchorDirection::BottomAnchored);

}  // namespace tundrel
