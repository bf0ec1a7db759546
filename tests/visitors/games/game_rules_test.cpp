#include <gmock/gmock.h>

#include <cmath>
#include <set>

#include "engine/base/random.h"
#include "game.h"
#include "items/kinds/building.h"
#include "visitors/games/fleece.h"
#include "visitors/games/lucky_wheel.h"
#include "visitors/games/match_three_game.h"

namespace tundrel {

using engine::Box;
using engine::Vec2;
using testing::ElementsAre;

// --- Shearing

/// A finger that draws loops over the whole picture in a second and a half.
static Fleece ShearAt(int picturesPerSecond) {
    Fleece fleece({600, 600}, 30, {{{{100, 100}, {200, 200}}, 60, 1500}, {{{300, 100}, {200, 200}}, 40, 1500}});
    const auto finger = [](float seconds) {
        return Vec2(300 + 180 * std::cos(seconds * 9), 200 + 90 * std::sin(seconds * 21));
    };
    for (int i = 0; i < picturesPerSecond * 3 / 2; ++i)
        fleece.Mow(finger(float(i) / float(picturesPerSecond)), finger(float(i + 1) / float(picturesPerSecond)));
    return fleece;
}

TEST(Shearing, LeavesNoGapHoweverSlowThePhone) {
    for (const int pictures : {5, 20, 120}) {
        Fleece fleece({600, 600}, 30, {});
        for (int i = 0; i < pictures; ++i)
            fleece.Mow({50 + 500.0f * float(i) / float(pictures), 300},
                       {50 + 500.0f * float(i + 1) / float(pictures), 300});
        for (float x = 50; x <= 550; x += 5)
            for (const float y : {275.0f, 300.0f, 325.0f}) EXPECT_TRUE(fleece.IsShorn({x, y})) << pictures << ": " << x;
        EXPECT_FALSE(fleece.IsShorn({300, 340}));
    }
    EXPECT_NEAR(ShearAt(20).Progress(), ShearAt(120).Progress(), 8) << "the same finger, the same wool";
}

TEST(Shearing, CountsTheWayOverEachPartUpToItsShare) {
    const Box part{{100, 100}, {200, 100}};
    EXPECT_FLOAT_EQ(LengthInside(part, {0, 150}, {400, 150}), 200);
    EXPECT_FLOAT_EQ(LengthInside(part, {150, 0}, {150, 150}), 50);
    EXPECT_FLOAT_EQ(LengthInside(part, {0, 50}, {400, 50}), 0);
    EXPECT_FLOAT_EQ(LengthInside(part, {200, 150}, {200, 150}), 0);
    Fleece fleece({600, 600}, 30, {{part, 60, 400}, {{{400, 100}, {100, 100}}, 40, 400}});
    EXPECT_FALSE(fleece.Mow({0, 50}, {600, 50})) << "no wool grows there";
    for (int i = 0; i < 5; ++i) EXPECT_TRUE(fleece.Mow({100, 150}, {300, 150}));
    EXPECT_FLOAT_EQ(fleece.Progress(), 60);
    fleece.FallOff();
    EXPECT_FLOAT_EQ(fleece.Progress(), 100);
    EXPECT_TRUE(fleece.IsShorn({20, 20}));
}

/// Whoever mows without a detour has taken all there is, and can't find the rest of the way.
TEST(Shearing, IsDoneWhereNothingIsLeft) {
    Fleece fleece({600, 600}, 30, {{{{100, 100}, {200, 100}}, 60, 5000}, {{{400, 100}, {100, 100}}, 40, 5000}});
    fleece.Mow({100, 120}, {300, 120});
    EXPECT_LT(fleece.Progress(), 10);
    fleece.Mow({100, 180}, {300, 180});
    EXPECT_FLOAT_EQ(fleece.Progress(), 60);
}

// --- The lucky wheel

using namespace lucky_wheel;

TEST(LuckyWheel, BeginsTheSameForAllAndIsLuckThen) {
    using enum Rarity;
    const SpinningWheelInfoData chances{
        .ChancesCommon = 45, .ChancesUnCommon = 30, .ChancesRare = 17, .ChancesEpic = 0, .ChancesLegenary = 8};
    std::vector<Rarity> first;
    for (int spin = 1; spin <= 9; ++spin) first.push_back(RollRarity(chances, spin));
    EXPECT_THAT(first, ElementsAre(rare, uncommon, common, uncommon, epic, common, common, rare, uncommon));
    struct Case {
        int roll;
        Rarity rarity;
    };
    for (const auto& [roll, rarity] : {Case{1, common}, Case{45, common}, Case{46, uncommon}, Case{75, uncommon},
                                       Case{76, rare}, Case{92, rare}, Case{93, legendary}, Case{100, legendary}}) {
        engine::random::Script({(roll - 0.5) / 100});
        EXPECT_EQ(RollRarity(chances, 10), rarity) << roll;
    }
    engine::random::Script({1});
    EXPECT_EQ(RollRarity({}, 10), common) << "no chances at all";
}

TEST(LuckyWheel, HasSomethingElseOnEachPartOfARarity) {
    Game game;
    const auto parts = LayOut(RollRewards());
    ASSERT_EQ(parts.size(), 8u);
    std::set<RewardTag> tags;
    std::map<Rarity, int> rarities;
    for (const auto& part : parts) {
        tags.insert(part.rewardTag);
        ++rarities[part.PartRarity];
        EXPECT_GT(AmountOf(part.rewardTag), 0);
    }
    EXPECT_EQ(tags.size(), 8u);
    EXPECT_EQ(
        rarities,
        (std::map<Rarity, int>{
            {Rarity::common, 2}, {Rarity::uncommon, 2}, {Rarity::rare, 2}, {Rarity::epic, 1}, {Rarity::legendary, 1}}));
}

TEST(LuckyWheel, GivesThePigmentOnceAfterTwoSpins) {
    std::vector<WheelPart> parts{{Rarity::common, RewardTag::CommonGold},
                                 {Rarity::uncommon, RewardTag::UnCommonWool},
                                 {Rarity::rare, RewardTag::RareColorPigment},
                                 {Rarity::epic, RewardTag::EpicDiamonds}};
    const SpinningWheelInfoData chances{.ChancesCommon = 100};
    EXPECT_EQ(GetRolledIndex(parts, chances, 2, false), 1);
    EXPECT_EQ(GetRolledIndex(parts, chances, 3, false), 2);
    EXPECT_EQ(GetRolledIndex(parts, chances, 3, true), 0);
    EXPECT_EQ(GetRolledIndex(parts, chances, 10, false), 2);
    parts.erase(parts.begin() + 2);
    EXPECT_EQ(GetRolledIndex(parts, chances, 10, false), 0) << "it doesn't lie there";
}

TEST(LuckyWheel, PaysWhatItShows) {
    Game game;
    Building::Create(0, 1, "Office", true, InventoryOwner::Me);
    for (int tag = 0; tag <= int(RewardTag::RareBerrys); ++tag) {
        const auto shown = Pay(RewardTag(tag));
        EXPECT_FALSE(shown.empty()) << tag;
    }
    EXPECT_EQ(game.purse().PlayerPurse().PremiumCoins,
              100 + AmountOf(RewardTag::EpicDiamonds) + AmountOf(RewardTag::LegendaryDiamonds));
    EXPECT_EQ(game.inventory().GetLootboxesCount(InventoryOwner::Me, "Mystery Box"), AmountOf(RewardTag::RareMystery));
    EXPECT_EQ(game.inventory().GetCountByType("Wool"), AmountOf(RewardTag::UnCommonWool));
}

// --- Three in a row

namespace {

constexpr int ManyKinds = 1000;  // new pieces match nothing

std::string Row(const MatchThreeGame& game, int y) {
    std::string kinds;
    for (int x = 0; x < game.GridSize().x; ++x) kinds += game.At({x, y}) ? char('0' + game.At({x, y})->Type) : '.';
    return kinds;
}
void Rest(MatchThreeGame& game) {
    for (int i = 0; i < 600; ++i) game.Frame(1.0f / 60);
}
void Pull(MatchThreeGame& game, GridPos cell, Vec2 way) {
    game.SetDragElement(game.At(cell));
    for (const float share : {0.0f, 0.3f, 0.6f, 1.0f, 1.0f}) game.Drag(way * share, false);
    game.Drag(way, true);
}

}  // namespace

TEST(ThreeInARow, GoWhenNeighboursChangePlaces) {
    MatchThreeGame game({{1, 2, 1, 3}, {2, 1, 3, 4}, {3, 2, 2, 3}}, ManyKinds);
    Rest(game);
    EXPECT_EQ(game.Score, 0);
    Pull(game, {1, 1}, {0, -0.3f});
    Rest(game);
    EXPECT_EQ(Row(game, 0), "1213") << "not far enough";
    Pull(game, {0, 0}, {-1, 0});
    EXPECT_EQ(Row(game, 0), "1213") << "nobody is there";
    Pull(game, {1, 1}, {0, -1});
    Rest(game);
    EXPECT_EQ(game.Score, 3);
    EXPECT_EQ(Row(game, 0), "2233") << "what lay above has fallen down";
    EXPECT_EQ(Row(game, 1), "3224");
    EXPECT_EQ(Row(game, 2).find('.'), std::string::npos) << "and new ones came";
}

TEST(ThreeInARow, StandInTheFirstBoardToo) {
    MatchThreeGame game({{5, 1, 2}, {5, 2, 1}, {5, 1, 2}, {4, 2, 1}, {3, 1, 2}}, ManyKinds);
    Rest(game);
    EXPECT_EQ(game.Score, 3);
    EXPECT_EQ(Row(game, 0), "412");
}

}  // namespace tundrel
