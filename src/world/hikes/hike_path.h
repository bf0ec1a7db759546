#pragma once

#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"

namespace tundrel {

/// What may lie at a waypoint.
BOOST_DEFINE_FIXED_ENUM_CLASS(RewardKey, int, NoReward, PossibleGold, PossibleFood, PossibleWood, PossibleMetal,
                              PossibleWool, PossibleAuctionTickets, PossibleQuallityPatches, PossibleCommonItem,
                              PossibleUnCommonItem, PossibleRareItem, PossibleRandomBooth, PossibleRandomAddon,
                              PossibleRandomStage, PossibleRandomMiniAddon, PossibleRandomAlpacaAcc,
                              PossibleSupplyChest, PossibleMysteryBox, PossibleSplendidBox, PossibleColorPigment)

/// A piece of the way between two waypoints.
struct PathConnection {
    int HikeWaypointID = 0;  ///< the waypoint at its other end; what leads to the first one comes from the start
    std::vector<engine::Vec2> Parts;  ///< its stones in walking order
    std::string Look;                 ///< their picture; none where the way lies on something else, such as a bridge
};

/// A place on the way where something lies or where it forks.
struct HikeWaypoint {
    static constexpr int None = -1;

    engine::Vec2 Place{0};
    std::vector<PathConnection> InConnection;   ///< from each waypoint that leads here; its last stone is this place
    std::vector<PathConnection> OutConnection;  ///< to those that follow; the first one that is open is taken
    std::vector<RewardKey> PossibleRewardKeys;  ///< one of them is rolled for each hike
    int LockedIndex = None;                     ///< at a fork: the waypoint that is shut when this one is opened
    int PreCheckID = None;                      ///< the fork before it: once she has passed that, this one is lost, too
    float StartTrackPercentage = 0, EndTrackPercentage = 0;  ///< the share of the hike in which she walks here
    float RewardPercentage = 0;
    int Line = 0;  ///< of its file
};

/// The way of one hike, as it was authored. Waypoints are known by their position.
struct HikePathData {
    int HikeIndex = 0;
    float HikeTimeOverride = 0;  ///< in seconds; 0: as long as the balance tables say
    float MaxHikeCamPositionX = 0;
    engine::Vec2 Start{0};
    std::vector<int> StandardLockedSet;
    std::vector<HikeWaypoint> hikeWaypoints;

    bool Offers(int waypoint) const { return !hikeWaypoints[std::size_t(waypoint)].PossibleRewardKeys.empty(); }
    int LastWaypoint() const { return int(hikeWaypoints.size()) - 1; }
};

/// The way that she takes with some waypoints shut.
struct HikeRoute {
    struct PathElement {
        engine::Vec2 Node{0};
        float AbsolutePercentage = 0;  ///< when she is there
    };

    std::vector<int> currentAllowedPath;   ///< its waypoints in walking order
    std::vector<PathElement> currentPath;  ///< from the start, stone by stone

    static HikeRoute Along(const HikePathData& path, const std::vector<int>& lockedSet);
    bool Holds(int waypoint) const;
    engine::Vec2 GetPosOfPathbyPercentage(float walked) const;
    float HeightAt(float x) const;  ///< of its stones, for those who come behind her
};

/// A fork changes: opening one way shuts the other. A tap on a waypoint opens that one (direct), a switch changes to
/// whichever of both is shut. `walked` is none before the hike; a fork that lies behind her stays as it is.
/// True if the way is another one now.
bool SwitchIndex(const HikePathData& path, std::vector<int>& lockedSet, int a, int b, bool direct,
                 std::optional<float> walked);

}  // namespace tundrel
