/*
 * Turns pointer events on a panel, its background, its content and its close button into messages
 * on the event bus or into flags about where the pointer is. Closing is only requested here, by
 * triggering ScreenCancel.
 */
#include "framework/ui_panel.h"

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "framework/panel_navigator.h"

namespace tundrel {

using namespace engine;
using Kind = PointerEvent::Kind;

namespace {
const KnownType<UIPanel> knownPanel;
const KnownType<UIPanel_BackgroundControl> knownBackground;
const KnownType<UIPanel_ForegroundControl> knownForeground;
const KnownType<UICloseButton> knownClose;
const KnownType<UI_OutsideContentHandler> knownOutside;
}  // namespace

void UIPanel::ScreenCancel() { Bus::TriggerEvent(EventName::ScreenCancel); }

bool UIPanel::Takes(Kind kind) const { return kind == Kind::Enter || kind == Kind::Exit || kind == Kind::Down; }

// Enter and Down both mean inside.
void UIPanel::OnPointer(const PointerEvent& event) { m_isPointerWithinPanel = event.kind != Kind::Exit; }

void UIPanel_BackgroundControl::OnPointer(const PointerEvent& event) {
    if (event.pressed != &object()) return;  // the panel's own paper lies there
    const auto panels = PanelNavigator::Instance;
    // Without a navigator the tap counts at once.
    if (panels && !panels->HasArrived()) return;  // the second of two quick taps was meant for what it covers now
    if (OnclickScreenCancel) Bus::TriggerEvent(EventName::ScreenCancel);
    // Listeners hear of the tap even when OnclickScreenCancel is off, and after the cancel event
    // when it is on.
    OnClick.Raise();
}

void UIPanel_ForegroundControl::OnPointer(const PointerEvent&) { Bus::TriggerEvent(EventName::ForeGroundClick); }

void UICloseButton::Shown() {
    if (const auto button = object().Get<Button>()) m_handler = button->OnClick.Add(*this, [this] { OnClick(); });
}

void UICloseButton::Hidden() {
    // Shown adds the handler each time, so without this a panel shown twice would ask twice to be
    // closed.
    if (const auto button = object().Get<Button>()) button->OnClick.Remove(m_handler);
}

void UICloseButton::OnClick() {
    // The handler stays on the button while this component is disabled, hence the check at the
    // click.
    if (IsEnabled()) Bus::TriggerEvent(EventName::ScreenCancel);
}

bool UI_OutsideContentHandler::Takes(Kind kind) const { return kind == Kind::Enter || kind == Kind::Exit; }

void UI_OutsideContentHandler::OnPointer(const PointerEvent& event) { withinContent = event.kind == Kind::Enter; }

}  // namespace tundrel
