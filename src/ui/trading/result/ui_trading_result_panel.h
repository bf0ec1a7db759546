#pragma once

#include <optional>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/framework/ui_panel.h"
#include "ui/trading/result/mission_reward.h"
#include "ui/trading/reward_row.h"
#include "ui/trading/team_column.h"

namespace tundrel {

/// How a match ended, and what it brings. All of it is the player's before he sees it: the panel only shows it.
class UI_TradingResultPanel : public UIPanel {
public:
    void initResultUI();  ///< counts once, however often it is called
    void OnExitButtonClick();
    void ClaimLockedRewardByAds();

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;

    void Record(bool isWon);
    void CompleteMission();
    static void CompleteReplayMission();
    void TrackDataForEnd(bool isWon) const;
    void ShowTitle(bool isWon);
    void ShowReason();
    void UpdateButtons();
    void setConfirmButtonActive();
    static void cleanUpTradingScene();

    bool m_isFilled = false, lockInput = true;
    float m_musicFade = 0;
    MissionReward::Items lockedByAds;

    engine::Ref<RewardRow> reward_pickMaterial;
    engine::Ref<TeamColumn> m_playerTeam, m_enemyTeam;
    engine::Ref<engine::Object> WinFx, m_failure, m_letters, m_letter, m_reason, m_rewards, m_confirmButton,
        AdUnlockRewardButton;
    engine::Ref<engine::Text> m_confirmButtonText;

    BOOST_DESCRIBE_CLASS(UI_TradingResultPanel, (UIPanel), (), (),
                         (reward_pickMaterial, m_playerTeam, m_enemyTeam, WinFx, m_failure, m_letters, m_letter,
                          m_reason, m_rewards, m_confirmButton, AdUnlockRewardButton, m_confirmButtonText))
};

}  // namespace tundrel
