#include "ui/trading/match/ui_trading.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "items/kinds/alpaca.h"
#include "online/farm_name.h"
#include "scenes/play_sound.h"
#include "trading/trading.h"
#include "trading/trading_tutorial_manager.h"
#include "ui/trading/team_portrait.h"

namespace tundrel {

using namespace engine;

// After the match, which knows by then what it will be.
static const auto known = KnownType<UI_Trading>({.order = 10})
                              .Call<&UI_Trading::TimeScaleButtonLogic>()
                              .Call<&UI_Trading::CombatLogToggleButtonLogic>();

bool UI_Trading::IsEndless() { return GameDataManager::Instance->TradingType == TradingType::Endless; }

void UI_Trading::Created() {
    Bus::StartIDListening(EventName::Trading_CustomerDecideForSide, this, &UI_Trading::CustomerDecideForSideLogic);
    Bus::StartIDListening(EventName::TradingTimeTick, this, &UI_Trading::UpdateClock);
    Bus::StartListening(EventName::TriggerPremiumUseable, this, &UI_Trading::PremiumUseableAnimationSequence);
    Bus::StartListening(EventName::Trading_UpdateScore, this, &UI_Trading::updateScore);
    Bus::StartListening(EventName::ResetBusWaveUI, this, &UI_Trading::ResetEndlessWave);
}

void UI_Trading::Started() {
    const bool endless = IsEndless();
    EndlessPanel->SetActive(endless);
    StandardPanel->SetActive(!endless);
    EnemyPanel->SetActive(!endless);
    m_timeScaleButton->SetActive(!endless);
    InitSettings();
    const auto match = Trading::Instance;
    UpdateClock(endless && match ? match->endlessModeSetup.StartTime : TradingSequence::Time);
    if (!match || !match->tradingSequence) return;
    if (endless) return ResetEndlessWave();
    m_playerBar->initBar(match->tradingSequence->RequiredCustomer);
    m_enemyBar->initBar(match->tradingSequence->RequiredCustomer);
    ShowSides();
}

/// The first alpaca of each side looks out of its medal; the rival's gives him his name.
void UI_Trading::ShowSides() {
    const auto match = Trading::Instance;
    m_playerName->SetText(FarmNameOnSigns());
    if (!match->PlayerBooth.alpacas.empty()) ShowPortrait(*m_playerFace, match->PlayerBooth.alpacas[0]);
    if (match->EnemyBooth.alpacas.empty()) return;
    m_enemyName->SetText(match->EnemyBooth.alpacas[0]->Name);
    ShowPortrait(*m_enemyFace, match->EnemyBooth.alpacas[0]);
}

// --- Time

void UI_Trading::UpdateClock(int time) {
    constexpr int Dramatic = 9, CalmAgain = 11;
    const Color red = Color::Hex(0xC94B3B);
    char left[16];
    std::snprintf(left, sizeof left, "%02d:%02d", time / 60, time % 60);
    clockText->SetText(left);
    if (!IsEndless()) return;
    if (isDramaticTimer) PlaySound(SoundType::BR_Timer_Sound);
    if (time <= Dramatic && !isDramaticTimer) {
        isDramaticTimer = true;
        m_calmClock = clockText->GetColor();
        clockText->SetColor(red);
        shakeTween = Tween::Shake(clockText->object(), {2, 2, 0}, 10, {.fades = false}).Loop();
    } else if (isDramaticTimer && time >= CalmAgain) {
        isDramaticTimer = false;
        shakeTween.Complete();
        shakeTween = {};
        clockText->SetColor(m_calmClock);
    }
}

void UI_Trading::TimeScaleButtonLogic() {
    const int step = m_currentTimeScale >= MAX_TIME_SCALE ? 0 : m_currentTimeScale + 1;
    setTimeScaleButtonIcon(step);
    Bus::TriggerEventWithID(EventName::SetSimulationSpeed, step);
    auto options = GameDataManager::Instance->OptionsSetting();
    options.CombatSpeed = step;
    GameDataManager::Instance->setOptions(options);
}

void UI_Trading::setTimeScaleButtonIcon(int scale) {
    constexpr const char* Labels[] = {"x1", "x2", "x4"};
    if (scale < 0 || scale > MAX_TIME_SCALE) return;
    m_currentTimeScale = scale;
    m_TimeScaleButtonText->SetText(Labels[scale]);
    for (std::size_t i = 0; i < m_timeScaleButtonIcons.size(); ++i)
        m_timeScaleButtonIcons[i]->SetSprite(int(i) <= scale ? "sign-speed-on" : "sign-speed-off");
}

// --- Who is ahead

void UI_Trading::CustomerDecideForSideLogic(int decidedSide) {
    if (!IsEndless()) {
        constexpr float Up = 12;
        (decidedSide == 0 ? m_playerBar : m_enemyBar)->AddValue(1);
        feel::Hop(*(decidedSide == 0 ? m_playerFace : m_enemyFace)->object().Parent(), Up).RealTime();
        const int ahead = m_playerBar->Value() - m_enemyBar->Value();
        m_playerBar->ShowLead((ahead > 0) - (ahead < 0));
        m_enemyBar->ShowLead((ahead < 0) - (ahead > 0));
        return;
    }
    ++playerPoints;
    ++wavePoints;
    m_playerEndlessBar->AddValue(1);
}

Vec3 UI_Trading::NextPoint(int side) const {
    return (IsEndless() ? m_playerEndlessBar : side == 0 ? m_playerBar : m_enemyBar)->GetCurrentSegmentTransform();
}

/// The counter runs after the points.
void UI_Trading::updateScore() {
    constexpr float PerSecond = 4;
    const auto match = Trading::Instance;
    if (!match) return;
    const float points = float(match->GetEndlessPointValue()), missing = points - m_shownScore;
    m_shownScore += missing * std::min(1.0f, clock::UnscaledDelta() * PerSecond);
    if (std::abs(missing) < 1) m_shownScore = points;
    m_playerScore->SetText(BaseRessourcesManager::RessourceFormating(int(m_shownScore)));
}

void UI_Trading::ResetEndlessWave() {
    wavePoints = 0;
    if (Trading::Instance) m_playerEndlessBar->initBar(Trading::Instance->GetBusHumanAmount());
}

void UI_Trading::Frame() {
    if (IsEndless()) updateScore();
    // Whoever waits for his first guest must not run past him
    const bool isFirstMatch =
        Trading::Instance && Trading::Instance->triggerTutorial == TradingTutorialManager::FirstMatch;
    m_timeScaleButton->Get<Button>()->SetInteractable(!isFirstMatch && !IsLearning(Lesson::FirstMatch));
}

// --- Settings

void UI_Trading::InitSettings() {
    const auto& options = GameDataManager::Instance->OptionsSetting();
    m_combatLogEnabled = options.ViewCombat;
    ShowLogSwitch();
    const int speed = options.CombatSpeed;
    setTimeScaleButtonIcon(speed < 0 || speed > MAX_TIME_SCALE ? 0 : speed);
}

void UI_Trading::ShowLogSwitch() {
    m_CombatLogImage->SetSprite(m_combatLogEnabled ? "sign-numbers" : "sign-numbers-off");
}

void UI_Trading::CombatLogToggleButtonLogic() {
    m_combatLogEnabled = !m_combatLogEnabled;
    ShowLogSwitch();
    Bus::TriggerEvent(EventName::ToggleCombatLog);
    auto options = GameDataManager::Instance->OptionsSetting();
    options.ViewCombat = m_combatLogEnabled;
    GameDataManager::Instance->setOptions(options);
}

/// Called when the golden megaphone sounds, and again when it has ended.
void UI_Trading::PremiumUseableAnimationSequence() {
    m_PremiumUseableAnimation->SetActive(!m_PremiumUseableAnimation->IsActiveSelf());
}

}  // namespace tundrel
