#include "farm/grid/outline.h"

#include <gtest/gtest.h>

#include "game.h"
#include "items/kinds/building.h"

namespace tundrel {

/// "3,1 4,1": cells by their corners, on a grid that begins at 0,0.
static std::string Cells(const Outline::Places& places) {
    const auto cell = BaseGridSystem::Instance->cellSize;
    std::string text;
    for (const auto& place : places)
        text += (text.empty() ? "" : " ") + std::to_string(int(std::round(place.x / cell.x))) + "," +
                std::to_string(int(std::round(place.y / cell.y)));
    return text;
}

/// Two floors, the upper one narrower:   . # . .
///                                       # # # .
TEST(Outline, FollowsTheBuiltRooms) {
    using enum BuildingType;
    Game game;
    game.grids().SetGrids({{.GridID = 1, .buildingType = Field, .gridDimension = {4, 3}}});
    for (const int cell : {0, 3, 6, 4}) {
        const auto room = Building::Create(0, 1, "Stairs", true, InventoryOwner::Me);
        room->GridID = 1;
        *room->GridIndicies = {cell};
        game.grids().SetCells(game.grids().addRoom(room), CellState::Occupied);
    }
    const auto farm = Outline::OfOwnFarm();
    EXPECT_EQ(Cells(farm.GetTops(Both, true)), "0,1 1,2 2,1");
    EXPECT_EQ(Cells(farm.GetTops(Field, false)), "1,2");
    EXPECT_EQ(Cells(farm.GetTops(Farmhouse, true)), "");
    EXPECT_EQ(Cells(farm.GetTopsInsides(Field, 1)), "0,1");
    EXPECT_EQ(Cells(farm.GetTopsInsides(Field, -1)), "2,1");
    EXPECT_EQ(Cells(farm.GetRightTops(Field)), "1,2 2,1");
    EXPECT_EQ(Cells(farm.GetLeftTops(Field)), "1,2 0,1");
    EXPECT_EQ(Cells(farm.GetLeftSides(Field, 0, false)), "2,0");
    EXPECT_EQ(Cells(farm.GetRightSides(Field, 1, false)), "1,1");
    EXPECT_EQ(Cells(farm.GetMaxLeftSideUps(Field)), "2,0");
    EXPECT_EQ(Cells(farm.GetFieldsPos(1, GridId(1))), "3,0");
    EXPECT_EQ(Cells(farm.GetNonFieldsPos(Field)), "0,0 1,0 2,0");
    EXPECT_EQ(Cells(farm.GetRoomsInSize(1, Field, false)), "0,0 1,0 1,1 2,0");
    EXPECT_EQ(Cells(farm.GetGroundPos(0, 1, false, 0)), "3,0 4,0");
}

}  // namespace tundrel
