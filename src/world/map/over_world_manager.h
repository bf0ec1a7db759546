#pragma once

#include <functional>
#include <vector>

#include "economy/progress_manager.h"
#include "engine/scene/object.h"

namespace tundrel {

class AreaMapBehavior;
class AreaMapButton;
class MapCamera;
class OverWorldCamera;
class WorldMapBehavior;
class WorldMapButtonBehavior;

/// Leads through everything beyond the farm. One in each farm scene: world::Find<OverWorldManager>().
///
///     farm (0) ---map button---> world map (1) ---a land---> area map (2)
///        ^------map button, close----|  ^ |  ^-----close------|
///                                 close | | "Hikes"
///                                    hike maps (the state stays 1)
///
/// BaseHandler owns the state, SwitchBaseUpdateState_WithIdx changes it, and taps on the maps come from there. Every
/// way but the one to the farm leads through clouds: once they are closed, the next view is put up behind them. There
/// is one way at a time; who comes second is not heard. If the pictures are not there after ten seconds, the player
/// stays where he was.
class OverWorldManager : public engine::Component {
public:
    // What BaseHandler calls
    /// The state became 1. The first action runs behind the clouds, the second one when they are gone.
    void BlendToOverworld(std::function<void()> blendAction, std::function<void()> blendComplete);
    void initOverWorld();    ///< from that first action: the world map takes the place of every other view
    void DeInitOverWorld();  ///< the state became 0
    void touchOnWorldMap();  ///< a tap in state 1 that met no element
    void touchOnAreaMap();   ///< the same in state 2

    /// From one view to the next through the clouds.
    struct Way {
        std::function<bool()> isReady;  ///< the pictures have come
        std::function<void()> swap;     ///< behind the clouds
        std::function<void()> giveUp;   ///< there, too: the pictures have not come
        std::function<void()> arrived = {};
        bool leadsHome = false;
    };
    bool IsBlending() const { return m_isBlending; }
    bool IsMapShown() const;
    void Blend(Way way);  ///< nothing while another one is on its way

    // Arrows of hints and lessons. Lands count from 0, the five places are -1 to -5.
    void FlagBiomForHint(int BiomIndex);
    void FlagMissionForHint(int Mission);  ///< in the land that was flagged last
    void UnselectFlag();
    WorldMapButtonBehavior& GetWorldMapButton(int BiomIndex) const;
    AreaMapButton& GetAreaMapButton(int BiomIndex, int Mission) const;
    float BlendOutTime() const { return m_blendOutTime; }

    const engine::Ref<OverWorldCamera>& OverWorldCam() const { return m_overWorldCam; }  ///< that of the area maps

    // Rules
    static MapButtonState MarketState(int biom, int mission);
    /// Where the camera opens: land + 1, or 0 for the left end of the map.
    static float WorldMapPlaceFor(int focus);

private:
    struct OnTheWay;

    void Destroyed() override;
    engine::Routine ThroughClouds(Way way);
    void GetLoadedOverworld(engine::Object& original);
    engine::Routine SetUpWorldMap();
    void ReleaseAndDeleteOverworld();

    void TapBiom(int biom);
    void initArenaMap(int biom);
    void SetUpMarkets(int biom);
    void CompletedLoadAndBlend(int biom);
    void TapMission(int mission);
    void TapOther(int mission, MapButtonState state);
    bool TapUtil(int place);
    void blendToHike();
    static bool ValidateOldHike(int place);  // true: that comes first

    engine::Ref<WorldMapBehavior> m_worldMap;
    std::vector<engine::Ref<AreaMapBehavior>> m_areaMap;  // one for each land
    engine::Ref<OverWorldCamera> m_overWorldCam;
    engine::Ref<MapCamera> m_worldMapCamera;
    engine::Ref<engine::Object> m_worldmapSpawn, spawnedWorldMap;
    int m_currentBiomIdx = 0, m_lastSelectedBiom = -1;
    int m_hintBiom = 0, m_hintMission = 0;
    bool m_isBlending = false, m_isCalledOff = false;
    float m_blendInTime = 0.32f, m_blendOutTime = 0.26f;  // the clouds open, and close

    BOOST_DESCRIBE_CLASS(OverWorldManager, (engine::Component), (), (),
                         (m_worldMap, m_areaMap, m_overWorldCam, m_worldMapCamera, m_worldmapSpawn, m_blendInTime,
                          m_blendOutTime))
};

}  // namespace tundrel
