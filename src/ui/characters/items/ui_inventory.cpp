#include "ui/characters/items/ui_inventory.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "farm/dynamic_manager.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_Inventory>("UI_Inventory")
                       .Call<&UI_Inventory::EnableRecycling>("EnableRecycling")
                       .Call<&UI_Inventory::recycleSelectedItems>("recycleSelectedItems");

const PanelEvent<UI_Director> opens(EventName::OpenInventoryUI, [](UI_Director& ui, int tab) {
    ui.InventoryUIPanel->OnFilterButtonClick(tab, false);
    ui.Open(ui.InventoryUIPanel);
});

const PanelExample example("Inventory", [] {
    FillExampleBag();
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 0);
});

/// The tabs in their order, and what a hint waits for.
struct Tab {
    ItemFilterType filter;
    HintStep hint;
};
constexpr Tab Tabs[] = {{ItemFilterType::Everything, HintStep::CLOSEPANEL},
                        {ItemFilterType::AllRawMaterials, HintStep::CLOSEPANEL},
                        {ItemFilterType::AllProducts, HintStep::CHANGECATEGORYTOPRODUCT},
                        {ItemFilterType::AllUnassignedDecoration, HintStep::CHANGECATEGORYTODECO},
                        {ItemFilterType::AllUnassignedAlpacaAccessories, HintStep::CLOSEPANEL}};
constexpr int Materials = 1, Outfits = 4;

/// What recycling gave, summed by its type.
UI_InventoryContainer::Items Summed(const UI_InventoryContainer::Items& results) {
    UI_InventoryContainer::Items shown;
    const auto join = [&](auto amountOf, auto make) {
        std::vector<std::pair<std::string, int>> sums;
        for (const auto& result : results) {
            const int amount = amountOf(*result);
            if (amount == 0) continue;
            const auto sum = std::ranges::find(sums, result->ItemTypeName(), &std::pair<std::string, int>::first);
            if (sum == sums.end())
                sums.emplace_back(result->ItemTypeName(), amount);
            else
                sum->second += amount;
        }
        for (const auto& [type, sum] : sums) shown.push_back(make(type, sum));
    };
    join(
        [](const Item& item) {
            const auto* stack = dynamic_cast<const RawMaterial*>(&item);
            return stack ? stack->GetStackSize() : 0;
        },
        [](const std::string& type, int sum) {
            const auto material = std::make_shared<RawMaterial>(1, type, sum, InventoryOwner::Me);
            if (type == "Wool")
                material->SetStats(Customview{Inventory::Instance().AddLookStat(DynamicManager::DefaultLookstats)});
            return material;
        });
    join([](const Item& item) { return dynamic_cast<const ResourceItem*>(&item) ? int(item.Level()) : 0; },
         [](const std::string& type, int sum) {
             const auto supply = std::make_shared<ResourceItem>(uint(sum), type, InventoryOwner::Me);
             BaseRessourcesManager::Instance->AddResource(*supply);
             return supply;
         });
    return shown;
}

}  // namespace

void UI_Inventory::Created() {
    for (int i = 0; i < int(FilterButtons.size()); ++i)
        FilterButtons[std::size_t(i)]->OnChange.Add([this, i](bool on) {
            if (on) OnTab(i);
        });
    m_inventoryPanel->Dress = [this](UI_PickButton& cell) {
        cell.itemUIElement().ShowAsChosen(!m_recyclingState && cell.GetItem() == m_chosen);
        cell.itemUIElement().SelectForRecycling(std::ranges::count(m_itemsToRecycle, cell.GetItem()) > 0);
    };
    Bus::StartListening(EventName::UpdateUI, this, &UI_Inventory::OnUpdateUI);
}

void UI_Inventory::Shown() {
    m_recyclingState = false;
    m_itemsToRecycle.clear();
    m_chosen = nullptr;
    FilterButtons[Outfits]->object().SetActive(HasLearned(Lesson::AlpacaAccessory));
    ShowMode();
    UpdateUI();
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    if (herd.empty())
        m_guest->SetLook(DynamicManager::DefaultLookstats);
    else
        m_guest->SetAlpaca(herd.front());
    Tell(HintStep::OPENINVENTORY);
    ShowHud(false);
}

void UI_Inventory::OnUpdateUI() {
    if (object().IsActive() && !m_recyclingState) UpdateUI();
}

// --- The list

void UI_Inventory::OnTab(int tab) {
    if (m_recyclingState || tab == m_tab) return;
    m_tab = tab;
    if (!object().IsActive()) return;
    Tell(Tabs[tab].hint);
    UpdateUI();
}

