#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "ui/trading/match/ui_segmented_progress_bar_behavior.h"

namespace tundrel {

/// What a match says: the time that is left, who is ahead, and how fast the day goes by. The match drives it by events.
class UI_Trading : public UIPanel {
public:
    static constexpr int MAX_TIME_SCALE = 2;

    void UpdateClock(int time);  ///< seconds that are left
    void CustomerDecideForSideLogic(int decidedSide);
    engine::Vec3 NextPoint(int side) const;  ///< where it belongs on the score
    void updateScore();
    void ResetEndlessWave();
    void TimeScaleButtonLogic();
    void CombatLogToggleButtonLogic();
    void PremiumUseableAnimationSequence();

private:
    void Created() override;
    void Started() override;
    void Frame() override;
    void InitSettings();
    void setTimeScaleButtonIcon(int scale);
    void ShowLogSwitch();
    void ShowSides();
    static bool IsEndless();

    int m_currentTimeScale = 0;
    bool m_combatLogEnabled = false, isDramaticTimer = false;
    int playerPoints = 0, wavePoints = 0;  // guests of the bus rush, in all and of this bus
    float m_shownScore = 0;
    engine::Tween shakeTween;
    engine::Color m_calmClock;  // what the clock looks like before its last seconds

    engine::Ref<engine::Text> clockText, m_TimeScaleButtonText, m_playerScore, m_playerName, m_enemyName;
    engine::Ref<UI_SegmentedProgressBarBehavior> m_playerBar, m_enemyBar, m_playerEndlessBar;
    engine::Ref<engine::Object> m_timeScaleButton, m_PremiumUseableAnimation, StandardPanel, EndlessPanel, EnemyPanel;
    std::vector<engine::Ref<engine::Image>> m_timeScaleButtonIcons;
    engine::Ref<engine::Image> m_CombatLogImage;
    engine::Ref<engine::RawImage> m_playerFace, m_enemyFace;

    BOOST_DESCRIBE_CLASS(UI_Trading, (UIPanel), (), (),
                         (clockText, m_TimeScaleButtonText, m_playerScore, m_playerBar, m_enemyBar, m_playerEndlessBar,
                          m_timeScaleButton, m_PremiumUseableAnimation, StandardPanel, EndlessPanel, EnemyPanel,
                          m_timeScaleButtonIcons, m_CombatLogImage, m_playerFace, m_enemyFace, m_playerName,
                          m_enemyName))
};

}  // namespace tundrel
