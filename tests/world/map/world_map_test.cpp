#include <gtest/gtest.h>

#include <map>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/app/loop.h"
#include "engine/assets/bundles.h"
#include "engine/assets/manifest.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "farm/input/base_handler.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "trading/data/trading_loading_manager.h"
#include "tutorials/light_on_map.h"
#include "tutorials/tutorial_manager.h"
#include "ui/ui_director.h"
#include "world/areas/area_map_behavior.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/map/entry_checks.h"
#include "world/map/map_camera.h"
#include "world/map/over_world_manager.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

using namespace engine;
using enum MapButtonState;
using View = BaseHandler::BaseUpdateState;

namespace {

/// A farm whose story has come so far, and the way beyond its fence.
struct WorldMapTest : NewFarm {
    static void Reach(int biom, int market) {
        const BiomLevel story{biom, market};
        ProgressManager::Instance->ResetProgress(&story, true);
    }

    static OverWorldManager& Maps() { return *world::Find<OverWorldManager>(); }
    static View Shown() { return BaseHandler::Instance->CurrentBaseUpdateState(); }
    static bool IsSeen(const char* camera) {
        const auto object = world::FindByName(camera);
        return object && object->IsActive();
    }
    static bool HasPictures() { return bool(world::Find<WorldMapBehavior>()) && world::FindByName("Sea"); }

    void OpenMap() {
        game.RunUntil([] { return !Maps().IsBlending(); });
        game.Press("MapButton");
        game.RunUntil([] { return !Maps().IsBlending(); });
        ASSERT_EQ(Shown(), View::OverWorldMapUpdate);
    }
    void Tap(const Component& button) {
        const Vec2 finger(Camera::Main()->WorldToScreen(button.object().WorldPosition()));
        game.Tap(finger.x, finger.y);
    }
    static void Switch(int state) { Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, state); }
};

}  // namespace

TEST_F(WorldMapTest, ASecondTapOnAPrizeOpensNoLandBehindIt) {
    Reach(7, 0);
    OpenMap();
    PanelExample::Find("EndlessMode")->Open();
    game.Run(3);
    const Vec2 finger = game.Find("Claim").Get<Rect>()->ScreenCenter();
    game.Tap(finger.x, finger.y);
    game.Tap(finger.x, finger.y);  // the present is still on its way up
    game.Run(2);
    EXPECT_EQ(Shown(), View::OverWorldMapUpdate);
}

TEST_F(WorldMapTest, OpensAndClosesWithoutWaiting) {
    const float height = Camera::Main()->object().WorldPosition().z;
    game.Press("MapButton");
    const double before = clock::Now();
    game.Frame();
    EXPECT_LT(Camera::Main()->object().WorldPosition().z, height) << "the view moves in the frame after the tap";
    game.RunUntil([] { return !Maps().IsBlending(); });
    EXPECT_LT(clock::Now() - before, 0.65) << "so long one sees wool, not longer";
    EXPECT_TRUE(IsSeen("WorldMapCamera"));
    EXPECT_FALSE(IsSeen("Camera"));

    game.Press("CloseButton");
    game.RunUntil([] { return !Maps().IsBlending(); });
    EXPECT_EQ(Shown(), View::BaseSimulationUpdate);
    EXPECT_TRUE(IsSeen("Camera"));
    EXPECT_FALSE(IsSeen("WorldMapCamera"));
    game.Frame();
    EXPECT_FALSE(world::FindByName("Sea")) << "its pictures are let go";
}

TEST_F(WorldMapTest, ThePhonesBackButtonLeadsHomeStepByStep) {
    OpenMap();
    game.Press("Backwoods");
    game.RunUntil([] { return !Maps().IsBlending(); });
    for (const View view : {View::OverWorldMapUpdate, View::BaseSimulationUpdate}) {
        game.Key("Escape");
        game.Run(1);
        EXPECT_EQ(Shown(), view);
    }
}

TEST_F(WorldMapTest, ASecondTapIsNotHeardWhileTheCloudsMove) {
    game.Press("MapButton");
    const Vec2 finger = Vec2(100, 80);
    for (int i = 0; i < 5; ++i) game.Tap(finger.x, finger.y);
    game.RunUntil([] { return !Maps().IsBlending(); });
    EXPECT_EQ(Shown(), View::OverWorldMapUpdate);
    int maps = 0;
    for (Object* root : world::Roots())
        for (const auto& part : root->GetAllInChildren<MapCamera>()) maps += part->object().IsActive();
    EXPECT_EQ(maps, 1);
}

