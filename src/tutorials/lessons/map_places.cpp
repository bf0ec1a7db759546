#include "core/event_bus.h"
#include "core/game_data_manager.h"
#include "economy/progress_manager.h"
#include "tutorials/acts.h"
#include "tutorials/tutorial_manager.h"
#include "world/map/entry_checks.h"

// A place beside the lands opens. The map begins its lesson whenever it is shown.
namespace tundrel {

namespace {

using Market = std::pair<int, int>;

void OpenMap() { KVREventManager::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 1); }

/// A farm that has won so much, seen from the map.
void WinUpTo(Market market) {
    ProgressManager::Instance->SetLastTriedLevel(market.first, market.second);
    ProgressManager::Instance->CompleteLevel();
    OpenMap();
}

TutorialPlan OpeningOf(MapPlace place, Trigger tap, Lesson lesson, const std::string& name, int number,
                       Market opensAt) {
    return {.lesson = lesson,
            .name = name,
            .number = number,
            .afterKill = AfterKill::Drop,
            .steps = {{Later(1, Say("Dialogs/" + name + "/1"))},
                      {Press(Place(place)), Await(tap)},
                      {Later(1, Say("Dialogs/" + name + "/2"))}},
            .prepare = [opensAt] { WinUpTo(opensAt); }};
}

const Tutorial hikes(OpeningOf(MapPlace::Hikes, Trigger::TRIGGERHIKEBUTTON, Lesson::Hike, "Hike", 16, {1, 5}));
const Tutorial busRush([] {
    auto plan =
        OpeningOf(MapPlace::BusRush, Trigger::TRIGGERENDLESSBUTTON, Lesson::EndlessModeUI, "BusRushUI", 19, {3, 2});
    plan.prepare = [] {
        TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(Lesson::AlpacaAccessory));
        WinUpTo({3, 2});
    };
    return plan;
}());
const Tutorial talentShow(OpeningOf(MapPlace::TalentShow, Trigger::TRIGGERTALENTSHOWBUTTON, Lesson::TalentMode,
                                    "TalentUI", 22, {2, 2}));

/// The second land is looked at, not entered.
const Tutorial secondLand({
    .lesson = Lesson::BiomReveal,
    .name = "Biom",
    .number = 12,
    .afterKill = AfterKill::Drop,
    .steps = {{Point(Land(1)), Later(1, Say("Dialogs/Biom/1"))}},
    .countsSentences = true,
    .prepare = [] { WinUpTo({0, 13}); },
});

}  // namespace

}  // namespace tundrel
