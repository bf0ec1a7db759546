#include "farm/room_timer.h"

namespace tundrel {

std::function<engine::Ref<RoomTimer>(const IDRef& key)> TimerDrawer::FindByIDRef;

}  // namespace tundrel
