#pragma once

#include "core/event_bus.h"
#include "engine/ui/image.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

struct BoothTable;

/// A booth with all its pieces, as it stands at the market. The player's own team is there, too: one sells, the others
/// stand round it as far as there are places for them.
class BoothSpawn : public engine::Component {
public:
    void Show(const BoothTable& table, bool isGolden);

private:
    void Created() override;
    void Hidden() override;
    void InitBooth(const EventArgs& args);
    void ShowTeam(const BoothTable& table);

    engine::Ref<engine::Object> m_stand, m_shine, m_hen, m_sellingHen;  // stand in for whoever is missing
    engine::Ref<engine::Image> m_wall, m_frame, m_counter, m_cloth, m_roof, m_stage, m_addon, m_miniAddon;
    std::vector<engine::Ref<HumanUIRendererBehavior>> m_helpers;
    std::vector<engine::Ref<AlpacaUIRendererBehavior>> m_alpacas;
    std::vector<engine::Ref<engine::Object>> m_podiums;  // of each alpaca; the first may be a stage that was built
    std::vector<const Item*> m_shown;                    // who stands there

    BOOST_DESCRIBE_CLASS(BoothSpawn, (engine::Component), (), (),
                         (m_stand, m_shine, m_hen, m_sellingHen, m_wall, m_frame, m_counter, m_cloth, m_roof, m_stage,
                          m_addon, m_miniAddon, m_helpers, m_alpacas, m_podiums))
};

}  // namespace tundrel