TEST_F(WorldMapTest, LeavingWhileItLoadsLeadsHome) {
    for (const double seconds : {0.02, 0.1, 0.2, 0.3, 0.5}) {
        game.Press("MapButton");
        game.Run(seconds);
        Switch(0);
        game.Run(1);
        EXPECT_FALSE(Maps().IsBlending()) << seconds;
        EXPECT_TRUE(IsSeen("Camera")) << seconds;
        EXPECT_FALSE(IsSeen("WorldMapCamera")) << seconds;
        EXPECT_FALSE(IsSeen("Blend")) << seconds;
    }
    OpenMap();  // and the way is free again
}

TEST_F(WorldMapTest, APictureThatNeverComesLeavesThePlayerWhereHeWas) {
    OpenMap();
    int swapped = 0, gaveUp = 0;
    const OverWorldManager::Way nowhere{
        .isReady = [] { return false; }, .swap = [&] { ++swapped; }, .giveUp = [&] { ++gaveUp; }};
    Maps().Blend(nowhere);
    game.Run(9);
    EXPECT_EQ(gaveUp, 0);
    Maps().Blend(nowhere);  // nobody hears it
    game.Run(2);
    EXPECT_EQ(gaveUp, 1);
    EXPECT_EQ(swapped, 0);
    EXPECT_FALSE(Maps().IsBlending());
    EXPECT_FALSE(IsSeen("Blend"));
    EXPECT_TRUE(IsSeen("WorldMapCamera"));
}

/// After which market which lands and places are open.
TEST_F(WorldMapTest, LandsAndPlacesOpenWithTheStory) {
    constexpr int Auction = -1, Hikes = -2, BusRush = -3, WorldShop = -4;
    const struct {
        BiomLevel won;
        int button;
        MapButtonState state;
    } cases[] = {
        {{0, -1}, 0, Current},      {{0, -1}, 1, Locked},        {{0, -1}, Auction, Locked}, {{0, 0}, Auction, Locked},
        {{0, 1}, Auction, Current}, {{0, 9}, WorldShop, Locked}, {{1, 4}, Hikes, Locked},    {{1, 5}, Hikes, Current},
        {{1, 4}, 1, Current},       {{1, 4}, 0, Completed},      {{3, 1}, BusRush, Locked},  {{3, 2}, BusRush, Current},
        {{8, 3}, 9, Locked},        {{8, 3}, 10, Locked},        {{9, 0}, 9, Current},       {{9, 0}, 10, ComingSoon},
    };
    // Buses come for those who know what to wear.
    TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(Lesson::AlpacaAccessory));
    for (const auto& [won, button, state] : cases) {
        Reach(won.Biom, won.Level);
        OpenMap();
        const std::string place = "after-" + std::to_string(won.Biom) + "-" + std::to_string(won.Level);
        EXPECT_EQ(Maps().GetWorldMapButton(button).LockedState(), state) << place << ": " << button;
        if (pictures) game.Run(2);
        Picture(place);
        Switch(0);
        game.Run(0.5);
    }
    // The last market of a land opens the next one
    Reach(1, ProgressManager::Instance->MissionCountByBiom(1) - 1);
    OpenMap();
    EXPECT_EQ(Maps().GetWorldMapButton(2).LockedState(), Current);
    EXPECT_EQ(Maps().GetWorldMapButton(1).LockedState(), Completed);
}

TEST_F(WorldMapTest, ANewPlayerGetsToHisFirstMarket) {
    OpenMap();
    game.Press("Backwoods");
    game.RunUntil([] { return !Maps().IsBlending(); });
    ASSERT_EQ(Shown(), View::AreaMapUpdate);
    const auto& market = Maps().GetAreaMapButton(0, 0);
    EXPECT_EQ(market.ButtonState(), Current);
    Tap(market);
    game.Run(1);
    EXPECT_TRUE(UI_Director::Instance->IsShown(world::Find<UI_Director>()->TradingMissionInfoUIPanel));
}

TEST_F(WorldMapTest, TheNinthMarketTeachesWhatGuestsLike) {
    constexpr int Ninth = 8;
    SendTeamToBooth();
    Reach(0, Ninth - 1);
    OpenMap();
    game.Press("Backwoods");
    game.RunUntil([] { return !Maps().IsBlending(); });
    TutorialManager::MayBegin = true;
    Tap(Maps().GetAreaMapButton(0, Ninth));
    game.Run(1);
    EXPECT_TRUE(IsLearning(Lesson::Trend));
    EXPECT_TRUE(ui::FindShown("TradingMissionInfo/Trend/Liking"));
}

