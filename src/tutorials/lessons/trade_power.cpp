#include <algorithm>

#include "core/event_bus.h"
#include "farm/jobs/process_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/grow_up.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr int SecondTry = 10, WayToSecond = 18;  // the first try stands at ten, too

const Voice odette{.name = "Characters/Odette"};

/// The baby of the row before, grown: nobody in the herd is younger.
Shared<Character> Youngest() {
    const auto herd = Inventory::Instance().GetAlpacas(false, Me);
    const auto last = std::ranges::max_element(herd, {}, [](auto& alpaca) { return alpaca->UniqueID; });
    return last == herd.end() ? nullptr : *last;
}
std::vector<Shared<Character>> JustTheYoungest() {
    const auto youngest = Youngest();
    return youngest ? std::vector{youngest} : std::vector<Shared<Character>>{};
}

void Repair() {
    CloseTasks({8});
    if (!HasWon({0, 3})) CompleteMission(0, 3);
}

/// The one who grew up is at the booth since the second try.
void LetBabyIntoTheTeam() {
    const auto baby = engine::Cast<Alpaca>(Baby());
    if (!baby) return;
    baby->changeItemType(std::string(Alpaca::ADAULT_KEY),
                         baby->SpawnedMesh ? baby->SpawnedMesh->WorldPosition() : engine::Vec3(0));
    Seat(Youngest(), "BoothShowcase");
}

/// Aunt Odette has never lost. Who loses to her learns what a booth's number means, and comes back with a grown one.
const Tutorial tradePower({
    .lesson = Lesson::TradePower,
    .name = "TradePower",
    .number = 5,
    .afterKill =
        [](int row) {
            // After a second try that was lost nobody is small any more
            return HasWon({0, 3}) ? AfterKill::End : row < SecondTry ? 0 : HasNoBaby() ? WayToSecond : SecondTry + 1;
        },
    .steps =
        {
            {Say("Dialogs/TradePower/1")},
            {Say("Dialogs/TradePower/2", odette)},
            {Say("Dialogs/TradePower/3")},
            {OpenTasks()},
            {ClaimTask()},
            {GoToTask()},
            {Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 3)), Await(Trigger::AREAMAPBUTTON)},
            {Press(Market(0, 3), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {Count(), ToMatch(6)},

            // Home, and beaten. Whoever is small sleeps beside the booth that she will be carried to
            {LessonRow::LostAtThePond,
             {Do([] { Seat(Baby(), "Stable"); }), Do([] { LetThemWalk(false); }),
              Say("Dialogs/TradePower/4##Dialogs/TradePower/5")}},
            {Do(LetBabyGrow), Visit(Baby), Press(BubbleOver(Baby, PressableType::UseGrowUp)), Until(HasNoBaby)},
            {Count(), Do([] { SetLearned(Lesson::GrowUp); }), Press(Youngest)},
            {Point("Alpaca/PowerButton"), Point("Alpaca/Stage"), Say("Dialogs/TradePower/6")},
            {Press("Alpaca/Close"), Await(Trigger::CLOSEALPACAUI)},
            {Drag(JustTheYoungest, "BoothShowcase")},
            {Count(), Do([] { LetThemWalk(true); }),
             OnceThere(Say("Dialogs/TradePower/7"), Point(Room("BoothShowcase")))},

            // Back to the pond
            {Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 3)), Await(Trigger::AREAMAPBUTTON)},
            {Press(Market(0, 3), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {Count(), ToMatch(WayToSecond)},
        },
    .repair = Repair,
    .atSkip = LetBabyIntoTheTeam,
    .next = Lesson::Decoration,
    .pausesSaving = true,
    .countsSentences = true,
    .countsEnd = false,
});

}  // namespace
}  // namespace tundrel
