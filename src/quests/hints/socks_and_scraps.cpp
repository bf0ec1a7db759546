#include <algorithm>

#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "quests/hints/hint_ways.h"
#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/trading/booth/ui_booth_entity_swap_panel.h"
#include "ui/ui_director.h"

// Woollen things that somebody is to wear, or nobody any more.
namespace tundrel {

using namespace engine;

namespace {

/// Whoever wears it lends it.
void TakeOff(const Shared<Item>& thing) {
    const auto wearer = Cast<Worker>(Inventory::Instance().GetItemByID(thing->AssignedUniqueID));
    if (wearer) wearer->UnequipItem(thing);
}

// --- Better socks for the booth

Shared<Item> BestSocks() {
    constexpr uint ThoseOfTheStart = 1;
    const auto socks = Inventory::Instance().GetItemByName("Socks", InventoryOwner::Me);
    const auto best = std::ranges::max_element(socks, {}, [](const auto& pair) { return pair->Level(); });
    return best != socks.end() && (*best)->Level() > ThoseOfTheStart ? *best : nullptr;
}

HintRows DressFirstHelper() {
    const auto socks = BestSocks();
    const auto team = Booth::GetBoothWorker();
    if (!socks || team.empty()) return {};
    TakeOff(socks);
    return {
        {.act = hints::LookAt(team.front()), .press = hints::BodyOf(team.front()), .next = {team.front()->UniqueID}},
        hints::Take("Human", [socks] { return socks; }),
        hints::PutOn()};
}

Ref<Object> SwapForFirstCandidate() {
    const auto& panels = UI_Director::Get();
    const auto row = panels.BoothEntitySwapPanel->RowOf(nullptr);
    return row ? row->Find("Swap") : nullptr;
}

const Hint socks(HintType::GoToReplaceBetterSocksQuest, [](const HintGoal&) -> HintRows {
    if (!BestSocks()) return Hint::RowsOf(HintType::GoToSpecificRoomQuest, {.type = "Socks"});
    if (!Booth::GetBoothWorker().empty()) return DressFirstHelper();
    const auto nobody = []() -> Shared<Item> { return nullptr; };
    return {hints::OpenShowcase(),
            {.press = hints::OnCard("Swap", nobody, false), .next = {HintStep::TRIGGERSWAPENTITIELIST}},
            {.press = SwapForFirstCandidate, .next = {HintStep::TRIGGERSWAPENTITIELELEMENT}},
            {.then = DressFirstHelper}};
});

// --- Recycling

const Hint scraps(HintType::RecyleLowestProduct, [](const HintGoal& goal) -> HintRows {
    constexpr HintStep Marked{5};
    const auto things = Inventory::Instance().GetItemByName(goal.type, InventoryOwner::Me);
    const auto lowest = std::ranges::min_element(things, {}, [](const auto& thing) { return thing->Level(); });
    if (lowest == things.end()) return {};
    const auto scrap = *lowest;
    TakeOff(scrap);
    const auto mark = [scrap] {
        PanelNavigator::Instance->Find("Inventory")
            .object()
            .GetInChildren<UI_InventoryContainer>()
            ->FlagItemWithID(scrap, int(Marked));
    };
    return {{.press = "InGame/InventoryButton", .next = {HintStep::OPENINVENTORY}, .also = {HintStep::CLOSEACTIONBAR}},
            {.press = "Inventory/Products", .next = {HintStep::CHANGECATEGORYTOPRODUCT}},
            {.act = mark, .next = {Marked}},
            {.press = "Item/SalvageButton", .next = {HintStep::TRIGGERRECYLEBUTTON}, .also = {HintStep::CLOSEPANEL}}};
});

}  // namespace

}  // namespace tundrel
