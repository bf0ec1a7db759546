#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "core/texts.h"
#include "data/game_data.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "world/hikes/hike_button_behavior.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/hike_rewards.h"
#include "world/hikes/single_hike_behavior.h"
#include "world/hikes/ui_hike_button.h"

namespace tundrel {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

void ChangeTables(const std::function<void(GameData&)>& change) {
    auto data = std::make_shared<GameData>(Tables());
    change(*data);
    SetTables(data);
}

/// Somebody looks at the berry hill, with a small herd and room for what it finds at home.
struct Hiking {
    Game game;

    Hiking() {
        Building::Create(0, 5, "Storage", true, InventoryOwner::Me);
        for (int i = 0; i < 3; ++i) Alpaca::Create(0, 5, "Alpaca", true, Customview{}, InventoryOwner::Me);
        Look();
    }
    void Look() {
        Template("scenes/hikes").Copy();
        hikes().LoadMaps();
        for (int i = 0; i < 600 && !hikes().AreMapsLoaded(); ++i) PlayFrame();
        Bus::TriggerEvent(EventName::OpenAlpacaHikeUI_V2);
        PlayFrame();
    }
    /// The game is closed for so long.
    void Leave(double hours) {
        game.Restart();
        clock::Sleep(hours * 3600);
        PlayFrame();
        Look();
    }
    static HikeMapBehavior& hikes() { return *HikeMapBehavior::Instance; }
    static HikeSaveElement& record() { return hikes().GetHikeSaveElement(0); }
    Shared<Alpaca> first() { return game.inventory().GetAlpacas(true, InventoryOwner::All).front(); }
    void Send(const Shared<Alpaca>& alpaca) {
        hikes().OpenAlpacaSelection(*world::Find<SingleHikeBehavior>());
        Bus::TriggerEventGeneric(EventName::SelectAlpacaForHike, {EventArgSpec(alpaca)});
    }
    static void Press(const std::string& name) {
        const auto thing = world::FindByName(name);
        ASSERT_TRUE(thing && thing->IsActive()) << name;
        thing->Get<Button>()->Click();
        PlayFrames(3);
    }
    int Finished() { return game.progress().GetRawValue("FHK").AllTimeCollectedAmount(); }
};

}  // namespace

TEST(Hike, GoesOnWhileTheGameIsClosedAndIsClaimedOnce) {
    Hiking play;
    const auto id = play.first()->UniqueID;
    play.Send(play.first());
    EXPECT_EQ(play.first()->Owner(), InventoryOwner::Hikeing);
    EXPECT_TRUE(HikeMapBehavior::IsOnHike(UniqueId(id)));
    EXPECT_EQ(play.hikes().GetClaimableRewards(0), 0);

    play.Leave(1);  // of four
    EXPECT_NEAR(play.hikes().GetPercentage(0), 0.25, 0.01);
    EXPECT_EQ(play.hikes().GetClaimableRewards(0), 1);
    play.Press("Find0");
    EXPECT_THAT(play.record().cR, ElementsAre(0));
    EXPECT_EQ(play.hikes().GetClaimableRewards(0), 0);

    ChangeTables([](GameData& data) { data.HikeInitInfo.HikeInitInfoData[1].DurationHours = 40; });
    play.Leave(3);
    EXPECT_EQ(play.hikes().GetPercentage(0), 1) << "who is on her way keeps her time when the tables change";
    EXPECT_GT(play.hikes().GetClaimableRewards(0), 1);
    EXPECT_EQ(play.hikes().GetAllHikeClaimable(), 1);
    EXPECT_FALSE(world::FindByName("Find0")) << "it was picked up before the game was closed";
    play.Press("HikeClaimAll");
    EXPECT_EQ(play.Finished(), 1);
    EXPECT_EQ(play.first()->Owner(), InventoryOwner::Me);
    EXPECT_EQ(play.hikes().GetAllHikeClaimable(), 0);
    EXPECT_FALSE(HikeMapBehavior::IsOnHike(UniqueId(id)));

    world::FindByName("HikeClaimAll")->Get<Button>()->Click();  // a second finger on it
    play.Leave(1);
    EXPECT_EQ(play.Finished(), 1);
    EXPECT_EQ(play.hikes().GetAllHikeClaimable(), 0);
}

TEST(Hike, OnlySomebodyFreeSetsOut) {
    Hiking play;
    play.Send(play.first());
    const auto herd = play.game.inventory().GetAlpacas(true, InventoryOwner::Me);
    play.Send(herd.front());
    EXPECT_EQ(herd.front()->Owner(), InventoryOwner::Me) << "one at a time";
    EXPECT_EQ(play.record().AID, play.first()->UniqueID);

    play.first()->Delete();
    play.Leave(0.1);
    EXPECT_FALSE(play.record().IsOn()) << "she is no more: the way is free again";
}

static Object& OnSheet(const char* layout) {
    Object& sheet = Object::Make("Sheet");
    sheet.Add<Rect>();
    sheet.Add<Canvas>();
    return Template(layout).Copy(&sheet);
}

