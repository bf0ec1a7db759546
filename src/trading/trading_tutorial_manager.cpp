#include "trading/trading_tutorial_manager.h"

#include <algorithm>
#include <array>

#include "economy/progress_manager.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<TradingTutorialManager> known;

void TradingTutorialManager::Created() { Instance = this; }

/// Whoever has used one needs no lesson.
static bool IsNew(const std::vector<TradingUseableElement>& tricks, const char* name, const char* timesUsed,
                  Lesson lesson) {
    return std::ranges::count(tricks, name, &TradingUseableElement::Name) > 0 && !HasLearned(lesson) &&
           ProgressManager::Instance->GetRawValue(timesUsed).currentValue() == 0;
}

TradingTutorialManager::Place TradingTutorialManager::ChooseFor(TradingType type,
                                                                const std::vector<TradingUseableElement>& tricks) {
    if (type == TradingType::Endless) return HasLearned(Lesson::BusRush) ? None : BusRush;
    if (type != TradingType::Mission) return None;
    const auto tried = ProgressManager::Instance->GetLastTriedLevel();  // counted from 0
    const std::pair mission(tried.first + 1, tried.second + 1);
    if (mission >= PremiumUseableTriggerMission && !HasLearned(Lesson::PremiumUseable)) return Megaphone;
    if (mission == FirstCombatTriggerMission && !HasLearned(Lesson::FirstMatch)) return FirstMatch;
    if (mission == ReynholmTradePowerTriggerMission && !HasLearned(Lesson::DuckPond)) return DuckPond;
    if (IsNew(tricks, "Megaphone", "UMPH", Lesson::FirstMegaphone)) return FirstMegaphone;
    if (IsNew(tricks, "Treats", "UTRE", Lesson::FirstTreats)) return FirstTreats;
    return None;
}

void TradingTutorialManager::TriggerTradingTutorial(int tutorialIndex) {
    constexpr std::array Lessons{Lesson::FirstMatch, Lesson::PremiumUseable, Lesson::BusRush,
                                 Lesson::DuckPond,   Lesson::FirstMegaphone, Lesson::FirstTreats};
    if (m_hasTaught || tutorialIndex < 0 || tutorialIndex >= int(Lessons.size())) return;
    m_hasTaught = true;
    BeginLesson(Lessons[std::size_t(tutorialIndex)]);
}

}  // namespace tundrel