void UI_Inventory::OnFilterButtonClick(int tab, bool) {
    if (m_recyclingState || tab < 0 || tab >= int(std::size(Tabs))) return;
    m_tab = tab;
    FilterButtons.at(std::size_t(tab))->SetOn(true);
}

UI_InventoryContainer::Items UI_Inventory::ItemsOfTab() const {
    auto items = UI_InventoryContainer::ItemsOf(Tabs[m_tab].filter);
    if (m_tab == Materials)
        for (const char* type : {goods::Tickets, goods::Pigment, goods::Fabric, goods::Key})
            if (const auto counter = CounterItem(type); counter->Level() > 0) items.push_back(counter);
    return items;
}

void UI_Inventory::UpdateUI() {
    m_inventoryPanel->IsPiled = !m_recyclingState;  // one by one they are thrown away
    const auto items = ItemsOfTab();
    m_speech->SetActive(!items.empty() && !m_recyclingState);
    m_inventoryPanel->Init(items, [this](const Shared<Item>& item) { ClickOnItem(item); }, true);
}

void UI_Inventory::ClickOnItem(const Shared<Item>& item) {
    if (m_recyclingState) return Mark(item);
    const auto cell = m_inventoryPanel->ButtonOf(*item);
    if (auto* stored = dynamic_cast<IStoreable*>(item.get())) stored->SetNewState(false, true);
    if (!cell) return;
    m_chosen = item;
    for (const auto& other : m_inventoryPanel->itemButtons) other->itemUIElement().ShowAsChosen(other == cell);
    cell->itemUIElement().ShowAsNew(false);
    cell->itemUIElement().ClickOnElement();
}

// --- Recycling

void UI_Inventory::EnableRecycling() {
    Tell(HintStep::TRIGGERRECYLE);
    m_recyclingState = !m_recyclingState;
    // What was looked at leaves room for the list.
    if (m_recyclingState && PanelNavigator::Instance->currentActivePanel.Get() != this) ScreenCancel();
    if (!m_recyclingState) m_itemsToRecycle.clear();
    for (const auto& cell : m_inventoryPanel->itemButtons) {
        cell->itemUIElement().SelectForRecycling(false);
        cell->itemUIElement().ShowAsChosen(false);
    }
    ShowMode();
    UpdateUI();
}

void UI_Inventory::ShowMode() {
    constexpr float Top = 222, Sheet = 588, Foot = 100;
    const bool mayRecycle = opens::Recycling.IsReached();
    m_drawer->Fill({0, Top, m_recyclingState ? 0 : Sheet, 0});
    m_inventoryPanel->object().Get<Rect>()->Fill({0, 0, 0, mayRecycle ? Foot : 0});
    m_RecyclingPanel->SetActive(m_recyclingState);
    m_RecycleButton->SetActive(!m_recyclingState && mayRecycle);
    for (const auto& tab : FilterButtons) tab->SetInteractable(!m_recyclingState);
    m_selectedRecycleAmountText->SetText(LocaHelper::GetPhrase("XSelected", m_itemsToRecycle.size()));
    m_recycle->SetNotYet(m_itemsToRecycle.empty());
}

void UI_Inventory::Mark(const Shared<Item>& item) {
    const auto* waste = dynamic_cast<const ISalvageable*>(item.get());
    if (!waste || !waste->CanSalvage()) return TellPlayer(LocaHelper::GetPhrase("ThisItemCannotBeRecycled"));
    const bool isMarked = std::erase(m_itemsToRecycle, item) == 0;
    if (isMarked) m_itemsToRecycle.push_back(item);
    if (const auto cell = m_inventoryPanel->ButtonOf(*item)) cell->itemUIElement().SelectForRecycling(isMarked);
    ShowMode();
}

void UI_Inventory::recycleSelectedItems() {
    const auto marked = std::exchange(m_itemsToRecycle, {});
    UI_InventoryContainer::Items results;
    auto& inventory = Inventory::Instance();
    for (const auto& item : marked) {
        auto* waste = dynamic_cast<ISalvageable*>(item.get());
        if (item->IsDeleted || !waste->CanSalvage()) continue;
        std::ranges::copy(waste->GetSalvageResultItems(), std::back_inserter(results));
        inventory.Remove(item);
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "RecycleProduct", 1);
    }
    if (results.empty()) return;
    ScreenCancel();
    ShowReward(Summed(results));
    inventory.SaveInventory(false);
}

}  // namespace tundrel
