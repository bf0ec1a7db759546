#pragma once

#include <array>

#include "data/ids.h"
#include "engine/scene/object.h"

namespace tundrel {

/// The three hikes while somebody looks at them. OverWorldManager calls LoadMaps when "Hikes" was tapped on the world
/// map, waits behind the clouds until AreMapsLoaded, hides the world map and raises OpenAlpacaHikeUI_V2. The way back
/// is SwitchBaseUpdateState_WithIdx 1: behind the clouds CloseAlpacaHikeUI_V2 is raised, and the maps are let go. When
/// they don't come, ReleaseAndDeleteMaps is called alone.
class HikeMapBehavior : public engine::Component {
public:
    static engine::Ref<HikeMapBehavior> Instance;
    static constexpr const char* Bundles[] = {"HikeMap01", "HikeMap02", "HikeMap03"};

    void LoadMaps();
    bool AreMapsLoaded() const;  ///< each with its alpaca
    void ReleaseAndDeleteMaps();
    static bool IsOnHike(UniqueId alpaca);  ///< as the records say

private:
    void Created() override;
    void initMap();
    void deinitMap();

    std::array<engine::Ref<engine::Object>, 3> m_hikeMaps;
    engine::Ref<engine::Object> m_hikeCamera;

    BOOST_DESCRIBE_CLASS(HikeMapBehavior, (engine::Component), (), (), (m_hikeCamera))
};

}  // namespace tundrel
