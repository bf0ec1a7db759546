/*
 * Shows a finished match: title and score, both teams, the rewards and the figures in the light.
 * Much of the work lies in its parts: a RewardRow builds and counts the reward cells, a TeamColumn
 * builds the portraits of one side. The panel holds references to them and to the scene objects it
 * switches.
 */
#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "scenes/curtain.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/moment.h"
#include "ui/trading/reward_row.h"
#include "ui/trading/team_column.h"

namespace tundrel {

/// How a match ended, and what it brings. All of that is written down before (MatchOutcome): the panel only shows it.
class UI_TradingResultPanel : public UIPanel {
public:
    void initResultUI();  ///< once, however often it is called
    void OnExitButtonClick();
    void ClaimLockedRewardByAds();

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;

    void ChangeScene();
    void ShowMission();
    void ShowBusRush();
    engine::Routine DriveBus();
    engine::Routine CountScore();

    void ShowTitle(bool isWon);
    void ShowFacts();
    void ShowSide(engine::Button& face, TeamColumn& others, BoothTable team);
    void SayWhy();
    void UpdateButtons();
    void FillTheStage();
    void setConfirmButtonActive();
    void ShowHeroes();
    static void cleanUpTradingScene();

    // Not in the described list below, so reflection doesn't see this state; a new panel object
    // starts from these values.
    bool m_isFilled = false, lockInput = true, m_isLedHome = false;
    float m_musicFade = 0;
    BoothTable m_heroes;  // who stands in the light

    engine::Ref<RewardRow> reward_pickMaterial, m_rushRewards;
    // Whether workers or alpacas come first depends on the column's own m_isRival, not on which of
    // these two fields holds it.
    engine::Ref<TeamColumn> m_playerTeam, m_enemyTeam;
    engine::Ref<engine::Button> m_playerFace, m_enemyFace;  // of the first alpaca
    engine::Ref<engine::Object> m_letters, m_letter, m_reason, m_why, m_rewards, m_confirmButton, AdUnlockRewardButton;
    engine::Ref<engine::Text> m_confirmButtonText, m_ScoreText, m_BonusText, busNumberText, busNumberTextOnBus;
    engine::Ref<engine::Object> m_rewardBusImage, m_busStart, m_busTarget;
    std::vector<engine::Ref<engine::Object>> WinFx, m_failure, m_scenes, m_standardPanel, m_endlessPanel;
    engine::Ref<Curtain> m_curtain;
    // ShowFigures needs this order in a list it gets: index 0 an alpaca stage, index 1 a human
    // one. A shorter list or another type throws.
    std::vector<engine::Ref<CharacterStage>> m_playerFigures, m_winners, m_losers;  // an alpaca and a worker each

    // A reference added or renamed above must be changed here too: a name left out stays unknown
    // to reflection, a stale one does not compile.
    BOOST_DESCRIBE_CLASS(UI_TradingResultPanel, (UIPanel), (), (),
                         (reward_pickMaterial, m_rushRewards, m_playerTeam, m_enemyTeam, m_playerFace, m_enemyFace,
                          m_letters, m_letter, m_reason, m_why, m_rewards, m_confirmButton, AdUnlockRewardButton,
                          m_confirmButtonText, m_ScoreText, m_BonusText, busNumberText, busNumberTextOnBus,
                          m_rewardBusImage, m_busStart, m_busTarget, WinFx, m_failure, m_scenes, m_standardPanel,
                          m_endlessPanel, m_curtain, m_playerFigures, m_winners, m_losers))
};

}  // namespace tundrel
