#pragma once

#include "ui/rooms/upgrade_screen.h"

namespace tundrel {

class UI_UpgradeInfoOffice;

/// A room, or a whole group of them, on its way to the next level: what that brings, takes and costs.
class UI_UpgradeRoomPanel : public UpgradeScreen {
public:
    void init(const engine::Shared<Building>& room);

    void onUpgradeButtonClick() { UpgradeRoom(); }
    void onInstantButtonClick() { InstantUpgrade(); }
    void onImproveButtonClick();  ///< to what can be improved piece by piece
    void ClickOnNeed() { TellWhatIsNeeded(); }
    void ClickOnGotoButton();  ///< to what is in the way

    static void OpenImprovements(const engine::Shared<Building>& room);

private:
    void ShowNeed();
    void TellWhatIsNeeded() const override;

    engine::Ref<engine::Rect> m_content;
    engine::Ref<engine::Text> DescriptionText, RequieredHQLevelText, m_bestLevel;
    engine::Ref<engine::Object> m_best, m_MiddleReqBanner, InteractionModul, m_improve;
    engine::Ref<UI_UpgradeInfoOffice> m_OfficeUpgradePanel;

    BOOST_DESCRIBE_CLASS(UI_UpgradeRoomPanel, (UpgradeScreen), (), (),
                         (m_content, DescriptionText, RequieredHQLevelText, m_bestLevel, m_best, m_MiddleReqBanner,
                          InteractionModul, m_improve, m_OfficeUpgradePanel))
};

}  // namespace tundrel
