#include <gmock/gmock.h>

#include <algorithm>
#include <map>

#include "core/file_based_prefs.h"
#include "framework/ui_input_controller.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr GridId Field(1), House(2);

struct GridTest : testing::Test {
    Game game;
    BaseGridSystem& grids = game.grids();

    /// As it comes from a save: nobody has looked yet whether it fits.
    engine::Shared<Building> Own(const std::string& type, GridId grid, int x, int y) {
        const auto room = Building::Create(0, 1, type, true, Me);
        room->GridID = grid;
        room->IsBuilded = true;
        for (int i = 0; i < game.inventory().GetTypeSlotSize(type); ++i) room->GridIndicies->push_back((x + i) * 8 + y);
        return room;
    }
    engine::Shared<Building> At(GridId grid, int x, int y) { return grids.getRoom(grids.GetCellID(x, y, grid), grid); }
    std::string TypeAt(GridId grid, int x, int y) {
        const auto room = At(grid, x, y);
        return room ? room->ItemTypeName() : "";
    }
    /// "3,1 5,1": the first cells of all places on that grid, left to right.
    std::string Places(const std::string& type, GridId grid) {
        std::map<std::pair<int, int>, int> corners;
        grids.RoomType = type;
        for (const auto& space : grids.GetSlotSpaces(grid)) {
            const auto first = grids.GetCoordsByCellID(*std::ranges::min_element(space.cellsIDs), grid);
            ++corners[{first.y, first.x}];
        }
        std::string text;
        for (const auto& [corner, count] : corners)
            text += (text.empty() ? "" : " ") + std::to_string(corner.second) + "," + std::to_string(corner.first);
        return text;
    }
};

}  // namespace

TEST_F(GridTest, ANewFarmStandsOnItsGridsAndGrassGrowsAroundIt) {
    grids.ReadyWithLoading();
    EXPECT_EQ(TypeAt(House, 0, 0), "Office");
    EXPECT_EQ(TypeAt(House, 1, 0), "Office");
    EXPECT_EQ(TypeAt(Field, 15, 0), "Field");
    EXPECT_EQ(TypeAt(House, 5, 0), "Knittery");
    EXPECT_EQ(TypeAt(House, 7, 0), "") << "the next workshop comes here";
    EXPECT_EQ(grids.GetCellState(15, 0, Field), CellState::Empty);
    EXPECT_EQ(grids.GetCellState(0, 7, Field), CellState::Locked) << "nothing is built over the gate";
    EXPECT_EQ(grids.GetCellState(10, 1, Field), CellState::Occupied);
}

TEST_F(GridTest, TheSameFarmStandsThereAgain) {
    grids.ReadyWithLoading();
    const auto count = game.inventory().GetItemByIPlaceable(InventoryOwner::All).size();
    game.Restart();
    game.grids().ReadyWithLoading();
    EXPECT_EQ(game.inventory().GetItemByIPlaceable(InventoryOwner::All).size(), count);
    EXPECT_EQ(game.grids().getRoom(RoomId(0), House)->ItemTypeName(), "Office");
    EXPECT_EQ(game.grids().GetCellState(0, 7, Field), CellState::Locked);
}

/// Whatever a damaged save says, the farm can be played, and nothing that was owned is lost.
TEST_F(GridTest, RoomsThatCanNotStandStayInTheInventory) {
    const auto kitchen = Own("Kitchen", House, 3, 0), over = Own("Kitchen", House, 4, 0);
    const auto beyond = Own("Kitchen", House, 10, 0), nowhere = Own("Kitchen", GridId(7), 0, 0);
    const auto torn = Own("Kitchen", House, 6, 0);
    torn->GridIndicies->back() = 5;
    const auto negative = Own("Stairs", House, 0, 0);
    negative->GridIndicies->front() = -3;
    grids.ReadyWithLoading();
    EXPECT_EQ(At(House, 4, 0), kitchen);
    EXPECT_EQ(grids.GetBuildingsFromGrid(House, "Kitchen").size(), 1u);
    for (const auto& room : {over, beyond, nowhere, torn, negative}) EXPECT_FALSE(room->IsDeleted);
    EXPECT_EQ(TypeAt(Field, 0, 0), "Entrance") << "nobody could come without a gate";
    EXPECT_EQ(TypeAt(House, 0, 0), "Office");
    EXPECT_EQ(grids.GetBuildingsFromGrid(House, "Storage").size(), 1u) << "its old place is taken: it stands beside";
}

