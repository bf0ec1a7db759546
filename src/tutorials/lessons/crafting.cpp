#include "tutorials/lessons/crafting.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/product_recipe.h"
#include "farm/rooms/types/service_rooms.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/first_team.h"

namespace tundrel {

using engine::Shared;

// --- What the rows need

Shared<Character> Helper() {
    const auto all = Inventory::Instance().GetWorker(InventoryOwner::All);
    return all.empty() ? nullptr : all.front();
}

void WelcomeHelper() {
    constexpr auto Me = InventoryOwner::Me;
    if (const auto helper = Helper(); helper && helper->Owner() != Me) helper->ChangeOwner(Me, true);
}

void GiveRecipeAndWool(int levels) {
    const auto recipe = LearnSocks();
    int need = 0, steps = ProductRecipe::StepCount - recipe.Steps();
    for (int level = int(recipe.Level()) + 1; level <= levels; ++level) {
        need += steps * GamedataHandler::GetItemRessouceCost("Socks", uint(level), "Wool");
        steps = ProductRecipe::StepCount;
    }
    if (const int missing = need - Inventory::Instance().GetCountByType("Wool"); missing > 0)
        RawMaterial::GiveToPlayer("Wool", missing, std::nullopt);
}

namespace {

constexpr int WayToMarket = 33;
constexpr float Both = 2;       // seconds, to see them together
constexpr float AtWork = 2.8f;  // to see her shorn
constexpr float Named = 1.4f;   // until a present has told its name

Shared<Character> FirstOf(const People& people) {
    const auto all = people();
    return all.empty() ? nullptr : all.front();
}
/// The shearing room lies behind the stable, so the one who stands nearest to them is left for it.
People WhoGoToTheStable() {
    return [] {
        auto all = AlpacasIn("Entrance")();
        const auto isFarther = [](auto& a, auto& b) {
            return a->SpawnedMesh && b->SpawnedMesh &&
                   a->SpawnedMesh->WorldPosition().x < b->SpawnedMesh->WorldPosition().x;
        };
        if (all.size() > 1) all.erase(std::ranges::max_element(all, isFarther));
        return all;
    };
}
engine::Ref<EntranceRoom> Yard() {
    const auto yard = BaseRoom::Of(engine::Cast<Building>(Inventory::Instance().GetFirstItem("Entrance")));
    return yard ? yard->object().Get<EntranceRoom>() : nullptr;
}
/// On a new farm the herd runs ahead, and waits at the doors for somebody to open them.
engine::Routine RunToTheBarn() {
    constexpr float Glide = 2.4f;
    const auto yard = Yard();
    if (!yard || !IsLearning(Lesson::Crafting)) co_return;
    yard->SetSpawnToInital();
    for (const auto& alpaca : AlpacasIn("Entrance")()) yard->SetDynamicToRoom(alpaca, false, engine::Vec3(0), nullptr);
    LookAt(engine::Vec3(21, 2, -7.5f), Glide);
    co_await engine::Seconds(Glide);
}
/// The next one takes the place at the door.
void StepUp() {
    const auto next = FirstOf(WhoGoToTheStable());
    const auto yard = Yard();
    const auto places = yard ? yard->object().Find("InitialAlpacaSpawnOverride") : nullptr;
    if (!next || !places) return;
    places->Find("Second")->SetPosition(places->Find("First")->Position());
    yard->SetSpawnToInital();
    yard->SetDynamicToRoom(next, false, engine::Vec3(0), nullptr);
}
/// From the mailbox, so that she and her place at the stall are seen from near.
void ComeToTheStall() {
    const auto yard = Yard();
    const auto helper = FirstOf(HelpersIn("Entrance"));
    if (!helper || !yard) return;
    for (const auto& place : yard->workerSlots)
        if (place->assignedDynamic() == helper) place->object().SetPosition({11.2f, -0.1f, -0.9f});
    yard->SetDynamicToRoom(helper, false, engine::Vec3(0), nullptr);
}
void LeaveTheStall() {
    if (const auto yard = Yard()) yard->ResetHumanSlot();
}
void WaitAtTheGateAgain() {
    if (const auto yard = Yard()) yard->SetSpawnToOrigin();
}
Shared<Character> Shorn() { return FirstOf(AlpacasIn("ShearingRoom")); }
const Voice helperSpeaks{.helper = [] { return engine::Cast<Worker>(Helper()); }};

/// One who gives a little more than the others.
void ChooseTheWoolliest() {
    const auto alpaca = engine::Cast<Alpaca>(FirstOf(AlpacasIn("Entrance")));
    if (!alpaca) return;
    auto skill = alpaca->SkillLevel();
    if (!skill.SubProductionStat || skill.SubProductionStat->SubStats.empty()) return;
    ++skill.SubProductionStat->SubStats.front();
    alpaca->ChangeSkillLevel(skill);
}

void BeThereAtOnce(int somebody) {
    if (NavigationManager::Instance) NavigationManager::Instance->SetInstantToTarget(somebody);
}

void ShearEveryHalfMinute() {
    const auto alpaca = Shorn();
    const auto room = alpaca ? alpaca->GetPlacedBuilding() : nullptr;
    if (!room) return;
    ProcessManager::Instance->ChangeTimeIntervall(
        IDRef::Creature(alpaca->UniqueID, room->GetGridID(), room->GetRoomID()), ProcessManager::MIN_SEC);
}

// --- The farm, as all rows would leave it

void SeatTheShorn() {
    if (!Shorn()) Seat(FirstOf(AlpacasIn("Entrance")), "ShearingRoom");
}

void Repair() {
    SeatTheShorn();
    WaitAtTheGateAgain();
    FillBooth();
    CloseTasks({1, 2});
    DressHelpers();
    if (!HasWon({0, 0})) CompleteMission(0, 0);
    Bus::TriggerEvent(EventName::UpdateNewBuildingIndicator);
}

/// From the gate to the first market: alpacas find their places, wool becomes socks, and socks a helper's feet.
const Tutorial crafting({
    .lesson = Lesson::Crafting,
    .name = "Crafting",
    .number = 2,
    .afterKill = [](int row) { return HasWon({0, 0}) ? AfterKill::End : std::min(row, WayToMarket); },
    .steps =
        {
            // The herd
            {Play(RunToTheBarn), Say("Dialogs/Crafting/1", {.about = WhoGoToTheStable()}),
             Drag(WhoGoToTheStable(), "Stable")},
            {Do(StepUp), OnceThere(Drag(WhoGoToTheStable(), "Stable"))},
            {Count(), Later(Both, Visit([] { return FirstOf(AlpacasIn("Entrance")); }), Say("Dialogs/Crafting/2"),
                            Point([] { return FirstOf(AlpacasIn("Entrance")); }))},
            {Do(ChooseTheWoolliest), Drag(AlpacasIn("Entrance"), "ShearingRoom")},
            {Do(WaitAtTheGateAgain), Checkpoint(), Count(),
             Later(AtWork, Visit(Shorn), Say("Dialogs/Crafting/3"), OpenTasks())},
            {GoToTask()},
            {Count(), Do([] { BeThereAtOnce(-1); }), Visit(Room("ShearingRoom")),
             Press(Room("ShearingRoom"), BubbleOf("ShearingRoom", PressableType::UseShearing)),
             AwaitTap(Room("ShearingRoom")), Await(Trigger::USESHEARING, 8)},
            {Say("Dialogs/Crafting/4"),
             Press("RoomActionBar/Instant0", BubbleOf("ShearingRoom", PressableType::UseShearing)),
             Await(Trigger::USESHEARING)},
            {Later(WoolLands, OpenTasks())},
            {ClaimTask()},

            // Wool becomes socks
            {Checkpoint(), Count(), Do(ShearEveryHalfMinute), Do([] { GiveRecipeAndWool(2); }),
             Say("Dialogs/Crafting/5")},
            {GoToTask()},
            {Do(CloseAllPanels), Visit(Room("Knittery")), Say("Dialogs/Crafting/6")},
            {Select("Knittery"), Press("RoomActionBar/ProduceButton"), Await(Trigger::TRIGGERPRODUCEBUTTON)},
            {},  // socks are chosen already
            {Press("Crafting/Main"), Await(Trigger::TRIGGERCRAFTBUTTON)},
            {Say("Dialogs/Crafting/7"), Point("Crafting/Steps")},
            {Press("Crafting/Main"), Await(Trigger::TRIGGERCLAIMCRAFTBUTTON, 19)},
            {},
            {Count(), Later(Named, Say("Dialogs/Crafting/8"), Press("OpenReward/Main")),
             Await(Trigger::CLOSEREWARDPANEL)},
            {Do(CloseAllPanels), OpenTasks()},
            {ClaimTask()},

            // Socks become warm feet
            {Checkpoint(), Do(ShearEveryHalfMinute), Say("Dialogs/Crafting/9")},
            {GoToTask()},
            {Do(CloseAllPanels), Visit(Helper), Say("Dialogs/Crafting/10"), Point(Helper, 2)},
            {Do(WelcomeHelper), Press(Helper)},
            {Press(Helper, "Human/Shelf/Socks"), Await(Trigger::TRIGGERCLICKONEQUIPPABLE)},
            {Press(Helper, "Human/Shelf/Socks", "EquipItem/EquipButton"), Await(Trigger::TRIGGEREQUIPITEMBUTTON)},
            {Later(1, Press("Human/Close")), Await(Trigger::ClOSEHUMANUI)},
            {Checkpoint(), Count(), Say("Dialogs/Crafting/11", helperSpeaks)},
            {Do(ComeToTheStall), Later(1, Drag(HelpersIn("Entrance"), "BoothShowcase"))},
            {Count(), Do(LeaveTheStall)},
            {OnceThere(Say("Dialogs/Crafting/12"), Drag(AlpacasIn("Stable"), "BoothShowcase"))},

            // The first market
            {Count(), OnceThere(Say("Dialogs/Crafting/13"), Point(Room("BoothShowcase")), Press("MapButton")),
             Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 0)), Await(Trigger::AREAMAPBUTTON)},
            {LessonRow::TasksAreTracked, {Say("Dialogs/Crafting/14"), Point("TradingMissionInfo/PlayerPower")}},
            {Press(Market(0, 0), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {Count(), ToMatch(WayToMarket)},
        },
    .repair = Repair,
    .next = Lesson::Building,
    .pausesSaving = true,
    .countsSentences = true,
});

/// How it begins, by itself: the herd finds its places, and gives the first wool.
const Tutorial shearing([] {
    constexpr int Rows = 10;
    TutorialPlan plan = crafting;
    plan.lesson = Lesson::Shearing;
    plan.name = "Shearing";
    plan.afterKill = AfterKill::GoOn;
    plan.who = [] {
        const auto waiting = FirstOf(AlpacasIn("Entrance"));
        return waiting ? waiting : Shorn();
    };
    plan.steps.resize(Rows);
    plan.repair = [] {
        SeatTheShorn();
        SettleIn();
        BeThereAtOnce(-1);
        CloseTasks({1});
    };
    plan.next = Lesson::Producing;
    plan.countsSentences = false;
    return plan;
}());

}  // namespace
}  // namespace tundrel
