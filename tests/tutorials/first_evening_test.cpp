#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "core/file_based_prefs.h"
#include "engine/input/pointer.h"
#include "engine/ui/on_screen.h"
#include "farm/jobs/process_manager.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "tutorials/acts.h"
#include "tutorials/obedient_player.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

namespace {

/// Each lesson of the opening, on the farm that those before it leave. The markets between them are won elsewhere.
struct FirstEvening : testing::TestWithParam<Lesson> {
    ObedientPlayer player;

    void LeaveBehind(Lesson lesson) {
        const auto& before = *Tutorial::Find(lesson);
        if (before.repair) before.repair();
        TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(lesson));
        player.game->Run(1);
    }
    void SetUp() override {
        player.isLedOn = true;
        player.OpenFarm();
        TutorialManager::Instance->tutorialSave.completedTutorials.clear();  // a farm without lessons counts as taught
        for (int before = 0; before < int(GetParam()); ++before) LeaveBehind(Lesson(before));
        BeginLesson(GetParam());
        ASSERT_TRUE(IsLearning(GetParam()));
    }
};

}  // namespace

TEST_P(FirstEvening, IsLedByTheHand) {
    const int index = int(GetParam());
    int last = 0;
    const auto isAtMarket = [&] {
        last = std::max(last, ObedientPlayer::Row());
        return !FarmScene::Instance;
    };
    player.PlayToTheEnd(isAtMarket);
    if (GetParam() == Lesson::TradePower) {  // Aunt Odette has won, as always
        player.KillAndOpen();
        player.PlayToTheEnd(isAtMarket);
    }
    EXPECT_GE(last, Tutorial::Find(GetParam())->RowCount() - 2) << "no row was left out";
    if (FarmScene::Instance) {
        EXPECT_TRUE(HasLearned(GetParam()));
        return;
    }
    player.WinMatch();
    player.game->Run(2);
    EXPECT_TRUE(HasLearned(GetParam()));
    EXPECT_TRUE(IsLearning(Lesson(index + 1))) << "the next one follows";
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me))
        if (const auto room = alpaca->GetPlacedBuilding(); room && room->ItemTypeName() == "ShearingRoom")
            for (const auto& wool : ProcessManager::Instance->GetTimeCallLockQueueElements(
                     IDRef::Creature(alpaca->UniqueID, room->GetGridID(), room->GetRoomID()),
                     int(DynamicProcess::Shearing)))
                EXPECT_EQ(wool.MS, ProcessManager::MIN_SEC) << "wool grows as everywhere";
}

/// Once in each row, and in the match. Most rows begin again at the lesson's start.
TEST_P(FirstEvening, GoesOnAfterTheGameWasLeft) {
    std::set<int> left;
    while (!HasLearned(GetParam()) && !HasFailure()) {
        const int rows = Tutorial::Find(GetParam())->RowCount();
        player.PlayToTheEnd(
            [&] { return !FarmScene::Instance || (player.Row() < rows && !left.contains(player.Row())); });
        if (!IsTaught()) break;
        const bool isAtMarket = !FarmScene::Instance;
        if (!isAtMarket) left.insert(player.Row());
        const std::string where = player.Where();
        player.game->Run(1.5);
        player.KillAndOpen();
        ASSERT_TRUE(IsLearning(GetParam())) << "left at " << where;
        if (isAtMarket) break;
    }
    if (HasLearned(GetParam())) return;
    player.PlayToTheEnd([] { return !FarmScene::Instance; });
    EXPECT_FALSE(FarmScene::Instance) << "the way to the market is shown again";
}

/// What he has done by then stays done, and what he got for it is not given again.
TEST_P(FirstEvening, ComesBackToTheLastCheckpoint) {
    const std::map<Lesson, std::vector<std::pair<int, int>>> leftAndBack{
        {Lesson::Crafting, {{8, 4}, {14, 10}, {26, 22}, {30, 29}}}, {Lesson::Breeding, {{14, 11}, {21, 22}, {23, 22}}}};
    const auto found = leftAndBack.find(GetParam());
    if (found == leftAndBack.end()) GTEST_SKIP() << "it has none";
    for (const auto& [left, back] : found->second) {
        player.PlayToTheEnd([&] { return ObedientPlayer::Row() >= left; });
        player.game->Run(1.5);
        player.KillAndOpen();
        EXPECT_EQ(ObedientPlayer::Row(), back);
    }
    const auto& inventory = Inventory::Instance();
    if (GetParam() == Lesson::Crafting) EXPECT_EQ(inventory.GetItemByName("Socks", InventoryOwner::Me).size(), 1u);
    if (GetParam() == Lesson::Breeding) EXPECT_EQ(inventory.GetAlpacas(false, InventoryOwner::Me).size(), 5u);
    player.PlayToTheEnd([] { return !FarmScene::Instance; });
    EXPECT_FALSE(FarmScene::Instance) << "and he is led on";
}

