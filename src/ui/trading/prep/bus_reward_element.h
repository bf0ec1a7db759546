#pragma once

#include "data/feature_tables.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/characters/widgets/ui_pick_button.h"

namespace tundrel {

class UI_EndlessMode;

/// What so many buses in one week bring.
class BusRewardElement : public engine::Component {
public:
    void InitElement(const WeeklyRewardInfoData& info, bool completed, bool claimed, int id, UI_EndlessMode& panel);
    void ClaimReward();
    engine::Shared<Item> Take();           ///< to show; none while it isn't reached, or a second time
    void ShowRoad(int before, int buses);  ///< from the stop before: how far the buses of this week have come

    /// Of magic fabric: 1 is for a wave below the player's level, 3 for one above.
    static int GetDustRewardByProgress(int progressType);

private:
    engine::Shared<Item> Reward() const;  ///< to look at

    WeeklyRewardInfoData m_InfoData;
    int m_selectedID = 0;
    bool m_completed = false, m_claimed = false;
    engine::Ref<UI_EndlessMode> m_EndlessMode;

    engine::Ref<engine::Object> ClaimButton, BusObject, m_claimedCheckmark;
    engine::Ref<tundrel::UI_PickButton> UI_PickButton;
    engine::Ref<engine::Text> WaveText;
    engine::Ref<engine::Image> imageToColor;
    engine::Ref<engine::ProgressBar> m_road;
    engine::Ref<engine::Rect> m_bus;
    engine::Color NORMAL_COLOR, NOTREACHED_COLOR;

    BOOST_DESCRIBE_CLASS(BusRewardElement, (engine::Component), (), (),
                         (ClaimButton, BusObject, m_claimedCheckmark, UI_PickButton, WaveText, imageToColor, m_road,
                          m_bus, NORMAL_COLOR, NOTREACHED_COLOR))
};

}  // namespace tundrel
