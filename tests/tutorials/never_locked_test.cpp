#include <gtest/gtest.h>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "core/file_based_prefs.h"
#include "core/hints.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/input/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/dress/style_factory.h"
#include "farm/dynamic_manager.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_scene.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "trading/trading.h"
#include "tutorials/acts.h"
#include "tutorials/obedient_player.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_sequnce.h"

/// Whatever a farm looks like and on whatever screen: a lesson leads on, or lets the player go his own way.
namespace tundrel {

using namespace engine;

namespace {

/// As far out as nobody sees him, wherever the view goes.
TEST(NeverLocked, WhoStandsBesideTheMeadowComesIntoTheView) {
    for (const Vec2 screen : ObedientPlayer::Screens) {
        ObedientPlayer player(screen);
        player.OpenFarm();
        player.Begin(*Tutorial::Find(Lesson::GrowUp));
        player.PlayToTheEnd([] { return ObedientPlayer::Row() == 1; });
        const auto baby = Chosen()->SpawnedMesh;
        const auto view = world::Find<CameraBehavior>();
        baby->SetWorldPosition({view->CameraBounds.right + 2, baby->WorldPosition().y, baby->WorldPosition().z});
        player.PlayToTheEnd();
        EXPECT_TRUE(HasLearned(Lesson::GrowUp)) << screen.x;
    }
}

TEST(NeverLocked, AFingerThatRestsAtTheMarketSkipsNoLesson) {
    ObedientPlayer player;
    player.isLedOn = true;
    player.OpenAsPlayersDo();
    player.PlayToTheEnd([] { return !FarmScene::Instance; });
    input::TouchDown(0, {640, 100});
    player.game->Run(60);
    input::TouchUp(0, {640, 100});
    EXPECT_FALSE(HasLearned(Lesson::Building));
    player.WinMatch();
    player.game->Run(2);
    EXPECT_TRUE(IsLearning(Lesson::Building));
}

/// The lesson of old markets is offered again on the map, to whoever can go there.
TEST(NeverLocked, AnEmptyBoothIsFilledBeforeOldMarketsAreTaught) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::ReplayMission));
    Inventory::Instance().SaveInventory(true);
    FileBasedPrefs::ManualySave();
    player.KillAndOpen();
    TutorialManager::MayBegin = true;
    const auto team = AlpacasIn("BoothShowcase")();
    ASSERT_FALSE(team.empty());
    for (const auto& alpaca : team) Seat(alpaca, "Stable");
    BeginLesson(Lesson::ReplayMission);
    EXPECT_FALSE(IsTaught());
    Seat(team.front(), "BoothShowcase");
    BeginLesson(Lesson::ReplayMission);
    EXPECT_TRUE(IsTaught());
}

// --- He does something else meanwhile

/// A market is lost: a hint shows who is more charming, and a lesson waits behind it.
void LoseAndComeHome(ObedientPlayer& player) {
    player.OpenFarm();
    DynamicManager::Instance->SpawnRandomAlpacaInEntrance(20, Rarity::rare, InventoryOwner::Me);
    TutorialManager::Instance->PrepareFor(*Tutorial::Find(Lesson::BetterShearingAlpaca));
    if (AlpacasIn("BoothShowcase")().empty()) Seat(AlpacasIn("Stable")().front(), "BoothShowcase");
    ProgressManager::Instance->SetLastTriedLevel(0, 7);
    ProgressManager::Instance->CompleteLevel();
    FallbackState::Change([](FallbackState& now) { now.LosesTillLastWon = 1; });
    Inventory::Instance().SaveInventory(true);
    FileBasedPrefs::ManualySave();
    player.isLedOn = true;
    player.KillAndOpen();
    player.game->RunUntil([] { return bool(ui::FindShown("Dialog")); });
    while (ui::FindShown("Dialog")) player.DoWhatIsShown(), player.game->Run(0.5);
    player.game->Run(1.5);
    ASSERT_TRUE(IsHintRunning());
}

TEST(NeverLocked, NoLessonBeginsOverWhatHeHasOpened) {
    for (const char* button : {"QuestLogButton", "BuildingButton", "MapButton"}) {
        SCOPED_TRACE(button);
        ObedientPlayer player;
        LoseAndComeHome(player);
        player.game->Press(button);
        player.game->Run(10);
        EXPECT_FALSE(IsHintRunning() || IsTaught());
        std::string(button) == "MapButton" ? player.game->Press(button) : player.game->Key("Escape");
        player.game->RunUntil([] { return IsLearning(Lesson::BetterShearingAlpaca); });
        player.PlayToTheEnd();
        EXPECT_TRUE(HasLearned(Lesson::BetterShearingAlpaca));
    }
}

