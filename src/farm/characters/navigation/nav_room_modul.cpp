#include "farm/characters/navigation/nav_room_modul.h"

#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<PathRoute> s_route;
static const engine::KnownType<ConnectionPath> s_path;
static const engine::KnownType<NavRoomModul> s_modul;

engine::Vec3 PathRoute::WorldPoint(int index) const {
    return engine::Vec3(object().WorldMatrix() * engine::Vec4(Elements.at(std::size_t(index)), 1));
}

void NavRoomModul::SetGrid(const GridShape& grid) { m_isMirrored = grid.isLeft; }

static RoomDirection Seen(RoomDirection side, bool isMirrored) {
    const bool isBeside = side == RoomDirection::Left || side == RoomDirection::Right;
    return isMirrored && isBeside ? Opposite(side) : side;
}

std::vector<engine::Ref<ConnectionPath>> NavRoomModul::ConnectionPoints(RoomDirection roomInDirection) const {
    auto paths = m_paths;
    std::erase_if(paths, [&](auto& path) { return Seen(path->In, m_isMirrored) != roomInDirection; });
    return paths;
}

RoomDirection NavRoomModul::RoomOutDirection(const ConnectionPath& path) const { return Seen(path.Out, m_isMirrored); }

}  // namespace tundrel
