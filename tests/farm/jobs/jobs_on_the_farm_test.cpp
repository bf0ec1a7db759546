#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "farm/jobs/working_farm.h"
#include "farm/rooms/types/breeding_room.h"
#include "farm/rooms/types/workshop_room.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"

using namespace tundrel;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct FarmJobsTest : testing::Test, WorkingFarm {};

/// What was raised with a list of numbers.
class Heard : public engine::Component {
public:
    std::vector<uint> ids;
    bool wasUpgrade = false;

    static Heard& Of(EventName name) {
        auto& ear = engine::Object::Make("Ear").Add<Heard>();
        Bus::StartListeningGeneric(name, &ear, &Heard::Hear);
        return ear;
    }

private:
    void Hear(const EventArgs& args) {
        ids = args.Value<std::vector<uint>>(0);
        wasUpgrade = args[0].valueBool;
    }
};

}  // namespace

// --- Frame by frame

TEST_F(FarmJobsTest, TicketsCatchUpAfterALongTime) {
    Show(Build("Stable"));
    constexpr auto Endless = ExternalProcess::EndlessTicketCounter;
    const auto counter = IDRef::Feature(Endless, 0);
    Put(counter, {{-3 * 3600, 3600, int(Endless), 1, 3}});
    PlayFrames(5);
    EXPECT_EQ(Of(counter)[0].ED, 3u);
    EXPECT_EQ(FromNow(Of(counter)[0].ST), -3600);
}

