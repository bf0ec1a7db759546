#pragma once

#include <utility>

#include "core/tutorial_save.h"

namespace tundrel {

class TradingSequence;

/// Keeps matches exciting, and lets those of the opening story end as it tells them.
class TradingBalanceManager {
public:
    enum class DramaMode : int {
        None,
        CatchUp,
        Evenly,
        PlayerWin,
        PlayerLoose,
        FixMission01,
        FixMission02,
        FixMission03,
        FixMission04Loose,
        FixMission04Win
    };
    /// How hard a side tries to win the next guest.
    enum class EntityDramaBehavior : int { Nothing, TryWin, TryLoose, MustLoose };

    DramaMode CurrentDramaMode = DramaMode::None;

    void SetDramaMode(const TutorialSave& save);  ///< as the story wants it
    /// Of the player and of the rival, from their points and those that win the match.
    std::pair<EntityDramaBehavior, EntityDramaBehavior> GetPlayerDramaBehavior(int player, int rival,
                                                                               int required) const;

    /// The part of the rival's charm that is taken away after several lost matches against an equal.
    static float ApplyBalancingModifier(const TradingSequence& mission);
    static float GetPlayerPowerDifferencePercentage(const TradingSequence& mission);

    /// Below this power nobody is helped, however often he loses.
    static int LeastForHelp(const TradingSequence& mission);
    static bool CheckIfBalancingIsToApply(float difference) { return difference < BALANCING_THRESHOLD_PERCENTAGE; }

    static constexpr float BALANCING_THRESHOLD_PERCENTAGE = 0.1f, BALANCING_MODIFIER = 0.15f;
};

}  // namespace tundrel
