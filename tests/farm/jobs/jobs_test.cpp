#include <gmock/gmock.h>

#include "economy/gamedata_handler.h"
#include "farm/jobs/working_farm.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

struct JobsTest : testing::Test, WorkingFarm {};

constexpr int Spin = int(RoomProcess::CraftingSpindle), Deco = int(RoomProcess::CraftingDeco);

}  // namespace

TEST_F(JobsTest, OfOneKindBeginWhenTheOneBeforeEnds) {
    const auto spindle = Build("Spindle");
    const int seconds = int(GamedataHandler::GetSpindleInfoData(*spindle, 0).TimeToProduce * 60);
    ASSERT_GT(seconds, 0);
    jobs.AddRoomEvent(RoomProcess::CraftingSpindle, Grid, Room, spindle);
    jobs.AddRoomEvent(RoomProcess::CraftingDeco, Grid, Room, spindle, {EventArg{.valueInt = 1}});
    jobs.AddRoomEvent(RoomProcess::CraftingSpindle, Grid, Room, spindle);
    ASSERT_EQ(Of(room).size(), 3u);
    EXPECT_EQ(FromNow(Of(room)[1].ST), 0);
    EXPECT_EQ(FromNow(Of(room)[2].ST), seconds);
    EXPECT_EQ(Of(room)[2].ED, spindle->UniqueID);
    EXPECT_EQ(jobs.CompleteQueueTime(room), 2 * seconds);

    Wait(10 * seconds);
    jobs.AddRoomEvent(RoomProcess::CraftingSpindle, Grid, Room, spindle);
    EXPECT_EQ(FromNow(Of(room).back().ST), 0);  // not in the past

    game.Restart();
    EXPECT_EQ(game.jobs().GetRoomEventCount(Grid, Room), 4);
}

TEST_F(JobsTest, TakenOutOfTheQueueLetsTheOthersMoveUp) {
    struct Case {
        int place;
        std::vector<std::pair<uint, int>> left;  // what it is, and when it begins
    };
    for (const auto& [place, left] : {Case{0, {{2, 0}, {9, -20}, {3, 200}}}, Case{1, {{1, -40}, {9, -20}, {3, 60}}},
                                      Case{5, {{1, -40}, {2, 60}, {9, -20}, {3, 260}}}}) {
        Put(room, {{-40, 100, Spin, 1}, {60, 200, Spin, 2}, {-20, 50, Deco, 9}, {260, 300, Spin, 3}});
        jobs.RemoveRoomEventWithID(Grid, Room, place, RoomProcess::CraftingSpindle);
        std::vector<std::pair<uint, int>> found;
        for (const auto& job : Of(room)) found.push_back({job.ED, FromNow(job.ST)});
        EXPECT_EQ(found, left) << "taken out: " << place;
    }
}

TEST_F(JobsTest, ARoomWithoutBuildingTimeStandsAtOnce) {
    const auto field = Build("Spindle");
    field->IsBuilded = false;
    field->combinedRooms->clear();  // no room to be built takes no time
    jobs.AddRoomEvent(RoomProcess::Building, Grid, Room, field);
    EXPECT_TRUE(field->IsBuilded);
    EXPECT_FALSE(jobs.HasRoomEvent(RoomProcess::Building, Room, Grid));
}

TEST_F(JobsTest, ACreatureHasOneOfAKindWhereverItIs) {
    const auto shed = Build("ShearingRoom");
    const auto alpaca = Settle();
    const auto there = IDRef::Creature(alpaca->UniqueID, Grid, Room), elsewhere = IDRef::Creature(alpaca->UniqueID);
    jobs.AddDynamicEvent(there, DynamicProcess::Shearing);
    jobs.AddDynamicEvent(elsewhere, DynamicProcess::Shearing);
    EXPECT_EQ(jobs.GetDynamicProccessByType(DynamicProcess::Shearing).size(), 1u);
    EXPECT_EQ(Of(there)[0].MS, 30);
    EXPECT_EQ(Of(there)[0].ED2, GamedataHandler::GetShearingContainerCapacity(*shed, 0));

    Put(elsewhere, {{0, 30, int(DynamicProcess::Shearing)}, {0, 30, int(DynamicProcess::BaseEmote)}});
    jobs.ValidateDynamicEvent(there, DynamicProcess::Shearing, 1);
    EXPECT_TRUE(Of(there).empty());  // the oldest goes
    EXPECT_EQ(Of(elsewhere).size(), 2u);
    jobs.RemoveDynamicEvent(DynamicProcess::Shearing, alpaca->UniqueID);
    EXPECT_THAT(jobs.timeCallProcess.timeCallProcess.Keys(), ElementsAre(elsewhere));
}

