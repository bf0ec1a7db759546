#include "quests/hints/fallback_state_manager.h"

#include <algorithm>

#include "core/fallback_state.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "game/game_data_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<FallbackStateManager> known;

/// Since the game was started.
static bool m_questHintwasStarted = false;
static const world::OnReset onReset([] {
    m_questHintwasStarted = false;
    FallbackStateManager::SelectedType.clear();
});

void FallbackStateManager::Created() {
    Instance = this;
    runningSequences = &object().Add<HintSequence>();
}

void FallbackStateManager::Started() { Start(HelpWhoRests()); }

Routine FallbackStateManager::HelpWhoRests() {
    for (;;) {
        while (IsHintRunning() || IsTaught()) co_await NextFrame();
        for (float idle = 0; idle < NoInputTime;) {
            co_await NextFrame();
            const auto grids = BaseGridSystem::Instance;
            idle = grids && grids->CheckBaseState() ? idle + clock::Delta() : 0;
        }
        StartHint(HintType::NothingHappensShowNextQuest);
    }
}

// --- Which may be shown

namespace {

/// Those for beginners are not repeated until a market is won.
bool WasTold(HintType hintType) {
    struct Reminder {
        HintType type;
        bool FallbackState::* wasTold;
    };
    constexpr Reminder Reminders[] = {{HintType::EquipBetterDeco, &FallbackState::TriggeredBetterDeco},
                                      {HintType::EquipBetterAlpaca, &FallbackState::TriggeredBetterAlpaca},
                                      {HintType::EquipBetterProduct, &FallbackState::TriggeredBetterProduct},
                                      {HintType::GoToLootbox, &FallbackState::TriggeredLootboxCheck}};
    constexpr int FirstLandOfMasters = 4;
    const auto reminder = std::ranges::find(Reminders, hintType, &Reminder::type);
    return reminder != std::end(Reminders) && (FallbackState::Get().*reminder->wasTold ||
                                               ProgressManager::Instance->AllreadyCompleted(FirstLandOfMasters, 0));
}

/// Once while the game runs.
bool IsFirstTime(HintType hintType) {
    if (hintType == HintType::NothingHappensShowNextQuest)
        return !std::exchange(m_questHintwasStarted, true) && !HasLearned(Lesson::BiomReveal);
    if (hintType == HintType::DisplayAlpacaBerry)
        return !std::exchange(GameDataManager::Instance->DisplayAlpacaBerry, true);
    return true;
}

}  // namespace

void FallbackStateManager::StartHint(HintType hintType, int triggeredID) {
    if (WasTold(hintType) || !IsFirstTime(hintType)) return;
    if (hintType == HintType::StoryDialog && FallbackState::Get().HasRead(triggeredID))
        return runningSequences->FinishSequence();
    Lead(hintType, {.story = triggeredID});
}

void FallbackStateManager::Lead(HintType hintType, const HintGoal& goal) {
    runningSequences->FinishSequence();
    if (!IsTaught()) runningSequences->InitSequence(Hint::RowsOf(hintType, goal));
}

void FallbackStateManager::LeadAtOnce(HintType hintType, const std::string& type, uint item) {
    Lead(hintType,
         {.type = type, .market = ProgressManager::Instance->GetNextLevel(), .item = item, .isAskedFor = true});
}

// --- What others ask

bool CanShowWay() { return bool(FallbackStateManager::Instance); }
bool IsHintRunning() { return CanShowWay() && FallbackStateManager::Instance->IsHintRunning(); }
void ShowWay(HintType hint) {
    if (CanShowWay()) FallbackStateManager::Instance->StartHint(hint);
}
void ShowWayAtOnce(HintType hint, const std::string& type, uint item) {
    if (CanShowWay()) FallbackStateManager::Instance->LeadAtOnce(hint, type, item);
}
void ShowWayTo(const BaseUpgradeRequirement& requirement) {
    if (CanShowWay()) FallbackStateManager::Instance->GotoHQRequirement(requirement);
}
void ShowWayToBuild(const std::string& room) {
    if (CanShowWay()) FallbackStateManager::Instance->StartGoToBuild(room);
}
void SetRoomWithoutPlace(const std::string& room) { FallbackStateManager::SelectedType = room; }

}  // namespace tundrel
