#include "items/kinds/decoration.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/lootbox.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/first_team.h"
#include "tutorials/lessons/long_table.h"

namespace tundrel {

namespace {

const Voice odette{.name = "Characters/Odette"};
const engine::Vec3 WholeFarm(5, 3, -10);

constexpr int OtherPieces = 11;

engine::Shared<DecorationItem> BetterPiece() { return Inventory::Instance().GetBetterItemToEquipForBooth(); }

void PressBetterPiece(Step& step) {
    Press(TheBooth(), "Booth/List/" + BetterPiece()->ItemTypeName(), "EquipItem/EquipButton")(step);
}

/// The one that purrs: its table goes to the booth.
void OpenTheFirstBox() {
    auto& inventory = Inventory::Instance();
    const auto boxes = inventory.GetLootboxes(InventoryOwner::Me);
    if (boxes.empty() || PiecesOnBooth() > 0) return;
    const auto box = boxes.front();
    box->OpenObject(false);
    inventory.ReduceCount(box->ItemTypeName(), 1, true, box->Level(), -1, InventoryOwner::Me);
    const auto tables = inventory.GetItemByName("Addon Table Sale", InventoryOwner::Me);
    if (!tables.empty()) PutOnBooth(tables.front());
    for (int place = 0; place < 4 && BetterPiece(); ++place) PutOnBooth(BetterPiece());
}

/// Who knows the opening knows the first land as well, and goes on behind the third market of the next one.
void SkipTheFirstLand() {
    OpenTheFirstBox();
    for (const auto lesson : {Lesson::BaseSkinning, Lesson::AlpacaAccessoryUpgrade, Lesson::UpgradeRoom})
        SetLearned(lesson);
    constexpr std::pair Last{1, 2};
    for (auto next = ProgressManager::Instance->GetNextLevel(); next <= Last;
         next = ProgressManager::Instance->GetNextLevel())
        CompleteMission(next.first, next.second);
#ifndef NDEBUG
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "IAP_Purchase", 1);  // to see what buyers see
#endif
}

/// A box that purrs, and a supper for everybody.
const Tutorial decoration({
    .lesson = Lesson::Decoration,
    .name = "Decoration",
    .number = 6,
    .afterKill = AfterKill::Restart,
    .steps =
        {
            {Say("Dialogs/Decoration/1", odette)},
            {Say("Dialogs/Decoration/2", odette), OpenTasks()},
            {ClaimTask()},
            {Say("Dialogs/Decoration/3"), GoToTask()},
            {Count(), Do(CloseAllPanels), Press("LootBoxButton"), Await(Trigger::TRIGGERCHESTBUTTON)},
            {Press("LootBoxButton", "Lootbox/OpenButton"), Await(Trigger::OPENLOOTBOX)},
            {Press("OpenReward/Main"), Await(Trigger::CLOSEREWARDPANEL)},
            {Count(), Do(CloseAllPanels), Visit(Room("BoothShowcase"))},
            {Say("Dialogs/Decoration/4"), Press(TheBooth())},
            {Press(TheBooth(), "Booth/List/Addon Table Sale"), Await(Trigger::TRIGGERBOOTHCLICKONDECO)},
            {LessonRow::AllTasksAreShown,
             {Press(TheBooth(), "Booth/List/Addon Table Sale", "EquipItem/EquipButton"),
              Await(Trigger::TRIGGEREQUIPITEMBUTTON)}},
            {Until([] { return !BetterPiece(); }, OtherPieces + 1), PressBetterPiece,
             Await(Trigger::TRIGGEREQUIPITEMBUTTON, OtherPieces)},
            {Later(1, Press("Booth/Close")), Await(Trigger::ClOSEBOOTHUI)},
            {Count(), OpenTasks()},
            {ClaimTask()},
            {Count(), Play(long_table::SitDown), Say("Dialogs/Decoration/5")},
            {Play(long_table::LookToTheGate), Say("Dialogs/Decoration/6")},
            {Do([] { LookAt(WholeFarm); }), Play(long_table::SitOn)},
        },
    .repair =
        [] {
            CloseTasks({9, 10});
            long_table::Clear();
        },
    .atEnd = [] { Bus::TriggerEvent(EventName::ShowIngameUIAfterTutorial); },
    .atSkip = SkipTheFirstLand,
    .pausesSaving = true,
    .countsSentences = true,
});

}  // namespace
}  // namespace tundrel
