#pragma once

#include <vector>

#include "core/event_bus.h"
#include "engine/ui/rect.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/stat_display_element.h"
#include "ui/characters/widgets/ui_pick_button.h"

namespace tundrel {

struct IEquippable;

/// Something to wear, and what would change with it. Whoever would wear it stands beside it: both have it on already,
/// and a helper has her places next to her, the one that would be emptied in a ring.
class UI_EquipItemUI : public UIPanel {
public:
    /// The wearer, the thing, and what it would replace. The wearer's ID is the slot; with valueBool only that one.
    void init(const EventArgs& args);
    void Refresh();

    void SwapSlots();    ///< puts it on
    void UnequipSlot();  ///< takes it off
    void ClickOnGear();  ///< makes an outfit stronger
    void ChangeEquipCheckSlot(int slot);

private:
    void Created() override;
    void Hidden() override;
    void TryOn() const;
    void ShowPlaces(bool mayChoose);
    void ShareHeight();
    IEquippable& Wearer() const;
    bool IsWorn() const;

    EventArgs m_eventArgs;
    engine::Shared<Item> m_equipOwner, equipment1, equipment2;
    bool m_mayChoose = false;  // which place is emptied

    engine::Ref<engine::Text> m_title;
    engine::Ref<UI_PickButton> m_offered, m_worn;
    engine::Ref<engine::Object> m_wornSide, m_arrow, m_equipButton, m_unequipButton, m_gearButton;
    engine::Ref<engine::Text> m_offeredLevel, m_wornLevel, m_equipWords, gearPowerLevel;
    engine::Ref<StatList> m_stats;
    engine::Ref<engine::Rect> m_changes;
    std::vector<engine::Ref<engine::Object>> m_places;

    BOOST_DESCRIBE_CLASS(UI_EquipItemUI, (UIPanel), (), (),
                         (m_offeredLevel, m_wornLevel, m_title, m_offered, m_worn, m_wornSide, m_arrow, m_equipButton,
                          m_unequipButton, m_gearButton, m_equipWords, gearPowerLevel, m_stats, m_changes, m_places))
};

}  // namespace tundrel
