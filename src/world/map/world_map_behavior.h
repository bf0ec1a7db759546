#pragma once

#include <vector>

#include "economy/progress_manager.h"
#include "engine/input/picking.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A land or one of the five places on the world map: its name, its clouds, and what waits there.
class WorldMapButtonBehavior : public engine::Component {
public:
    void init();  ///< each time the world map is shown
    MapButtonState LockedState() const { return m_mapButtonState; }
    const engine::Ref<engine::BoxCollider>& Collider() const { return m_collider; }
    void SelectForHint();
    void DeselectForHint();
    void AuctionHouseUpdate();  ///< the panel calls it when it closes

private:
    engine::Ref<engine::BoxCollider> m_collider;
    engine::Ref<engine::Object> m_arrowAnimation;
    int m_biomIndex = 0;
    bool m_isUtilsButton = false;
    MapButtonState m_mapButtonState = MapButtonState::Locked;

    BOOST_DESCRIBE_CLASS(WorldMapButtonBehavior, (engine::Component), (), (),
                         (m_collider, m_arrowAnimation, m_biomIndex, m_isUtilsButton))
};

/// All that can be tapped on the world map.
class WorldMapBehavior : public engine::Component {
public:
    std::vector<engine::Ref<WorldMapButtonBehavior>> Bioms;  ///< in the order of the story, then what comes later
    std::vector<engine::Ref<WorldMapButtonBehavior>> Utils;  ///< auction, hikes, bus rush, world shop, talent show

private:
    void Shown() override;

    BOOST_DESCRIBE_CLASS(WorldMapBehavior, (engine::Component), (Bioms, Utils), (), ())
};

}  // namespace tundrel
