#include "items/kinds/decoration.h"

#include <algorithm>
#include <limits>
#include <string>

#include "core/calls.h"
#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "framework/panel_motion.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/lootbox.h"
#include "scenes/transition_fader.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/acts.h"
#include "tutorials/lessons/first_team.h"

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

// --- The long table

UIPanel& Supper() { return PanelNavigator::Instance->Find("Supper"); }

/// Who lives on the farm has a seat. Where there are too few, guests sit there.
void SeatTheFarm(const engine::Object& supper) {
    const auto seat = [&](const std::string& guest) {
        supper.Find(guest + "/Cut")->SetActive(false);
        supper.Find(guest + "/Own")->SetActive(true);
    };
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    auto others = std::ranges::count_if(herd, [](auto& alpaca) { return alpaca->Name != "Daisy"; });
    for (const std::string guest : {"Luna", "Biscuit", "Baby"}) {
        if (others-- <= 0) break;
        seat(guest);
        if (const auto legs = supper.Find(guest + "/Legs")) legs->SetActive(false);  // of another colour
    }
    if (!HelpersIn("BoothShowcase")().empty()) seat("Maya");
    if (!HelpersIn("Kitchen")().empty()) seat("Cook");
}

/// As soon as the present has arrived, evening falls.
engine::Routine SitDown() {
    constexpr float PresentFlies = 1, Dusk = 1.2f, UntilAllSit = 2.2f;
    const engine::Color night = engine::Color::Hex(0x35202C);
    co_await engine::Seconds(PresentFlies);
    const auto layTheTable = [] {
        engine::Object& supper = Supper().object();
        supper.SetIndex(std::numeric_limits<int>::max());  // over the farm's own buttons
        SeatTheFarm(supper);
        supper.SetActive(true);
    };
    TransitionFader::FadeToAction(night, Dusk, {layTheTable}, {}, false, true);
    co_await engine::Seconds(Dusk / 2 + UntilAllSit);
}

/// When all is said one still looks for a moment, until the sun rises.
engine::Routine SitOn() {
    constexpr float Looks = 2, Dawn = 1.4f;
    const engine::Color morning = engine::Color::Hex(0xFAD58C);
    co_await engine::Seconds(Looks);
    TransitionFader::FadeToAction(morning, Dawn, {[] { Supper().object().SetActive(false); }}, {}, false, true);
    co_await engine::Seconds(Dawn);
}

void ClearTheTable() {
    const auto supper = PanelNavigator::Instance->Made("Supper");
    if (!supper) return;
    if (supper->object().IsActive()) panel_motion::Leave(*supper);
    supper->object().Destroy();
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
            {Count(), Do(CloseAllPanels), Play(SitDown), Say("Dialogs/Decoration/5")},
            {Do([] { LookAt(WholeFarm); }), Play(SitOn)},
        },
    .repair =
        [] {
            CloseTasks({9, 10});
            ClearTheTable();
        },
    .atEnd = [] { KVREventManager::TriggerEvent(EventName::ShowIngameUIAfterTutorial); },
    .atSkip = SkipTheFirstLand,
    .pausesSaving = true,
    .countsSentences = true,
});

}  // namespace
}  // namespace tundrel