TEST_F(JobsTest, KeepOnlyWhatIsBuiltAndWhoGrowsWhenARoomIsEmptied) {
    const auto young = IDRef::Creature(2000, Grid, Room), next = IDRef::Room(Grid, RoomId(4));
    Put(room, {{0, 60, int(RoomProcess::Building)}, {0, 60, Spin}});
    Put(young, {{0, 60, int(DynamicProcess::GrowingUp)}, {0, 60, int(DynamicProcess::Shearing)}});
    Put(next, {{0, 60, Spin}});
    EXPECT_THAT(jobs.GetProcessesByRoom(Grid, Room, true), ElementsAre(room, young));
    jobs.RemoveAllEventsFromRoom(Grid, Room);
    EXPECT_EQ(Of(room).size(), 1u);
    EXPECT_EQ(Of(young).size(), 1u);
    EXPECT_EQ(Of(next).size(), 1u);
    EXPECT_THAT(jobs.GetProcessesByRoom(Grid, Room, true), ElementsAre(room));
    EXPECT_THAT(jobs.GetProcessesByRoom(Grid, Room, false), ElementsAre(room, young));
}

TEST_F(JobsTest, AreReadyInTheirLastSecond) {
    const IDRef missing = IDRef::Room(Grid, RoomId(9));
    EXPECT_TRUE(jobs.IsReady(missing));
    EXPECT_TRUE(jobs.IsReady(missing, 0));
    EXPECT_FALSE(jobs.IsReady(UniqueId(77)));
    Put(room, {{-580, 600, Spin}});
    jobs.timeCallProcess.timeCallProcess[room][0].TI = 60;
    EXPECT_TRUE(jobs.IsReady(room, 0));
    EXPECT_FALSE(jobs.IsReady(room));  // without the time that workers save
    EXPECT_EQ(jobs.GetElementTimeByIndex(room, Spin, 0), -40);
}

TEST_F(JobsTest, ParentsAreBusyUntilTheBabyIsThere) {
    Build("LoveShack");
    const auto mother = Settle(), father = Settle(), other = Settle(RoomId(7));
    jobs.AddDynamicEvent(IDRef::Creature(mother->UniqueID), DynamicProcess::BaseEmote);
    EXPECT_TRUE(jobs.DynamicHasEventLock(mother->UniqueID, false));
    EXPECT_FALSE(jobs.DynamicHasEventLock(mother->UniqueID, true));

    jobs.AddRoomEvent(RoomProcess::Breeding, Grid, Room, game.grids().getRoom(Room, Grid));
    ASSERT_EQ(jobs.GetRoomEventCount(Grid, Room), 1);
    EXPECT_EQ(Of(room)[0].ED, mother->UniqueID);
    EXPECT_EQ(Of(room)[0].ED2, father->UniqueID);
    EXPECT_TRUE(jobs.DynamicHasEventLock(mother->UniqueID, true));
    EXPECT_FALSE(jobs.DynamicHasEventLock(other->UniqueID, true));
    Wait(Of(room)[0].MS);
    EXPECT_FALSE(jobs.DynamicHasEventLock(father->UniqueID, true));
}

TEST_F(JobsTest, TicketsAreSpentAndComeBack) {
    constexpr auto Endless = ExternalProcess::EndlessTicketCounter;
    struct Case {
        const char* what;
        uint had;
        std::function<void(ProcessManager&)> act;
        uint has;
        bool beginsAnew;
    };
    const auto spend = [](uint count) {
        return [count](ProcessManager& jobs) { jobs.RemoveCounterExternal(count, Endless, true); };
    };
    const auto set = [](int value) {
        return [value](ProcessManager& jobs) { jobs.ResetCounterExternal(Endless, value); };
    };
    for (const auto& [what, had, act, has, beginsAnew] :
         {Case{"one of a full counter", 3, spend(1), 2, true}, Case{"one of two", 2, spend(1), 1, false},
          Case{"the last", 1, spend(1), 0, true}, Case{"a refill", 0, set(-1), 3, true},
          Case{"one for an advert", 1, set(2), 2, false}, Case{"one above", 3, set(4), 4, false}}) {
        Put(IDRef::Feature(Endless, 0), {{-600, 3600, int(Endless), had, 3}});
        act(jobs);
        EXPECT_EQ(jobs.GetExternalEventData(Endless, 0), has) << what;
        EXPECT_EQ(FromNow(jobs.GetEndingTimeStamp(Endless, 0)), beginsAnew ? 3600 : 3000) << what;
    }
}

TEST_F(JobsTest, WoolIsTakenWhileMoreGrows) {
    Build("ShearingRoom");
    const auto alpaca = Settle();
    const uint id = alpaca->UniqueID;
    const auto key = IDRef::Creature(id, Grid, Room);
    constexpr auto Shearing = DynamicProcess::Shearing;
    EXPECT_EQ(jobs.ResetStack(id, Shearing), 0u);  // begins to grow
    EXPECT_TRUE(jobs.HasDynamicEvent(Shearing, id));

    Put(key, {{-10, 30, int(Shearing), 5, 10}});
    EXPECT_EQ(jobs.GetTimeTillLastReset(id, Shearing), 160);
    EXPECT_EQ(jobs.ResetStack(id, Shearing), 5u);
    EXPECT_EQ(FromNow(Of(key)[0].ST), -10);
    Put(key, {{-1000, 30, int(Shearing), 10, 10}});
    EXPECT_EQ(jobs.ResetStack(id, Shearing), 10u);
    EXPECT_EQ(FromNow(Of(key)[0].ST), 0);
}
