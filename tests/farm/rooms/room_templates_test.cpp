#include <gtest/gtest.h>

#include "engine/assets/bundles.h"
#include "engine/scene/template.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/nav_room_modul.h"
#include "game.h"

namespace tundrel {

static void ExpectInside(engine::Vec3 point, const engine::Object& room, float width, const std::string& what) {
    const auto place = point - room.WorldPosition();
    // On the grass of the yard one can stand a little in front of the floor
    EXPECT_TRUE(place.x >= 0 && place.x <= width && place.y > -0.3f && place.y < 3) << what;
}

/// Nobody works in the wall, and one comes into every room and out of it on both sides.
TEST(RoomTemplates, HaveTheirPlacesInside) {
    using enum RoomDirection;
    Game game;
    for (const auto& name : engine::bundles::Names(engine::archive::Kind::Template)) {
        if (!name.starts_with("rooms/")) continue;
        const auto& body = engine::Template(name).Copy();
        const auto type = body.Name();
        const float width = float(game.inventory().GetTypeSlotSize(type)) * game.grids().cellSize.x;
        ASSERT_TRUE(body.Get<BaseRoom>()) << type;
        for (const auto& slot : body.GetAllInChildren<RoomSlot>(true))
            ExpectInside(slot->object().WorldPosition(), body, width, type + " " + slot->object().Name());
        for (const auto& path : body.GetAllInChildren<PathRoute>(true))
            for (int i = 0; i < int(path->Elements.size()); ++i)
                ExpectInside(path->WorldPoint(i), body, width, type + " " + path->object().Name());
        const auto ways = body.Get<NavRoomModul>();
        for (const auto side : {Left, Right, Center}) EXPECT_FALSE(ways->ConnectionPoints(side).empty()) << type;
    }
}

}  // namespace tundrel
