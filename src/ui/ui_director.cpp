/*
 * Opens and closes the farm's panels on a stack and decides whether the farm behind them is drawn.
 * Bus events and direct calls end in Show or CloseTopmost, except for closing everything, which
 * empties the stack itself. A cooldown set by most of these moves keeps ordinary opening and
 * closing apart. Frame hides the farm with a delay, while closing brings it back at once.
 */
#include "ui/ui_director.h"

#include <algorithm>
#include <string_view>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/scene/type.h"
#include "farm/input/base_handler.h"
#include "farm/input/raycast_handler.h"
#include "framework/panel_event.h"
#include "framework/panel_motion.h"
#include "ui/farm/in_game_ui.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UI_Director> known;

const PanelEvent<UI_Director> closes(EventName::ScreenCancel, [](UI_Director& ui) { ui.closeUIPanelLogic(); });
const PanelEvent<UI_Director> closesAtOnce(EventName::ScreenCancel_Instant,
                                           [](UI_Director& ui) { ui.closeUIPanelInstant(); });
const PanelEvent<UI_Director> closesAll(EventName::CloseAllPanels, [](UI_Director& ui) { ui.closeAllOpenPanels(); });
// The first argument must hold a reference to the panel that is to open.
const PanelEvent<UI_Director> opens(EventName::OpenUIPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.setActiveMenuPanel(*args.Value<Ref<UIPanel>>(0));
});

bool IsFarmCovered(const auto& panels) {
    return std::ranges::any_of(
        panels, [](const auto& panel) { return panel->IsFullscreen() && panel->object().IsActiveSelf(); });
}

/// Behind a panel that covers all of it, the farm goes on but need not be drawn. Its pictures stay, also while a map is
/// seen: who leaves that comes home.
void DrawFarmBehind(const auto& panels) {
    constexpr unsigned Everything = ~0u, NothingOfIt = 1u << 31;
    const bool isCovered = IsFarmCovered(panels);
    // The layers are a bit mask: all bits draw everything, bit 31 alone leaves the farm out.
    if (const auto camera = Camera::Main()) camera->Layers = isCovered ? NothingOfIt : Everything;
    device::KeepHidden(isCovered || (BaseHandler::Instance && BaseHandler::Instance->IsOnMap()));
}

}  // namespace

UIPanel& UI_Director::BottomPanel() { return *InGameUIPanel; }

void UI_Director::Frame() {
    // Read before the base class runs its frame, so the farm's interface skips this update if the
    // cooldown held when the frame began.
    const bool hasJustMoved = IsOnTransmissionCooldown();
    PanelNavigator::Frame();
    // Asks the stack again instead of relying on what was open when the time was set: a panel
    // closed meanwhile no longer hides the farm.
    if (m_coversFarmAt && clock::UnscaledNow() >= *m_coversFarmAt) {
        m_coversFarmAt.reset();
        DrawFarmBehind(m_menueOrder);
    }
    if (!hasJustMoved) InGameUIPanel->DirectorUpdateMode();
}

void UI_Director::Show(UIPanel& panel) {
    Push(panel);
    // A fullscreen panel is still on its way in, so the farm behind it must not vanish yet; Frame
    // does that after CoverSeconds. Opening another panel starts the wait anew.
    if (!IsFarmCovered(m_menueOrder)) DrawFarmBehind(m_menueOrder);
    m_coversFarmAt = clock::UnscaledNow() + panel_motion::CoverSeconds;
}

void UI_Director::setActiveMenuPanel(UIPanel& menuPanel) {
    RaycastHandler::hasClicked = true;
    // A refused panel still counts as a click, so the same tap doesn't reach the farm.
    if (!MayOpen(menuPanel)) return;
    Show(menuPanel);
    m_isOnTransmissionCooldown = true;
}

// The value of the flag is ignored; choosing this overload is what skips MayOpen and leaves the
// cooldown as it is.
void UI_Director::setActiveMenuPanel(UIPanel& menuPanel, bool) {
    RaycastHandler::hasClicked = true;
    Show(menuPanel);
}

/// The farm takes no finger until it is lifted, and its own buttons come back when nothing else is open.
void UI_Director::CloseTopmost(bool keepsOthersWaiting) {
    RaycastHandler::hasClicked = true;
    if (!HasOpenPanels()) return;
    Pop();
    // Has to follow Pop, since it judges by the panels that remain.
    DrawFarmBehind(m_menueOrder);
    // Only ever adds a cooldown: closing at once doesn't end one that is already running.
    m_isOnTransmissionCooldown |= keepsOthersWaiting;
    Bus::TriggerEvent(EventName::LockSceneInteraction);
    if (!HasOpenPanels()) ShowHud(true);
}

void UI_Director::goBackToPreviousMenuPanel() {
    RaycastHandler::hasClicked = true;
    if (!IsOnTransmissionCooldown()) CloseTopmost(true);
}

void UI_Director::goBackToPreviousMenuPanel(bool) { CloseTopmost(true); }

void UI_Director::closeUIPanelLogic() {
    // The hint is told even if the cooldown then keeps the panel open.
    Tell(HintStep::CLOSEPANEL);
    goBackToPreviousMenuPanel();
}

void UI_Director::closeUIPanelInstant() { CloseTopmost(false); }

void UI_Director::closeAllOpenPanels() {
    while (HasOpenPanels()) Pop();
    // Once after the loop is enough, as only the final stack matters.
    DrawFarmBehind(m_menueOrder);
    RaycastHandler::hasClicked = true;
    ShowHud(true);
}

bool UI_Director::CheckBaseState() const {
    const auto leavesFarmIdle = [this](std::string_view layout) {
        // Panels are compared by layout name. One that should leave the farm idle while open has
        // to be added here; any other active panel makes the answer false.
        const auto all = {InGameUIPanel.layout,
                          SpindleUIPanel.layout,
                          DialogUIPanel.layout,
                          BoothEntitySwapPanel.layout,
                          TradingMissionInfoUIPanel.layout,
                          PetPanel.layout,
                          UseablesCraftingPanel.layout,
                          OfficeUpgradeRewardPanel.layout,
                          AlpacaAuctionAnimationPanel.layout};
        return std::ranges::find(all, layout) != all.end();
    };
    return IsShown(InGameUIPanel) && std::ranges::none_of(m_panels, [&](const auto& entry) {
               const auto& [layout, panel] = entry;
               // An entry may have no panel, so that is checked before its object is asked.
               return panel && panel->object().IsActiveSelf() && !leavesFarmIdle(layout);
           });
}

bool UI_Director::IsUIClick() { return !ui::ElementsAt(input::GetPointer().position).empty(); }

}  // namespace tundrel
