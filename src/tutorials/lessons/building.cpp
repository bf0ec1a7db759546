#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "economy/process_manager.h"
#include "economy/progress_manager.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "quests/quest_progress.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

using engine::Shared, engine::Vec3;
using Bus = KVREventManager;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr int House = 2, Column = 3, Floor = 1;  // above the storage
constexpr int WayToMarket = 19;
const char* const Kitchen = "Kitchen";

bool IsMarketWon() { return ProgressManager::Instance->AllreadyCompleted(0, 1); }

// --- What the rows need

/// Whoever strolls about goes to his bed, while the player is busy building.
void SendSomebodyHome() {
    const auto stable = BaseRoom::Of(FindRoom("Stable"));
    if (!stable) return;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, Me))
        if (!alpaca->GetPlacedBuilding()) return void(stable->SetDynamicToRoom(alpaca, false, Vec3(0), {}));
}

void SomebodyApplies() {
    if (HelpersIn(Kitchen)().empty() && HelpersIn("Entrance")().empty())
        SpecialEventManager::Instance->AddEvent(SpecialEventManager::HumanHireSpecialEventKey);
}

const Voice cookSpeaks{.helper = [] {
    const auto there = HelpersIn(Kitchen)();
    return there.empty() ? nullptr : engine::Cast<Worker>(there.front());
}};

void CountTheCook() { ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "BKAC", 1); }

// --- The farm, as all rows would leave it

void BuildKitchen() {
    if (FindRoom(Kitchen)) return;
    auto& grids = *BaseGridSystem::Instance;
    const auto kitchen = Building::Create(0, 1, Kitchen, true, Me);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, Kitchen, 1);
    for (int i = 0; i < Inventory::Instance().GetTypeSlotSize(Kitchen); ++i)
        kitchen->GridIndicies->push_back(grids.GetCellID(Column + i, Floor, GridId(House)));
    kitchen->GridID = GridId(House);
    grids.addRoom(kitchen);
    grids.SetCells(kitchen, CellState::Occupied);
    grids.SetMeshToGridPos(kitchen, {[] { Bus::TriggerEvent(EventName::UpdateStyle); }});
}

void TakeOnACook() {
    if (!HelpersIn(Kitchen)().empty()) return;
    if (HelpersIn("Entrance")().empty()) {
        SomebodyApplies();
        Bus::TriggerEventGeneric(EventName::SpecialEntranceEventHumanHire, {EventArg{.valueBool = true}});
    }
    const auto newcomers = HelpersIn("Entrance")();
    const auto kitchen = BaseRoom::Of(FindRoom(Kitchen));
    if (!newcomers.empty() && kitchen) kitchen->SetDynamicToRoom(newcomers.front(), true, Vec3(0), {});
}

void Repair() {
    auto tasks = FileBasedPrefs::LoadOrNew<QuestProgress>("QPSK");
    for (const int done : {3, 4}) tasks.RemoveQuest(done);
    FileBasedPrefs::Store("QPSK", tasks, true);
    BuildKitchen();
    TakeOnACook();
    if (!IsMarketWon()) CompleteMission(0, 1);
    Inventory::Instance().SaveInventory(false);
}

/// A kitchen, and somebody who can cook: then the way to the second market.
const Tutorial building({
    .lesson = Lesson::Building,
    .name = "Building",
    .number = 3,
    .afterKill = [](int row) { return IsMarketWon() ? AfterKill::End : row >= WayToMarket ? WayToMarket : 0; },
    .steps =
        {
            {Say("Dialogs/Building/1")},
            {Press("QuestLogButton", "TrackingQuestButton"), Await(Trigger::TRIGGERQUESTBUTTON),
             Await(Trigger::TRIGGERTRACKINGQUESTBUTTON)},
            {Press("QuestLogButton", "QuestLog/ClaimRewardButton"), Await(Trigger::TRIGGERCLAIMREWARDBUTTON)},

            // The kitchen
            {Say("Dialogs/Building/2")},
            {Press("QuestLogButton", "QuestLog/GoToButton"), Await(Trigger::TRIGGERGOTOQUESTBUTTON)},
            {Count(), Press("BuildingButton"), Await(Trigger::TRIGGERBUILDBUTTON)},
            {Do(SendSomebodyHome), Press("BuildingButton", "Shop/Kitchen/Build"), Await(Trigger::TRIGGERBUILDELEMENT)},
            {Press("BuildingButton", "Shop/Kitchen/Build", FreeCell(House, {Column, Floor})),
             Await(Trigger::PLACEDROOM)},
            {Do(SomebodyApplies), Press(Room(Kitchen), BubbleOf(Kitchen, PressableType::UseBuilding)),
             AwaitTap(Room(Kitchen)), Await(Trigger::TRIGGERINSTANTBUTTON, 10), Await(Trigger::USEBUILDING, 10)},
            {Press(Room(Kitchen), "RoomActionBar/Instant0", BubbleOf(Kitchen, PressableType::UseBuilding)),
             Await(Trigger::TRIGGERINSTANTBUTTON), Await(Trigger::USEBUILDING)},

            // The cook
            {Count(), Do(ReleaseFocus), Later(1.3f, Say("Dialogs/Building/3")), Press(WhoApplies()),
             Await(Trigger::TRIGGEROPENHIRE)},
            {Press(WhoApplies(), "HireHuman/HireButton"), Await(Trigger::TRIGGERACCEPTHIRE)},
            {Count(), Until([] { return !HelpersIn("Entrance")().empty(); })},
            {Drag(HelpersIn("Entrance"), Kitchen)},
            {Count(), Do(CountTheCook), Say("Dialogs/Building/4", cookSpeaks),
             Press("QuestLogButton", "TrackingQuestButton"), Await(Trigger::TRIGGERQUESTBUTTON),
             Await(Trigger::TRIGGERTRACKINGQUESTBUTTON)},
            {Press("QuestLogButton", "QuestLog/ClaimRewardButton"), Await(Trigger::PRESSEDQUESTCLAIMBUTTON)},
            {Await(Trigger::TRIGGERCLAIMREWARDBUTTON)},

            // The second market
            {Say("Dialogs/Building/5")},
            {Press("QuestLogButton", "QuestLog/GoToButton"), Await(Trigger::TRIGGERGOTOQUESTBUTTON)},
            {Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 1)), Await(Trigger::AREAMAPBUTTON)},
            {Press(Market(0, 1), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {Count(), ToMatch(WayToMarket)},
        },
    .repair = Repair,
    .next = Lesson::Breeding,
    .pausesSaving = true,
    .countsSentences = true,
});

}  // namespace
}  // namespace tundrel
