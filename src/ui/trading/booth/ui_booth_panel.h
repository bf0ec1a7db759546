#pragma once

#include <vector>

#include "core/event_bus.h"
#include "engine/ui/controls.h"
#include "framework/ui_panel.h"
#include "items/booth_table.h"
#include "ui/characters/widgets/stat_display_element.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

/// The booth with its four pieces, and what could take their places. That of a rival can only be looked at.
class UI_BoothPanel : public UIPanel {
public:
    void init(const engine::Shared<BoothTable>& table);
    void ChangeFilter(int tab);
    void OnPowerButtonClick();
    void PressonGoldenInfo();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void UpdateUI();
    void UpdateElement(const EventArgs& args);

    bool IsMine() const { return m_table->InventoryOwner == InventoryOwner::Me; }
    void Fill();
    void ShowSlots();
    void OfferBest(std::size_t place);
    void ShowPlace(engine::Object& place, const EquippmentSlot& slot);
    void ShowStats();
    void setTradingPowerText();
    void FillList();
    void OnItemButtonClick(const engine::Shared<Item>& item);

    engine::Shared<BoothTable> m_table;
    int m_tab = 0, m_currentPower = 0;

    engine::Ref<UI_InventoryContainer> inventoryPanel;
    engine::Ref<engine::Text> m_powerText, m_likedText;
    engine::Ref<engine::Button> m_powerButton;
    engine::Ref<StatList> m_stats;
    engine::Ref<engine::Object> m_drawer, GoldenInfo;
    std::vector<engine::Ref<engine::Toggle>> FilterButtonBGs;
    std::vector<engine::Ref<engine::Object>> m_places;

    BOOST_DESCRIBE_CLASS(UI_BoothPanel, (UIPanel), (), (),
                         (inventoryPanel, m_powerText, m_likedText, m_powerButton, m_stats, m_drawer, GoldenInfo,
                          FilterButtonBGs, m_places))
};

}  // namespace tundrel
