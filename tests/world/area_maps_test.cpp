#include <gtest/gtest.h>

#include <filesystem>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/assets/bundles.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "farm/input/base_handler.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "items/todays_replays.h"
#include "support/new_farm.h"
#include "trading/data/trading_loading_manager.h"
#include "tutorials/tutorial_manager.h"
#include "world/areas/area_map_behavior.h"
#include "world/areas/berry_bush_behaviour.h"
#include "world/map/map_camera.h"
#include "world/map/over_world_manager.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr const char* Lands[] = {
    "Backwoods", "MountAlpaca",         "LakeTown", "Jungle", "Desert", "NationalPark", "Fjord",
    "Castle",    "CherryBlossomValley", "City"};

/// A farm with a team at its booth.
struct AreaMapsTest : NewFarm {
    AreaMapsTest() { SendTeamToBooth(); }
    /// All up to this market are won.
    static void Reach(int biom, int market) {
        const BiomLevel story{biom, market};
        ProgressManager::Instance->ResetProgress(&story, true);
        GameDataManager::Instance->CurrentSelectedBiomAndMission = {0, 0};  // the map opens where the story is
    }
    void Enter(int land) {
        game.Press("MapButton");
        Arrive();
        game.Press(Lands[land]);
        Arrive();
        game.Run(1.2);
    }
    void Leave() {
        game.Press("MapButton");
        Arrive();
    }
    void Arrive() {
        game.RunUntil([] { return !world::Find<OverWorldManager>()->IsBlending(); });
    }
    void Picture(const std::string& name) {
        if (pictures) game.Picture(std::filesystem::path(pictures) / (name + ".png"));
    }
    static Vec2 OnScreen(const Component& thing) {
        return Vec2(world::Find<OverWorldCamera>()->Eye().WorldToScreen(thing.object().WorldPosition()));
    }
    void Tap(int market) {
        const Vec2 finger = OnScreen(Area().Button(market));
        game.Tap(finger.x, finger.y);
    }
    static AreaMapBehavior& Area() { return *world::Find<AreaMapBehavior>(); }
};

}  // namespace

TEST_F(AreaMapsTest, EachLandOpensAtItsNextMarket) {
    for (int land = 0; land < 10; ++land) {
        const int next = ProgressManager::Instance->MissionCountByBiom(land) / 3 + 1;  // long lands: on a later screen
        Reach(land, next - 1);
        Enter(land);
        const auto& button = Area().Button(next);
        EXPECT_EQ(button.ButtonState(), MapButtonState::Current) << Lands[land];
        const Vec2 place = OnScreen(button);
        EXPECT_GT(place.x, 60) << Lands[land];
        EXPECT_LT(place.x, ui::ScreenSize().x - 60) << Lands[land];
        Picture("area-" + std::to_string(land + 1));
        Leave();
        EXPECT_FALSE(bundles::IsOpen("KVRItem_AreaMap" + std::to_string(land + 1))) << "its pictures are let go";
    }
}

TEST_F(AreaMapsTest, EveryMarketAnswers) {
    Reach(1, 5);
    Enter(1);
    const auto says = [&](const char* message) {
        EXPECT_EQ(game.TextOf("FloatingText"), LocaHelper::GetFeedbackMessageText(message));
        game.Run(3);
    };
    Tap(8);
    says("LockedWorldMapButton");
    Tap(2);
    says("AllreadyCompletedMapButton");
    Tap(6);
    game.Run(1);
    game.Expect("Title", TradingLoadingManager::Mission(1, 6)->Name());
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(1);
    Leave();

    game.Press("MapButton");
    Arrive();
    game.Run(0.3);
    game.Press("Backwoods");
    Arrive();
    ASSERT_FALSE(TodaysReplays().replayElements.empty());
    const auto& replay = TodaysReplays().replayElements.front();
    EXPECT_EQ(Area().Button(replay.MissionIndex).ButtonState(), MapButtonState::ReplayFlagged);
    Picture("replays");
    Tap(replay.MissionIndex);
    game.Run(1);
    game.Expect("Title", LocaHelper::GetSingleWord("ReplayMission"));
    Picture("replay");
}

TEST_F(AreaMapsTest, ARipeBushGivesABerry) {
    TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(Lesson::Bonbon));
    ProgressManager::Instance->CurrentAreaBerryChance = 101;
    Enter(0);
    const auto bush = world::Find<BerryBushBehaviour>();
    ASSERT_TRUE(bush);
    const Vec2 finger = OnScreen(*bush) + Vec2(0, 30);
    game.Tap(finger.x, finger.y);
    game.Run(0.3);
    Picture("berry");
    EXPECT_EQ(Inventory::Instance().GetCountByType("PowerBonbon"), 1);
    game.Run(2);
    EXPECT_FALSE(world::Find<BerryBushBehaviour>());
    Leave();
    Enter(0);
    Picture("berry-counted");
    game.Press("Berries");
    game.Run(0.3);
    EXPECT_TRUE(game.Find("PremiumShop").IsActive()) << "more of them lie on their shelf";
    Picture("berry-shelf");
}

}  // namespace tundrel