/// Hikes of the list are jobs of the farm's clock.
TEST(HikeInAList, BringsItsAlpacaHomeOnce) {
    Game game;
    const auto alpaca = Alpaca::Create(0, 5, "Alpaca", true, Customview{}, InventoryOwner::Hikeing);
    auto& row = *OnSheet("panels/HikeButton").Get<HikeButtonBehavior>();
    int asked = 0;
    row.openAlpacaSelection = [&](int hike) { asked = hike; };
    row.init(2);
    row.OnClickLogic();
    EXPECT_EQ(asked, 2);

    auto& jobs = game.jobs();
    jobs.AddExternalEvent(ExternalProcess::HikingEvent, 2, alpaca->UniqueID);
    row.SwapToRunning(jobs.GetEndingTimeStamp(ExternalProcess::HikingEvent, 2), alpaca->UniqueID);
    row.ClaimRewardAndResetHikeButton();
    EXPECT_TRUE(row.isRunning()) << "she is still on the way";
    row.SwapToComplete(alpaca->UniqueID);
    for (int finger = 0; finger < 2; ++finger) row.ClaimRewardAndResetHikeButton();
    PlayFrames(3);
    EXPECT_EQ(alpaca->Owner(), InventoryOwner::Me);
    EXPECT_EQ(game.progress().GetRawValue("FHK").AllTimeCollectedAmount(), 1);

    const std::pair<int, const char*> times[] = {{0, "1s"},    {59, "60s"},  {61, "2m"},
                                                 {3601, "1h"}, {3660, "2h"}, {171000, "1d 24h"}};
    for (const auto& [seconds, text] : times) EXPECT_EQ(HikeButtonBehavior::GetFormatedTime(seconds), text);
    texts::SetLanguage("ru");
    EXPECT_EQ(HikeButtonBehavior::GetFormatedTime(1800), "30мин");
}

TEST(HikeAsSmallAsAButton, LeadsPastItsStones) {
    const UI_HikeButton::HikePath path{{{{0, 0, 0}, 0}, {{1, 5, 0}, 0.5f}, {{4, 0, 0}, 1}}};
    EXPECT_EQ(path.getCurrentPosition(0.5f), Vec3(2, 0, 0));
    EXPECT_EQ(path.getCurrentPosition(2), Vec3(4, 0, 0));
    const std::pair<float, int> passed[] = {{-1, 0}, {0, 0}, {0.49f, 0}, {0.5f, 1}, {1, 2}};
    for (const auto& [time, stone] : passed) EXPECT_EQ(path.GetHighestPassedPoint(time), stone) << time;

    Game game;
    Alpaca::Create(0, 5, "Alpaca", true, Customview{}, InventoryOwner::Me);
    const Object& walk = OnSheet("panels/HikeWalk");
    const float start = walk.Find("Walker")->Position().x;
    PlayFrames(150);
    EXPECT_NEAR(walk.Find("Walker")->Position().x, start + 130, 3) << "a quarter of the way";
}

TEST(HikeRewards, AreRolledByTheirWeights) {
    Game game;
    HikeDropInfoData row{.CommonPercentage = 50, .UnCommonPercentage = 30, .RarePercentage = 15, .EpicPercentage = 5};
    const auto use = [&] {
        ChangeTables(
            [&](GameData& data) { data.HikeDropInfo.HikeDropInfoData.Set(game.inventory().GetHQLevel(), row); });
    };
    use();
    const std::pair<int, Rarity> rarities[] = {{1, Rarity::common},    {50, Rarity::common}, {51, Rarity::uncommon},
                                               {80, Rarity::uncommon}, {81, Rarity::rare},   {96, Rarity::epic},
                                               {100, Rarity::epic}};
    for (const auto& [drawn, rarity] : rarities) {
        random::Script({(drawn - 0.5) / 100});
        EXPECT_EQ(hike_rewards::GetRolledRarity(), rarity) << drawn;
    }
    EXPECT_EQ(hike_rewards::GetRolledSlot(), SlotPosition::Booth) << "nothing has a weight";
    row.AddonPercentage = 100;
    use();
    EXPECT_EQ(hike_rewards::GetRolledSlot(), SlotPosition::Addon);
}

TEST(HikeRewards, OfferNothingThatThePlayerCannotUse) {
    Game game;
    HikePathData path;
    using enum RewardKey;
    path.hikeWaypoints.resize(2);
    path.hikeWaypoints[1].PossibleRewardKeys = {PossibleWood, PossibleMetal, PossibleColorPigment, PossibleGold};
    HikeSaveElement record;
    for (int i = 0; i < 20; ++i) {
        hike_rewards::RerollRewardTrack(path, record);
        EXPECT_EQ(hike_rewards::KeyOf(path, record, 1), PossibleGold) << "there is no storage yet";
    }
    EXPECT_EQ(hike_rewards::KeyOf(path, record, 0), NoReward);
}

}  // namespace tundrel
