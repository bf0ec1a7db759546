#include "trading/trading_tutorial_manager.h"

#include <array>

#include "economy/progress_manager.h"
#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<TradingTutorialManager> known("TradingTutorialManager");
Ref<TradingTutorialManager> TradingTutorialManager::Instance;

void TradingTutorialManager::Created() { Instance = this; }

TradingTutorialManager::Place TradingTutorialManager::ChooseFor(TradingType type) {
    if (type == TradingType::Endless) return HasLearned(Lesson::BusRush) ? None : BusRush;
    if (type != TradingType::Mission) return None;
    const auto tried = ProgressManager::Instance->GetLastTriedLevel();  // counted from 0
    const std::pair mission(tried.first + 1, tried.second + 1);
    if (mission >= PremiumUseableTriggerMission && !HasLearned(Lesson::PremiumUseable)) return Megaphone;
    if (mission == FirstCombatTriggerMission && !HasLearned(Lesson::FirstMatch)) return FirstMatch;
    if (mission == ReynholmTradePowerTriggerMission && !HasLearned(Lesson::DuckPond)) return DuckPond;
    return None;
}

void TradingTutorialManager::TriggerTradingTutorial(int tutorialIndex) {
    constexpr std::array Lessons{Lesson::FirstMatch, Lesson::PremiumUseable, Lesson::BusRush, Lesson::DuckPond};
    if (m_hasTaught || tutorialIndex < 0 || tutorialIndex >= int(Lessons.size())) return;
    m_hasTaught = true;
    BeginLesson(Lessons[std::size_t(tutorialIndex)]);
}

}  // namespace tundrel