TEST_F(WorldMapTest, LandsCountTheMarketsOfToday) {
    const auto showcase = Cast<Building>(Inventory::Instance().GetFirstItem("BoothShowcase"));
    const auto stand = [&](Character& who) {
        who.ChangeOwner(InventoryOwner::Me, true);
        who.GridID = showcase->GridID;
        who.GridCellIndex = showcase->GetRoomID();
    };
    stand(*Inventory::Instance().GetAlpacas(false, InventoryOwner::All).at(0));
    stand(*Inventory::Instance().GetWorker(InventoryOwner::All).at(0));
    Reach(2, 5);
    OpenMap();
    game.Run(1);
    Picture("replays");
    ASSERT_GT(MissionReplayManager::Instance->BiomCount(0), 0);
    const auto& look = *Maps().GetWorldMapButton(0).Look;
    EXPECT_EQ(look.object().Find("Replays")->GetInChildren<Text>()->GetText(),
              std::to_string(MissionReplayManager::Instance->BiomCount(0)));

    game.Press("Backwoods");  // whoever has a team is let in
    game.RunUntil([] { return !Maps().IsBlending(); });
    EXPECT_EQ(Shown(), View::AreaMapUpdate);
    Picture("replays-backwoods");
}

TEST_F(WorldMapTest, HikesLieBehindTheMapAndLeadBackToIt) {
    Reach(1, 5);
    OpenMap();
    Tap(Maps().GetWorldMapButton(-2));
    game.RunUntil([] { return !Maps().IsBlending(); });
    game.Run(0.5);
    Picture("hikes");
    EXPECT_TRUE(HikeMapBehavior::Instance->AreMapsLoaded());
    EXPECT_FALSE(IsSeen("WorldMapCamera"));
    Switch(1);
    game.Run(1);
    EXPECT_TRUE(IsSeen("WorldMapCamera"));
    EXPECT_FALSE(HikeMapBehavior::Instance->AreMapsLoaded()) << "their pictures are let go";
}

/// A lesson, or a button that leads to a room.
TEST_F(WorldMapTest, WhoeverIsCalledHomeFromAHikeSeesTheFarm) {
    Reach(1, 5);
    OpenMap();
    Tap(Maps().GetWorldMapButton(-2));
    game.RunUntil([] { return !Maps().IsBlending(); });
    ASSERT_TRUE(IsSeen("HikeCamera"));
    Bus::TriggerEvent(EventName::CloseAllPanels);
    GoToFarm();
    game.Run(1);
    EXPECT_TRUE(IsSeen("Camera"));
    EXPECT_FALSE(IsSeen("HikeCamera"));
}

/// The sign of the closed one beside it hangs into its light.
TEST_F(WorldMapTest, ATapIntoTheLightOfTheNextLandIsMeantForIt) {
    SendTeamToBooth();
    OpenMap();
    const auto land = world::FindByName("Backwoods");
    const Vec2 finger(Camera::Main()->WorldToScreen(land->WorldPosition() + Vec3(0, 1.9f, 0)));
    game.Tap(finger.x, finger.y);
    game.RunUntil([] { return Shown() == View::AreaMapUpdate; });
    EXPECT_EQ(Shown(), View::AreaMapUpdate);
}

TEST_F(WorldMapTest, ALightOnOnePlaceLeavesTheNamesOfTheOthersWhole) {
    OpenMap();
    const auto check = [](const WorldMapButtonBehavior& button) {
        const auto area = ui::AreaOf(button.object());
        if (!area) return;
        const Box lit = light_on_map::Around(*button.Look, *area);
        EXPECT_TRUE(lit.Contains(area->center())) << button.object().Name();
        for (const Box& name : light_on_map::Names(button.Look.Get()))
            EXPECT_TRUE(name.min.x >= lit.max().x || name.max().x <= lit.min.x || name.min.y >= lit.max().y ||
                        name.max().y <= lit.min.y)
                << button.object().Name();
    };
    const auto map = world::Find<WorldMapBehavior>();
    for (const auto* some : {&map->Bioms, &map->Utils})
        for (const auto& button : *some) check(*button);
}

