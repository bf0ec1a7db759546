#include "ui/farm/signs_away.h"

#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/room_timer.h"

namespace tundrel {

static const engine::KnownType<SignsAway> known;

void SignsAway::Hide(bool on, bool clocksToo) {
    if (const auto bubbles = PressableButtonSubmitManager::Instance) bubbles->HideBehindPaper(on);
    if (const auto timers = TimerDrawer::Instance; timers && clocksToo) timers->HideBehindPaper(on);
}

}  // namespace tundrel
