#pragma once

#include <functional>
#include <vector>

#include "data/goods.h"
#include "engine/base/shared.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

class InteractivTraidingManager;
class Item;

/// One thing of a reward as it is shown. What was found on the boards during the match comes on top.
struct RewardLine {
    engine::Shared<tundrel::Item> Item;
    int extra = 0;
    bool canDouble = false;  ///< there is twice as much for watching a film
};

/// What a match brings. Made once: chance decides what some things are.
class MissionReward {
public:
    using Items = std::vector<engine::Shared<Item>>;

    MissionReward() = default;  ///< nothing
    MissionReward(const TradingSequence& mission, bool withFilm);
    /// Magic fabric for the points, and with luck something that the guests of the last bus have left.
    static MissionReward OfBusRush(int points, int wave, bool withFilm);

    // More of it: both are told all there is by now, and add what is new.
    void CountFound(const InteractivTraidingManager& found);
    void CountPoints(int points) { CountUp(goods::Fabric, m_points, points, m_withFilm); }

    void Pay();         ///< what isn't the player's yet becomes his
    void PayForFilm();  ///< the second half, once
    bool HasFilmReward() const { return !m_lockedByAds.empty(); }

    std::vector<RewardLine> lines;
    bool bringsWorker = false;  // he comes by himself, another day

    /// What the bill before a match promises: a piece for the booth is drawn once, and stays the same until it is won.
    static std::vector<RewardLine> Promised(const TradingSequence& mission);
    /// It is the player's from now on.
    static void Grant(const Items& items);

private:
    void Add(const ItemResult& reward);
    void Add(const std::function<engine::Shared<Item>()>& make, bool withFilm);
    void CountUp(const char* type, int& counted, int total, bool withFilm);  ///< all of one kind stands in one line

    Items m_unpaid, m_lockedByAds;
    bool m_withFilm = false;
    int m_points = 0, m_tickets = 0;  // counted so far
};

}  // namespace tundrel
