#include "core/fallback_state.h"

#include "core/file_based_prefs.h"

namespace tundrel {

FallbackState FallbackState::Get() { return FileBasedPrefs::LoadOrNew<FallbackState>(SaveKey); }

void FallbackState::Change(const std::function<void(FallbackState& now)>& change) {
    FallbackState now = Get();
    change(now);
    FileBasedPrefs::Store(SaveKey, now, true);
}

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
