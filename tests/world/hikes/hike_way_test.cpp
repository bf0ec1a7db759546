#include <gmock/gmock.h>

#include "engine/base/strings.h"
#include "world/hikes/hike_map_file.h"
#include "world/hikes/hike_save.h"

namespace tundrel {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// One fork: over the hill (2, 4) or along the brook (3, 5), and both ways end at 6.
constexpr std::string_view TwoWays = R"(hike 1
screens 2
layer 0.8
layer 0.4
layer 0
stones stone
start 0,600
place 0 at 0.1
  from start 100,600
  offers Gold
place 1 at 0.2
  from 0 200,600
place 2 at 0.4 fork 3
  from 1 300,500 400,400
  offers RandomBooth
place 3 at 0.3 fork 2 shut
  from 1 300,700
  offers Food Metal
place 4 at 0.6
  from 2 500,400
  offers Wool
place 5 at 0.6
  from 3 500,700
  offers Gold
place 6 at 1
  from 4 800,600
  from 5 700,700 800,600
  offers SupplyChest
)";

HikeMapFile Map() { return HikeMapFile::Read(TwoWays); }

/// The map with one line of it written otherwise.
std::vector<std::string> ProblemsWith(std::string_view line, std::string_view instead) {
    std::string text(TwoWays);
    text.replace(text.find(line), line.size(), instead);
    std::vector<std::string> problems;
    for (const auto& problem : HikeMapFile::Read(text).problems)
        problems.push_back(std::to_string(problem.line) + ": " + problem.text);
    return problems;
}

}  // namespace

TEST(HikeWay, LeadsPastAllThatIsShut) {
    const auto path = Map().path;
    const struct {
        std::vector<int> shut, way;
    } cases[] = {{{3}, {0, 1, 2, 4, 6}}, {{2}, {0, 1, 3, 5, 6}}, {{2, 3}, {0, 1}}, {{0}, {}}, {{}, {0, 1, 2, 4, 6}}};
    for (const auto& [shut, way] : cases) EXPECT_EQ(HikeRoute::Along(path, shut).currentAllowedPath, way);
}

TEST(HikeWay, StonesShareTheTimeOfTheirStretch) {
    HikePathData path;
    auto& place = path.hikeWaypoints.emplace_back();
    place.StartTrackPercentage = 0.2f;
    place.EndTrackPercentage = 0.4f;
    auto& way = place.InConnection.emplace_back();
    for (float x = 1; x <= 4; ++x) way.Parts.emplace_back(x, 0);
    const auto route = HikeRoute::Along(path, {});
    std::vector<float> times;
    for (const auto& element : route.currentPath) times.push_back(element.AbsolutePercentage);
    using testing::FloatEq;
    EXPECT_THAT(times, ElementsAre(0, FloatEq(0.25f), FloatEq(0.3f), FloatEq(0.35f), FloatEq(0.4f)));
    EXPECT_FLOAT_EQ(route.GetPosOfPathbyPercentage(0.325f).x, 2.5f);
    EXPECT_EQ(route.GetPosOfPathbyPercentage(1).x, 4);
}

TEST(HikeWay, ForksChangeOnlyAheadOfHer) {
    const auto path = Map().path;
    const struct {
        const char* what;
        int a, b;
        bool isTap;
        std::optional<float> walked;
        bool changes;
        int shutNow;
    } cases[] = {{"a tap on the shut way opens it", 3, 2, true, std::nullopt, true, 2},
                 {"a tap on the open way does nothing", 2, 3, true, std::nullopt, false, 3},
                 {"the switch changes to the shut one", 2, 3, false, std::nullopt, true, 2},
                 {"she comes to the fork", 3, 2, true, 0.2f, true, 2},
                 {"she has passed it", 3, 2, true, 0.21f, false, 3}};
    for (const auto& now : cases) {
        std::vector<int> shut{3};
        EXPECT_EQ(SwitchIndex(path, shut, now.a, now.b, now.isTap, now.walked), now.changes) << now.what;
        EXPECT_THAT(shut, ElementsAre(now.shutNow)) << now.what;
    }
}

TEST(HikeWay, TheClockTellsHowFarSheIs) {
    const DateTime start(2027, 1, 1, 8);
    HikeSaveElement hike;
    hike.CRP = {0.25f, 0.5f, 1};
    hike.Begin(7, start, 7200);
    const struct {
        double seconds;
        float walked;
        int claimable;
    } cases[] = {{0, 0, 0},    {1799, 0.249861f, 0}, {1800, 0.25f, 1}, {3600, 0.5f, 2}, {7199, 0.999861f, 2},
                 {7200, 1, 3}, {90000, 1, 3}};
    for (const auto& [seconds, walked, claimable] : cases) {
        const auto now = start.AddSeconds(seconds);
        EXPECT_NEAR(hike.Percentage(now), walked, 1e-5) << seconds;
        EXPECT_EQ(hike.ClaimableRewards(now), claimable) << seconds;
    }
    EXPECT_EQ(hike.Percentage(start.AddSeconds(7200)), 1);

    // The device's clock is set back by a year: she sets out anew instead of being away for so long.
    const auto lastYear = start.AddDays(-365);
    EXPECT_TRUE(hike.HoldToClock(lastYear));
    EXPECT_EQ(hike.SecondsLeft(lastYear), 7200);
    EXPECT_FALSE(hike.HoldToClock(lastYear.AddSeconds(60)));
}

TEST(HikeMap, IsReadAsItIsWritten) {
    const auto map = Map();
    EXPECT_THAT(map.problems, IsEmpty());
    EXPECT_EQ(map.anchor, 2);
    EXPECT_THAT(map.path.StandardLockedSet, ElementsAre(3));
    const auto& places = map.path.hikeWaypoints;
    EXPECT_EQ(places[5].PreCheckID, 3);
    EXPECT_EQ(places[6].PreCheckID, HikeWaypoint::None);
    EXPECT_EQ(places[5].StartTrackPercentage, 0.3f);
    EXPECT_THAT(places[3].PossibleRewardKeys, ElementsAre(RewardKey::PossibleFood, RewardKey::PossibleMetal));
    EXPECT_EQ(places[2].InConnection[0].Parts.back(), engine::Vec2(400, 400));
}

TEST(HikeMap, MistakesAreToldWithTheirLine) {
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"place 5 at 0.6", "place 5 at 0.7", "27: doesn't join"},
        {"fork 2 shut", "shut", "13: the fork has no partner"},
        {"fork 2 shut", "fork 2", "13: one way of the fork is shut"},
        {"place 6 at 1", "place 6 at 0.9", "25: the last place is reached at 1"},
        {"  from 5 700,700 800,600\n", "", "22: the way ends before the last place"},
        {"offers SupplyChest", "", "25: picking up what lies at the last place"},
        {"offers Food Metal", "offers Wood Metal", "16: may have nothing to offer"},
        {"offers Wool", "offers Wolle", "21: there is no \"Wolle\""},
        {"from 4 800,600", "from 9 800,600", "26: the way comes from a place that stands before it"},
        {"from 5 700,700 800,600", "from 5 700,700", "27: ends elsewhere"},
        {"place 4 at", "place 5 at", "19: place 4 comes next"},
        {"start 0,600", "start here", "7: can't be understood"},
        {"layer 0.4\n", "", "0: needs three layers"},
    };
    for (const auto& [line, instead, problem] : cases)
        EXPECT_THAT(ProblemsWith(line, instead), testing::Contains(HasSubstr(problem))) << instead;
}

}  // namespace tundrel
