#include "items/kinds/building.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>

#include "core/unbiased_time.h"
#include "farm/room_timer.h"
#include "game.h"

using namespace tundrel;

namespace {

/// One floor on which rooms of one cell stand side by side. A room is known by its cell.
class Floor {
public:
    explicit Floor(Game& game, int gridID = 1) : m_game(game), m_gridID(gridID) {
        game.grids().SetGrids({{.GridID = gridID, .gridDimension = {20, 1}}});
    }
    ~Floor() {
        for (const auto& [cell, room] : m_rooms) room->Delete();
    }

    engine::Shared<Building> Build(int cell, const std::string& type = "Knittery", uint level = 2,
                                   bool isBuilt = true) {
        auto room = Building::Create(0, level, type, true, InventoryOwner::Me);
        room->GridID = m_gridID;
        *room->GridIndicies = {cell};
        room->IsBuilded = isBuilt;
        return m_rooms[cell] = m_game.grids().addRoom(room);
    }
    void TearDown(int cell) {
        m_game.grids().removeRoom(RoomId(cell), GridId(m_gridID));
        m_rooms.erase(cell);
    }
    Building& operator[](int cell) { return *m_rooms.at(cell); }

    /// "1: 1 2 3, 5: 5": each controller and the rooms of its group. A room that its controller doesn't know is told.
    std::string Groups() {
        std::string text;
        for (const auto& [cell, room] : m_rooms) {
            const auto& group = *(*this)[room->controllerRoom()].combinedRooms;
            if (!std::ranges::count(group, cell)) text += "(" + std::to_string(cell) + " lost) ";
            if (room->controllerRoom() != cell) continue;
            text += (text.empty() ? "" : ", ") + std::to_string(cell) + ":";
            for (const int member : group) text += " " + std::to_string(member);
        }
        return text;
    }

private:
    Game& m_game;
    int m_gridID;
    std::map<int, engine::Shared<Building>> m_rooms;
};

}  // namespace

TEST(RoomGroups, GrowFromTheirLeadingEnd) {
    const struct {
        int gridID;
        std::vector<int> builtInOrder;
        const char* groups;
    } cases[] = {
        {1, {5, 6}, "5: 5 6"},      {1, {6, 5}, "5: 5 6"},
        {1, {5, 6, 4}, "4: 4 5 6"}, {1, {5, 6, 7}, "5: 5 6 7"},
        {1, {5, 7, 6}, "5: 5 6 7"},  // the gap between two closes
        {1, {5, 7}, "5: 5, 7: 7"},  {1, {4, 5, 8, 7, 6}, "4: 4 5 6 7 8"},
        {2, {5, 6}, "6: 6 5"},  // the farmhouse is mirrored
        {2, {5, 6, 4}, "6: 6 5 4"}, {2, {5, 6, 7}, "7: 7 6 5"},
    };
    Game game;
    for (const auto& [gridID, order, groups] : cases) {
        SCOPED_TRACE(testing::PrintToString(order) + " on grid " + std::to_string(gridID));
        Floor floor(game, gridID);
        for (const int cell : order) floor.Build(cell);
        EXPECT_EQ(floor.Groups(), groups);
        int usedCells = 0;
        for (const int cell : order) usedCells += floor[cell].GetUsedCells();
        EXPECT_EQ(usedCells, int(order.size()));
    }
}

TEST(RoomGroups, OnlyEqualRoomsThatAreReadyJoin) {
    Game game;
    Floor floor(game);
    floor.Build(0);
    floor.Build(1, "Knittery", 3);
    floor.Build(2, "Tailor", 3);
    floor.Build(3, "Stairs");
    floor.Build(4, "Stairs");
    floor.Build(5, "LoveShack");
    floor.Build(6, "LoveShack");
    floor.Build(7);
    floor.Build(8, "Knittery", 2, false);
    EXPECT_EQ(floor.Groups(), "0: 0, 1: 1, 2: 2, 3: 3, 4: 4, 5: 5, 6: 6, 7: 7, 8: 8");
    floor[8].IsBuilded = true;
    floor[8].CheckCombine(true);
    EXPECT_EQ(floor.Groups(), "0: 0, 1: 1, 2: 2, 3: 3, 4: 4, 5: 5, 6: 6, 7: 7 8");
}

TEST(RoomGroups, StayTogetherWhileTheyAreUpgraded) {
    Game game;
    Floor floor(game);
    for (const int cell : {3, 4, 5}) floor.Build(cell);
    const auto row = floor[3].GetSameTypeID();
    EXPECT_THAT(row, testing::ElementsAre(3, 4, 5));
    for (const int cell : row) {
        floor[cell].IsBuilded = false;
        floor[cell].roomInformation->wasCombinedOnUpgrade = true;
    }
    for (const int cell : row) floor[cell].CheckCombine(true);
    floor.Build(6, "Knittery", 2, false);  // a new one beside them has to wait
    EXPECT_EQ(floor.Groups(), "3: 3 4 5, 6: 6");
}

