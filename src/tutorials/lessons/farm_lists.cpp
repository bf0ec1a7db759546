#include "core/calls.h"
#include "economy/progress_manager.h"
#include "online/firebase_manager.h"
#include "online/online_manager.h"
#include "tutorials/acts.h"
#include "tutorials/tutorial_manager.h"

// The farm begins these lessons when it opens and there is something in the list.
namespace tundrel {

static void AskForTheLeague() {
    OnlineManager::Instance->ResetInitFarmersLeagueSetup();
    if (FirebaseManager::Instance) FirebaseManager::Instance->UpdateFarmersLeagueRankList({}, {});
}

static const Tutorial farmersLeague({
    .lesson = Lesson::FarmersLeague,
    .name = "FarmersLeague",
    .number = 24,
    .afterKill = AfterKill::Drop,
    .steps =
        {
            {Do(AskForTheLeague), Later(1, Say("Dialogs/FarmersLeague/1"))},
            {Press("MenuButton", "FarmersLeagueButton"), Await(Trigger::TRIGGERFARMERSLEAGUEBUTTON)},
            {Later(0.5f, Say("Dialogs/FarmersLeague/2"))},
        },
    .prepare =
        [] {
            ProgressManager::Instance->SetLastTriedLevel(1, 9);
            ProgressManager::Instance->CompleteLevel();
            TutorialManager::Instance->tutorialSave.completedTutorials = {0, 1, 2, 3, 4, 5};
            GoToFarm();
        },
});

static const Tutorial dailyQuest({
    .lesson = Lesson::DailyQuest,
    .name = "DailyQuest",
    .number = 15,
    .afterKill = AfterKill::Drop,
    .steps =
        {
            {Say("Dialogs/DailyQuest/1")},
            {Press("QuestLogButton", "QuestLog/Today"), Await(Trigger::TRIGGERDAILYQUESTBUTTON)},
            {Say("Dialogs/DailyQuest/2")},
        },
    .prepare = [] { SetLearned(Lesson::ReplayMission); },
});

}  // namespace tundrel
