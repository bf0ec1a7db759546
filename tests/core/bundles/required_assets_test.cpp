#include "core/bundles/required_assets.h"

#include <gmock/gmock.h>

#include <set>

#include "core/game_data_manager.h"
#include "game.h"

using namespace tundrel;
using testing::IsEmpty;
using testing::IsSubsetOf;
using testing::IsSupersetOf;

namespace {

/// A game whose story stands at this mission.
struct GameAt : Game {
    GameAt(int biom, int level) {
        FileBasedPrefs::Store("PSK", ProgressProfil{.CompletedLevel = {biom, level}}, false);
        progress();
    }
    RequiredAssets required{*GameDataManager::Instance};
};

}  // namespace

TEST(RequiredAssets, TwoThirdsOfAnAreaOpenTheNext) {
    const std::tuple<std::pair<int, int>, int, int> cases[] = {
        {{1, 7}, 12, 1}, {{1, 8}, 12, 2}, {{0, -1}, 14, 0}, {{9, 99}, 101, 9}};
    for (const auto& [highest, missions, reached] : cases)
        EXPECT_EQ(RequiredAssets::ReachedBiom(highest, missions, 9), reached);
}

TEST(RequiredAssets, NothingIsNeededBeforeItsTime) {
    Game game;
    const RequiredAssets required(*GameDataManager::Instance);
    EXPECT_THAT(required.Hike(), IsEmpty());
    EXPECT_THAT(required.TalentMode(), IsEmpty());
    EXPECT_THAT(required.EndlessMode(), IsEmpty());
    EXPECT_THAT(required.ByStyle(false), IsEmpty());
}

TEST(RequiredAssets, EachModeAsksForWhatItLacks) {
    GameAt game(2, 16);
    // What comes with the game by now is not asked for any more
    EXPECT_THAT(game.required.Hike(), IsSubsetOf({"HikeMap01", "HikeMap02", "HikeMap03", "loadableassets"}));
    EXPECT_THAT(game.required.EndlessMode(), IsSubsetOf({"tradeenvbusrushbackground", "BusObject", "loadableassets"}));

    RequiredAssets::MissionsOfBiom = [](int biom) {
        return RequiredAssets::Missions{{"Crowd", biom == 0 ? "TradeEnvMeadowsBackground" : "TradeEnvMoon"},
                                        {"Moonman"}};
    };
    EXPECT_EQ(RequiredAssets::EnvironmentOfBiom(0), "tradeenvmeadowsbackground");
    EXPECT_THAT(game.required.OfBiom(0), testing::Not(testing::Contains("tradeenvmeadowsbackground")));
    EXPECT_THAT(game.required.OfBiom(1),
                IsSupersetOf({"tradeenvmoon", "Moonman", "humans", "MoonmanCard", "loadableassets"}));
    const auto all = game.required.ByBiom();
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), all.size());  // each once
    RequiredAssets::MissionsOfBiom = nullptr;
}
