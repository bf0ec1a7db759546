#include "game/bundles/required_assets.h"

#include <gmock/gmock.h>

#include "data/item_types.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "trading/data/trading_loading_manager.h"
#include "world/map/entry_checks.h"

using namespace tundrel;
using testing::Contains;
using testing::IsEmpty;
using testing::IsSubsetOf;

namespace {

/// A game whose story stands at this mission.
struct GameAt : Game {
    GameAt(int biom, int level) {
        progress().SetLastTriedLevel(biom, level);
        progress().CompleteLevel();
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
}

TEST(RequiredAssets, ALandAsksForAllThatKeepsItShut) {
    GameAt game(2, 16);
    constexpr int Land = 2;
    EXPECT_FALSE(RequiredAssets::OfMissions && !RequiredAssets::OfMissions(Land).customers.empty())
        << "the farm opens without the missions";
    ASSERT_TRUE(HasAllAssetsLoaded(Land));
    for (const std::string type : {"AreaMap3", "Boss3", "CustomerEnt", "Pullover", "Booth Lake"}) {
        auto& file = ItemTypes::itemTypeInfosByName.Find(type)->AssetBundleDataConversion;
        const auto shipped = std::exchange(file, "comes_later");
        EXPECT_FALSE(HasAllAssetsLoaded(Land)) << type;
        EXPECT_THAT(game.required.ByBiom(), Contains(type));
        file = shipped;
    }
    TradingLoadingManager::TradingBioms()[Land].TradingBundle = {{.AssetBundleName = "TradeEnvMoon"}};
    EXPECT_FALSE(HasAllAssetsLoaded(Land));
    const auto all = game.required.ByBiom();
    EXPECT_THAT(all, Contains("tradeenvmoon"));
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), all.size());  // each once
}
