#pragma once

#include <memory>

#include "trading/match/trading_match.h"

namespace tundrel {

/// Where a mission stands on the long way, counted from 0, and who usually arrives there.
struct Traveller {
    int area = 0, mission = 0;

    std::shared_ptr<TradingSequence> Mission() const;
    int Number() const;  ///< in the whole game, from 1
    int Office() const;  ///< the level of his headquarters
    uint Level() const;  ///< of the best things that he can have, as the rival there has them

    /// Things as the farm makes them by then, each rolled anew.
    TradingSet Team() const;
};

/// How a match went, as somebody saw it who played at normal speed.
struct MatchStory {
    bool isWon = false;
    float seconds = 0;       ///< from the opening of the market
    int leadChanges = 0;     ///< how often somebody else was ahead than before
    int taps = 0;            ///< coins that could be caught, and tools that were used
    float longestPause = 0;  ///< seconds in which nothing could be tapped with effect
};

/// Plays a match without a picture. A good hand uses its tools when the game invites it to.
MatchStory Play(std::shared_ptr<TradingSequence> mission, std::uint64_t seed, bool hasGoodHand);
MatchStory Play(const Traveller& traveller, std::uint64_t seed, bool hasGoodHand, float strength = 1);

}  // namespace tundrel
