#pragma once

#include <vector>

#include "framework/ui_panel.h"
#include "ui/trading/booth/booth_showcase_entity.h"
#include "ui/trading/booth/booth_spawn.h"

namespace tundrel {

/// Everybody who goes to the market, and the places that are still free or open later.
class UI_BoothShowcasePanel : public UIPanel {
public:
    void init();

    // What guided steps point at
    BoothShowcaseEntity& GetBoothShowcaseEntity(int index) const { return *m_showcaseEntities.at(std::size_t(index)); }
    int EntityCount() const { return int(m_showcaseEntities.size()); }

private:
    void Shown() override;
    void Hidden() override;
    void LateFrame() override;

    engine::Ref<engine::Text> playerBoothPowerEstimate;
    engine::Ref<BoothSpawn> m_booth;
    engine::Ref<engine::Rect> m_room;  // behind it
    std::vector<engine::Ref<BoothShowcaseEntity>> m_showcaseEntities;

    BOOST_DESCRIBE_CLASS(UI_BoothShowcasePanel, (UIPanel), (), (),
                         (playerBoothPowerEstimate, m_booth, m_room, m_showcaseEntities))
};

}  // namespace tundrel
