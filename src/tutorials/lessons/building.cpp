#include "items/kinds/building.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "farm/dynamic_manager.h"
#include "framework/spectacle.h"
#include "framework/ui_input_controller.h"
#include "items/kinds/worker.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/clear_view.h"
#include "tutorials/lessons/crafting.h"
#include "tutorials/lessons/first_team.h"
#include "tutorials/lessons/grow_up.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

namespace {

constexpr int WayToMarket = 19, House = 2;
constexpr engine::Vec2 KitchenCell{3, 1};  // above the storage
constexpr const char* KitchenTask = "COMPLETE-Tutorial-4";

bool IsKitchenReady() {
    const auto kitchen = FindRoom("Kitchen");
    return kitchen && kitchen->IsBuilded;
}
bool IsSomebodyHired() { return !HelpersIn("Entrance")().empty(); }

void CallACook() { SpecialEventManager::Instance->AddEvent(SpecialEventManager::HumanHireSpecialEventKey); }

/// From nearer, until the feast there is over. Then the view goes to whoever the talk is about.
engine::Routine AdmireTheKitchen() {
    constexpr float Way = 0.8f, Nearer = 0.72f, Above = 0.7f;
    if (const auto kitchen = Room("Kitchen")->OnFarm()) {
        const engine::Vec3 eye = clear_view::Near(*kitchen);
        LookAt({eye.x, kitchen->WorldPosition().y + Above, Nearer * eye.z}, Way / 2);
    }
    co_await engine::RealSeconds(1);
    co_await engine::Until([] { return !Spectacle::IsOn(); });
    const auto cook = TheApplicant()->OnFarm();
    if (!cook) co_return;
    LookAt(clear_view::Near(*cook), Way);
    co_await engine::RealSeconds(Way);
}

engine::Shared<Character> TheCook() {
    const auto cooks = HelpersIn("Kitchen")();
    return cooks.empty() ? nullptr : cooks.front();
}
const Voice cook{.helper = [] { return engine::Cast<Worker>(TheCook()); }, .mood = Mood::Worried};

/// Somebody who can cook, at the stove. Whoever was hired already waits at the gate.
void PutInACook() {
    if (!IsSomebodyHired()) DynamicManager::Instance->SpawnRandomWorkerInEntrance(1, InventoryOwner::Me);
    const auto kitchen = FindRoom("Kitchen");
    const auto newcomer = engine::Cast<Worker>(HelpersIn("Entrance")().back());
    newcomer->SkillLevel().SubProductionStat->SubStats = {1, 5, -1, -1};
    newcomer->SetGridID(kitchen->GridID);
    newcomer->SetRoomIndex(kitchen->GetRoomID());
}

void Repair() {
    CloseTasks({3, 4});
    if (!FindRoom("Kitchen")) PutUp("Kitchen", House, KitchenCell);
    if (HelpersIn("Kitchen")().empty()) PutInACook();
}

/// Sam burns water: a kitchen is built, and somebody moves in who can cook.
const Tutorial building({
    .lesson = Lesson::Building,
    .name = "Building",
    .number = 3,
    .afterKill = [](int row) { return HasWon({0, 1})       ? AfterKill::End
                                      : row >= WayToMarket ? WayToMarket
                                                           : 0; },
    .steps =
        {
            // The kitchen
            {Say("Dialogs/Building/1")},
            {OpenTasks()},
            {ClaimTask()},
            {Say("Dialogs/Building/2")},
            {GoToTask()},
            {Count(), Do(CloseAllPanels), Until([] { return bool(FindRoom("Kitchen")); }, 8), Press("BuildingButton"),
             Await(Trigger::TRIGGERBUILDBUTTON)},
            {Press("BuildingButton", "Shop/Kitchen/Build"), Await(Trigger::TRIGGERBUILDELEMENT)},
            {ChoosePlace(House, KitchenCell, 6)},
            {Do(CallACook), Visit(Room("Kitchen"))},
            {Select("Kitchen"), Press("RoomActionBar/Instant0", BubbleOf("Kitchen", PressableType::UseBuilding)),
             Until(IsKitchenReady)},

            // The cook
            {Count(), Do(ReleaseFocus), Until(IsSomebodyHired, 13), Do(CallACook), Play(AdmireTheKitchen),
             Say("Dialogs/Building/3"), Press(TheApplicant()), Await(Trigger::TRIGGEROPENHIRE)},
            {Press(TheApplicant(), "HireHuman/HireButton"), Await(Trigger::TRIGGERACCEPTHIRE)},
            {Count(), Until(IsSomebodyHired)},
            {Drag(HelpersIn("Entrance"), "Kitchen")},
            {Count(), Do([] { ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "BKAC", 1); }),
             OnceThere(Visit(Room("Kitchen")), Say("Dialogs/Building/4", cook), Point(Room("Kitchen")), OpenTasks())},
            {ClaimTask()},
            {},
            {Say("Dialogs/Building/5")},
            {GoToTask()},

            // The second market
            {Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 1)), Await(Trigger::AREAMAPBUTTON)},
            {Press(Market(0, 1), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {Count(), ToMatch(WayToMarket)},
        },
    .repair =
        [] {
            Repair();
            if (!HasWon({0, 1})) CompleteMission(0, 1);
        },
    .next = Lesson::Breeding,
    .pausesSaving = true,
    .countsSentences = true,
});

/// The same kitchen and the same cook, on a farm where somebody small has just grown up.
const Tutorial hireCook([] {
    constexpr std::size_t Rows = 18;
    TutorialPlan plan = building;
    plan.lesson = Lesson::HireCook;
    plan.name = "HireHuman";
    plan.number = 6;
    plan.afterKill = AfterKill::Restart;
    plan.who = [] { return IsTaskOpen(KitchenTask) ? Helper() : nullptr; };  // somebody cooks already
    plan.steps.resize(Rows);
    plan.steps[0] = {Do([] { LetThemWalk(false); }), Say("Dialogs/Growup/1")};
    plan.steps[1] = {Until(HasNoBaby), Do(LetBabyGrow), Visit(Baby), Press(BubbleOver(Baby, PressableType::UseGrowUp))};
    plan.steps[2] = {Do([] { LetThemWalk(true); }), Later(1.5f, Say("Dialogs/Building/2")), OpenTasks()};
    plan.steps[3] = {ClaimTask("1-1")};
    plan.steps[15] = {ClaimTask(KitchenTask)};
    plan.steps[17] = {Say("Dialogs/HireHuman/5")};
    plan.repair = Repair;
    plan.atEnd = [] { Bus::TriggerEvent(EventName::ShowIngameUIAfterTutorial); };
    plan.next.reset();
    plan.countsSentences = false;
    plan.prepare = [] {
        FillBooth();
        DynamicManager::Instance->SpawnRandomBabyAlpacaInStable();
        CompleteMission(0, 0);
        CloseTasks({1, 2});
    };
    return plan;
}());

}  // namespace
}  // namespace tundrel