/// It is no panel, but lay over the farm where nobody could close it.
TEST(NeverLocked, TheMenuOfTheFarmMakesWayForALesson) {
    ObedientPlayer player;
    player.OpenFarm();
    TutorialManager::Instance->PrepareFor(*Tutorial::Find(Lesson::BetterShearingAlpaca));
    player.game->Run(1);
    player.game->Press("MenuButton");
    player.game->Run(1);
    BeginLesson(Lesson::BetterShearingAlpaca);
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::BetterShearingAlpaca));
}

TEST(NeverLocked, WhoIsToCarrySomebodyIsLedOutOfAPanel) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::BetterShearingAlpaca));
    player.PlayToTheEnd([&] { return ObedientPlayer::Row() == 1 && player.IsPointedAt(); });
    Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 0);
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::BetterShearingAlpaca));
}

/// He has won markets, but never cared for his showcase.
TEST(NeverLocked, TheHatOfTheLessonMayBeWorn) {
    ObedientPlayer player;
    player.OpenFarm();
    auto& progress = *ProgressManager::Instance;
    for (int land = 0; land < 3; ++land)
        for (int market = 0; market < progress.MissionCountByBiom(land); ++market) {
            progress.SetLastTriedLevel(land, market);
            progress.CompleteLevel();
        }
    ASSERT_GT(GamedataHandler::GetPlayerLevel().Level, GamedataHandler::GetMaxItemLevel());
    player.Begin(*Tutorial::Find(Lesson::AlpacaAccessory));
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::AlpacaAccessory));
}

/// The windmill is his, confetti falls, and the phone takes the game away.
TEST(NeverLocked, WhoOwnsTheWindmillIsNotSentForIt) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::BaseSkinning));
    Inventory::Instance().SaveInventory(true);
    player.PlayToTheEnd([] { return SkinningSave::Load().Owns("GAWindmill"); });
    player.game->Run(1);
    FileBasedPrefs::ManualySave();
    player.KillAndOpen();
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::BaseSkinning));
}

/// "Go" on the task for the farm's name.
TEST(NeverLocked, WhoAsksForALessonAgainGetsIt) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::RenameFarm));
    TutorialManager::Instance->GiveUpTutorial();
    BeginLesson(Lesson::RenameFarm);
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::RenameFarm));
}

// --- What isn't to be had is not asked for

void Enlarge(const std::string& room) {
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    purse.AlpacaCoins = purse.Wood = purse.Metal = 1000000;
    BaseRoom::Of(FindRoom(room))->PreUpgrade(false);
    ASSERT_FALSE(FindRoom(room)->IsNotOnUpgrade()) << room;
}
void FinishStable() { BaseRoom::Of(FindRoom("Stable"))->PreUpgrade(true); }

/// It doesn't begin while this is so, and does afterwards.
void ExpectThatItWaits(Lesson lesson, const std::function<void()>& begins, const std::function<void()>& ends) {
    ObedientPlayer player;
    player.OpenFarm();
    TutorialManager::Instance->PrepareFor(*Tutorial::Find(lesson));
    player.game->Run(1);
    begins();
    BeginLesson(lesson);
    EXPECT_FALSE(IsTaught()) << ObedientPlayer::Where();
    ends();
    BeginLesson(lesson);
    EXPECT_TRUE(IsLearning(lesson));
}

/// The hat goes to the weakest of the team, who is sold next.
TEST(NeverLocked, MagicFabricIsForWhoWearsAHat) {
    std::vector<Shared<Alpaca>> away;
    const auto hike = [&] {
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me))
            if (!alpaca->Equipment().EquipSlots.empty()) away.push_back(alpaca);
        ASSERT_FALSE(away.empty());
        for (const auto& alpaca : away) alpaca->ChangeOwner(InventoryOwner::Hikeing, true);
    };
    ExpectThatItWaits(Lesson::AlpacaAccessoryUpgrade, hike, [&] {
        for (const auto& alpaca : away) alpaca->ChangeOwner(InventoryOwner::Me, true);
    });
}

