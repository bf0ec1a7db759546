#include "items/kinds/building.h"

#include <algorithm>

#include "core/event_bus.h"
#include "economy/process_manager.h"
#include "economy/progress_manager.h"
#include "farm/base_grid_system.h"
#include "farm/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/worker.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr int WayToMarket = 19, House = 2;
constexpr engine::Vec2 KitchenCell{3, 1};  // above the storage

bool IsMarketWon() { return ProgressManager::Instance->AllreadyCompleted(0, 1); }
bool IsKitchenReady() {
    const auto kitchen = FindRoom("Kitchen");
    return kitchen && kitchen->IsBuilded;
}
bool IsSomebodyHired() { return !HelpersIn("Entrance")().empty(); }

void CallACook() { SpecialEventManager::Instance->AddEvent(SpecialEventManager::HumanHireSpecialEventKey); }

const Voice cook{.helper =
                     [] {
                         const auto cooks = HelpersIn("Kitchen")();
                         return cooks.empty() ? nullptr : engine::Cast<Worker>(cooks.front());
                     },
                 .mood = Mood::Worried};

void PutUpKitchen() {
    auto& grids = *BaseGridSystem::Instance;
    const auto kitchen = Building::Create(0, 1, "Kitchen", true, Me);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Kitchen", 1);
    kitchen->GridID = House;
    kitchen->GridIndicies->clear();
    for (int i = 0; i < Inventory::Instance().GetTypeSlotSize("Kitchen"); ++i)
        kitchen->GridIndicies->push_back(grids.GetCellID(int(KitchenCell.x) + i, int(KitchenCell.y), GridId(House)));
    kitchen->IsBuilded = true;
    grids.addRoom(kitchen);
    grids.SetCells(kitchen, CellState::Occupied);
    grids.SetMeshToGridPos(kitchen, {[] { KVREventManager::TriggerEvent(EventName::UpdateStyle); }});
    Inventory::Instance().SaveInventory(false);
}

void Repair() {
    TakeOffTasks({3, 4});
    if (!IsMarketWon()) CompleteMission(0, 1);
    if (!FindRoom("Kitchen")) PutUpKitchen();
}

/// Sam burns water: a kitchen is built, and somebody moves in who can cook.
const Tutorial building({
    .lesson = Lesson::Building,
    .name = "Building",
    .number = 3,
    .afterKill = [](int row) { return IsMarketWon()        ? AfterKill::End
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
            {Press(FreeCell(House, KitchenCell)), Await(Trigger::PLACEDROOM)},
            {Do(CallACook), Visit(Room("Kitchen"))},
            {Select("Kitchen"), Press("RoomActionBar/Instant0", BubbleOf("Kitchen", PressableType::UseBuilding)),
             Until(IsKitchenReady)},

            // The cook
            {Count(), Do(ReleaseFocus), Do(CallACook), Until(IsSomebodyHired, 13),
             Later(1.3f, Say("Dialogs/Building/3")), Press(TheApplicant()), Await(Trigger::TRIGGEROPENHIRE)},
            {Press(TheApplicant(), "HireHuman/HireButton"), Await(Trigger::TRIGGERACCEPTHIRE)},
            {Count(), Until(IsSomebodyHired)},
            {Drag(HelpersIn("Entrance"), "Kitchen")},
            {Count(), Do([] { ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "BKAC", 1); }),
             Say("Dialogs/Building/4", cook), OpenTasks()},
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
    .repair = Repair,
    .next = Lesson::Breeding,
    .pausesSaving = true,
    .countsSentences = true,
});

}  // namespace
}  // namespace tundrel
