#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/shared.h"
#include "items/equipment.h"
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

/// A list of things to tap, in rows of cells or on a shelf. Cells are made when they are first needed and used again;
/// a long list comes a batch a frame, so that it opens at once.
class UI_InventoryContainer : public engine::Component {
public:
    using Items = std::vector<engine::Shared<Item>>;
    using Action = std::function<void(const engine::Shared<Item>&)>;

    /// What the filter shows, best first. An arrow marks what would improve the equipment.
    void Init(ItemFilterType filter, Action action, bool marksNew, const EquippedItems* equipment = nullptr,
              int skillLevel = 0);
    void Init(Items items, Action action, bool marksNew, bool shown = true);
    void Clear();

    static Items ItemsOf(ItemFilterType filter);
    int PickMaterialCount() const { return int(m_items.size()); }
    UI_PickButton* ButtonOf(const Item& item) const;  ///< null when no cell shows it
    bool IsFilled() const { return m_filled == m_items.size(); }

    /// The next filling points at this item; whoever taps it has done that step.
    void FlagItemWithID(const engine::Shared<Item>& item, int CompareID);

    std::vector<engine::Ref<UI_PickButton>> itemButtons;  // in the order of the list; those beyond it are hidden

private:
    void Destroyed() override { StopFilling(); }
    void Fill(bool marksNew, bool shown);
    engine::Routine FillCells(bool marksNew, bool shown);
    void StopFilling();
    UI_PickButton& Cell(std::size_t index);
    void FillCell(std::size_t index, bool marksNew, uint playerLevel);
    void PointAt(UI_PickButton& cell);
    void Press(std::size_t index);

    Items m_items;
    std::size_t m_filled = 0;
    Action m_action;
    std::optional<EquippedItems> m_equipment;
    int m_skillLevel = 0;
    engine::RoutineHandle m_filling;
    bool m_isFirst = true;

    engine::Shared<Item> compareItem;
    int compareID = 0;

    engine::Ref<engine::Object> m_content;
    engine::Ref<engine::Object> m_empty;  // seen instead of an empty list
    BOOST_DESCRIBE_CLASS(UI_InventoryContainer, (engine::Component), (), (), (m_content, m_empty))
};

}  // namespace tundrel