/// Where the room is full the two change places, and a stable that is being built takes nobody.
TEST(NeverLocked, NobodyIsCalledFromAStableThatIsBeingBuilt) {
    for (const auto lesson : {Lesson::BetterShearingAlpaca, Lesson::Training})
        ExpectThatItWaits(lesson, [] { Enlarge("Stable"); }, FinishStable);
}

TEST(NeverLocked, NobodyIsCalledToTheScissorsForTheSameWool) {
    const auto giveAll = [](int wool) {
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me))
            if (alpaca->GetPlacedBuilding() != FindRoom("ShearingRoom"))
                alpaca->SkillLevel().SubProductionStat->SubStats.front() = wool;
    };
    ExpectThatItWaits(Lesson::BetterShearingAlpaca, [&] { giveAll(1); }, [&] { giveAll(2); });
}

/// There are two builders.
TEST(NeverLocked, TheOfficeGrowsWhenSomebodyCanBuildIt) {
    ObedientPlayer player;
    player.OpenFarm();
    Tutorial::Find(Lesson::UpgradeRoom)->prepare();
    for (const char* room : {"Stable", "Knittery"}) Enlarge(room);
    const auto comeHome = [&] {
        Inventory::Instance().SaveInventory(true);
        FileBasedPrefs::ManualySave();
        player.isLedOn = true;
        player.KillAndOpen();
    };
    comeHome();
    EXPECT_FALSE(IsLearning(Lesson::UpgradeRoom));
    FinishStable();
    comeHome();
    EXPECT_TRUE(IsLearning(Lesson::UpgradeRoom));
}

// --- What can't be done ends

bool IsLocked() { return !UIInputControllerBehaviour::LockedAllowedUIElement.empty(); }

TEST(NeverLocked, ALessonThatCanNotShowWhatIsToBeDoneComesAnotherDay) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::ReplayMission));
    player.PlayToTheEnd([] { return ObedientPlayer::Row() == 1; });
    const auto team = AlpacasIn("BoothShowcase")();
    for (const auto& alpaca : team) Seat(alpaca, "Stable");  // as nobody should be able to just now
    const log::Capture lines;
    player.game->Run(4);
    EXPECT_TRUE(IsLocked());
    player.game->Run(2);
    EXPECT_FALSE(IsTaught() || IsLocked());
    EXPECT_TRUE(lines.Has("ReplayMission, row 1 can't show"));
    Seat(team.front(), "BoothShowcase");
    BeginLesson(Lesson::ReplayMission);
    EXPECT_FALSE(IsTaught()) << "the map would begin it at each look";
    Inventory::Instance().SaveInventory(true);
    FileBasedPrefs::ManualySave();
    player.KillAndOpen();
    TutorialManager::MayBegin = true;
    BeginLesson(Lesson::ReplayMission);
    EXPECT_TRUE(IsTaught());
}

/// Socks and hats take several touches of one button.
TEST(NeverLocked, WhoTapsTwiceAndTakesHisTimeLearnsToSew) {
    for (const auto lesson : {Lesson::Producing, Lesson::AlpacaAccessoryUpgrade}) {
        ObedientPlayer player;
        player.OpenFarm();
        player.isHasty = true;
        player.Begin(*Tutorial::Find(lesson));
        player.PlayToTheEnd();
        EXPECT_TRUE(HasLearned(lesson));
    }
}

/// A small hand slips off the button, again and again, before it finds out how.
TEST(NeverLocked, WhoseFingerSlipsIsNotThrownOut) {
    ObedientPlayer player;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::DailyQuest));
    player.PlayToTheEnd([&] { return player.IsPointedAt(); });
    player.isIgnored = true;
    for (int i = 0; i < 12; ++i) player.DoWhatIsShown(), player.game->Run(0.3);
    player.LookOn(15);
    player.isIgnored = false;
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::DailyQuest));
}

/// A tap in the moment before the farm shows where the kitchen goes.
TEST(NeverLocked, WhoLeavesThePlaceForARoomIsLedBackToTheCatalogue) {
    constexpr int Place = 7;
    ObedientPlayer player;
    player.skipsMatches = true;
    player.OpenFarm();
    player.Begin(*Tutorial::Find(Lesson::HireCook));
    player.PlayToTheEnd([] { return ObedientPlayer::Row() == Place; });
    SetFarmState(BaseState::BaseIdle);
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::HireCook));
}

