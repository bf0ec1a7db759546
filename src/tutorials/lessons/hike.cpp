#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "tutorials/acts.h"
#include "world/map/entry_checks.h"

namespace tundrel {

/// The way into the hills opens on the map, which begins the lesson whenever it is shown.
static const Tutorial hike({
    .lesson = Lesson::Hike,
    .name = "Hike",
    .number = 16,
    .afterKill = AfterKill::Drop,
    .steps =
        {
            {Later(1, Say("Dialogs/Hike/1"))},
            {Press(Place(MapPlace::Hikes)), Await(Trigger::TRIGGERHIKEBUTTON)},
            {Later(2, Say("Dialogs/Hike/2"))},
        },
    .prepare =
        [] {
            ProgressManager::Instance->SetLastTriedLevel(1, 5);
            ProgressManager::Instance->CompleteLevel();
            KVREventManager::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 1);
        },
});

}  // namespace tundrel
