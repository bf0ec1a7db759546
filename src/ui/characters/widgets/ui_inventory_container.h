#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "items/equipment.h"
#include "ui/characters/widgets/item_piles.h"
#include "ui/characters/widgets/ui_pick_button.h"

namespace tundrel {

/// Which of the player's things a list shows.
enum class ItemFilterType : int {
    Everything,
    AllProducts,
    SpecificMaterial,
    AllDecoration,
    AllRawMaterials,
    AllUnassignedDecoration,
    AllUnassignedProducts,
    AllUpgradeMaterials,
    AllUnassignedBoothDecoration,
    AllUnassignedStageDecoration,
    AllUnassignedAddonDecoration,
    AllUnassignedMiniAddonDecoration,
    AllUnassignedAlpacaDecorations,
    AllUnassignedAlpacaAccessories
};

/// A list of things to tap, in rows of cells or on a shelf. However long it is, there are cells only for what is in
/// sight; they are made when they are first needed, a batch a frame, and used again. Where it ends before its window
/// does, pale places follow.
class UI_InventoryContainer : public engine::Component {
public:
    using Items = std::vector<engine::Shared<Item>>;
    using Action = std::function<void(const engine::Shared<Item>&)>;

    /// What the filter shows, best first. An arrow marks what would improve the equipment, a star the newest of those
    /// that the player has never had before.
    void Init(ItemFilterType filter, Action action, bool marksNew, const EquippedItems* equipment = nullptr,
              int skillLevel = 0);
    void Init(Items items, Action action, bool marksNew, bool shown = true);
    void Clear();

    static Items ItemsOf(ItemFilterType filter);
    int PickMaterialCount() const { return m_count; }
    UI_PickButton* ButtonOf(const Item& item) const;  ///< or of the pile it lies on; null when no cell shows it
    bool IsFilled() const { return m_filled == m_window.count; }
    bool IsPiled = false;  ///< equal things lie on one cell, from the next filling on
    /// For marks of one's own: called for each cell when it shows something else.
    std::function<void(UI_PickButton&)> Dress;

    /// The next filling points at this item; whoever taps it has done that step.
    void FlagItemWithID(const engine::Shared<Item>& item, int CompareID);

    std::vector<engine::Ref<UI_PickButton>> itemButtons;  // in sight, in the order of the list; others are hidden

private:
    /// A part of the list: whole lines of it.
    struct Window {
        std::size_t first = 0, count = 0, line = 1;
        bool operator==(const Window&) const = default;
    };

    void Destroyed() override { StopFilling(); }
    void LateFrame() override;
    Window InSight() const;
    void MoveTo(const Window& window);
    void KeepLength();
    void ScrollToFlagged();
    void Fill(bool marksNew, bool shown);
    void SpreadOut();
    void ShowPlaces(bool on);
    engine::Routine FillCells(bool shown);
    void StopFilling();
    UI_PickButton& Cell(std::size_t index);
    void FillCell(std::size_t index);
    void PointAt(UI_PickButton& cell);
    void Press(const UI_PickButton& cell);

    Items m_items;  // of piled ones the tops
    int m_count = 0;
    ItemPiles m_piles;
    std::vector<engine::Ref<engine::Object>> m_places;  // without anything
    Window m_window;
    std::size_t m_filled = 0;                  // cells of it
    Items m_new;                               // they wear a star
    std::optional<engine::Margins> m_padding;  // of the layout, without what stands for the cells out of sight
    std::optional<float> m_spacing;            // of the layout, as it was drawn
    Action m_action;
    std::optional<EquippedItems> m_equipment;
    int m_skillLevel = 0;
    engine::RoutineHandle m_filling;
    bool m_isFirst = true;

    engine::Shared<Item> compareItem;
    int compareID = 0;

    engine::Ref<engine::Object> m_content;
    engine::Ref<engine::Object> m_empty;  // seen instead of an empty list
    BOOST_DESCRIBE_CLASS(UI_InventoryContainer, (engine::Component), (IsPiled), (), (m_content, m_empty))
};

}  // namespace tundrel
