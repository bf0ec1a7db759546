#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "trading/booth/trading_element_container.h"

namespace tundrel {

class Booth;

/// A card for one who goes to the market: the booth itself, an alpaca, a helper, or a place that is free.
class BoothShowcaseEntity : public engine::Component {
public:
    using EntityType = TradingElementContainer::TradingEntityType;

    void init(const engine::Shared<Booth>& booth);
    void init(const engine::Shared<Item>& member);  ///< an alpaca or a worker
    void initEmpty(EntityType entityType);
    void initLocked(EntityType entityType, uint level);  ///< opens with this level of the office

    int CombatPower = 0;
    EntityType m_entityType{};
    const engine::Shared<Item>& SelectedItem() const { return selectedItem; }  ///< none: a free place

    static void ShowBoothUI();

private:
    /// One of the buttons is seen, and does the same as a tap on the picture.
    void SetUp(const std::string& name, const engine::Ref<engine::Button>& button, std::function<void()> tap);
    void ShowPower();

    engine::Shared<Item> selectedItem;

    engine::Ref<engine::Button> m_entityPickButton, m_viewButton, m_editBoothButton, m_EquipHumanButton, m_swapButton;
    engine::Ref<engine::Text> m_entityName, m_tradingPower, m_swapWord, m_wish, m_laterLevel;
    engine::Ref<engine::Object> m_totalPowerIcon, m_member, m_place, m_better, m_later;
    engine::Ref<engine::RawImage> m_face;
    engine::Ref<engine::Image> m_missing;  // who could come

    BOOST_DESCRIBE_CLASS(BoothShowcaseEntity, (engine::Component), (), (),
                         (m_entityPickButton, m_viewButton, m_editBoothButton, m_EquipHumanButton, m_swapButton,
                          m_entityName, m_tradingPower, m_swapWord, m_wish, m_totalPowerIcon, m_member, m_place,
                          m_better, m_face, m_missing, m_later, m_laterLevel))
};

}  // namespace tundrel
