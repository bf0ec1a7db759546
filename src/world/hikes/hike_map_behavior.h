#pragma once

#include <array>
#include <optional>

#include "core/event_bus.h"
#include "data/ids.h"
#include "engine/scene/object.h"
#include "world/hikes/hike_save.h"

namespace tundrel {

class MapCamera;
class SingleHikeBehavior;

/// The three hikes while somebody looks at them, and the records of all hikes at any time. OverWorldManager calls
/// LoadMaps when "Hikes" was tapped on the world map, waits behind the clouds until AreMapsLoaded, hides the world map
/// and raises OpenAlpacaHikeUI_V2. The way back is SwitchBaseUpdateState_WithIdx, 1 to the world map or 0
/// home: CloseAlpacaHikeUI_V2 is raised, and the maps are let go. When they don't come, ReleaseAndDeleteMaps is called
/// alone.
class HikeMapBehavior : public engine::Component {
public:
    static inline engine::Ref<HikeMapBehavior> Instance;
    static constexpr const char* HIKE_SAVE_KEY = "EXHSK";
    static constexpr const char* Bundles[] = {"HikeMap01", "HikeMap02", "HikeMap03"};
    static constexpr int Count = 3;

    void LoadMaps();
    bool AreMapsLoaded() const;  ///< each with its alpaca
    void ReleaseAndDeleteMaps();

    // Records
    static bool IsOnHike(UniqueId alpaca);
    HikeSaveElement& GetHikeSaveElement(int hikeIndex);  ///< a new one if there is none
    void SaveHike();
    void ResetSave();
    float GetPercentage(int hikeIndex) { return GetHikeSaveElement(hikeIndex).Percentage(Now()); }
    int GetClaimableRewards(int hikeIndex);
    int GetAllHikeClaimable();  ///< counts hikes, not rewards
    static DateTime Now();

    /// Its start was tapped: the next alpaca that is chosen goes there.
    void OpenAlpacaSelection(SingleHikeBehavior& singleHikeBehavior);
    int CurrentHike() const { return m_currentSelectedHikeIdx; }
    int SecondsToWalk() const;  ///< on the one that is seen
    void ShowWay(bool on);      ///< not while somebody is chosen who goes there

private:
    void Created() override;
    void GetLoadedAlpaca(std::size_t index, engine::Object& original);
    void initMap();
    void deinitMap();
    void switchHike(int hikeIdx);
    void SelectAlpacaForHike(const EventArgs& eventArgs);
    HikeSaveElement* FindRecord(int hikeIndex);

    std::array<engine::Ref<SingleHikeBehavior>, Count> m_hikeMaps;
    engine::Ref<SingleHikeBehavior> selectedHike;
    int m_currentSelectedHikeIdx = 0;  // kept: hikes open where one has looked last
    std::optional<HikeSave> hikeSave;  // read when it is first asked for
    engine::Ref<MapCamera> m_hikeCamera;

    BOOST_DESCRIBE_CLASS(HikeMapBehavior, (engine::Component), (), (), (m_hikeCamera))
};

}  // namespace tundrel
