#include "ui/characters/widgets/ui_inventory_container.h"

#include <algorithm>
#include <iterator>

#include "core/event_bus.h"
#include "core/game_data_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_InventoryContainer> known("UI_InventoryContainer");

// --- What is shown

namespace {

template <class Kind>
UI_InventoryContainer::Items Sorted(List<Kind> items) {
    std::ranges::stable_sort(items, [](const auto& a, const auto& b) { return a->CompareTo(b.get()) < 0; });
    return {items.begin(), items.end()};
}

UI_InventoryContainer::Items FreePieces(std::optional<SlotPosition> slot) {
    auto pieces = Inventory::Instance().GetDecoration(InventoryOwner::Me, false);
    if (slot) std::erase_if(pieces, [slot](const auto& piece) { return piece->m_slotPosition != *slot; });
    return Sorted(std::move(pieces));
}

}  // namespace

UI_InventoryContainer::Items UI_InventoryContainer::ItemsOf(ItemFilterType filter) {
    using enum ItemFilterType;
    auto& inventory = Inventory::Instance();
    constexpr auto Me = InventoryOwner::Me;
    switch (filter) {
        case Everything:
            return inventory.GetAllStoreables(Me, false);
        case AllProducts:
        case AllUnassignedProducts:
            return Sorted(inventory.GetProducts(Me, false));
        case AllDecoration:
            return Sorted(inventory.GetDecoration(Me, true));
        case AllRawMaterials:
            return Sorted(inventory.GetRawmaterials(Me));
        case AllUnassignedDecoration:
            return FreePieces({});
        case AllUpgradeMaterials:
            return Sorted(inventory.GetAllUpgradeMaterials(Me));
        case AllUnassignedBoothDecoration:
            return FreePieces(SlotPosition::Booth);
        case AllUnassignedStageDecoration:
            return FreePieces(SlotPosition::Stage);
        case AllUnassignedAddonDecoration:
            return FreePieces(SlotPosition::Addon);
        case AllUnassignedMiniAddonDecoration:
            return FreePieces(SlotPosition::MiniAddon);
        case AllUnassignedAlpacaAccessories:
            return Sorted(inventory.GetAlpacaAccessoirie(Me, false));
        case SpecificMaterial:  // the caller names it
        case AllUnassignedAlpacaDecorations:
            break;
    }
    return {};
}

void UI_InventoryContainer::Init(ItemFilterType filter, Action action, bool marksNew, const EquippedItems* equipment,
                                 int skillLevel) {
    m_items = ItemsOf(filter);
    m_action = std::move(action);
    m_equipment = equipment ? std::optional(*equipment) : std::nullopt;
    m_skillLevel = skillLevel;
    Fill(marksNew, true);
}

void UI_InventoryContainer::Init(Items items, Action action, bool marksNew, bool shown) {
    m_items = std::move(items);
    m_action = std::move(action);
    m_equipment.reset();
    Fill(marksNew, shown);
}

void UI_InventoryContainer::Clear() { Init(Items(), {}, false); }

// --- Filling: one at a time, whoever asks last

void UI_InventoryContainer::StopFilling() {
    if (const auto game = GameDataManager::Instance) game->Stop(m_filling);
    m_filling = {};
}

void UI_InventoryContainer::Fill(bool marksNew, bool shown) {
    StopFilling();
    m_filled = 0;
    for (std::size_t i = m_items.size(); i < itemButtons.size(); ++i) itemButtons[i]->object().SetActive(false);
    if (m_empty) m_empty->SetActive(m_items.empty());
    // It goes on while the panel is hidden.
    if (!m_items.empty()) m_filling = GameDataManager::Instance->Start(FillCells(marksNew, shown));
}

Routine UI_InventoryContainer::FillCells(bool marksNew, bool shown) {
    constexpr std::size_t FirstBatch = 20, Batch = 49;  // a new list has its cells still to be made
    const std::size_t batch = std::exchange(m_isFirst, false) ? FirstBatch : Batch;
    const uint playerLevel = uint(GamedataHandler::GetPlayerLevel().Level);
    while (m_filled < m_items.size()) {
        const std::size_t end = std::min(m_filled + batch, m_items.size());
        for (; m_filled < end; ++m_filled) {
            Cell(m_filled).object().SetActive(shown);
            FillCell(m_filled, marksNew, playerLevel);
        }
        if (m_filled < m_items.size()) co_await NextFrame();
    }
}

UI_PickButton& UI_InventoryContainer::Cell(std::size_t index) {
    while (itemButtons.size() <= index) {
        auto& cell = *Template("kit/cell").Copy(m_content.Get()).Get<UI_PickButton>();
        cell.button().OnClick.Add([this, place = itemButtons.size()] { Press(place); });
        itemButtons.emplace_back(&cell);
    }
    return *itemButtons[index];
}

void UI_InventoryContainer::FillCell(std::size_t index, bool marksNew, uint playerLevel) {
    auto& cell = *itemButtons[index];
    auto& element = cell.itemUIElement();
    const auto& item = m_items[index];
    element.SetSprite(item);
    const auto stored = dynamic_cast<const IStoreable*>(item.get());
    element.ShowAsNew(marksNew && stored && stored->GetNewState());
    const auto gear = dynamic_cast<const IStatable*>(item.get());
    element.ShowAsBetter(m_equipment && gear &&
                         gear->CheckItemImprovementOnSlot(*m_equipment, playerLevel, m_skillLevel));
    if (compareItem && item == compareItem) PointAt(cell);
}

void UI_InventoryContainer::Press(std::size_t index) {
    const auto item = itemButtons.at(index)->GetItem();
    if (!item) return;
    const bool wasFlagged = compareItem && item == compareItem;
    if (m_action) m_action(item);
    if (!wasFlagged) return;
    compareItem = nullptr;
    KVREventManager::TriggerEventWithID(EventName::NextHintStep, std::exchange(compareID, 0));
}

UI_PickButton* UI_InventoryContainer::ButtonOf(const Item& item) const {
    const auto shows = [&item](const auto& cell) { return cell->GetItem().get() == &item; };
    const auto found = std::ranges::find_if(itemButtons, shows);
    return found == itemButtons.end() ? nullptr : found->Get();
}

// --- Hints

void UI_InventoryContainer::FlagItemWithID(const Shared<Item>& item, int CompareID) {
    compareItem = item;
    compareID = CompareID;
}

void UI_InventoryContainer::PointAt(UI_PickButton& cell) {
    KVREventManager::TriggerEventGeneric(EventName::SetTutorialUIHint,
                                         {EventArg{.valueBool = true, .valueGameObject = &cell.object()}});
}

}  // namespace tundrel
