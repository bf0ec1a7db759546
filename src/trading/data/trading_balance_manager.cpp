/*
 * Decides which side a match should lean to. The lesson in the tutorial save sets
 * CurrentDramaMode, and GetPlayerDramaBehavior turns that mode and the score into two behaviours,
 * the player's first and the rival's second. Apart from this, ApplyBalancingModifier works out
 * help from the losses since the last win and the power of both sides.
 */
#include "trading/data/trading_balance_manager.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/fallback_state.h"
#include "items/booth_table.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

namespace {

using DramaMode = TradingBalanceManager::DramaMode;

/// Who wins each guest in turn: 0 the player, 1 the rival.
const std::vector<int> FixDramaSequences[] = {
    {0, 1, 0, 0}, {0, 1, 0, 1, 0}, {1, 0, 0, 1, 0}, {1, 0, 1, 1, 0, 1, 1}, {0, 1, 0, 1, 1, 0, 0, 1, 0}};

}  // namespace

void TradingBalanceManager::SetDramaMode(const TutorialSave& save) {
    using enum DramaMode;
    CurrentDramaMode = None;
    if (!save.isRunning) return;
    switch (Lesson(save.TutorialIndex)) {
        case Lesson::Crafting:
            CurrentDramaMode = FixMission01;
            break;
        case Lesson::Building:
            CurrentDramaMode = FixMission02;
            break;
        case Lesson::Breeding:
            CurrentDramaMode = FixMission03;
            break;
        case Lesson::TradePower:
            CurrentDramaMode = save.HasReached(LessonRow::LostAtThePond) ? FixMission04Win : FixMission04Loose;
            break;
        default:
            break;
    }
}

auto TradingBalanceManager::GetPlayerDramaBehavior(int player, int rival, int required) const
    -> std::pair<EntityDramaBehavior, EntityDramaBehavior> {
    using enum EntityDramaBehavior;
    constexpr std::pair PlayerTries{TryWin, TryLoose}, RivalTries{TryLoose, TryWin};
    switch (CurrentDramaMode) {
        case DramaMode::None:
            return {Nothing, Nothing};
        case DramaMode::CatchUp:
            return player > rival ? RivalTries : PlayerTries;
        case DramaMode::Evenly:
            // With 5 required, the rival gets the help while the player has 4, and the player gets
            // it otherwise.
            return player + 1 == required ? RivalTries : PlayerTries;
        case DramaMode::PlayerWin:
            return PlayerTries;
        case DramaMode::PlayerLoose:
            return RivalTries;
        default:
            break;
    }
    // The modes from FixMission01 on must keep the order of the rows above, as their distance from
    // it is the index.
    const auto& sequence = FixDramaSequences[int(CurrentDramaMode) - int(DramaMode::FixMission01)];
    // The points add up to the guests already won, which is the index of the next one: at 1 to 1
    // the first sequence gives its third value, 0, and the player is to win. Past the end neither
    // side is steered.
    const std::size_t next = std::size_t(player + rival);
    if (next >= sequence.size()) return {Nothing, Nothing};
    return sequence[next] == 0 ? std::pair{TryWin, MustLoose} : std::pair{MustLoose, TryWin};
}

float TradingBalanceManager::ApplyBalancingModifier(const TradingSequence& mission) {
    const int losses = FallbackState::Get().LosesTillLastWon;
    if (losses <= 1 || !CheckIfBalancingIsToApply(GetPlayerPowerDifferencePercentage(mission))) return 0;
    // Counts from the second loss on: 3 losses give twice BALANCING_MODIFIER, but never more than
    // 1.
    return std::min(1.0f, float(losses - 1) * BALANCING_MODIFIER);
}

int TradingBalanceManager::LeastForHelp(const TradingSequence& mission) {
    const float rival = float(GetSumOfPowerEstimates(mission.EnemyTraidingSet));
    // The 1 on top lifts the result over the limit after the fraction is cut: a rival of 1000 and
    // a threshold of 0.25 would give 751.
    return int(rival * (1 - BALANCING_THRESHOLD_PERCENTAGE)) + 1;
}

float TradingBalanceManager::GetPlayerPowerDifferencePercentage(const TradingSequence& mission) {
    const float player = float(GetSumOfPowerEstimates(mission.PlayerTraidingSet));
    const float rival = float(GetSumOfPowerEstimates(mission.EnemyTraidingSet));
    // A player of 800 or of 1200 against 1000 gives 0.2, so stronger and weaker count alike.
    return std::abs(player / rival - 1);
}

}  // namespace tundrel
