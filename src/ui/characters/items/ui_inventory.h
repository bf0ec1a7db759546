#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

/// The player's bag, and one of the herd who would like to know what is in it. What is tapped opens beside it; while he
/// recycles, it is marked instead.
class UI_Inventory : public UIPanel {
public:
    void OnFilterButtonClick(int tab, bool updateUI);
    void EnableRecycling();  ///< begins or ends it
    void recycleSelectedItems();

private:
    void Created() override;
    void Shown() override;
    void OnUpdateUI();
    void UpdateUI();
    void OnTab(int tab);
    void ClickOnItem(const engine::Shared<Item>& item);
    void Mark(const engine::Shared<Item>& item);
    void ShowMode();
    UI_InventoryContainer::Items ItemsOfTab() const;

    int m_tab = 0;
    bool m_recyclingState = false;
    engine::Shared<Item> m_chosen;
    std::vector<engine::Shared<Item>> m_itemsToRecycle;

    std::vector<engine::Ref<engine::Toggle>> FilterButtons;
    engine::Ref<UI_InventoryContainer> m_inventoryPanel;
    engine::Ref<AlpacaUIRendererBehavior> m_guest;
    engine::Ref<engine::Object> m_RecycleButton, m_RecyclingPanel, m_speech;
    engine::Ref<engine::Rect> m_drawer;
    engine::Ref<engine::Text> m_selectedRecycleAmountText;
    engine::Ref<engine::Button> m_recycle;

    BOOST_DESCRIBE_CLASS(UI_Inventory, (UIPanel), (), (),
                         (FilterButtons, m_inventoryPanel, m_guest, m_RecycleButton, m_RecyclingPanel, m_speech,
                          m_drawer, m_selectedRecycleAmountText, m_recycle))
};

}  // namespace tundrel
