#include "ui/framework/opens_later.h"

#include "ui/framework/panel_event.h"
#include "ui/framework/ui_director.h"
#include "ui/framework/ui_message_panel.h"

namespace tundrel {

namespace {

/// Buttons lead there already. Until a panel opens by that event, too, the player hears that it opens later.
template <EventName Opening, class... Args>
struct Later : PanelEvent<UI_Director> {
    Later()
        : PanelEvent(Opening, [](UI_Director&, Args...) {
              if (CountPanels(Opening) == 1) UI_MessagePanel::Show("OpensLater");
          }) {}
};

using enum EventName;
const Later<OpenSettingsUI> settings;
const Later<OpenSpecialOfferPanel> offers;

}  // namespace

}  // namespace tundrel
