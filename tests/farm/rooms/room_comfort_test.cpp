/*
 * Compares the names of the comforts found in a room before, during and after an upgrade is
 * offered. ComfortsToCome shows the offer only while it lives, so each test gives it a block of
 * its own and looks again once that has closed. One test climbs through the levels of each type,
 * the other starts with rooms built at a higher level.
 */
#include "farm/rooms/room_comfort.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "data/building_lookups.h"
#include "engine/render/sprite_renderer.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"

namespace tundrel {

using Names = std::vector<std::string>;

// Keeps order and repeated names, so comparing two results also notices a comfort that changed its
// place or was doubled.
static Names Seen(const Building& room) {
    Names names;
    for (const auto& comfort : BaseRoom::Of(room)->object().GetAllInChildren<RoomComfort>())
        names.push_back(comfort->object().Name());
    return names;
}

/// Whoever pays for a level sees it in the room, and saw it before while the upgrade was offered.
TEST(RoomComforts, EveryLevelBringsSomething) {
    for (const std::string type : {"Office", "Kitchen", "Storage", "LivingQuarter", "Knittery", "Research", "Stable"}) {
        FarmWithRooms farm;
        const auto room = farm.Build(type, {0, 0}, type == "Stable" ? Barn : House);
        EXPECT_EQ(Seen(*room), Names()) << type;
        for (uint level = 2; level <= BuildingLookups::MaxBuildingLevel(type); ++level) {
            const auto before = Seen(*room);
            // Declared outside the block because it is compared with the room after the real
            // upgrade.
            Names offered;
            {
                const ComfortsToCome toCome(*room);
                offered = Seen(*room);
            }
            EXPECT_EQ(Seen(*room), before) << type << level;
            room->ChangeLevel(level);
            BaseRoom::Of(*room)->SetMesh(false);
            EXPECT_EQ(Seen(*room), offered) << type << level;
            // Only a new name counts: from {A} to {A, B} passes, from {A} to {A, A} does not.
            EXPECT_TRUE(std::ranges::any_of(offered, [&](auto& name) { return !std::ranges::count(before, name); }))
                << type << level;
        }
        EXPECT_EQ(std::ranges::count(Seen(*room), "Star"), 1) << type;
    }
}

/// On a farm that is opened again rooms have their level from the beginning.
TEST(RoomComforts, WhoDoesNotPayLeavesTheRoomAsItWas) {
    for (const std::string type : {"Kitchen", "Stable"})
        for (const uint level : {2, 3, 4}) {
            FarmWithRooms farm;
            farm.Build("Office", {4, 0}, House)->ChangeLevel(BuildingLookups::MaxBuildingLevel("Office"));
            const auto room = farm.Build(type, {0, 0}, type == "Stable" ? Barn : House, level);
            const auto before = Seen(*room);
            // Without this, a room with no comforts at all would pass the comparison below.
            EXPECT_NE(before, Names()) << type << level;
            {
                const ComfortsToCome toCome(*room);
            }
            EXPECT_EQ(Seen(*room), before) << type << level;
        }
}

}  // namespace tundrel
