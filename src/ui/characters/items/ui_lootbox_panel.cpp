#include "ui/characters/items/ui_lootbox_panel.h"

#include <algorithm>
#include <numeric>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "framework/ask_to_proceed.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known =
    KnownType<UI_LootboxPanel>().Call<&UI_LootboxPanel::OpenObject>().Call<&UI_LootboxPanel::OpenMultiple>();

const PanelEvent<UI_Director> opens(EventName::OpenLootboxUI, &UI_Director::LootboxPanel);

const PanelExample example("Lootbox", [] {
    for (const auto& [type, count] :
         {std::pair{"VIP Chest", 6}, {"Mystery Box", 2}, {"Supply Crate", 5}, {"Present", 3}})
        LootboxItem::Create(0, 1, type, true, InventoryOwner::Me, count);
    Bus::TriggerEvent(EventName::OpenLootboxUI);
});

constexpr auto Me = InventoryOwner::Me;

}  // namespace

void UI_LootboxPanel::Created() {
    for (int i = 0; i < int(m_lootboxSelectionElements.size()); ++i)
        m_lootboxSelectionElements[std::size_t(i)]->button().OnClick.Add([this, i] { selectLootbox(i); });
    Bus::StartListening(EventName::UpdateUI, this, &UI_LootboxPanel::OnUpdateUI);
}

void UI_LootboxPanel::Shown() {
    if (Inventory::Instance().GetLootboxesCount(Me, "") == 0) Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    ui::Relayout(object());  // the list fills its window
    setupLootboxButtons();
    Tell(HintStep::OPENLOOTBOXUI);
    Tell(Trigger::TRIGGERCHESTBUTTON);
}

void UI_LootboxPanel::Hidden() { Bus::TriggerEvent(EventName::UpdateUI); }

void UI_LootboxPanel::OnUpdateUI() {
    if (object().IsActive()) setupLootboxButtons();
}

/// Only the player's own: a visited farm and the markets have boxes, too.
UI_LootboxPanel::Boxes UI_LootboxPanel::BoxesOf(int index) {
    Boxes boxes;
    if (index < 0) return boxes;
    for (const auto& item : Inventory::Instance().GetItemByName(Types[std::size_t(index)], Me))
        if (auto box = Cast<LootboxItem>(item); box && box->GetStackSize() > 0) boxes.push_back(std::move(box));
    return boxes;
}

int UI_LootboxPanel::GetSelectedCount() const {
    const auto boxes = BoxesOf(m_selectedIdx);
    return std::accumulate(boxes.begin(), boxes.end(), 0, [](int sum, auto& box) { return sum + box->GetStackSize(); });
}

void UI_LootboxPanel::setupLootboxButtons() {
    int first = -1;
    for (int i = int(Types.size()) - 1; i >= 0; --i) {
        const auto boxes = BoxesOf(i);
        auto& cell = *m_lootboxSelectionElements.at(std::size_t(i));
        cell.object().SetActive(!boxes.empty());
        if (boxes.empty()) continue;
        cell.SetIcon(boxes.front());
        first = i;
    }
    selectLootbox(BoxesOf(m_selectedIdx).empty() ? first : m_selectedIdx);
}

void UI_LootboxPanel::selectLootbox(int index) {
    const bool isOther = std::exchange(m_selectedIdx, index) != index;
    const auto boxes = BoxesOf(index);
    if (boxes.empty()) return;
    const std::string& type = boxes.front()->ItemTypeName();
    m_currentlySelectedLootbox_title->SetText(LocaHelper::GetItemName(type));
    m_currentlySelectedLootbox_Icon->Show(type);
    m_contents->Show(boxes.front()->GetLootboxResult());
    m_openMultipleButton->SetActive(GetSelectedCount() >= openMultipleAmount);
    for (int i = 0; i < int(Types.size()); ++i)
        m_lootboxSelectionElements[std::size_t(i)]->itemUIElement().ShowAsChosen(i == index);
    if (!isOther) return;
    Object& picture = m_currentlySelectedLootbox_Icon->object();
    picture.SetScale(Vec3(0.8f));
    Tween::Scale(picture, 1, 0.25f).Ease(Ease::OutBack);
}

// --- Opening

void UI_LootboxPanel::Open(int boxes, void (UI_LootboxPanel::*open)()) {
    const auto mine = BoxesOf(m_selectedIdx);
    if (mine.empty() || GetSelectedCount() < boxes) return;
    AskIfTooMuch(mine.front()->GetLootboxResult(), boxes, [this, open] { (this->*open)(); });
    Bus::TriggerEvent(EventName::UpdateUI);
}

void UI_LootboxPanel::OpenObject() {
    Open(1, &UI_LootboxPanel::OpenOne);
    Tell(Trigger::OPENLOOTBOX);
}

void UI_LootboxPanel::OpenMultiple() { Open(openMultipleAmount, &UI_LootboxPanel::OpenFive); }

void UI_LootboxPanel::OpenOne() {
    if (const auto boxes = BoxesOf(m_selectedIdx); !boxes.empty()) boxes.front()->OpenObject(true);
}

/// Supplies of all five are shown together, before everything else.
void UI_LootboxPanel::OpenFive() {
    if (GetSelectedCount() < openMultipleAmount) return;
    const std::string type = Types[std::size_t(m_selectedIdx)];
    auto& inventory = Inventory::Instance();
    std::vector<std::pair<std::string, uint>> supplies;
    std::vector<Shared<Item>> things;
    for (int i = 0; i < openMultipleAmount; ++i) {
        const auto box = BoxesOf(m_selectedIdx).front();
        for (const auto& reward : box->OpenObject(false)) {
            if (!Cast<ResourceItem>(reward)) {
                things.push_back(reward);
                continue;
            }
            const auto sum = std::ranges::find(supplies, reward->ItemTypeName(), &std::pair<std::string, uint>::first);
            if (sum == supplies.end())
                supplies.emplace_back(reward->ItemTypeName(), reward->Level());
            else
                sum->second += reward->Level();
        }
        inventory.ReduceCount(type, 1, true, box->Level(), -1, Me);
    }
    std::vector<Shared<Item>> shown;
    for (const auto& [supply, amount] : supplies) shown.push_back(std::make_shared<ResourceItem>(amount, supply, Me));
    shown.insert(shown.end(), things.begin(), things.end());
    inventory.SaveInventory(false);
    Report("box_opened", {{"name_id", type}});
    ShowReward(shown, type);
}

}  // namespace tundrel
