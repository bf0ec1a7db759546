#include "core/lessons.h"

#include <utility>

#include "core/event_bus.h"

namespace tundrel {

void TellLesson(std::uint32_t uniqueID) {
    Bus::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = int(uniqueID)}});
}
void TellHint(std::uint32_t uniqueID) { Bus::TriggerEventWithID(EventName::NextHintStep, int(uniqueID)); }

void Tell(Trigger trigger) { TellLesson(std::uint32_t(trigger)); }
void Tell(HintStep step) { TellHint(std::uint32_t(step)); }
void Tell(Deed deed) {
    constexpr std::pair<Trigger, HintStep> Numbers[] = {
#define DEED(name, forLessons, forHints) {Trigger::name, HintStep::name},
#include "core/lessons.inc"
    };
    const auto& [lesson, hint] = Numbers[int(deed)];
    Tell(lesson);
    Tell(hint);
}

void BeginLesson(Lesson lesson) { Bus::TriggerEventWithID(EventName::StartTutorial, int(lesson)); }

}  // namespace tundrel