TEST(RoomGroups, LookingAgainChangesNothing) {
    Game game;
    Floor floor(game);
    for (const int cell : {3, 4, 5}) floor.Build(cell);
    for (const int cell : {5, 3, 4, 3}) {
        floor[cell].CheckCombine(true);
        EXPECT_EQ(floor.Groups(), "3: 3 4 5") << cell;
    }
}

/// The rows of the farmhouse run the other way.
TEST(RoomGroups, AreTheSameInWhateverOrderRoomsComeAndGo) {
    Game game;
    for (const auto& [gridID, groups] : {std::pair(1, "0: 0 1 2 3"), std::pair(2, "3: 3 2 1 0")}) {
        std::vector<int> order{0, 1, 2, 3};
        do {
            Floor floor(game, gridID);
            for (const int cell : order) floor.Build(cell);
            EXPECT_EQ(floor.Groups(), groups) << testing::PrintToString(order);
            for (const int cell : order) {  // each may go, and come back
                floor.TearDown(cell);
                floor.Build(cell);
                EXPECT_EQ(floor.Groups(), groups) << testing::PrintToString(order) << " " << cell;
            }
        } while (std::ranges::next_permutation(order).found);
    }
}

TEST(RoomGroups, PassToTheNextWhenTheirControllerGoes) {
    Game game;
    Floor floor(game);
    for (const int cell : {5, 6, 7}) floor.Build(cell);
    floor.TearDown(5);
    EXPECT_EQ(floor.Groups(), "6: 6 7");
    floor.TearDown(7);
    EXPECT_EQ(floor.Groups(), "6: 6");
}

TEST(RoomGroups, FallApartWhereARoomIsTakenOut) {
    Game game;
    Floor floor(game);
    for (const int cell : {4, 5, 6, 7, 8}) floor.Build(cell);
    floor.TearDown(6);
    EXPECT_EQ(floor.Groups(), "4: 4 5, 7: 7 8");
    floor.Build(6);
    EXPECT_EQ(floor.Groups(), "4: 4 5 6 7 8");
}

TEST(Building, AnEditCopyKnowsWhatTheRoomKnewWhenItWasMade) {
    Game game;
    Floor floor(game);
    floor.Build(3);
    floor[3].roomInformation->DataValue1 = 8;
    const auto copy = Building::CreateEditCopy(floor[3], InventoryOwner::Editor);
    floor[3].roomInformation->DataValue1 = 9;
    EXPECT_EQ(copy->GetRoomID(), 3);
    EXPECT_EQ(copy->roomInformation->DataValue1, 8u);
    EXPECT_EQ(copy->controllerRoom(), -1);
    EXPECT_TRUE(copy->combinedRooms->empty());
    EXPECT_NE(copy->UniqueID, floor[3].UniqueID);
}

/// Whoever leaves the editor at once finds the farm as it was.
TEST(Building, AnEditCopyThatGoesLeavesTheRoomStanding) {
    Game game;
    Floor floor(game);
    floor.Build(3);
    floor[3].SpawnedMesh = &engine::Object::Make("Kitchen");
    Building::CreateEditCopy(floor[3], InventoryOwner::Editor)->Delete();
    EXPECT_TRUE(floor[3].SpawnedMesh);
}

TEST(Building, WithoutCellsIsNowhere) {
    const Building room(1, "Kitchen", InventoryOwner::Me);
    EXPECT_EQ(room.GetRoomID(), -1);
    EXPECT_EQ(room.GetRoomGridSize(), std::pair(0, 1));
}

TEST(Building, BuildersTakeHalfOfTheTimeOff) {
    struct Clock : RoomTimer {
        void SetTimer(const std::string&, float) override {}
        void StartBuilderSequence() override { hasBuilders = true; }
        bool hasBuilders = false;
    };
    Game game;
    Floor floor(game);
    const auto room = floor.Build(3, "Knittery", 1, false);
    const IDRef key{0, 3, 1, 0};
    game.jobs().timeCallProcess.timeCallProcess.Add(
        key,
        {{.ST = UnbiasedTime::GetNetworkTime().Ticks, .MS = 800, .ET = int(ProcessManager::RoomProcess::Building)}});

    room->BuildingAlpacaSequence();
    PlayFrames(120);
    EXPECT_GT(game.jobs().CompleteQueueTime(key), 790);  // nobody works before the room stands there

    auto& body = engine::Object::Make("Room");
    auto& clock = body.Add<Clock>();
    room->SetSpawnedMesh(&body);
    body.Add<TimerDrawer>().RoomtimerCombis = {{GridId(1), RoomId(3), &clock}};
    PlayFrames(4 * 60);
    EXPECT_TRUE(clock.hasBuilders);
    EXPECT_NEAR(game.jobs().CompleteQueueTime(key), 400, 10);
}
