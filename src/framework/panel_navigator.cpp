#include "framework/panel_navigator.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "framework/back_button.h"
#include "framework/panel_event.h"
#include "framework/panel_motion.h"

namespace tundrel {

using namespace engine;

Ref<PanelNavigator> PanelNavigator::Instance;

void PanelNavigator::Created() {
    Instance = this;
    PanelEvents::ListenFor(*this);
}

void PanelNavigator::Shown() {
    if (!m_menueOrder.empty()) return;
    currentActivePanel = &BottomPanel();
    m_menueOrder.push_back(currentActivePanel);
    currentActivePanel->object().SetIndex(0);
    currentActivePanel->object().SetActive(true);
}

void PanelNavigator::Frame() {
    m_isOnTransmissionCooldown = false;
    if (input::WasPressed("Escape")) GoBack(*this);
}

Ref<UIPanel> PanelNavigator::Made(const std::string& layout) const {
    const auto found = m_panels.find(layout);
    return found == m_panels.end() ? nullptr : found->second;
}

UIPanel& PanelNavigator::Find(const std::string& layout) {
    if (const auto made = Made(layout)) return *made;
    bundles::ReadAhead("panels/" + layout);  // its pictures, while it is laid out
    Object& original = Template("panels/" + layout);
    original.SetActive(false);
    Object& panel = original.Copy(&object());
    original.SetActive(true);
    panel.SetName(layout);
    auto found = panel.Get<UIPanel>();
    if (!found) found = &panel.Add<UIPanel>();
    m_panels[layout] = found;
    return *found;
}

/// Papers that are still on their way are where they belong before anything else moves.
void PanelNavigator::FinishMotions() {
    for (auto& motion : m_motions) motion.Complete();
    m_motions.clear();
}

bool PanelNavigator::HasArrived() const { return !m_entering && std::ranges::none_of(m_motions, &Tween::IsPlaying); }

/// Whoever opens a panel fills it afterwards: only then is it known what there is to move, and to where.
void PanelNavigator::LateFrame() {
    if (const auto panel = std::exchange(m_entering, nullptr); panel && panel->object().IsActive())
        m_motions = panel_motion::Enter(*panel);
}

void PanelNavigator::Push(UIPanel& panel) {
    FinishMotions();
    if (!panel.IsStacking()) {
        if (!panel.GoesOn()) panel_motion::MakeRoom(*currentActivePanel, panel);
        currentActivePanel->object().SetActive(false);
    }
    m_menueOrder.push_back(&panel);
    currentActivePanel = &panel;
    panel.object().SetIndex(std::numeric_limits<int>::max());
    panel.object().SetActive(true);
    if (panel.GoesOn()) return;
    m_entering = &panel;
    TouchSounds::Play("open");
}

UIPanel& PanelNavigator::Pop() {
    FinishMotions();
    UIPanel& closing = *m_menueOrder.back();
    m_menueOrder.pop_back();
    currentActivePanel = m_menueOrder.back();
    if (std::exchange(m_lastClosedIn, clock::Frame()) != clock::Frame()) panel_motion::Leave(closing);
    closing.object().SetActive(false);
    currentActivePanel->object().SetActive(true);
    return closing;
}

bool PanelNavigator::MayOpen(const UIPanel& panel) const {
    if (m_isOnTransmissionCooldown)
        log::Warning("panel " + panel.object().Name() + " stays closed: " + currentActivePanel->object().Name() +
                     " has just come");
    return !m_isOnTransmissionCooldown;
}

void PanelNavigator::setActiveMenuPanel(UIPanel& menuPanel) {
    if (!MayOpen(menuPanel)) return;
    Push(menuPanel);
    m_isOnTransmissionCooldown = true;
}

void PanelNavigator::goBackToPreviousMenuPanel() {
    if (!HasOpenPanels() || m_isOnTransmissionCooldown) return;
    Pop();
    m_isOnTransmissionCooldown = true;
}

void PanelNavigator::closeAllOpenPanels() {
    while (HasOpenPanels()) Pop();
}

}  // namespace tundrel
