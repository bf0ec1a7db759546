#pragma once

#include <string>
#include <vector>

#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/framework/ui_panel.h"

namespace tundrel {

/// What the player has just got, one thing after the other; from a chest, it shakes before it gives them up. A tap
/// shows all at once. He owns them already: this only shows them, and may offer the same once more for a film.
class UI_OpenRewardPanel : public UIPanel {
public:
    using Rewards = std::vector<engine::Shared<Item>>;
    void init(const Rewards& rewards, const std::string& box, bool AdExtended, bool preventScreenCancelOnBG);

    void ClaimLockedRewardByAds();
    void Finish();  ///< shows the rest, or lets all of it fly into the bag and closes

private:
    void Hidden() override;
    void Frame() override;
    engine::Routine Reveal(bool isBox);
    engine::Routine ShakeBox();
    engine::Routine FlyHome();
    void ShowReward(UI_PickButton& cell);

    int m_showing = 0;         // counts them: a film may end long after its rewards
    bool m_isHurried = false;  // the player has tapped
    bool m_isRevealed = false, m_flies = false;
    Rewards lockedByAds;

    engine::Ref<UI_InventoryContainer> reward_pickMaterial;
    engine::Ref<engine::Text> m_RewardText;
    engine::Ref<engine::Object> m_chest, m_closed, m_opened, m_burst, m_rain, m_doubleRewardButton, m_CloseButton,
        m_bag;

    BOOST_DESCRIBE_CLASS(UI_OpenRewardPanel, (UIPanel), (), (),
                         (reward_pickMaterial, m_RewardText, m_chest, m_closed, m_opened, m_burst, m_rain,
                          m_doubleRewardButton, m_CloseButton, m_bag))
};

}  // namespace tundrel
