#include "quests/hints/hint.h"

#include <map>

#include "engine/ui/on_screen.h"

namespace tundrel {

HintTarget::HintTarget(const char* path) : m_find([path] { return engine::ui::FindShown(path); }) {}

static std::map<HintType, Hint::Plan>& Plans() {
    static std::map<HintType, Hint::Plan> plans;
    return plans;
}

Hint::Hint(HintType type, Plan plan) { Plans()[type] = plan; }

HintRows Hint::RowsOf(HintType type, const HintGoal& goal) {
    const auto plan = Plans().find(type);
    return plan == Plans().end() ? HintRows{} : plan->second(goal);
}

}  // namespace tundrel
