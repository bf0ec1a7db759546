#include "core/calls.h"
#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/first_team.h"
#include "world/map/entry_checks.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

/// The first market that wants to be played again today.
static Act PressFirstReplay() {
    return [](Step& step) {
        const auto* market = MissionReplayManager::Instance->GetFirstReplayMission();
        if (market) Press(Market(market->BiomIndex, market->MissionIndex))(step);
    };
}
static bool IsNoneLeft() { return !MissionReplayManager::Instance->GetFirstReplayMission(); }

/// With an empty booth no land can be entered.
static engine::Shared<Character> WhoSells() {
    const auto team = Booth::GetBoothAlpaca();
    return HasTeam() && !team.empty() ? team.front() : nullptr;
}

/// Markets that were won can be played again. The map begins the lesson when there are some.
static const Tutorial replayMission({
    .lesson = Lesson::ReplayMission,
    .name = "ReplayMission",
    .number = 14,
    .afterKill = AfterKill::Drop,
    .who = WhoSells,
    .steps =
        {
            {Say("Dialogs/ReplayMission/1")},
            {PressFirstReplay(), Await(Trigger::AREAMAPBUTTON), Until(IsNoneLeft)},
            {Say("Dialogs/ReplayMission/2")},
        },
    .atEnd = [] { Bus::TriggerEvent(EventName::ChangeQuest); },
    .prepare =
        [] {
            FillBooth();
            ProgressManager::Instance->SetLastTriedLevel(1, 3);
            ProgressManager::Instance->CompleteLevel();
            GoToWorldMap();
        },
});

}  // namespace tundrel
