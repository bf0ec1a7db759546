#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

class InteractivTraidingManager;
class Item;

/// One thing of a reward as it is shown. What was found on the boards during the match comes on top.
struct RewardLine {
    engine::Shared<tundrel::Item> Item;
    int extra = 0;
    bool needsFilm = false;  ///< twice as much for watching a film
};

/// What a won match brings. Made once: chance decides what some things are.
struct MissionReward {
    using Items = std::vector<engine::Shared<Item>>;

    MissionReward(const TradingSequence& mission, const InteractivTraidingManager& found, bool withFilm);

    Items granted, lockedByAds;
    std::vector<RewardLine> lines;
    bool bringsWorker = false;  // he comes by himself, another day

    /// What the bill before a match promises.
    static std::vector<RewardLine> Promised(const TradingSequence& mission);
    /// It is the player's from now on.
    static void Grant(const Items& items);

private:
    void Add(const ItemResult& reward, const InteractivTraidingManager& found, bool withFilm);
};

}  // namespace tundrel
