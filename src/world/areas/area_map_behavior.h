#pragma once

#include <string>
#include <vector>

#include "economy/progress_manager.h"
#include "engine/input/picking.h"
#include "engine/scene/object.h"

namespace tundrel {

/// A market on the road of an area. It shows its state; OverWorldManager answers the taps on its collider.
class AreaMapButton : public engine::Component {
public:
    /// Each time the area is set up, before it is shown. Behind the last market that there is, it is pale and deaf.
    void init(MapButtonState state, bool isBossLevel, bool commingSoonOverride);
    MapButtonState ButtonState() const { return m_buttonState; }
    const engine::Ref<engine::BoxCollider>& Collider() const { return m_clickCollider; }
    bool PreviousIsCommingSoon() const { return m_previousIsCommingSoon; }
    void SelectForHint();
    void DeselectForHint();

private:
    MapButtonState m_buttonState = MapButtonState::Locked;
    bool m_isBossLevel = false, m_previousIsCommingSoon = false;
    engine::Ref<engine::BoxCollider> m_clickCollider;
    engine::Ref<engine::Object> m_arrowAnimation;

    BOOST_DESCRIBE_CLASS(AreaMapButton, (engine::Component), (), (), (m_clickCollider, m_arrowAnimation))
};

/// One land from near: its picture, and a button for each market. Its object is active exactly while it is shown.
/// OverWorldManager calls, in this order:
///   a land was tapped      UnloadOldMap of the last one, init of all buttons, LoadMap
///   behind the clouds      waits for IsLoaded, points the camera (LastScreen), activates the object
///   somebody taps          CollectBerry, then the colliders of the buttons
///   the world map is back  deactivates it: it lets its picture go
class AreaMapBehavior : public engine::Component {
public:
    bool HasPicture() const;  ///< without one, the land leads straight to its next market
    void LoadMap();
    bool IsLoaded() const { return m_isLoaded; }
    void UnloadOldMap();

    /// Markets count from 0 and are there also while the area is hidden: arrows and lessons point at them.
    AreaMapButton& Button(int mission);
    int ButtonCount() const { return int(m_areaMapButtons.size()); }
    bool CollectBerry(const engine::Ray& ray);         ///< true: a ripe bush took the tap
    float LastScreen() const { return m_lastScreen; }  ///< x of its middle; that of the first one is 0

private:
    void Hidden() override { UnloadOldMap(); }
    void GetLoadedOverworld(engine::Object& original);

    std::string LoadedAreaMap;  // the item whose bundle has the picture: "AreaMap1"
    std::vector<engine::Ref<AreaMapButton>> m_areaMapButtons;
    engine::Ref<engine::Object> spawnedAreaMap;
    bool m_isLoaded = false;
    float m_lastScreen = 0;

    BOOST_DESCRIBE_CLASS(AreaMapBehavior, (engine::Component), (), (), (LoadedAreaMap, m_areaMapButtons, m_lastScreen))
};

}  // namespace tundrel
