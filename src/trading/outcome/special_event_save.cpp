#include "trading/outcome/special_event_save.h"

#include "economy/progress_manager.h"
#include "trading/data/trading_loading_manager.h"

namespace tundrel {

static bool WasPromisedWorker() {
    const auto won = ProgressManager::Instance->GetHighestCompletedLevel(true);
    for (std::pair at{0, 0}; at <= won; ++at.second) {
        const auto mission = TradingLoadingManager::Mission(at.first, at.second);
        if (mission && mission->SpawnHireHuman) return true;
        if (!mission) at = {at.first + 1, -1};
    }
    return false;
}

SpecialEventSaveGame SpecialEventSaveGame::LoadOrNew() {
    constexpr const char* NobodyWroteYet = "{}";  // as a new farm begins
    const auto text = FileBasedPrefs::GetString(SaveKey);
    if (text && text != NobodyWroteYet) return FileBasedPrefs::LoadOrNew<SpecialEventSaveGame>(SaveKey);
    SpecialEventSaveGame first;
    first.SNHH = WasPromisedWorker();
    return first;
}

}  // namespace tundrel
