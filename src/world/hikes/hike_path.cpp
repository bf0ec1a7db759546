/*
 * Works out the way through a hike from its waypoints and the set of shut ones. Along walks from
 * waypoint to waypoint and notes at which share of the hike each stone is reached; the position
 * and height lookups then interpolate between those stones. SwitchIndex alters the shut set only,
 * so a route has to be built anew after it returns true.
 */
#include "world/hikes/hike_path.h"

#include <algorithm>

namespace tundrel {

using engine::Vec2;

namespace {

bool IsShut(const std::vector<int>& lockedSet, int waypoint) { return std::ranges::count(lockedSet, waypoint) > 0; }

// Null if no way comes from there; otherwise it points into the waypoint.
const PathConnection* WayFrom(const HikeWaypoint& waypoint, int before) {
    const auto found = std::ranges::find(waypoint.InConnection, before, &PathConnection::HikeWaypointID);
    return found == waypoint.InConnection.end() ? nullptr : &*found;
}

}  // namespace

HikeRoute HikeRoute::Along(const HikePathData& path, const std::vector<int>& lockedSet) {
    HikeRoute route;
    route.currentPath.push_back({path.Start, 0});
    // Both begin at 0 because the way from the start carries the id 0.
    int before = 0, here = 0;
    // Ends at a shut or unknown waypoint, and at one already visited, so a circle can't run
    // forever.
    while (here >= 0 && here <= path.LastWaypoint() && !IsShut(lockedSet, here) && !route.Holds(here)) {
        const HikeWaypoint& waypoint = path.hikeWaypoints[std::size_t(here)];
        route.currentAllowedPath.push_back(here);
        std::vector<Vec2> nodes;
        if (const auto* way = WayFrom(waypoint, before)) nodes = way->Parts;
        const auto next = std::ranges::find_if(waypoint.OutConnection,
                                               [&](const auto& way) { return !IsShut(lockedSet, way.HikeWaypointID); });
        const bool goesOn = next != waypoint.OutConnection.end();
        if (goesOn) nodes.insert(nodes.end(), next->Parts.begin(), next->Parts.end());

        const float from = waypoint.StartTrackPercentage, length = waypoint.EndTrackPercentage - from;
        // Stones share the stretch evenly, the last one at its end: three between 0.1 and 0.4 are
        // reached at 0.2, 0.3 and 0.4.
        for (std::size_t i = 0; i < nodes.size(); ++i)
            route.currentPath.push_back({nodes[i], from + length * (float(i + 1) / float(nodes.size()))});
        if (!goesOn) break;
        before = here;
        here = next->HikeWaypointID;
    }
    return route;
}

bool HikeRoute::Holds(int waypoint) const { return std::ranges::count(currentAllowedPath, waypoint) > 0; }

/// Where the stones end she waits, should a map be shorter than its hike.
Vec2 HikeRoute::GetPosOfPathbyPercentage(float walked) const {
    for (std::size_t i = 1; i < currentPath.size(); ++i) {
        const PathElement &before = currentPath[i - 1], &next = currentPath[i];
        // Skipping equal shares, too, keeps the divisor below above zero.
        if (next.AbsolutePercentage <= walked) continue;
        const float share =
            (walked - before.AbsolutePercentage) / (next.AbsolutePercentage - before.AbsolutePercentage);
        return glm::mix(before.Node, next.Node, std::clamp(share, 0.0f, 1.0f));
    }
    return currentPath.back().Node;
}

float HikeRoute::HeightAt(float x) const {
    // Takes the first stone to the right of x, so it suits ways that run from left to right.
    // Outside the way, the nearest end gives the height.
    const auto next = std::ranges::find_if(currentPath, [x](const auto& element) { return element.Node.x > x; });
    if (next == currentPath.begin()) return next->Node.y;
    if (next == currentPath.end()) return currentPath.back().Node.y;
    const Vec2 before = (next - 1)->Node;
    return glm::mix(before.y, next->Node.y, (x - before.x) / (next->Node.x - before.x));
}

bool SwitchIndex(const HikePathData& path, std::vector<int>& lockedSet, int a, int b, bool direct,
                 std::optional<float> walked) {
    const auto isBehindHer = [&](const HikeWaypoint& waypoint) {
        return (waypoint.LockedIndex == a || waypoint.LockedIndex == b) && waypoint.StartTrackPercentage < *walked;
    };
    // A fork counts as passed once its share lies below walked; walked is only read if it is set.
    if (b == HikeWaypoint::None || (walked && std::ranges::any_of(path.hikeWaypoints, isBehindHer))) return false;
    for (int& shut : lockedSet) {
        // With 3 shut, a direct call for a = 3 and b = 2 leaves 2 shut. Repeated, it finds no 3
        // and returns false, while a switch would shut 3 again.
        if (shut != a && (direct || shut != b)) continue;
        shut = shut == a ? b : a;
        return true;
    }
    return false;
}

}  // namespace tundrel
