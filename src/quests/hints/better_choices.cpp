#include <algorithm>

#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "quests/hints/hint_ways.h"
#include "trading/outcome/better_team.h"
#include "ui/trading/booth/ui_booth_entity_swap_panel.h"
#include "ui/ui_director.h"

// Who keeps losing is shown, tap by tap, what would make his booth stronger.
namespace tundrel {

using namespace engine;
using hints::OnCard, hints::OpenShowcase, hints::PutOn, hints::Take;

namespace {

template <class Found>
std::function<Shared<Item>()> Better(Found (Inventory::*find)() const) {
    return [find]() -> Shared<Item> { return (Inventory::Instance().*find)(); };
}
const auto betterPiece = Better(&Inventory::GetBetterItemToEquipForBooth);
const auto betterProduct = Better(&Inventory::GetBetterProductToEquipForBooth);
const auto betterAlpaca = Better(&Inventory::GetBetterAlpacaToEquipForBooth);

/// That one if it is named, else the best.
std::function<Shared<Item>()> ThisOr(uint item, const std::function<Shared<Item>()>& best) {
    if (item == 0) return best;
    return [item] { return Inventory::Instance().GetItemByID(item); };
}

int PowerOf(const std::vector<CombatStat>& stats, uint level) {
    return CombatStatContainer::GetTradingPowerEstimateRounded(stats, level);
}

bool IsBeforeMarket() { return UI_Director::Get().IsShown(UI_Director::Get().TradingMissionInfoUIPanel); }

// --- Somebody stronger

HintTarget SwapFor(std::function<Shared<Item>()> better) {
    return [better]() -> Ref<Object> {
        const auto alpaca = Cast<Character>(better());
        const auto row = alpaca ? UI_Director::Get().BoothEntitySwapPanel->RowOf(alpaca.get()) : nullptr;
        return row ? row->Find("Swap") : nullptr;
    };
}

HintRows SwapRows(std::function<Shared<Item>()> better) {
    return {{.press = OnCard("Swap", WhoMayRest, true), .next = {HintStep::TRIGGERSWAPENTITIELIST}},
            {.press = SwapFor(std::move(better)), .next = {HintStep::TRIGGERSWAPENTITIELELEMENT}}};
}

void OpenTeam() { Bus::TriggerEvent(EventName::OpenBoothShowCaseUI); }

const Hint alpaca(HintType::EquipBetterAlpaca, [](const HintGoal& goal) -> HintRows {
    const auto booth = FindRoom("BoothShowcase");
    if (!booth) return {};
    HintRows rows = SwapRows(ThisOr(goal.item, betterAlpaca));
    if (goal.isAskedFor) {
        rows.front().act = OpenTeam;
        return rows;
    }
    rows.insert(rows.begin(), {{.talk = Sam("Dialogs/BetterAlpaca/1"), .also = {booth->UniqueID}}, OpenShowcase()});
    rows.push_back({.act = [] { FallbackState::Change([](auto& now) { now.TriggeredBetterAlpaca = true; }); },
                    .talk = Sam("Dialogs/BetterAlpaca/2")});
    return rows;
});

// --- A prettier booth

/// One after the other, until nothing better lies there. Each closes its sheet behind it.
HintRows PutOnAll() {
    if (!betterPiece()) return {};
    HintRow take = Take("Booth", betterPiece);
    take.also = {HintStep::CLOSEPANEL, HintStep::OPENBOOTHUI};
    return {take, PutOn(), {.then = PutOnAll}};
}

void OpenBooth() { Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(BoothTable::OfPlayer())}); }

const Hint piece(HintType::EquipBetterDeco, [](const HintGoal& goal) -> HintRows {
    if (goal.isAskedFor) {
        HintRow take = Take("Booth", ThisOr(goal.item, betterPiece));
        take.act = OpenBooth;
        return {take, PutOn(), {.then = goal.item == 0 ? PutOnAll : nullptr}};
    }
    const auto remember = [hasLost = FallbackState::Get().LosesTillLastWon != 0] {
        FallbackState::Change([=](auto& now) {
            now.TriggeredBetterDeco = true;
            now.TriggeredBetterDecoLowPower |= !hasLost;
        });
    };
    return {{.talk = Sam("Dialogs/BetterDeco/1"), .also = {HintStep::AREAMAPBUTTON}},
            {.press = "TradingMissionInfo/PlayerTeam/BoothButton", .next = {HintStep::OPENBOOTHUI}},
            {.then = PutOnAll},
            {.act = remember, .talk = Sam("Dialogs/BetterDeco/2"), .also = {HintStep::OPENBOOTHUI}}};
});

// --- Finer wool

/// Who gains most by it; nobody when none does: then it is for the next one.
Shared<Item> WhoWantsIt() {
    const auto product = Cast<FarmProduct>(betterProduct());
    Shared<Item> best;
    int most = 0;
    for (const auto& worker : Booth::GetBoothWorker()) {
        const uint level = worker->TradingPowerLevel();
        if (!product ||
            !product->CheckItemImprovementOnSlot(worker->Equipment(), level, worker->SkillLevel().CombatLevel))
            continue;
        const int gain = product->PowerInEquipment(*worker, level) - PowerOf(worker->GetEquippedCombatStats(), level);
        if (gain > most) best = worker, most = gain;
    }
    return best;
}

Ref<Object> FirstHelperInTeam() {
    const auto helpers = Booth::GetBoothWorker();
    return helpers.empty() ? nullptr : hints::TeamButtonOf(*helpers.front());
}

const Hint product(HintType::EquipBetterProduct, [](const HintGoal& goal) -> HintRows {
    if (goal.isAskedFor)
        return {{.act = OpenTeam, .press = OnCard("EquipHuman", WhoWantsIt, false), .next = {HintStep::OPENHUMANUI}},
                Take("Human", betterProduct),
                PutOn()};
    const auto booth = FindRoom("BoothShowcase");
    const bool isBeforeMarket = IsBeforeMarket();
    if (!booth && !isBeforeMarket) return {};
    const auto remember = [isBeforeMarket] {
        FallbackState::Change([=](auto& now) {
            now.TriggeredBetterProduct = true;
            now.TriggeredBetterProductLowPower |= isBeforeMarket;
        });
    };
    HintRows rows{{.talk = Sam("Dialogs/BetterProduct/1")}};
    if (isBeforeMarket) {
        rows.push_back({.press = FirstHelperInTeam, .next = {HintStep::OPENHUMANUI}});
    } else {
        rows.front().also = {booth->UniqueID};
        rows.push_back(OpenShowcase());
        rows.push_back({.press = OnCard("EquipHuman", WhoWantsIt, false), .next = {HintStep::OPENHUMANUI}});
    }
    rows.push_back(Take("Human", betterProduct));
    rows.push_back(PutOn());
    rows.push_back({.act = remember, .talk = Sam("Dialogs/BetterProduct/2")});
    return rows;
});

}  // namespace

}  // namespace tundrel