TEST_F(WorldMapTest, TheWayHomeCoversNoName) {
    OpenMap();
    auto& camera = *world::FindByName("WorldMapCamera")->Get<MapCamera>();
    for (const Vec2 screen : {Vec2(1280, 720), Vec2(1600, 720), Vec2(1024, 768)}) {
        app::SetScreen(screen, {Vec2(0), screen});
        for (float x = -17; x <= 11; x += 0.5f) {
            camera.SetX(x);
            game.Frame();
            const auto way = ui::AreaOf(game.Find("MapButton"));
            ASSERT_TRUE(way);
            const auto names = light_on_map::Names();
            ASSERT_FALSE(names.empty());
            for (const Box& name : names)
                ASSERT_TRUE(name.min.x >= way->max().x || name.max().x <= way->min.x || name.min.y >= way->max().y ||
                            name.max().y <= way->min.y)
                    << screen.x << " x " << screen.y << ", from " << x;
        }
    }
}

TEST_F(WorldMapTest, ALockedLandSaysWhy) {
    OpenMap();
    game.Press("LakeTown");
    game.Run(0.3);
    EXPECT_EQ(Shown(), View::OverWorldMapUpdate);
    EXPECT_TRUE(world::FindByName("FloatingText"));
    EXPECT_EQ(game.TextOf("FloatingText"), LocaHelper::GetFeedbackMessageText("LockedWorldMapButton"));
}

TEST_F(WorldMapTest, ALandIsOpenOnlyWithAllThatItsMarketsNeed) {
    EXPECT_TRUE(HasAllAssetsLoadedUtils(int(MapPlace::AuctionHouse)));
    EXPECT_TRUE(HasAllAssetsLoadedUtils(int(MapPlace::WorldShop)));
    auto& biom = TradingLoadingManager::TradingBioms()[5];
    EXPECT_EQ(GetBundlebyId(5), "tradeenv");
    EXPECT_TRUE(HasAllAssetsLoaded(5));

    auto& rival = biom.tradingLevel[3].TradingSequence->EnemyTraidingSet.spawnElements.front();
    rival.equipedSpawnElements.push_back({.TypeName = "Booth Of Somebody Newer"});
    EXPECT_FALSE(HasAllAssetsLoaded(5));
    rival.equipedSpawnElements.pop_back();
    biom.TradingBundle.clear();
    EXPECT_FALSE(HasAllAssetsLoaded(5));
}

/// What is in memory at once, behind the clouds: the picture that goes and the one that comes.
TEST_F(WorldMapTest, ItsPicturesStayBelowSixtyMegabytes) {
    std::map<std::string, double> megabytes;
    for (const auto& sprite : bundles::Names(archive::Kind::Sprites)) {
        const auto& bundle = *Manifest::Get().BundleOf(archive::Kind::Sprites, sprite);
        const bool isMap = bundle.find("worldmap") != std::string::npos ||
                           bundle.find("areamap") != std::string::npos || bundle.find("hikemap") != std::string::npos;
        if (!isMap) continue;
        const auto picture = sprites::Find(sprite);
        ASSERT_TRUE(picture) << sprite;
        megabytes[bundle] += picture->pixels.size.x * picture->pixels.size.y * 4 * 4 / 3 / 1e6;
    }
    const double worldMap = megabytes["kvritem_worldmap"];
    EXPECT_GT(worldMap, 5);
    double hikes = 0;
    for (const auto& [bundle, size] : megabytes) {
        if (bundle.find("areamap") != std::string::npos) EXPECT_LT(worldMap + size, 60) << bundle;
        if (bundle.find("hikemap") != std::string::npos) hikes += size;
    }
    EXPECT_LT(worldMap + hikes, 60);
}

TEST(MapCamera, FollowsTheShapeOfTheScreenAndTheStory) {
    const struct {
        float aspect, size;
    } screens[] = {{1.2f, 7.4f}, {4 / 3.f, 7.4f}, {1.6f, 6.1755f}, {1.8777777f, 4.9f}, {7 / 3.f, 4.3f}, {3, 4.3f}};
    for (const auto& [aspect, size] : screens)
        EXPECT_NEAR(MapCamera::SizeFor(aspect, 7.4f, 4.9f, 4.3f), size, 0.001f) << aspect;

    const std::pair<int, float> focuses[] = {{0, -12.6f}, {4, -12.6f}, {5, -7}, {6, -7}, {8, -2}, {9, 5}, {12, 5}};
    for (const auto& [focus, x] : focuses) EXPECT_EQ(OverWorldManager::WorldMapPlaceFor(focus), x) << focus;
}

}  // namespace tundrel
