#pragma once

#include <functional>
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

/// What a match brings. Made once: chance decides what some things are.
struct MissionReward {
    using Items = std::vector<engine::Shared<Item>>;

    MissionReward(const TradingSequence& mission, const InteractivTraidingManager& found, bool withFilm);
    /// Magic fabric for the points, and with luck something that the guests of the last bus have left.
    static MissionReward OfBusRush(int points, int wave, bool withFilm);

    Items granted, lockedByAds;
    std::vector<RewardLine> lines;
    bool bringsWorker = false;  // he comes by himself, another day

    /// What the bill before a match promises.
    static std::vector<RewardLine> Promised(const TradingSequence& mission);
    /// It is the player's from now on.
    static void Grant(const Items& items);

private:
    MissionReward() = default;
    void FilmsLast();
    void Add(const ItemResult& reward, const InteractivTraidingManager& found, bool withFilm);
    void Add(const std::function<engine::Shared<Item>()>& make, int extra, bool withFilm);
};

}  // namespace tundrel
