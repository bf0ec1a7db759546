/*
 * Shows a list of items in a small set of reused cells. Both `Init` overloads end in `Fill`, which
 * marks the new ones, piles equal things if asked, works out the window in sight and starts a
 * routine that fills cells over several frames. Once that is done, `LateFrame` compares the window
 * with the scroll position and `MoveTo` hands cells on to other items. Cell `i` stands for item
 * `m_window.first + i`, and the layout's padding stands in for the lines without cells. A flagged
 * item must be set before the filling that is to scroll and point to it.
 */
#include "ui/characters/widgets/ui_inventory_container.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "framework/cutout_hint_option.h"
#include "game/game_data_manager.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_InventoryContainer> known;

// --- What is shown

namespace {

/// Where all is new, nothing is: three things at most, and only the first of its kind. Supplies never are.
UI_InventoryContainer::Items NewOnesOf(const UI_InventoryContainer::Items& items) {
    constexpr std::size_t Most = 3;
    std::map<std::string_view, int> kinds;
    for (const auto& item : items) ++kinds[item->ItemTypeName()];
    UI_InventoryContainer::Items found;
    for (const auto& item : items) {
        // A kind must be alone both here and in the inventory, since this list may be only a
        // filtered part of it.
        if (kinds[item->ItemTypeName()] > 1) continue;
        const auto stored = dynamic_cast<const IStoreable*>(item.get());
        if (stored && stored->GetNewState() && !Cast<ResourceItem>(item) &&
            Inventory::Instance().GetItemByName(item->ItemTypeName()).size() == 1)
            found.push_back(item);
    }
    // Highest `UniqueID` first, so of 3, 8, 9, 12 and 15 the stars go to 15, 12 and 9.
    std::ranges::sort(found, std::greater(), [](const auto& item) { return item->UniqueID; });
    if (found.size() > Most) found.resize(Most);
    return found;
}

template <class Kind>
UI_InventoryContainer::Items Sorted(List<Kind> items) {
    // Stable, so items that compare equal keep the order the inventory gave them.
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
            // The one filter whose items stay in the inventory's order; the other lists are
            // sorted.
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
    // A copy, because cells are filled in later frames and while scrolling, when the caller's
    // equipment may be gone.
    m_equipment = equipment ? std::optional(*equipment) : std::nullopt;
    m_skillLevel = skillLevel;
    Fill(marksNew, true);
}

void UI_InventoryContainer::Init(Items items, Action action, bool marksNew, bool shown) {
    m_items = std::move(items);
    m_action = std::move(action);
    // Without equipment `FillCell` shows no arrow and doesn't read the old skill level.
    m_equipment.reset();
    Fill(marksNew, shown);
}

void UI_InventoryContainer::Clear() { Init(Items(), {}, false); }

// --- Filling: one at a time, whoever asks last

static constexpr float CellWidth = 102;

static float LengthOfLine(const LayoutGroup& layout) {
    const auto* grid = dynamic_cast<const Grid*>(&layout);
    return (grid ? grid->Cell.y : CellWidth) + layout.Spacing;
}

void UI_InventoryContainer::StopFilling() {
    // The routine runs on the game's manager, not on this component, so `Destroyed` has to stop it
    // before it resumes on a list that is gone.
    if (const auto game = GameDataManager::Instance) game->Stop(m_filling);
    m_filling = {};
}

void UI_InventoryContainer::Fill(bool marksNew, bool shown) {
    StopFilling();
    // The order matters: stars and `m_count` are taken from all items, before `m_items` shrinks to
    // the tops of the piles.
    m_new = marksNew ? NewOnesOf(m_items) : Items();
    m_count = int(m_items.size());
    m_piles = IsPiled ? ItemPiles(m_items, compareItem) : ItemPiles();
    if (IsPiled) m_items = m_piles.Tops();
    m_filled = 0;
    m_window = {.count = m_items.size()};
    // Comes before `InSight`, which measures lines with the spacing set here.
    if (IsPiled) SpreadOut();
    if (object().Get<ScrollView>()) m_window = InSight();
    if (compareItem) ScrollToFlagged();
    for (std::size_t i = m_window.count; i < itemButtons.size(); ++i) itemButtons[i]->object().SetActive(false);
    KeepLength();
    if (m_empty) m_empty->SetActive(m_items.empty());
    // It goes on while the panel is hidden.
    if (!m_items.empty()) m_filling = GameDataManager::Instance->Start(FillCells(shown));
    ShowPlaces(shown && IsPiled && !m_items.empty());
}

Routine UI_InventoryContainer::FillCells(bool shown) {
    constexpr std::size_t FirstBatch = 20, Batch = 49;  // a new list has its cells still to be made
    // Only a container's first filling uses the small batch. With 30 cells in the window it makes
    // 20, waits a frame and makes 10; a later filling does all 30 at once.
    const std::size_t batch = std::exchange(m_isFirst, false) ? FirstBatch : Batch;
    while (m_filled < m_window.count) {
        const std::size_t end = std::min(m_filled + batch, m_window.count);
        for (; m_filled < end; ++m_filled) {
            Cell(m_filled).object().SetActive(shown);
            FillCell(m_filled);
        }
        if (m_filled < m_window.count) co_await NextFrame();
    }
}

/// In a row that scrolls to the side, the next thing begins where the drawer ends: none is cut.
void UI_InventoryContainer::SpreadOut() {
    const auto layout = m_content->Get<LayoutGroup>();
    if (!layout || layout->Direction() != 0 || !object().Get<ScrollView>()) return;
    // Kept once, because `Spacing` is overwritten below and the next filling must start from the
    // drawn value.
    if (!m_spacing) m_spacing = layout->Spacing;
    const float room = object().Get<Rect>()->Width() - (m_padding ? *m_padding : layout->Padding).left;
    // With a room of 500 and a spacing of 10, 500 / 112 gives 4 whole cells. The spacing becomes
    // 500 / 4 - 102 = 23, so the fifth begins exactly at the edge. If not even one fits, the drawn
    // spacing stays, which also avoids dividing by zero.
    const float whole = std::floor(room / (CellWidth + *m_spacing));
    layout->Spacing = whole < 1 ? *m_spacing : room / whole - CellWidth;
}

/// A drawer isn't half empty, it has room for more.
void UI_InventoryContainer::ShowPlaces(bool on) {
    const auto layout = m_content->Get<LayoutGroup>();
    std::size_t missing = 0;
    if (on && layout && object().Get<ScrollView>()) {
        const int axis = layout->Direction();
        // One spacing is added because the last line needs none after it.
        const float seen = object().Get<Rect>()->Size()[axis] - layout->Padding.Both()[axis] + layout->Spacing;
        const std::size_t whole = std::size_t(std::max(0.0f, seen) / LengthOfLine(*layout)) * m_window.line;
        // The `min` keeps the unsigned difference from wrapping when there are more items than
        // places.
        missing = whole - std::min(whole, m_items.size());
    }
    while (m_places.size() < missing) m_places.push_back(&Template("kit/no-item").Copy(m_content.Get()));
    for (std::size_t i = 0; i < m_places.size(); ++i) {
        m_places[i]->SetActive(i < missing);
        // Moves each to the end, behind cells that were added after it.
        m_places[i]->SetIndex(m_content->ChildCount() - 1);
    }
}

UI_PickButton& UI_InventoryContainer::Cell(std::size_t index) {
    while (itemButtons.size() <= index) {
        auto& cell = *Template("kit/cell").Copy(m_content.Get()).Get<UI_PickButton>();
        // Attached once per cell. `Press` asks the cell for its item at that moment, so cells can
        // change their item without a new handler.
        cell.button().OnClick.Add([this, &cell] { Press(cell); });
        itemButtons.emplace_back(&cell);
    }
    return *itemButtons[index];
}

void UI_InventoryContainer::FillCell(std::size_t index) {
    auto& cell = *itemButtons[index];
    auto& element = cell.itemUIElement();
    const auto& item = m_items[m_window.first + index];
    // The first of its kind in the list, which is the best one when the list is sorted. The item
    // itself is in `m_items`, so something is always found.
    const auto best =
        std::ranges::find_if(m_items, [&](auto& any) { return any->ItemTypeName() == item->ItemTypeName(); });
    cell.object().SetName(item->ItemTypeName() + (*best == item ? "" : " once more"));  // lessons mean the best
    element.SetSprite(item);
    if (const int pile = m_piles.CountBelow(*item); pile > 1) element.ShowCount(pile);
    const auto gear = dynamic_cast<const IStatable*>(item.get());
    const bool isBetter =
        m_equipment && gear &&
        gear->CheckItemImprovementOnSlot(*m_equipment, uint(GamedataHandler::GetPlayerLevel().Level), m_skillLevel);
    element.ShowAsBetter(isBetter);
    // An arrow takes precedence over a star.
    element.ShowAsNew(!isBetter && std::ranges::count(m_new, item) != 0);
    if (Dress) Dress(cell);
    if (compareItem && item == compareItem) PointAt(cell);
}

void UI_InventoryContainer::Press(const UI_PickButton& cell) {
    // A copy, and the flag is checked before the action too, because the action may refill this
    // list and put something else on the cell.
    const auto item = cell.GetItem();
    if (!item) return;
    const bool wasFlagged = compareItem && item == compareItem;
    if (m_action) m_action(item);
    if (!wasFlagged) return;
    compareItem = nullptr;
    TellHint(std::exchange(compareID, 0));
}

// --- What is in sight

/// With a line more on either side.
UI_InventoryContainer::Window UI_InventoryContainer::InSight() const {
    const auto view = object().Get<ScrollView>();
    const auto layout = m_content->Get<LayoutGroup>();
    const auto* grid = dynamic_cast<const Grid*>(layout.Get());
    const int axis = layout->Direction();
    const float length = LengthOfLine(*layout), seen = object().Get<Rect>()->Size()[axis];
    const std::size_t line = grid ? std::size_t(std::max(1, grid->ColumnCount())) : 1;
    const std::size_t lines = (m_items.size() + line - 1) / line;
    // The 4 covers lines cut at the edges and the spare ones. A view of 500 with lines of 125 gets
    // 4 + 4 = 8, or fewer if the list is shorter.
    const std::size_t shown = std::min(lines, std::size_t(std::max(0.0f, seen) / length) + 4);

    const float hidden = std::max(0.0f, view->Content().Size()[axis] - seen);
    // A vertical view has `y` at 1 when it is at the top, a horizontal one `x` at 0 when it is at
    // the start.
    const float scrolled = hidden * (axis == 1 ? 1 - view->Place().y : view->Place().x);
    const std::size_t first = std::min(std::size_t(std::max(0.0f, scrolled / length - 1)), lines - shown);
    return {first * line, std::min(shown * line, m_items.size() - first * line), line};
}

/// A hint can only point at what is there.
void UI_InventoryContainer::ScrollToFlagged() {
    const auto view = object().Get<ScrollView>();
    const std::size_t flagged = std::size_t(std::ranges::find(m_items, compareItem) - m_items.begin());
    if (!view || flagged == m_items.size() || flagged < m_window.first + m_window.count) return;
    // The place is a share of the whole length, so the padding has to be right before it is set.
    KeepLength();
    const float share = float(flagged / m_window.line) / float(m_items.size() / m_window.line);
    view->SetPlace({share, 1 - share});
    m_window = InSight();
}

void UI_InventoryContainer::LateFrame() {
    // Waits for the routine to finish, as both it and `MoveTo` change cells and `m_filled`.
    if (m_items.empty() || !IsFilled() || !object().Get<ScrollView>()) return;
    if (const auto window = InSight(); window != m_window) MoveTo(window);
}

/// What stays in sight keeps its cell; the others go round to the other end.
void UI_InventoryContainer::MoveTo(const Window& window) {
    const std::size_t cells = m_window.count, last = m_window.first, next = window.first;
    const auto begin = itemButtons.begin(), end = begin + std::ptrdiff_t(cells);
    // When a window of 8 moves from item 7 to 9, the first two cells go to the end and only they
    // need filling. After a jump of 8 or more nothing is kept, so nothing is rotated.
    if (next > last && next - last < cells) std::rotate(begin, begin + std::ptrdiff_t(next - last), end);
    if (next < last && last - next < cells) std::rotate(begin, end - std::ptrdiff_t(last - next), end);
    m_window = window;
    // The loop below fills the whole window in this frame, so `IsFilled` stays true.
    m_filled = window.count;
    for (std::size_t i = 0; i < window.count; ++i) {
        auto& cell = Cell(i);
        cell.object().SetIndex(int(i));
        cell.object().SetActive(true);
        if (cell.GetItem() != m_items[window.first + i]) FillCell(i);
    }
    for (std::size_t i = window.count; i < itemButtons.size(); ++i) itemButtons[i]->object().SetActive(false);
    KeepLength();
}

/// The list is as long as if all of it were there.
void UI_InventoryContainer::KeepLength() {
    const auto layout = m_content->Get<LayoutGroup>();
    if (!layout || !object().Get<ScrollView>()) return;
    // Saved on the first call, before anything is added. Each call starts from it again, otherwise
    // the additions would pile up.
    if (!m_padding) m_padding = layout->Padding;
    const auto lines = [this](std::size_t items) { return float((items + m_window.line - 1) / m_window.line); };
    // With 100 items in lines of 5, each 125 long, and a window of 40 from item 10, this is 2 *
    // 125 = 250 before and (20 - 10) * 125 = 1250 after.
    const float length = LengthOfLine(*layout), before = lines(m_window.first) * length;
    const float after = (lines(m_items.size()) - lines(m_window.first + m_window.count)) * length;
    layout->Padding = *m_padding;
    (layout->Direction() == 1 ? layout->Padding.top : layout->Padding.left) += before;
    (layout->Direction() == 1 ? layout->Padding.bottom : layout->Padding.right) += after;
}

UI_PickButton* UI_InventoryContainer::ButtonOf(const Item& item) const {
    // Cells hold only the top of a pile, so an item further down is looked up through its pile.
    const auto shows = [top = m_piles.PileOf(item)](const auto& cell) { return cell->GetItem().get() == top; };
    const auto found = std::ranges::find_if(itemButtons, shows);
    return found == itemButtons.end() ? nullptr : found->Get();
}

// --- Hints

void UI_InventoryContainer::FlagItemWithID(const Shared<Item>& item, int CompareID) {
    compareItem = item;
    compareID = CompareID;
}

// Sent again whenever the flagged item is filled into a cell, until `Press` clears the flag.
void UI_InventoryContainer::PointAt(UI_PickButton& cell) {
    const CutoutHintOption hint{.RectTransform = cell.object().Get<Rect>()};
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArgSpec(hint, {.valueBool = true})});
}

}  // namespace tundrel
