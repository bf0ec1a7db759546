#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "data/goods.h"
#include "economy/berries.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/goods.h"
#include "tutorials/acts.h"
#include "world/map/entry_checks.h"

// A place beside the lands opens. The map begins its lesson whenever it is shown.
namespace tundrel {

using engine::Shared;

namespace {

/// A farm that has won so much, seen from the map.
void WinUpTo(BiomLevel market) {
    ProgressManager::Instance->SetLastTriedLevel(market.Biom, market.Level);
    ProgressManager::Instance->CompleteLevel();
    GoToWorldMap();
}

TutorialPlan OpeningOf(MapPlace place, Trigger tap, Lesson lesson, const std::string& name, int number,
                       const Opening& opening) {
    return {.lesson = lesson,
            .name = name,
            .number = number,
            .afterKill = AfterKill::Drop,
            .steps = {{Later(1, Say("Dialogs/" + name + "/1"))},
                      {Press(Place(place)), Await(tap)},
                      {Later(1, Say("Dialogs/" + name + "/2"))}},
            .prepare = [opening] { WinUpTo(opening.market); }};
}

const Tutorial hikes(OpeningOf(MapPlace::Hikes, Trigger::TRIGGERHIKEBUTTON, Lesson::Hike, "Hike", 16, opens::Hikes));
const Tutorial busRush([] {
    auto plan = OpeningOf(MapPlace::BusRush, Trigger::TRIGGERENDLESSBUTTON, Lesson::EndlessModeUI, "BusRushUI", 19,
                          opens::BusRush);
    plan.prepare = [] {
        SetLearned(Lesson::AlpacaAccessory);
        WinUpTo(opens::BusRush.market);
    };
    return plan;
}());
const Tutorial talentShow(OpeningOf(MapPlace::TalentShow, Trigger::TRIGGERTALENTSHOWBUTTON, Lesson::TalentMode,
                                    "TalentUI", 22, opens::TalentShow));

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

// --- Granny's berries

Shared<Character> WhoLikesBerries() {
    const auto team = Booth::GetBoothAlpaca();
    const auto hungry = std::ranges::find_if(team, [](auto& alpaca) { return alpaca->PowerInfused < Berries::Most; });
    return hungry == team.end() ? nullptr : *hungry;
}

/// What is missing for a first bite, and a few more. A second run finds them still there.
void GiveBerries(Step& step) {
    constexpr int Enough = 5;
    const int need = std::max(Enough, Berries::CostFor(*engine::Cast<Alpaca>(Chosen())));
    const int missing = need - Inventory::Instance().GetCountByType(goods::Berry);
    if (missing <= 0) return;
    const auto berries = PremiumItem::Create(0, 1, goods::Berry, missing, true, InventoryOwner::Me);
    Inventory::Instance().SaveInventory(false);
    Open([present = std::vector<Shared<Item>>{berries}] { ShowReward(present); })(step);
    Press("OpenReward/Main")(step);
    Await(Trigger::CLOSEREWARDPANEL)(step);
}

/// Wherever the farm was left for the map.
void BackToTheYard() { Bus::TriggerEvent(EventName::SetCameraToInitialPos); }

const Tutorial berries({
    .lesson = Lesson::Bonbon,
    .name = "Bonbon",
    .number = 21,
    .afterKill = AfterKill::Drop,
    .who = WhoLikesBerries,
    .steps =
        {
            {Later(1.5f, Say("Dialogs/Bonbon/1"))},
            {Press(Place(MapPlace::WorldShop)), Await(Trigger::TRIGGERWORLDSHOPBUTTON)},
            {Later(0.5f, Say("Dialogs/Bonbon/2"))},
            {GiveBerries},
            {Count(), Later(1, Press("WorldShop/Close")), Await(Trigger::CLOSEWORLDSHOP)},
            {Do(BackToTheYard), Later(1, Visit(Chosen)), Press(Chosen)},
            {Press(Chosen, "Alpaca/InfusePowerButton"), Await(Trigger::TAKEBONBON)},
            {Count(), Later(3, Say("Dialogs/Bonbon/3"))},
        },
    .countsSentences = true,
    .countsEnd = false,
    .prepare =
        [] {
            Tutorial::Find(Lesson::Crafting)->repair();
            WinUpTo(opens::WorldShop.market);
        },
});

}  // namespace

}  // namespace tundrel
