#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/tween.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// One of a navigator's panels, by the name of its layout: assets/panels/Crafting.xml is "Crafting". It is made when
/// somebody first asks for it, hidden, so that it can be filled before it is shown.
template <class Panel = UIPanel>
struct PanelRef {
    const char* layout;

    Panel& operator*() const;
    Panel* operator->() const { return &**this; }
};

/// Opens, stacks and closes the panels of a scene, and moves and sounds them; panels are only their content. Whoever
/// wants a panel raises an event (panel_event.h); a panel that wants to go raises ScreenCancel.
/// One panel opens or closes in a frame: of two quick taps the second one does nothing.
class PanelNavigator : public engine::Component {
public:
    static engine::Ref<PanelNavigator> Instance;  ///< of the present scene

    engine::Ref<UIPanel> currentActivePanel;  ///< the topmost one

    virtual void setActiveMenuPanel(UIPanel& menuPanel);  ///< opens it over the others
    virtual void goBackToPreviousMenuPanel();             ///< closes the topmost one
    virtual void closeUIPanelLogic() { goBackToPreviousMenuPanel(); }
    virtual void closeAllOpenPanels();
    bool HasOpenPanels() const { return m_menueOrder.size() > 1; }
    bool IsOnTransmissionCooldown() const { return m_isOnTransmissionCooldown; }
    bool HasArrived() const;  ///< the topmost one is where it belongs

    template <class Panel>
    void Open(const PanelRef<Panel>& panel) {
        setActiveMenuPanel(*panel);
    }
    template <class Panel>
    bool IsOnTop(const PanelRef<Panel>& panel) const {
        return currentActivePanel && currentActivePanel == Made(panel.layout).Get();
    }
    template <class Panel>
    bool IsShown(const PanelRef<Panel>& panel) const {
        const auto made = Made(panel.layout);
        return made && made->object().IsActiveSelf();
    }

    UIPanel& Find(const std::string& layout);                    ///< made if need be
    engine::Ref<UIPanel> Made(const std::string& layout) const;  ///< none if nobody has asked for it yet

protected:
    virtual UIPanel& BottomPanel() = 0;  ///< is always open

    void Created() override;
    void Shown() override;
    void Frame() override;

    bool MayOpen(const UIPanel& panel) const;  ///< a refused one is named in the log
    void Push(UIPanel& panel);
    UIPanel& Pop();

    std::map<std::string, engine::Ref<UIPanel>> m_panels;  // by layout
    std::vector<engine::Ref<UIPanel>> m_menueOrder;        // open ones, the topmost last
    bool m_isOnTransmissionCooldown = false;

private:
    void LateFrame() override;
    void FinishMotions();
    engine::Ref<UIPanel> m_entering;       // as it is filled by the end of this frame
    std::vector<engine::Tween> m_motions;  // of the panel that came last
    int m_lastClosedIn = -1;               // of many that close in one frame only the topmost was seen

    BOOST_DESCRIBE_CLASS(PanelNavigator, (engine::Component), (), (), ())
};

template <class Panel>
Panel& PanelRef<Panel>::operator*() const {
    return dynamic_cast<Panel&>(PanelNavigator::Instance->Find(layout));
}

}  // namespace tundrel
