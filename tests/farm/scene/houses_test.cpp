#include "farm/scene/houses.h"

#include <gtest/gtest.h>

#include "game.h"

namespace tundrel {

static RoomPlace Room(const char* type, float left, float bottom, float width) {
    return {type, 1, 0, {left, bottom}, width, 3};
}

/// Every row of rooms has one roof, and nothing rains in where a lower house leans against a higher one.
TEST(Houses, RoofsFollowTheHighestRooms) {
    Game game;
    game.grids().SetGrids({{.GridID = 1, .gridDimension = {20, 8}}});
    const auto roofs = RoofsOver({Room("Entrance", 0, 0, 5), Room("Stable", 5, 0, 5), Room("Stairs", 10, 0, 2.5f),
                                  Room("ShearingRoom", 12.5f, 0, 5), Room("LoveShack", 5, 3, 5),
                                  Room("Stairs", 10, 3, 2.5f), Room("Field", 17.5f, 0, 2.5f)});
    ASSERT_EQ(roofs.size(), 2u);
    EXPECT_EQ(roofs[0].left, 5);
    EXPECT_EQ(roofs[0].right, 12.5f);
    EXPECT_EQ(roofs[0].bottom, 6);
    EXPECT_TRUE(roofs[0].leftFree && roofs[0].rightFree);
    EXPECT_EQ(roofs[1].bottom, 3);
    EXPECT_FALSE(roofs[1].leftFree);
    EXPECT_TRUE(roofs[1].rightFree);
}

TEST(Houses, OneLooksOverHighRoofsButNotIntoTheEmptySkyBesideThem) {
    const std::vector<RoomPlace> tower = {Room("Office", 0, 21, 5)};
    EXPECT_GT(SightOver(tower, 2, 4), 26);
    EXPECT_LT(SightOver(tower, 9.1f, 4), 9);
    for (float x = 2; x < 12; x += 0.1f)  // the view slides down, it doesn't fall
        EXPECT_NEAR(SightOver(tower, x, 4), SightOver(tower, x + 0.1f, 4), 1);
}

}  // namespace tundrel
