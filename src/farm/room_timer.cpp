#include "farm/room_timer.h"

#include <algorithm>

#include "engine/scene/object.h"
#include "items/kinds/character.h"

namespace tundrel {

engine::Ref<TimerDrawer> TimerDrawer::Instance;

engine::Ref<RoomTimer> TimerDrawer::GetDrawerByIDRef(const IDRef& key) const {
    const auto found = std::ranges::find_if(
        RoomtimerCombis, [&](auto& timer) { return timer.RoomID == key.RID && timer.GridID == key.GID; });
    return found == RoomtimerCombis.end() ? nullptr : found->SpawnedTimer;
}

void TimerDrawer::RemoveRoomTimer(GridId grid, RoomId room) {
    std::erase_if(RoomtimerCombis, [&](auto& timer) {
        if (timer.GridID != grid || timer.RoomID != room) return false;
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().Destroy();
        return true;
    });
}

void TimerDrawer::ResetTimer() {
    for (const auto& timer : RoomtimerCombis)
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().Destroy();
    for (const auto& timer : timerCombis)
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().Destroy();
    RoomtimerCombis.clear();
    timerCombis.clear();
}

void TimerDrawer::Show(bool on) {
    for (const auto& timer : RoomtimerCombis)
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().SetActive(on);
    for (const auto& timer : timerCombis)
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().SetActive(on);
}

}  // namespace tundrel
