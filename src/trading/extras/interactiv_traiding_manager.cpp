/*
 * Lets tokens appear beside the booths during a match and counts those that are collected.
 * StartManager fills a stock of types, SpawnCollectedable draws from it by chance, and Add puts a
 * token on a free place; tokens of alpacas bypass both chance and stock. Nothing spawns before
 * StartManager or after StopManager.
 */
#include "trading/extras/interactiv_traiding_manager.h"

#include <algorithm>

#include "core/lessons.h"
#include "core/tutorial_save.h"
#include "trading/match/trading_match.h"

namespace tundrel {

namespace {
constexpr int percentageInit = 40, percentageAdd = 30;
constexpr std::size_t maxCollectables = 4;
}  // namespace

void InteractivTraidingManager::StartManager(bool isReplay) {
    if (AreLessonsGiven() && !HasLearned(Lesson::Decoration)) return;
    isRunning = true;
    PercentageToSpawn = percentageInit;

    // A match for 3 guests has 2 tokens in stock; a number outside 1 to 5 gives 5.
    constexpr int Found[] = {1, 1, 2, 3, 4};  // in matches for 1 to 5 guests
    const int required = m_match.tradingSequence->RequiredCustomer;
    const std::size_t size = required >= 1 && required <= 5 ? std::size_t(Found[required - 1]) : 5;
    // In a replay two tokens are Effort and Gold fills up the rest. The larger size is taken so
    // that a match for 1 guest keeps both.
    if (isReplay) collectedableTypes.assign(2, TradingCollectableType::Effort);
    collectedableTypes.resize(std::max(size, collectedableTypes.size()), TradingCollectableType::Gold);
}

void InteractivTraidingManager::StopManager() {
    // The counts of collected tokens stay, so the reward can still be asked for after the match.
    isRunning = false;
    spawnedCollectables.clear();
}

void InteractivTraidingManager::SpawnCollectedable(int side, bool isAlpaca, TradingCollectableType type) {
    if (!isRunning) return;
    if (isAlpaca) return Add(side, true, type);
    // Each miss raises the limit from 40 to 70, 100 and 130. The draw goes up to 100 inclusive, so
    // the fourth try at the latest succeeds.
    if (m_match.luck.RangeInclusive(0, 100) >= PercentageToSpawn) {
        PercentageToSpawn += percentageAdd;
        return;
    }
    PercentageToSpawn = percentageInit;
    if (collectedableTypes.empty() || spawnedCollectables.size() >= maxCollectables) return;
    const auto drawn = collectedableTypes.begin() + m_match.luck.Range(0, int(collectedableTypes.size()));
    const auto before = spawnedCollectables.size();
    Add(side, false, *drawn);
    // Add may find no free place; the type then stays in stock for a later try.
    if (spawnedCollectables.size() > before) collectedableTypes.erase(drawn);
}

void InteractivTraidingManager::Add(int side, bool isAlpaca, TradingCollectableType type) {
    if (spawnedCollectables.size() >= maxCollectables) return;
    const Place* place = TakeFreePosition(side, isAlpaca);
    if (!place) return;
    spawnedCollectables.push_back({type, side, isAlpaca, place, ++m_count});
    if (isAlpaca && type == TradingCollectableType::Dollar) m_match.PlaySound(SoundType::BR_Bubble_Points);
}

const Place* InteractivTraidingManager::TakeFreePosition(int side, bool isAlpaca) {
    const auto& own = m_match.places.sides[side];
    std::vector<const Place*> free;
    // A place is taken if a token points to that very object, so the lists of places must not be
    // rebuilt while tokens are out.
    for (const Place& place : isAlpaca ? own.Alpacas : own.Collectables)
        if (std::ranges::find(spawnedCollectables, &place, &TradingCollectable::place) == spawnedCollectables.end())
            free.push_back(&place);
    return free.empty() ? nullptr : free[std::size_t(m_match.luck.Range(0, int(free.size())))];
}

void InteractivTraidingManager::CollectItem(std::size_t index) {
    const TradingCollectable token = spawnedCollectables.at(index);
    ++collectedTypes[token.type];
    m_match.PlaySound(token.type == TradingCollectableType::Gold ? SoundType::ItemCollect_Gold
                                                                 : SoundType::ItemCollect_Generic);
    m_match.ShowEffect("FX_Collectable", token.place->position, 2);
    spawnedCollectables.erase(spawnedCollectables.begin() + std::ptrdiff_t(index));
}

int InteractivTraidingManager::GetCollectableReward(TradingCollectableType type) const {
    // A type that was never collected has no entry and counts as 0.
    const auto found = collectedTypes.find(type);
    return found == collectedTypes.end() ? 0 : found->second;
}

}  // namespace tundrel