TEST_F(GridTest, ARoomTakesThePlaceOfTheGrassUnderIt) {
    grids.ReadyWithLoading();
    const auto field = At(Field, 15, 0);
    const auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, Me);
    alpaca->GridID = Field;
    alpaca->GridCellIndex = field->GetRoomID();
    const auto room = grids.addRoom(Own("Stable", Field, 15, 0));
    grids.SetCells(room, CellState::Occupied);
    PlayFrames(2);
    EXPECT_TRUE(field->IsDeleted);
    EXPECT_EQ(At(Field, 16, 0), room);
    EXPECT_EQ(alpaca->GetPlacedBuilding(), At(Field, 17, 0)) << "who rested there moves on to the next meadow";

    grids.FreeCells(grids.removeRoom(room->GetRoomID(), Field), Field);
    EXPECT_EQ(TypeAt(Field, 15, 0), "");
    grids.FillUpWithFields();
    EXPECT_EQ(TypeAt(Field, 15, 0), "Field");
}

TEST_F(GridTest, TheLandGrowsAndIsRememberedSo) {
    grids.ReadyWithLoading();
    const int before = grids.GetGridDim(Field).x;
    grids.GrowArea(BuildingType::Field, 2);
    EXPECT_EQ(TypeAt(Field, before + 1, 0), "Field");
    EXPECT_EQ(TypeAt(House, 0, 0), "Office");
    game.Restart();
    EXPECT_EQ(game.grids().GetGridDim(Field).x, before + 2);
    game.grids().ResetGridSize(true);
    EXPECT_EQ(game.grids().GetGridDim(Field).x, before);
}

TEST_F(GridTest, SizesThatCanNotBeAreNotTaken) {
    const auto before = grids.GetGridDim(Field);
    for (const char* size : {"-4,\"SizeY\":8", "2000000000,\"SizeY\":8", "30,\"SizeY\":0", "30,\"SizeY\":9"}) {
        FileBasedPrefs::SetString("GSK", std::string("{\"gridSizeInfos\":[{\"GridID\":1,\"SizeX\":") + size + "}]}",
                                  true);
        grids.ResetGridSize(false);
        EXPECT_EQ(grids.GetGridDim(Field), before) << size;
    }
}

TEST_F(GridTest, CellsAndPlacesInTheWorldBelongTogether) {
    for (const auto& grid : grids.gridSystems)
        for (const GridPos cell : {GridPos{0, 0}, {3, 1}, {10, 7}}) {
            const GridId id(grid->GridID);
            const auto corner = grids.GetRealPosByGridcoords(cell, id, 1);
            EXPECT_EQ(grids.GetCoordsByPos(corner + engine::Vec3(grids.cellSize / 2.0f, 0), id), cell);
            EXPECT_EQ(grids.GetCoordsByCellID(grids.GetCellID(cell.x, cell.y, id), id), cell);
            EXPECT_EQ(grids.GetGridID(engine::Vec2(corner) + grids.cellSize / 2.0f), id);
        }
    EXPECT_EQ(grids.GetRealPosByGridcoords({0, 0}, House, 3).x, -3 * grids.cellSize.x);
}

TEST_F(GridTest, OneCrossesFromHouseToYardInTheMiddleOfTheFarm) {
    grids.ReadyWithLoading();
    auto comeIn = RoomDirection::Left;
    EXPECT_EQ(grids.GetNeighbours(*At(House, 0, 0), RoomDirection::Left, comeIn)->ItemTypeName(), "Entrance");
    EXPECT_EQ(comeIn, RoomDirection::Right);
    comeIn = RoomDirection::Top;
    EXPECT_EQ(grids.GetNeighbours(*At(House, 2, 0), RoomDirection::Top, comeIn)->ItemTypeName(), "Stairs");
    EXPECT_EQ(grids.GetNeighbours(*At(House, 2, 1), RoomDirection::Right, comeIn), nullptr);
}

TEST_F(GridTest, NewRoomsComeBesideOthersAndNeverHangInTheAir) {
    grids.ReadyWithLoading();
    EXPECT_EQ(Places("Kitchen", House), "7,0 3,1");
    EXPECT_EQ(Places("Kitchen", Field), "") << "it belongs into the house";
    EXPECT_EQ(Places("Stairs", House), "7,0 3,1 2,2") << "only stairs lead up";
    EXPECT_EQ(Places("Nonsense", House), "");
    EXPECT_TRUE(grids.HasSlotSpacesForRoom("Stable"));
    EXPECT_EQ(grids.RoomType, "Nonsense");
    UIInputControllerBehaviour::AllowedGridCellsTarget = {{House, {3, 1}}};
    EXPECT_EQ(Places("Kitchen", House), "3,1");
}

}  // namespace tundrel
