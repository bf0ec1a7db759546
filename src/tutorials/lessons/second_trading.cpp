#include <algorithm>

#include "core/event_bus.h"
#include "items/inventory.h"
#include "items/kinds/decoration.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/first_team.h"

namespace tundrel {

namespace {

constexpr int WayToMarket = 2, Home = 7;
const std::string MarketTask = "1-2";

void ShowTasks() { Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 1); }

/// A booth with one piece looks unfinished.
void PutUpStage() {
    if (PiecesOnBooth() > 1) return;
    const auto spare = Inventory::Instance().GetDecoration(InventoryOwner::Me, false);
    const auto stage = std::ranges::find(spare, SlotPosition::Stage, &DecorationItem::m_slotPosition);
    if (stage != spare.end()) PutOnBooth(*stage);
}

/// A task leads to the second market, and its present waits at home.
const Tutorial secondTrading({
    .lesson = Lesson::SecondTrading,
    .name = "Trading2",
    .number = 4,
    .afterKill = [](int) { return HasWon({0, 1}) ? Home : 0; },
    .steps =
        {
            {Until([] { return HasWon({0, 1}); }, Home), Do(ReleaseFocus), Open(ShowTasks), Say("Dialogs/Building/5"),
             Await(Trigger::TRIGGERTUTORIALENDINGDUDE)},
            {GoToTask()},
            {Do(CloseAllPanels), Press("MapButton"), Await(Trigger::TRIGGERMAPBUTTON)},
            {Press(Land(0)), Await(Trigger::BIOMMAPBUTTON)},
            {Press(Market(0, 1)), Await(Trigger::AREAMAPBUTTON)},
            {Press(Market(0, 1), "TradingMissionInfo/Start"), Await(Trigger::TRIGGERSTARTBUTTON)},
            {ToMatch(WayToMarket)},
            {Keep(), Say("Dialogs/Breeding/1"), OpenTasks()},
            {ClaimTask(MarketTask)},
        },
    .repair =
        [] {
            CloseTasks({5});
            PutUpStage();
            if (!HasWon({0, 1})) CompleteMission(0, 1);
        },
    .next = Lesson::Breeding,
    .pausesSaving = true,
    .prepare =
        [] {
            Tutorial::Find(Lesson::Crafting)->repair();
            CloseTasks({3, 4});
        },
});

}  // namespace
}  // namespace tundrel
