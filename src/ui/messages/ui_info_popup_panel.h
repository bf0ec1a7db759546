#pragma once

#include <string>

#include "engine/ui/rect.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

class EventArgs;

/// A small paper that explains what was tapped, and points at it.
class UI_InfoPopupPanel : public UIPanel {
public:
    /// The side of the target on which it is shown.
    enum class AnchorDirection : int { TopAnchored, BottomAnchored, LeftAnchored, RightAnchored };

    void Init(const EventArgs& args);
    void PressedButton();  ///< to where there is more of it

private:
    void Hidden() override;
    void ClearSurroundings();
    void ShowResource(const std::string& resource);
    void PointAt(const engine::Rect& target, AnchorDirection side);

    bool m_leadsToMission = false;
    std::vector<engine::Ref<engine::Object>> m_cleared;

    engine::Ref<engine::Rect> m_paper, m_tip, m_safeAreaRect;
    engine::Ref<engine::Text> m_TitleText, m_DescriptionText, m_ResourceProductionPerHour, m_ResourceCapacity,
        m_buttonText;
    engine::Ref<engine::Object> m_farmOverviewListPanel, m_farmInfoPopup, m_ResourceInfoPopUpPanel, m_buttonToInfo;
    BOOST_DESCRIBE_CLASS(UI_InfoPopupPanel, (UIPanel), (), (),
                         (m_paper, m_tip, m_safeAreaRect, m_TitleText, m_DescriptionText, m_ResourceProductionPerHour,
                          m_ResourceCapacity, m_buttonText, m_farmOverviewListPanel, m_farmInfoPopup,
                          m_ResourceInfoPopUpPanel, m_buttonToInfo))
};

}  // namespace tundrel
