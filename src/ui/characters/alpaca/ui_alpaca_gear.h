#pragma once

#include "engine/ui/controls.h"
#include "ui/characters/widgets/stat_display_element.h"
#include "ui/characters/widgets/ui_pick_button.h"
#include "ui/framework/ui_panel.h"

namespace tundrel {

class AlpacaAccessoirieItem;
class EventArgs;

/// Magic fabric makes an outfit stronger: three pieces are a new level, and its stats count up one after the other.
class UI_AlpacaGear : public UIPanel {
public:
    void InitUI(const EventArgs& args);
    void InfuseItem();
    void onCloseClick();
    void OnInfoButtonClick();  ///< what magic fabric is, and where there is more

private:
    void ShowStep(bool glides);
    engine::Routine LevelUp(std::vector<CombatStat> before, std::vector<CombatStat> gains);
    int MaxLevel() const;
    int Cost() const;

    engine::Shared<AlpacaAccessoirieItem> m_alpacaAccessoirieItemData;
    bool wasInEquiped = false;  // it was opened from the comparison

    engine::Ref<engine::Text> nameText, powerLevelText, m_costText;
    engine::Ref<UI_PickButton> uI_PickButton;
    engine::Ref<engine::ProgressBar> progressBar;
    engine::Ref<StatList> m_stats;
    engine::Ref<engine::Button> InfusingButton;
    engine::Ref<engine::Object> MaxButton, UpgradeFx;
    engine::Ref<engine::Rect> m_ownFabric;

    BOOST_DESCRIBE_CLASS(UI_AlpacaGear, (UIPanel), (), (),
                         (nameText, powerLevelText, m_costText, uI_PickButton, progressBar, m_stats, InfusingButton,
                          MaxButton, UpgradeFx, m_ownFabric))
};

}  // namespace tundrel
