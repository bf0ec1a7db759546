#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/data/json.h"

namespace tundrel {

/// What the player may need help with, and what he was already told. Nobody keeps a copy:
///
///     if (FallbackState::Get().LosesTillLastWon > 2) ...
///     FallbackState::Change([](FallbackState& now) { now.TriggeredBetterDeco = true; });
struct FallbackState {
    static constexpr const char* SaveKey = "FBSK";
    static FallbackState Get();
    static void Change(const std::function<void(FallbackState& now)>& change);  ///< stored at once

    bool TriggeredBetterDeco = false, TriggeredBetterAlpaca = false, TriggeredBetterProduct = false,
         TriggeredLootboxCheck = false, TriggeredAlpacaColor = false;
    std::vector<int> TriggerStoryProgressionID;
    int LosesTillLastWon = 0, WinsTillLastLose = 0, BiggestLosingSeries = 0;  // of matches
    int UnlockedBiomIntro = 0;
    int CompleteMissionWithStoryFlag = -1;  // the story that waits on the farm
    int FirstBiomStartMission = 0;
    bool TriggeredBetterDecoLowPower = false, TriggeredBetterProductLowPower = false;

    bool HasRead(int story) const { return std::ranges::count(TriggerStoryProgressionID, story) > 0; }
    void WonMatch();
    void LostMatch(bool isDaily);  ///< one of the daily matches only ends a series of wins
};
BOOST_DESCRIBE_STRUCT(FallbackState, (),
                      (TriggeredBetterDeco, TriggeredBetterAlpaca, TriggeredBetterProduct, TriggeredLootboxCheck,
                       TriggeredAlpacaColor, TriggerStoryProgressionID, LosesTillLastWon, WinsTillLastLose,
                       BiggestLosingSeries, UnlockedBiomIntro, CompleteMissionWithStoryFlag, FirstBiomStartMission,
                       TriggeredBetterDecoLowPower, TriggeredBetterProductLowPower))

}  // namespace tundrel
