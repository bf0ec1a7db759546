#pragma once

#include <set>
#include <vector>

#include "engine/scene/object.h"
#include "engine/ui/button.h"

namespace tundrel {

/// The bag of tricks: nine pockets, and the two that go along to the market. A tap packs one or takes it out.
class UI_UseableSmallInventoryBehavior : public engine::Component {
public:
    void initUsableCrafting();  ///< shows what is in it now
    engine::Calls<> OnChange;   ///< the player has packed something else

private:
    void Created() override;
    void Shown() override { initUsableCrafting(); }
    void Hidden() override { m_known.clear(); }
    void InitEquippedTradingSlots();
    void InitAvailableUsables();
    void ClickOnAvailableSlot(int index);
    void ClickOnEquipmentSlot(int index);
    void GoToLaboratory();
    void Change();

    std::vector<engine::Ref<engine::Object>> m_pockets, m_places;
    engine::Ref<engine::Object> m_madeAt;              // new ones jump from there into their pockets
    engine::Ref<engine::Object> m_empty;               // says where tricks come from
    std::vector<engine::Ref<engine::Object>> m_notes;  // beside the bag: what those in its places do
    std::set<uint> m_known;                            // all that was in them before; nothing while it is closed
    BOOST_DESCRIBE_CLASS(UI_UseableSmallInventoryBehavior, (engine::Component), (), (),
                         (m_pockets, m_places, m_madeAt, m_empty, m_notes))
};

}  // namespace tundrel
