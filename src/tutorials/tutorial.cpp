#include "tutorials/tutorial.h"

#include <algorithm>
#include <stdexcept>

#include "engine/app/scenes.h"

namespace tundrel {

/// Filled while the process starts, by files in any order.
static std::vector<const Tutorial*>& Known() {
    static std::vector<const Tutorial*> known;
    return known;
}

const Tutorial* Tutorial::Wanted = nullptr;

Tutorial::Tutorial(TutorialPlan plan) : TutorialPlan(std::move(plan)) {
    const engine::scenes::Known alone("lessons/" + name, [this] {
        Wanted = this;
        engine::scenes::Load("scenes/MainMenu");
    });
    auto& known = Known();
    known.insert(std::ranges::upper_bound(known, lesson, {}, [](auto* other) { return other->lesson; }), this);
}

const std::vector<const Tutorial*>& Tutorial::All() { return Known(); }

const Tutorial* Tutorial::Find(Lesson lesson) {
    const auto found = std::ranges::find(Known(), lesson, [](auto* tutorial) { return tutorial->lesson; });
    return found == Known().end() ? nullptr : *found;
}

std::pair<Lesson, int> Tutorial::Find(LessonRow row) {
    for (const auto* tutorial : Known())
        if (const auto found = std::ranges::find(tutorial->steps, row, &Row::name); found != tutorial->steps.end())
            return {tutorial->lesson, int(found - tutorial->steps.begin())};
    throw std::logic_error("No lesson has row " + std::to_string(int(row)));
}

}  // namespace tundrel
