#pragma once

#include <string>
#include <vector>

#include "engine/scene/object.h"
#include "world/areas/area_map_button.h"

namespace tundrel {

class BerryBushBehaviour;
struct AreaPlan;

/// One land from near: its picture, and a button for each market. Its object is active exactly while it is shown.
/// OverWorldManager calls, in this order:
///   a land was tapped      UnloadOldMap of the last one, init of all buttons, LoadMap
///   behind the clouds      waits for IsLoaded, points the camera (LastScreen), activates the object
///   somebody taps          CollectBerry, then the colliders of the buttons
///   the world map is back  deactivates it: it lets its picture go
class AreaMapBehavior : public engine::Component {
public:
    void LoadMap();
    bool IsLoaded() const { return m_isLoaded; }
    void UnloadOldMap();

    /// Markets count from 0 and are there also while the area is hidden: arrows and lessons point at them.
    AreaMapButton& Button(int mission);
    int ButtonCount() const;
    bool CollectBerry(const engine::Ray& ray);  ///< true: a ripe bush took the tap
    float LastScreen() const;                   ///< x of its middle; that of the first one is 0

private:
    void Shown() override;
    void Hidden() override;
    void GetLoadedOverworld(engine::Object& original);
    const AreaPlan& Plan() const;
    int Number() const;
    void MakeButtons();
    int NextMarket() const;
    void GrowBerries();

    std::string LoadedAreaMap;  // the item whose bundle has the picture: "AreaMap1"
    std::vector<engine::Ref<AreaMapButton>> m_areaMapButtons;
    engine::Ref<engine::Object> spawnedAreaMap;
    engine::Ref<BerryBushBehaviour> m_berryBush;
    bool m_isLoaded = false;

    BOOST_DESCRIBE_CLASS(AreaMapBehavior, (engine::Component), (), (), (LoadedAreaMap))
};

}  // namespace tundrel