/// The nest has opened no page that could be closed.
TEST(NeverLocked, WhatDoesNotComeIsNotAwaitedForEver) {
    constexpr int PageOfTheNest = 20;
    ObedientPlayer player;
    player.OpenFarm();
    TutorialManager::MayBegin = true;
    BeginLesson(Lesson::Breeding);
    TutorialManager::Instance->currentSequence->Begin(PageOfTheNest);
    player.game->Run(40);
    EXPECT_TRUE(IsLocked());
    player.game->Run(10);
    EXPECT_FALSE(IsLearning(Lesson::Breeding));
}

/// Each row is begun on the farm as it is, and nothing answers there.
struct InEachRow : testing::TestWithParam<const Tutorial*> {
    ObedientPlayer player;

    void Begin(int row) {
        TutorialManager::GivenUp.clear();
        BeginLesson(GetParam()->lesson);
        if (const auto lesson = TutorialManager::Instance->currentSequence) lesson->Begin(row);
    }
    void ExpectAWayOn(int row, const std::function<void()>& deed) {
        constexpr double AMinute = 60;
        const double start = clock::UnscaledNow();
        const auto isStuck = [&] { return IsTaught() && ObedientPlayer::Row() == row; };
        while (isStuck() && clock::UnscaledNow() < start + AMinute) deed(), player.LookOn(0.5);
        EXPECT_FALSE(isStuck()) << ObedientPlayer::Where() << ", see " << player.KeepView("stuck");
        EXPECT_TRUE(IsTaught() || !IsLocked());
        TutorialManager::Instance->InterruptTutorial();
        Bus::TriggerEvent(EventName::CloseAllPanels);
        player.game->Run(0.5);
    }
};
TEST_P(InEachRow, WhoGetsNoFurtherIsFree) {
    player.OpenFarm();
    TutorialManager::Instance->PrepareFor(*GetParam());
    player.game->Run(0.5);
    for (int row = 0; row < GetParam()->RowCount(); ++row) {
        Begin(row);
        ExpectAWayOn(row, [&] {
            player.isIgnored = player.IsPointedAt();
            player.DoWhatIsShown();
        });
    }
}
INSTANTIATE_TEST_SUITE_P(Lessons, InEachRow, testing::ValuesIn(LessonsOfTheFarm()),
                         [](const auto& info) { return info.param->name; });

// --- Every lesson on every screen, with other luck each time

constexpr int Lucks = 4, Evenings = 12;

struct OnEveryScreen : testing::TestWithParam<std::tuple<Vec2, int, const Tutorial*>> {};
TEST_P(OnEveryScreen, ALessonLeadsToItsEnd) {
    const auto& [screen, luck, lesson] = GetParam();
    ObedientPlayer player(screen);
    player.skipsMatches = true;
    player.OpenFarm();
    random::Seed(std::uint64_t(luck));
    player.Begin(*lesson);
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(lesson->lesson));
}

struct TheOpening : testing::TestWithParam<std::tuple<Vec2, int>> {};
TEST_P(TheOpening, LeadsToItsEnd) {
    const auto& [screen, luck] = GetParam();
    ObedientPlayer player(screen);
    player.skipsMatches = player.isLedOn = true;
    player.OpenAsPlayersDo();
    random::Seed(std::uint64_t(luck));
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::Decoration));
}

std::string NameOf(Vec2 screen, int luck) {
    return "On" + std::to_string(int(screen.x)) + "x" + std::to_string(int(screen.y)) + "Luck" + std::to_string(luck);
}
constexpr auto ByScreen = [](const auto& info) { return NameOf(std::get<0>(info.param), std::get<1>(info.param)); };
constexpr auto ByLesson = [](const auto& info) { return std::get<2>(info.param)->name + ByScreen(info); };

INSTANTIATE_TEST_SUITE_P(Screens, OnEveryScreen,
                         testing::Combine(testing::ValuesIn(ObedientPlayer::Screens), testing::Range(0, Lucks),
                                          testing::ValuesIn(LessonsOfTheFarm())),
                         ByLesson);
INSTANTIATE_TEST_SUITE_P(Screens, TheOpening,
                         testing::Combine(testing::ValuesIn(ObedientPlayer::Screens), testing::Range(0, Evenings)),
                         ByScreen);

}  // namespace
}  // namespace tundrel