/// The builders of the first kitchen wait below a bubble, but a finger goes for the room.
TEST(KnownEvening, WhatIsReadyIsOpenedByATapAnywhereInTheRoom) {
    constexpr double Built = 20;
    ObedientPlayer player;
    player.isLedOn = player.skipsMatches = true;
    player.OpenAsPlayersDo();
    player.PlayToTheEnd([&] { return IsLearning(Lesson::Building) && player.Shown().ends_with("Instant0"); });
    player.game->Run(Built);
    const auto kitchen = engine::ui::AreaOf(*Room("Kitchen")->OnFarm());
    ASSERT_TRUE(kitchen);
    const engine::Vec2 corner = kitchen->min + 0.2f * kitchen->size;
    player.game->Tap(corner.x, corner.y);
    player.game->Run(1);
    EXPECT_TRUE(engine::Cast<Building>(Inventory::Instance().GetFirstItem("Kitchen"))->IsBuilded);
}

/// The first thing that he does here with his finger.
TEST(KnownEvening, ShowsWhomToCarryLargeAndWhole) {
    for (const engine::Vec2 screen : ObedientPlayer::Screens) {
        ObedientPlayer player(screen);
        player.isLedOn = true;
        player.OpenAsPlayersDo();
        for (const auto& [row, room] : {std::pair(0, "Stable"), {1, "Stable"}, {3, "ShearingRoom"}}) {
            player.PlayToTheEnd(
                [&] { return IsLearning(Lesson::Crafting) && player.Row() == row && player.IsPointedAt(); });
            player.game->Run(2);
            SCOPED_TRACE(testing::Message() << player.Where() << " on " << screen.x << " x " << screen.y);
            const engine::Box whole{engine::Vec2(0), screen};
            const auto isSeen = [&](const engine::Box& area) {
                return whole.Contains(area.min) && whole.Contains(area.max());
            };
            EXPECT_TRUE(isSeen(Room(room)->Look()->area));
            for (const auto& alpaca : AlpacasIn("Entrance")()) {
                const auto area = engine::ui::AreaOf(*alpaca->SpawnedMesh);
                EXPECT_TRUE(isSeen(*area)) << alpaca->GetName();
                EXPECT_GT(area->size.y, screen.y * 0.2f) << alpaca->GetName();
            }
        }
        const auto hand = [] { return bool(engine::ui::FindShown("Guide/Hand")); };
        EXPECT_TRUE(hand());
        engine::input::TouchDown(0, screen * 0.5f);
        player.game->Run(0.1);
        EXPECT_FALSE(hand()) << "he has begun himself";
        engine::input::TouchUp(0, screen * 0.5f);
        player.game->Run(1);
        EXPECT_TRUE(hand());
    }
}

/// A finger that rests for half a minute.
TEST(KnownEvening, IsSkippedByALongTouch) {
    ObedientPlayer player;
    player.OpenAsPlayersDo();
    engine::input::TouchDown(0, {640, 360});
    player.game->Run(31);
    engine::input::TouchUp(0, {640, 360});
    player.game->Run(1);
    EXPECT_FALSE(IsTaught());
    player.KillAndOpen();
    for (int lesson = 0; lesson <= int(Lesson::Decoration); ++lesson) EXPECT_TRUE(HasLearned(Lesson(lesson))) << lesson;
    const auto& inventory = Inventory::Instance();
    const auto herd = inventory.GetAlpacas(false, InventoryOwner::Me);
    EXPECT_TRUE(std::ranges::all_of(herd, &Alpaca::isAdult)) << "the baby has grown up";
    const auto stall = inventory.OwnBooth();
    EXPECT_FALSE(stall->GetEquippedItem().empty()) << "the first box had a table for the booth";
}

TEST(KnownEvening, ASkipAfterHiringNeedsNobodyElse) {
    ObedientPlayer player;
    player.skipsMatches = player.isLedOn = true;
    player.OpenAsPlayersDo();
    constexpr int ToTheStove = 13;
    player.PlayToTheEnd([] { return IsLearning(Lesson::Building) && ObedientPlayer::Row() == ToTheStove; });
    const auto helpers = [] { return Inventory::Instance().GetWorker(InventoryOwner::All).size(); };
    const auto before = helpers();
    TutorialManager::Instance->SkipAllFixTutorial();
    player.game->Run(1);
    EXPECT_EQ(helpers(), before);
}

/// He has won ten markets, and the office is taught as soon as he comes home.
TEST(KnownEvening, ThePresentOfTheDayComesAfterTheLesson) {
    ObedientPlayer player;
    player.OpenFarm();
    Tutorial::Find(Lesson::UpgradeRoom)->prepare();
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    player.OpenAsPlayersDo();
    player.game->RunUntil([] { return IsLearning(Lesson::UpgradeRoom); });
    player.PlayToTheEnd([] { return bool(engine::ui::FindShown("DailyLogin")); });
    EXPECT_TRUE(HasLearned(Lesson::UpgradeRoom));
    player.game->Run(2);
    EXPECT_TRUE(engine::ui::FindShown("DailyLogin"));
}

INSTANTIATE_TEST_SUITE_P(Opening, FirstEvening,
                         testing::Values(Lesson::Crafting, Lesson::Building, Lesson::Breeding, Lesson::TradePower,
                                         Lesson::Decoration),
                         [](const auto& info) { return Tutorial::Find(info.param)->name; });

}  // namespace tundrel
