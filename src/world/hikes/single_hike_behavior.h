#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "farm/characters/alpaca_model.h"
#include "world/hikes/hike_save.h"
#include "world/hikes/hike_scenery.h"

namespace tundrel {

class Alpaca;
class MapCamera;
class HikeOverlayTimer;
class HikePickButton;
class Item;
class WaypointSwitchButton;

/// One of the hikes as it is seen and played: one chooses the way, sends an alpaca off, picks up what she passes, and
/// welcomes her at the end. What has to last stands in its record.
class SingleHikeBehavior : public engine::Component {
public:
    void SetAlpaca(engine::Object& original);  ///< who will walk; her look comes with the one that is sent
    bool HasAlpaca() const { return bool(spawnedAlpaca); }

    void ShowWay(bool on);
    void InitHike(MapCamera& hikeCamera);  ///< each time this one is shown
    void StartHike(const engine::Shared<Alpaca>& currentSelectedAlpaca);
    bool SwitchIndex(int switchingIndex, int switchingIndex2, bool clickDirectlyOnPath);  ///< false: it is too late
    void ClaimAllRestRewards();

    float GetPercentage() const;  ///< of the way that she has walked
    float GetHikeTimeInSec() const;

private:
    enum class RewardState { Pending = 1, Claimable, Gone };
    struct Find {
        RewardState state = RewardState::Pending;
        engine::Ref<HikePickButton> button;
        engine::Ref<engine::Object> print;  // of a hoof, where something was picked up
    };

    void Frame() override;
    void LateFrame() override;
    void Resumed() override { ShowWalker(); }  // she has gone on meanwhile
    void ShowWalker();
    HikeSaveElement& Record() const;

    // The way
    void Build();
    void AddButtons();
    void ShowIdle(bool isIdle);
    void SetRunningHike();
    void AdaptedPath();
    void HandleTap();
    void checkRunningHike();
    void PlaceWalker(float walked);

    // What lies there
    void setupRewardButtons();
    void LeavePrint(int waypoint);
    void ScaleButtons();
    void CheckRewards();
    bool IsLost(int waypoint, float walked) const;
    bool FindsEverything() const;
    void SelectItem(int waypoint, const engine::Shared<Item>& item);
    void AskToPick(int waypoint);
    void pickReward(int waypoint);
    std::vector<engine::Shared<Item>> CollectAll();
    void ShowRewards(const std::vector<engine::Shared<Item>>& rewards);
    void BlockPins();  ///< until the panel over them is closed
    void FreePins();

    std::string m_way;  // its file
    HikeMapFile m_map;
    HikeScenery m_scenery;
    HikeRoute m_route;
    std::vector<Find> m_finds;  // one for each waypoint
    std::vector<engine::Ref<WaypointSwitchButton>> m_switches;

    engine::Ref<MapCamera> m_hikeCamera;
    engine::Ref<engine::Object> StartToken, m_walker, ClaimAllBtn;
    engine::Ref<engine::BoxCollider> StartCollider;
    engine::Ref<AlpacaModel> spawnedAlpaca;
    engine::Ref<HikeOverlayTimer> m_overlayTimer;
    std::vector<engine::Ref<engine::Object>> m_friends;
    engine::Shared<Alpaca> hikedAlpaca;
    enum class Walk { Unknown, Walking, Arrived } ChangedWalkState = Walk::Unknown;
    bool CheckCompleted = false;  // it was told that she has arrived

    BOOST_DESCRIBE_CLASS(SingleHikeBehavior, (engine::Component), (), (), (m_way))
};

/// The button at a fork.
class WaypointSwitchButton : public engine::Component {
public:
    void Init(SingleHikeBehavior& hike, int a, int b);
    void SwitchWay();
    void SetTooLate(bool on);
    int Waypoint() const { return SwitchingIndex; }

private:
    int SwitchingIndex = 0, SwitchingIndex2 = 0;
    engine::Ref<SingleHikeBehavior> hikeBehavior;

    BOOST_DESCRIBE_CLASS(WaypointSwitchButton, (engine::Component), (), (), ())
};

}  // namespace tundrel
