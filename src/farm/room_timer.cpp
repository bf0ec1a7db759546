#include "farm/room_timer.h"

#include <algorithm>

#include "items/kinds/character.h"

namespace tundrel {

engine::Ref<TimerDrawer> TimerDrawer::Instance;

engine::Ref<RoomTimer> TimerDrawer::GetDrawerByIDRef(const IDRef& key) const {
    const auto found = std::ranges::find_if(
        RoomtimerCombis, [&](auto& timer) { return timer.RoomID == key.RID && timer.GridID == key.GID; });
    return found == RoomtimerCombis.end() ? nullptr : found->SpawnedTimer;
}

}  // namespace tundrel
