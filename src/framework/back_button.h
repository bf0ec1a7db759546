#pragma once

#include "framework/ui_panel.h"

namespace tundrel {

class PanelNavigator;

/// The phone's back button does what the button does that ends a panel: its `UICloseButton`, or its cross, or else a
/// tap beside it. Without all of them there is something to choose first.
void GoBack(const PanelNavigator& panels);

/// For a panel with an answer of its own.
class AnswersBack {
public:
    virtual ~AnswersBack() = default;
    virtual bool AnswerBack() = 0;  ///< false: it does what others do
};

/// Where no film can be had, the wait for the reward lies over all panels, and none of them hears the button.
bool IsFilmShown(const PanelNavigator& panels);

}  // namespace tundrel
