#pragma once

#include <map>
#include <vector>

namespace tundrel {

class TradingMatch;
struct Place;

enum class TradingCollectableType : int { Gold, Effort, Dollar };

/// A small reward that hopped out of a booth and waits to be tapped.
struct TradingCollectable {
    TradingCollectableType type{};
    int side = 0;
    bool IsAlpaca = false;
    const Place* place = nullptr;
    int number = 0;  // in the whole match
};

/// Rewards for those who watch the match: what is not tapped before the end is lost.
class InteractivTraidingManager {
public:
    explicit InteractivTraidingManager(TradingMatch& match) : m_match(match) {}

    void StartManager(bool isReplay);
    void StopManager();
    /// Of booths it takes some luck, and the type is drawn; alpacas give what they are asked for.
    void SpawnCollectedable(int side, bool isAlpaca, TradingCollectableType type);
    void CollectItem(std::size_t index);
    int GetCollectableReward(TradingCollectableType type) const;

    std::vector<TradingCollectable> spawnedCollectables;

private:
    void Add(int side, bool isAlpaca, TradingCollectableType type);
    const Place* TakeFreePosition(int side, bool isAlpaca);

    TradingMatch& m_match;
    bool isRunning = false;
    int PercentageToSpawn = 0;
    int m_count = 0;
    std::vector<TradingCollectableType> collectedableTypes;  // still to be found in this match
    std::map<TradingCollectableType, int> collectedTypes;
};

}  // namespace tundrel