/// The phone is five days ahead, and the server's time comes late.
TEST_F(FarmJobsTest, NobodyWaitsUntilAWrongClockWouldBeRight) {
    const auto kitchen = Build("Kitchen");
    Show(kitchen);
    PlayFrames(20);
    kitchen->roomInformation->enterLists = {{.EnterTime = Now()}};
    Put(room, {{0, 1800, int(RoomProcess::Upgrade)}});
    engine::world::Find<UnbiasedTime>()->SetServerOffset(-5.0 * 86'400 * 1000);
    PlayFrames(2);
    EXPECT_EQ(FromNow(Of(room)[0].EndTicks()), 1799);
    EXPECT_EQ(FromNow(kitchen->roomInformation->enterLists[0].EnterTime), 0);
}

TEST_F(FarmJobsTest, WorkersSaveTimeForGood) {
    const auto knittery = Build("Knittery");
    auto& body = Show(knittery);
    for (int i = 0; i < 2; ++i) {
        auto& slot = engine::Object::Make("Slot", &body.object()).Add<RoomSlot>();
        slot.SetAssignedDynamic(Worker::Create(0, 1, "Worker", true, {}, InventoryOwner::Me, false));
        body.workerSlots.push_back(&slot);
    }
    Put(room, {{0, 600, int(RoomProcess::Produce)}});
    PlayFrame();
    EXPECT_EQ(Of(room)[0].TI, 60);
    engine::clock::Sleep(541);
    PlayFrame();
    body.workerSlots.clear();
    PlayFrame();
    EXPECT_EQ(Of(room)[0].MS, 540);
    EXPECT_TRUE(Of(room)[0].REA);
    EXPECT_TRUE(PressableButtonSubmitManager::Instance->HasAllreadySubmitButtonByRoom(Grid, Room));
}

TEST_F(FarmJobsTest, ParentsGetOneBaby) {
    const auto shack = Build("LoveShack");
    Show<BreedingRoom>(shack);
    Settle();
    Settle();
    jobs.AddRoomEvent(RoomProcess::Breeding, Grid, Room, shack);
    engine::clock::Sleep(Of(room)[0].MS + 1);
    PlayFrames(3);
    const auto babies = game.inventory().GetAlpacas(false, InventoryOwner::Breeding);
    ASSERT_EQ(babies.size(), 1u);
    EXPECT_EQ(babies[0]->GetPlacedBuilding(), shack);

    jobs.SanityChecks();  // it waits to be taken home
    EXPECT_EQ(game.inventory().GetAlpacas(false, InventoryOwner::Breeding).size(), 1u);
    jobs.RemoveRoomEvent(RoomProcess::Breeding, Grid, Room);
    jobs.SanityChecks();
    EXPECT_THAT(game.inventory().GetAlpacas(false, InventoryOwner::Breeding), IsEmpty());
}

TEST_F(FarmJobsTest, WhoHasRestedIsFreeAgain) {
    Show(Build("Stable"));
    const auto alpaca = Settle();
    const uint id = alpaca->UniqueID;
    jobs.AddDynamicEvent(IDRef::Creature(id), DynamicProcess::Exhausted);
    PlayFrame();
    EXPECT_TRUE(PressableButtonSubmitManager::Instance->HasAllreadySubmitButton(id));
    engine::clock::Sleep(30);
    PlayFrame();
    EXPECT_FALSE(jobs.CheckExhaustedState(id));
    EXPECT_FALSE(PressableButtonSubmitManager::Instance->HasAllreadySubmitButton(id));
}

TEST_F(FarmJobsTest, UseablesAreHandedOutWithoutATap) {
    Show(Build("Research"));
    auto& heard = Heard::Of(EventName::CompleteCraftItem);
    constexpr int Useable = int(RoomProcess::CraftingUseable);
    Put(room, {{-20, 10, Useable, 5}, {-10, 5, Useable, 5}, {0, 60, Useable, 5}});
    PlayFrame();
    EXPECT_THAT(heard.ids, ElementsAre(5, 5));
    EXPECT_EQ(jobs.GetRoomEventCount(Grid, Room), 1);
}

TEST_F(FarmJobsTest, LaboratoriesGiveTheBagTheirPlaces) {
    const auto laboratory = Build("Research");
    auto& body = Show<ResearchRoom>(laboratory);
    const auto bag = UseablesLoadout::Create(0, 1, "UseablesLoadout", true, InventoryOwner::Me);
    for (const std::size_t places : {1, 2, 2, 2, 2, 2}) {
        body.Upgrade(true);
        EXPECT_EQ(bag->Equipment().EquipSlots.size(), places) << "level " << laboratory->Level();
    }
    EXPECT_EQ(laboratory->Level(), 7u);
}

// --- After a restart

TEST_F(FarmJobsTest, OnlyWhatFitsTheFarmComesBack) {
    const auto knittery = Build("Knittery", RoomId(5));
    Build("Kitchen", RoomId(3));
    Build("LoveShack", RoomId(7));
    const uint id = knittery->UniqueID;
    using enum RoomProcess;
    const auto at = [](int cell) { return IDRef::Room(Grid, RoomId(cell)); };
    Put(at(3), {{0, 60, int(Produce), id}, {0, 60, int(GenerateResources)}, {0, 60, int(GenerateResources)}});
    Put(at(5), {{0, 60, int(Produce), id}, {0, 60, int(Breeding)}});
    Put(at(7), {{0, 60, int(Upgrade)}, {0, 60, int(Breeding)}});
    Put(at(9), {{0, 60, int(Upgrade)}});
    Put(IDRef::Creature(id + 100), {{0, 60, int(DynamicProcess::BaseEmote)}, {0, 60, int(DynamicProcess::GrowingUp)}});
    Put(IDRef::Feature(ExternalProcess::TalentTicketCounter, 0), {{0, 60, 4, 1, 9}});
    jobs.SaveOnDestroy();
    game.Restart();

    auto& now = game.jobs();
    const auto kinds = [&](const IDRef& key) {
        std::vector<int> found;
        if (const auto* list = now.timeCallProcess.timeCallProcess.Find(key))
            for (const auto& job : *list) found.push_back(job.ET);
        return found;
    };
    EXPECT_THAT(kinds(at(3)), ElementsAre(int(GenerateResources)));
    EXPECT_THAT(kinds(at(5)), ElementsAre(int(Produce), int(Produce)));  // the one that was astray has come home
    EXPECT_THAT(kinds(at(7)), ElementsAre(int(Upgrade)));
    EXPECT_THAT(kinds(at(9)), IsEmpty());
    EXPECT_THAT(kinds(IDRef::Creature(id + 100)), ElementsAre(int(DynamicProcess::GrowingUp)));
    const auto tickets = now.GetExternalProccessByType(ExternalProcess::TalentTicketCounter);
    ASSERT_EQ(tickets.size(), 1u);
    EXPECT_EQ(tickets[0].MS, 45 * 60);
    EXPECT_EQ(tickets[0].ED2, 3u);
}

TEST_F(FarmJobsTest, NobodyWaitsForTheDateThatTheClockOnceShowed) {
    constexpr int Evening = 20 * 3600, Year = 365 * 24 * 3600;
    const auto kitchen = Build("Kitchen");
    kitchen->roomInformation->enterLists = {{.EnterTime = Now() + Year * DateTime::PerSecond}};
    const int upgrade = int(RoomProcess::Upgrade);
    Put(room, {{Evening, 720, upgrade}, {Evening + 720, 600, upgrade}});
    jobs.SanityChecks();
    ASSERT_EQ(Of(room).size(), 2u);
    EXPECT_EQ(FromNow(Of(room)[0].EndTicks()), 720);
    EXPECT_EQ(FromNow(Of(room)[1].EndTicks()), 1320);
    EXPECT_EQ(FromNow(kitchen->roomInformation->enterLists[0].EnterTime), 0);
}

/// What the farm has made stays, and none of it is made twice.
TEST_F(FarmJobsTest, GoOnAsAtHomeWhileThePlayerTravels) {
    constexpr int Hour = 3600;
    const auto kitchen = Build("Kitchen");
    Show(kitchen);
    PlayFrames(20);
    kitchen->roomInformation->enterLists = {{.EnterTime = Now() - 2 * Hour * DateTime::PerSecond}};
    Put(room, {{-Hour, 2 * Hour, int(RoomProcess::Upgrade)}});
    for (const int hoursEast : {-8, 13, 0}) {
        engine::clock::Drive(engine::clock::UtcTicks(), hoursEast * Hour * DateTime::PerSecond);
        PlayFrames(2);
        EXPECT_EQ(FromNow(kitchen->roomInformation->enterLists[0].EnterTime), -2 * Hour) << hoursEast;
        EXPECT_EQ(FromNow(Of(room)[0].EndTicks()), Hour - 1) << hoursEast;
    }
}

TEST_F(FarmJobsTest, ACraftFollowsItsLeaderAndNotTheEditorsCopy) {
    const auto first = Build("Knittery", RoomId(5));
    const auto copy = Building::CreateEditCopy(*first, InventoryOwner::Editor);
    copy->GridIndicies = std::make_shared<std::vector<int>>(1, 4);
    const auto second = Build("Knittery", RoomId(4));
    Put(IDRef::Room(Grid, RoomId(5)), {{0, 60, int(RoomProcess::Produce), first->UniqueID}});
    first->SetControllerRoom(5);
    first->SetControllerRoom(4);
    const auto& crafts = Of(IDRef::Room(Grid, RoomId(4)));
    ASSERT_EQ(crafts.size(), 1u);
    EXPECT_EQ(crafts[0].ED, second->UniqueID);
}

TEST_F(FarmJobsTest, GoWithTheirRoom) {
    const auto alpaca = IDRef::Creature(2000, Grid, Room), there = IDRef::Room(Grid, RoomId(8));
    Put(room, {{0, 60, int(RoomProcess::CraftingDeco), 1500}, {0, 60, int(RoomProcess::Building), 1500}});
    Put(alpaca, {{0, 60, int(DynamicProcess::Shearing), 1500}});
    Put(there, {{0, 60, int(RoomProcess::Produce), 9}});
    auto moved = jobs.SwitchEvents(Grid, Room, Grid, RoomId(8));
    EXPECT_EQ(jobs.timeCallProcess.timeCallProcess.Count(), 1);
    jobs.ApplySwitchingEvents(std::move(moved));
    jobs.SwitchRoomID({{1500, 1600}});
    ASSERT_EQ(Of(there).size(), 3u);  // none is lost
    EXPECT_EQ(Of(there)[1].ED, 1600u);
    EXPECT_EQ(Of(there)[2].ED, 1500u);
    EXPECT_EQ(Of(IDRef::Creature(2000, Grid, RoomId(8)))[0].ED, 1500u);
}

TEST_F(FarmJobsTest, NobodyInheritsTheJobsOfOneWhoLeft) {
    const auto alpaca = Settle();
    const uint id = alpaca->UniqueID;
    jobs.AddDynamicEvent(IDRef::Creature(id), DynamicProcess::Exhausted);
    alpaca->Delete();
    EXPECT_FALSE(jobs.HasDynamicEvent(id));
}

// --- In less time

TEST_F(FarmJobsTest, AdvertsTakeTheirShareOff) {
    const float most = GamedataHandler::GetAdValueInfoData(game.inventory().GetHQLevel()).timeSkipValueMax * 60;
    ASSERT_GT(most, 0);
    const int left = int(most * 10 / 3);  // with five minutes at most: a thousand seconds
    for (const auto& [percent, taken] : std::vector<std::pair<float, float>>{
             {50, most}, {80, float(left) * 0.8f}, {100, float(left)}, {12.5f, float(left) * 0.125f}}) {
        Put(room, {{0, left, int(RoomProcess::Building)}});
        jobs.ReduceRelativPercentage(room, percent);
        EXPECT_NEAR(jobs.CompleteQueueTime(room), float(left) - taken, 1) << percent;
    }
}

TEST_F(FarmJobsTest, DiamondsFinishARoomAtOnce) {
    auto& purse = game.purse().PlayerPurse();
    const auto kitchen = Build("Kitchen");
    kitchen->IsBuilded = false;
    Put(room, {{0, 36000, int(RoomProcess::Building)}, {0, 36000, int(RoomProcess::Produce)}});
    purse.PremiumCoins = 0;
    jobs.FinishRoomEvent(room, true);
    EXPECT_FALSE(kitchen->IsBuilded);
    EXPECT_EQ(Of(room)[0].MS, 36000);

    purse.PremiumCoins = 100000;
    const int price = game.purse().PremiumBuildingTimeCost(jobs.CompleteQueueTime(room), false);
    jobs.FinishRoomEvent(room, true);
    EXPECT_TRUE(kitchen->IsBuilded);
    EXPECT_EQ(purse.PremiumCoins, 100000 - price);
    EXPECT_EQ(jobs.GetRoomEventCount(Grid, Room), 1);  // what it makes is ready, too
    EXPECT_TRUE(jobs.IsReady(room));
}

TEST_F(FarmJobsTest, AnUpgradeRaisesTheWholeGroupByOneLevel) {
    const auto first = Build("Kitchen", RoomId(3)), second = Build("Kitchen", RoomId(4));
    for (const auto& kitchen : {first, second}) {
        kitchen->IsBuilded = false;
        kitchen->roomInformation->wasCombinedOnUpgrade = true;
        kitchen->roomInformation->enterLists = {{.EnterTime = Now() - 600 * DateTime::PerSecond}};
        Put(IDRef::Room(Grid, kitchen->GetRoomID()), {{0, 600, int(RoomProcess::Upgrade)}});
    }
    jobs.FinishRoomEvent(IDRef::Room(Grid, RoomId(first->controllerRoom())), false);
    for (const auto& kitchen : {first, second}) {
        EXPECT_EQ(kitchen->Level(), 2u);
        EXPECT_TRUE(kitchen->IsBuilded);
        EXPECT_FALSE(jobs.CheckUpgradingState(*kitchen));
        EXPECT_LT(FromNow(kitchen->roomInformation->enterLists.at(0).EnterTime), 0) << "what waited there is lost";
    }
}

TEST_F(FarmJobsTest, FullWoolForDiamondsGrowsOn) {
    const auto shed = Build("ShearingRoom");
    const auto alpaca = Settle();
    const auto key = IDRef::Creature(alpaca->UniqueID, Grid, Room);
    const uint capacity = GamedataHandler::GetShearingContainerCapacity(*shed, 0);
    game.purse();
    Put(key, {{-10, 30, int(DynamicProcess::Shearing), 1, capacity}});
    jobs.FinishRoomEvent(key, false);
    EXPECT_EQ(Of(key)[0].ED, capacity);
    EXPECT_TRUE(jobs.IsReady(key, 0));

    Put(key, {{-1, 30, int(DynamicProcess::Shearing), capacity, capacity}});
    EXPECT_TRUE(jobs.IsReady(key)) << "there is nothing to hurry";
    EXPECT_EQ(jobs.CompleteQueueTime(key), 0);
}

TEST_F(FarmJobsTest, AnAdvertFinishesTheOneThatRuns) {
    constexpr int Spin = int(RoomProcess::CraftingSpindle);
    Put(room, {{-100, 0, Spin, 1}, {-10, 60, Spin, 2}, {50, 70, Spin, 3}, {120, 80, Spin, 4}});
    jobs.FinishElementsInQueue(room, 1);
    EXPECT_TRUE(jobs.IsReady(room, 1));
    EXPECT_EQ(FromNow(Of(room)[2].ST), 0);
    EXPECT_EQ(FromNow(Of(room)[3].ST), 70);
}
