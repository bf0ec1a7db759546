#include "quests/fallback_state.h"

#include <algorithm>

namespace tundrel {

void FallbackState::WonMatch() {
    BiggestLosingSeries = std::max(BiggestLosingSeries, LosesTillLastWon);
    LosesTillLastWon = 0;
    ++WinsTillLastLose;
    TriggeredBetterDeco = TriggeredBetterAlpaca = TriggeredBetterProduct = TriggeredLootboxCheck = false;
}

void FallbackState::LostMatch(bool isDaily) {
    WinsTillLastLose = 0;
    if (!isDaily) BiggestLosingSeries = std::max(BiggestLosingSeries, ++LosesTillLastWon);
}

}  // namespace tundrel
