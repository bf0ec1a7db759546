#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/unbiased_time.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "game.h"
#include "world/areas/area_layers.h"
#include "world/areas/area_map_button.h"
#include "world/areas/area_plan.h"
#include "world/areas/berry_bush_behaviour.h"
#include "world/areas/ribbon.h"

namespace tundrel {
namespace {

TEST(Markets, ShowOneOfSevenLooks) {
    struct Look {
        MapButtonState state;
        bool isBoss;
        const char* object;
    };
    using enum MapButtonState;
    constexpr Look Looks[] = {
        {Current, false, "CurrentState_Obj"},     {Current, true, "CurrentBossState_Obj"},
        {Locked, false, "LockedState_Obj"},       {Locked, true, "LockedBossState_Obj"},
        {Completed, false, "CompletedState_Obj"}, {Completed, true, "CompletedState_Obj"},
        {ReplayFlagged, true, "ReplayState_Obj"}, {ComingSoon, false, "ComingSoonState_Obj"},
    };
    Game game;
    auto& market = engine::Template("areas/Market").Copy(&engine::Object::Make("Land"));
    const auto button = market.Get<AreaMapButton>();
    for (const auto& [state, isBoss, object] : Looks) {
        button->init(state, isBoss, false);
        std::vector<std::string> shown;
        for (const auto* child : market.Children())
            if (child->IsActive()) shown.push_back(child->Name());
        EXPECT_THAT(shown, testing::ElementsAre(object));
    }
    button->SelectForHint();
    EXPECT_TRUE(market.Find("Arrow")->IsActive());
}

TEST(Markets, HaveTheirNamesBeforeAllThatGrowsThere) {
    Game game;
    auto& market = engine::Template("areas/Market").Copy(&engine::Object::Make("Land"));
    for (const auto& drawing : market.Find("Sign")->GetAllInChildren<engine::Visual>(true))
        EXPECT_GT(drawing->Order, area_layers::Front) << "also in the highest row";
}

TEST(AreaPlans, SayWhichLineMakesNoSense) {
    constexpr std::pair<const char*, const char*> Mistakes[] = {
        {"land fjord\n1 200 300\n3 500 300", "map.txt:3: market 2 belongs here"},
        {"land fjord\n1 200 300\n2 210 310", "map.txt:3: is too close to market 1 for a finger"},
        {"land fjord\n1 2000 300", "map.txt:2: lies beyond the land"},
        {"land fjord\n1 200", "map.txt:2: something is missing at its end"},
        {"land fjord\n1 200 left", "map.txt:2: left is no number"},
        {"land fjord\n1 200 300 a b c", "map.txt:2: \"c\" is too much"},
        {"land fjord\nship 200 300", "map.txt:2: nobody knows what \"ship\" is"},
        {"land fjord\nscreens 0", "map.txt:2: a count from 1 to 1000 belongs here"},
        {"land fjord", "map.txt:1: there is no market"},
        {"1 200 300", "map.txt:1: its land is missing"},
    };
    for (const auto& [text, what] : Mistakes) {
        try {
            AreaPlan::Read(text, "map.txt");
            ADD_FAILURE() << "was read: " << text;
        } catch (const AreaPlan::Error& error) {
            EXPECT_STREQ(error.what(), what);
        }
    }
}

TEST(Roads, LeadThroughEveryMarket) {
    Ribbon road;
    const std::vector<engine::Vec2> way{{0, 0}, {3, 0}, {4, 1}, {3, 2}, {0, 2}};
    road.Lay(nullptr, way);
    float before = -1;
    for (const auto& place : way) {
        const float along = road.Nearest(place);
        EXPECT_GT(along, before);
        EXPECT_LT(glm::distance(road.At(along), place), 0.01f);
        before = along;
    }
    EXPECT_GT(road.Length(), 8);
}

// --- Berries

struct Berries : testing::Test {
    Game game;

    static void Pick() {
        engine::Template("areas/BerryBush").Copy(&engine::Object::Make("Spot")).Get<BerryBushBehaviour>()->Collect();
        PlayFrame();
    }
    static bool Grows(double drawn) {
        engine::random::Script({drawn});
        return BerryBushBehaviour::CheckBerrySpawn(true);
    }
};

TEST_F(Berries, GrowMoreLikelyEachTime) {
    EXPECT_TRUE(Grows(0.39));
    for (int miss = 0; miss < 6; ++miss) EXPECT_FALSE(Grows(1));
    EXPECT_EQ(game.progress().CurrentAreaBerryChance, 100);
    EXPECT_TRUE(Grows(0.99));
    EXPECT_FALSE(Grows(1)) << "even then";
    EXPECT_FALSE(BerryBushBehaviour::CheckBerrySpawn(false)) << "there is no place for one";
    Pick();
    EXPECT_EQ(game.progress().CurrentAreaBerryChance, 40);
    EXPECT_EQ(game.inventory().GetCountByType("PowerBonbon"), 1);
}

TEST_F(Berries, ThereAreFourADayWhateverTheClockSays) {
    const auto home = engine::clock::UtcTicks();
    const auto restartAt = [&](int day) {
        engine::clock::Drive(home + day * DateTime::PerDay);
        game.Restart();
    };
    for (int i = 0; i < 4; ++i) Pick();
    EXPECT_FALSE(Grows(0));
    EXPECT_EQ(game.progress().CurrentAreaBerryChance, 40) << "the chance waits, too";

    restartAt(1);
    EXPECT_TRUE(Grows(0)) << "the next day";
    for (int i = 0; i < 4; ++i) Pick();
    restartAt(0);
    EXPECT_FALSE(Grows(0)) << "the clock was set back by a day";
    restartAt(1);
    EXPECT_FALSE(Grows(0));
    restartAt(2);
    EXPECT_TRUE(Grows(0));
    restartAt(-30);
    EXPECT_TRUE(Grows(0)) << "the clock had been a month ahead";
    EXPECT_EQ(game.inventory().GetCountByType("PowerBonbon"), 8);
}

}  // namespace
}  // namespace tundrel
