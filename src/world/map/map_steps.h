#pragma once

#include "core/event_bus.h"

/// What lessons and hints wait for on the maps, each with its own number.
namespace tundrel::map_steps {

struct Step {
    int lesson, hint;
};
constexpr Step MapButton{-10, -20}, Land{-13, -25}, Market{-14, -26};
/// The five places, in their order.
constexpr Step Places[] = {{-43, -33}, {-63, -34}, {-77, -50}, {-88, -57}, {-91, -58}};

inline void TellLesson(int step) {
    KVREventManager::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = step}});
}
inline void TellHint(int step) { KVREventManager::TriggerEventWithID(EventName::NextHintStep, step); }
/// Hints that lead elsewhere end.
inline void TellHintIf(bool isMeant, int step) { TellHint(isMeant ? step : 0); }

}  // namespace tundrel::map_steps
