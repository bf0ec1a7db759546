#include "core/lessons.h"

#include "core/event_bus.h"

namespace tundrel {

using Bus = KVREventManager;

void TellLesson(std::uint32_t uniqueID) {
    Bus::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = int(uniqueID)}});
}
void TellHint(std::uint32_t uniqueID) { Bus::TriggerEventWithID(EventName::NextHintStep, int(uniqueID)); }

void Tell(Trigger trigger) { TellLesson(std::uint32_t(trigger)); }
void Tell(HintStep step) { TellHint(std::uint32_t(step)); }

void BeginLesson(Lesson lesson) { Bus::TriggerEventWithID(EventName::StartTutorial, int(lesson)); }

}  // namespace tundrel
