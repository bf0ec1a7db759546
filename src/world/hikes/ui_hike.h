#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "world/hikes/hike_alpaca_selection.h"

namespace tundrel {

class Alpaca;
class AlpacaUIRendererBehavior;

/// One of the hikes at the upper edge: how long still, what waits there, or a lock.
class UI_HikeNavButton : public engine::Component {
public:
    void InitNavButton(int hikeIndex);
    bool CheckClick() const;  ///< the story has come far enough for it
    void UpdateIndicator();
    void UpdateTimer();
    void ShowAsChosen(bool on);

private:
    void Frame() override;

    int m_hikeIndex = 0;
    float updateTimer = 0;
    engine::Ref<engine::Object> m_indicator, LockedPanel;
    engine::Ref<engine::Text> m_count, BottomText;
    engine::Ref<engine::Image> m_paper, m_face, m_icon;

    BOOST_DESCRIBE_CLASS(UI_HikeNavButton, (engine::Component), (), (),
                         (m_indicator, LockedPanel, m_count, BottomText, m_paper, m_face, m_icon))
};

/// Somebody at the fence who could go.
class UIAlpacaHikeButton : public engine::Component {
public:
    void SetupButton(const engine::Shared<Alpaca>& alpaca, std::function<void()> ButtonAction);
    void SelectButton();
    void DeselectButton();

private:
    void Frame() override;
    bool IsOnScreen() const;

    engine::Shared<Alpaca> m_alpaca;
    bool m_isSeen = false;  // only those in sight are drawn
    engine::Ref<engine::Text> m_name;
    engine::Ref<engine::Image> m_ButtonPanel;
    engine::Ref<engine::Object> m_plate;
    engine::Ref<AlpacaUIRendererBehavior> m_figure;
    engine::Ref<engine::Button> m_button;

    BOOST_DESCRIBE_CLASS(UIAlpacaHikeButton, (engine::Component), (), (),
                         (m_name, m_ButtonPanel, m_plate, m_figure, m_button))
};

/// Lies over the hikes: which of them one sees, and who goes.
class UI_Hike : public HikeAlpacaSelection {
public:
    void OnCloseButtonClick();  ///< out of the choice, or back to the world map
    void OnHikeButtonClick(int hikeIdx);
    void openAlpacaSelection();
    void OnStartHikeButtonClick();
    void cancelAlpacaSelection();

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void Hidden() override;
    void initHikeUI();
    void onAlpacaButtonClick(int idx) override;
    void SetOff();

    int m_shownHike = -1;
    std::optional<engine::Vec3> m_stageHome;  // while somebody walks out of it

    std::vector<engine::Ref<UI_HikeNavButton>> uI_HikeNavButtons;
    engine::Ref<engine::Object> ScrollView, NoAlapacasAvailablePanel, m_emptyFence, m_nobodyYet;
    engine::Ref<engine::Text> m_gateText, m_time;
    engine::Ref<AlpacaUIRendererBehavior> m_stage;
    std::vector<engine::Ref<engine::Image>> m_meadow;

    BOOST_DESCRIBE_CLASS(UI_Hike, (HikeAlpacaSelection), (), (),
                         (uI_HikeNavButtons, ScrollView, NoAlapacasAvailablePanel, m_emptyFence, m_nobodyYet,
                          m_gateText, m_time, m_stage, m_meadow))
};

}  // namespace tundrel
