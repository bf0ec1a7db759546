#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "farm/grid/grid_system.h"

namespace tundrel {

/// A way through a room, point after point, measured from the corner of its object.
class PathRoute : public engine::Component {
public:
    std::vector<engine::Vec3> Elements;

    engine::Vec3 WorldPoint(int index) const;

    BOOST_DESCRIBE_CLASS(PathRoute, (engine::Component), (Elements), (), ())
};

/// A way that leads from one side of a room to another. Center begins or ends inside.
class ConnectionPath : public PathRoute {
public:
    RoomDirection In = RoomDirection::Center, Out = RoomDirection::Center;  // as one sees it on the screen

    BOOST_DESCRIBE_CLASS(ConnectionPath, (PathRoute), (In, Out), (), ())
};

/// Where one can walk in a room, and from where to where.
class NavRoomModul : public engine::Component {
public:
    /// The ways that begin on this side, as the room's grid counts its sides, in their order.
    std::vector<engine::Ref<ConnectionPath>> ConnectionPoints(RoomDirection roomInDirection) const;
    RoomDirection RoomOutDirection(const ConnectionPath& path) const;
    void SetGrid(const GridShape& grid);  ///< the farmhouse counts from right to left

private:
    std::vector<engine::Ref<ConnectionPath>> m_paths;
    bool m_isMirrored = false;

    BOOST_DESCRIBE_CLASS(NavRoomModul, (engine::Component), (), (), (m_paths))
};

/// A point on the way to another room.
struct PathElement {
    engine::Shared<Building> SelectedBuilding;
    engine::Ref<engine::Object> frame;  // when it goes, so does the point
    engine::Vec3 offset{0};

    engine::Vec3 Place() const;
};

}  // namespace tundrel
