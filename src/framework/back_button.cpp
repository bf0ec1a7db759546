#include "framework/back_button.h"

#include <algorithm>

#include "engine/input/keys.h"
#include "framework/panel_navigator.h"
#include "framework/ui_input_controller.h"

namespace tundrel {

using namespace engine;

static constexpr const char* Film = "VideoAd";

bool IsFilmShown(const PanelNavigator& panels) {
    const auto film = panels.Made(Film);
    return film && film->object().IsActive();
}

/// A cross goes before a button that is only marked as the way out: a podium has both.
static Ref<UICloseButton> WayOut(const Object& panel) {
    const auto ways = panel.GetAllInChildren<UICloseButton>();
    const auto cross = std::ranges::find_if(ways, [](const auto& way) { return way->IsEnabled(); });
    return cross != ways.end() ? *cross : ways.empty() ? nullptr : ways.front();
}

void GoBack(const PanelNavigator& panels) {
    const bool isFilm = IsFilmShown(panels);
    const auto inFront = isFilm ? panels.Made(Film) : panels.currentActivePanel;
    const Object& panel = inFront->object();
    if (auto* own = dynamic_cast<AnswersBack*>(inFront.Get()); own && own->AnswerBack()) return;

    const auto marked = WayOut(panel);
    if (!marked && !isFilm && !panels.HasOpenPanels()) return;  // the farm itself stays
    const auto cross = marked ? Ref<Object>(&marked->object()) : panel.Find("Close");
    if (const auto button = cross && cross->IsActive() ? cross->Get<Button>() : nullptr) {
        if (!UIInputControllerBehaviour::MayPress(*cross)) return;
        input::TakeKey("Escape");
        return button->Click();
    }
    const auto beside = panel.GetInChildren<UIPanel_BackgroundControl>();
    if (beside && UIInputControllerBehaviour::MayPress(beside->object()))
        beside->OnPointer({.kind = PointerEvent::Kind::Click, .pressed = &beside->object()});
}

}  // namespace tundrel
