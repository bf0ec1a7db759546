#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/button.h"
#include "ui/framework/ui_panel.h"

namespace tundrel {

class Alpaca;
class HikeButtonBehavior;
class UIAlpacaHikeButton;

/// Hikes as they were before they were drawn: a list of them, each a job of the farm's clock, and who could go.
class UI_AlpacaHikePanel : public UIPanel {
public:
    void openAlpacaSelection(int hikeIdx);
    void onAlpacaButtonClick(int idx);
    void OnStartHikeButtonClick();
    void cancelAlpacaSelection();

private:
    void Created() override;
    void Shown() override;
    void Frame() override { CheckHikingButtons(); }
    void CheckHikingButtons();
    void startHike();
    void clearSpawnedElements_AlpacaSelection();

    std::vector<engine::Ref<HikeButtonBehavior>> m_hikeButtons;
    std::vector<engine::Shared<Alpaca>> m_alpacas;  // who could go, and their rows
    std::vector<engine::Ref<UIAlpacaHikeButton>> m_buttons;
    engine::Shared<Alpaca> selectedAlpaca;
    engine::Ref<UIAlpacaHikeButton> selectedUIAlpacaAuctionButton;
    int currentSelectedHike = -1;

    engine::Ref<engine::Object> hikeButtonParent, m_selectAlpacaPanel, SelectButton_Alpaca, m_alpacaListContentParent;
    engine::Ref<engine::Button> m_startHikeButton;

    BOOST_DESCRIBE_CLASS(UI_AlpacaHikePanel, (UIPanel), (), (),
                         (hikeButtonParent, m_selectAlpacaPanel, SelectButton_Alpaca, m_alpacaListContentParent,
                          m_startHikeButton))
};

}  // namespace tundrel
