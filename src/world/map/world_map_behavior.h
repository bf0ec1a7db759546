#pragma once

#include <vector>

#include "economy/progress_manager.h"
#include "engine/input/picking.h"
#include "engine/scene/object.h"

namespace tundrel {

class PlaceOnMap;
class WorldMapPicture;

/// A land or one of the five places on the world map: may one enter, and what waits there? Its look comes and goes with
/// the map's pictures; the button itself is there as long as the farm, for lessons to point at.
class WorldMapButtonBehavior : public engine::Component {
public:
    void init();  ///< each time the world map is shown
    MapButtonState LockedState() const { return m_mapButtonState; }
    const engine::Ref<engine::BoxCollider>& Collider() const { return m_collider; }
    void SelectForHint() { Point(true); }
    void DeselectForHint() { Point(false); }
    void AuctionHouseUpdate();  ///< what waits there has changed

    engine::Ref<PlaceOnMap> Look;  ///< none while the map is not shown

private:
    void Shown() override;
    void Hidden() override;
    void InitBiom();
    void InitUtil();
    bool IsUtilLocked() const;
    void Reveal();
    void Point(bool on);
    void updateBiomDailyIndicator();

    engine::Ref<engine::BoxCollider> m_collider;
    int m_biomIndex = 0;
    bool m_isUtilsButton = false;
    MapButtonState m_mapButtonState = MapButtonState::Locked;
    bool SessionRevealed = false;
    bool m_isFlagged = false;  // an arrow points at it

    BOOST_DESCRIBE_CLASS(WorldMapButtonBehavior, (engine::Component), (), (),
                         (m_collider, m_biomIndex, m_isUtilsButton))
};

/// All that can be tapped on the world map.
class WorldMapBehavior : public engine::Component {
public:
    std::vector<engine::Ref<WorldMapButtonBehavior>> Bioms;  ///< in the order of the story, and what is still to come
    std::vector<engine::Ref<WorldMapButtonBehavior>>
        Utils;  ///< auction house, hikes, bus rush, world shop, talent show

    void Dress(WorldMapPicture& picture);  ///< before it is shown

private:
    void Shown() override;
    void InviteTheHerd();

    engine::Ref<WorldMapPicture> m_picture;

    BOOST_DESCRIBE_CLASS(WorldMapBehavior, (engine::Component), (Bioms, Utils), (), ())
};

}  // namespace tundrel
