#pragma once

#include <vector>

#include "world/hikes/hike_alpaca_selection.h"

namespace tundrel {

class HikeButtonBehavior;

/// Hikes as a list, each a job of the farm's clock, and who could go.
class UI_AlpacaHikePanel : public HikeAlpacaSelection {
public:
    void openAlpacaSelection(int hikeIdx);
    void OnStartHikeButtonClick();
    void cancelAlpacaSelection();

private:
    void Created() override;
    void Shown() override;
    void Frame() override { CheckHikingButtons(); }
    void CheckHikingButtons();
    void startHike();

    std::vector<engine::Ref<HikeButtonBehavior>> m_hikeButtons;
    int currentSelectedHike = -1;
    engine::Ref<engine::Object> hikeButtonParent;

    BOOST_DESCRIBE_CLASS(UI_AlpacaHikePanel, (HikeAlpacaSelection), (), (), (hikeButtonParent))
};

}  // namespace tundrel
