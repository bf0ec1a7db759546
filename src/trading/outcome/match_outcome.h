#pragma once

#include "trading/outcome/mission_reward.h"

namespace tundrel {

class TradingMatch;
enum class AdType : int;

/// How a match ended. It is written down as soon as that is known: story, counters and reward are the player's before
/// he reads about them, and whoever loses the game now loses nothing.
class MatchOutcome {
public:
    explicit MatchOutcome(const TradingMatch& match);

    /// Coins that still fly and tokens that are still tapped count until the result is shown.
    void CountLate(const TradingMatch& match);

    bool isWon = false;
    bool bringsReward = false;  ///< the story's markets pay once
    MissionReward reward;
    AdType film;                ///< that doubles it
    int buses = 0, points = 0;  ///< of the bus rush

private:
    void OfMission(const TradingMatch& match);
    void OfBusRush(const TradingMatch& match);
};

/// The market counts as won, and pays, as if the player had just won it; once. For lessons that skip the match.
void CompleteMission(int area, int mission);

}  // namespace tundrel
