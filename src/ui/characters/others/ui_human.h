#pragma once

#include <vector>

#include "framework/ui_panel.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/equip_choice.h"
#include "ui/characters/widgets/name_editor.h"
#include "ui/characters/widgets/skills_display_element.h"
#include "ui/characters/widgets/stat_display_element.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

class EventArgs;
class Worker;

/// Everything about one worker: what he is good at, what he wears and could wear, and the way out.
class UI_Human : public UIPanel {
public:
    void setHumanInformation(const engine::Shared<Worker>& worker, bool cannotFire);

    void OnFireButtonClick();
    void OnPowerButtonClick();
    void OnLockedInventoryButtonClick();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void OnUpdateUI();
    void UpdateElement(const EventArgs& args);
    void ChangeSelectionSlot(int slot);

    void init();
    void ShowSlots();
    void ShowPower();
    void ShowPlace();
    void Fire();

    engine::Shared<Worker> m_worker;
    bool m_cannotFireHuman = false;
    int m_currentPower = 0;  // as it was shown last
    EquipChoice m_choice;

    engine::Ref<CharacterStage> m_stage;
    engine::Ref<NameEditor> NameText;
    engine::Ref<engine::Text> m_powerText, m_place;
    engine::Ref<engine::Image> m_room, m_things, m_sign;
    engine::Ref<engine::Button> m_powerButton, HumanFireButton;
    engine::Ref<StatList> m_stats;
    engine::Ref<SkillsDisplayElement> Text_Skills_Trading;
    std::vector<engine::Ref<SkillsDisplayElement>> Text_Skills_Production;
    engine::Ref<UI_InventoryContainer> m_inventoryPanel;
    std::vector<engine::Ref<UI_PickButton>> m_PickButtons;  // what he wears
    std::vector<engine::Ref<engine::Object>> m_freeSlots;
    engine::Ref<engine::Object> m_low, m_guest, m_where;

    BOOST_DESCRIBE_CLASS(UI_Human, (UIPanel), (), (),
                         (NameText, m_powerText, m_place, m_room, m_things, m_sign, m_where, m_powerButton,
                          HumanFireButton, m_stats, Text_Skills_Trading, Text_Skills_Production, m_inventoryPanel,
                          m_PickButtons, m_freeSlots, m_low, m_guest, m_stage))
};

}  // namespace tundrel
