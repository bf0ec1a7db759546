#include "farm/bubbles/pressable_button_submit_manager.h"

#include <algorithm>

namespace tundrel {

engine::Ref<PressableButtonSubmitManager> PressableButtonSubmitManager::Instance;

static void TakeAway(std::vector<engine::Ref<PressButtonUI>>& bubbles, auto fits) {
    const auto found = std::ranges::find_if(bubbles, [&](auto& bubble) { return bubble && fits(*bubble); });
    if (found == bubbles.end()) return;
    (*found)->object().Destroy();
    bubbles.erase(found);
}

void PressableButtonSubmitManager::RemoveDynamicSubmitButton(UniqueId id) {
    TakeAway(pressButtonUIs, [id](auto& bubble) { return bubble.DynamicID == id; });
}

void PressableButtonSubmitManager::RemoveRoomSubmitButton(GridId grid, RoomId room) {
    TakeAway(pressButtonUIs, [&](auto& bubble) { return bubble.GridID == grid && bubble.RoomID == room; });
}

}  // namespace tundrel
