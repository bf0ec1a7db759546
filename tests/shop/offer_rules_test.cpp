#include "shop/offers/offer_rules.h"

#include <gmock/gmock.h>

#include "core/date_time.h"

namespace tundrel {

using testing::ElementsAre;
using testing::IsEmpty;
using enum OfferType;

namespace {

constexpr std::int64_t Hour = 3600 * DateTime::PerSecond, Day = DateTime::PerDay;
constexpr std::int64_t Year = 365 * Day;

/// Days go by, and the player looks at the offers now and then. Each land has ten markets.
struct Offers : testing::Test {
    SpecialOfferSave save;
    offers::Story story{.missions = std::vector<int>(10, 10), .hadStarterPack = true, .hadAlpacaLove = true};
    offers::Clock clock{.now = DateTime(2027, 5, 3, 12).Ticks, .nextMorning = DateTime(2027, 5, 4, 3).Ticks};

    std::vector<OfferType> Look() { return offers::Available(save, story, clock); }
    std::vector<OfferType> LookAfter(std::int64_t time) {
        clock.now += time;
        clock.nextMorning += time;
        return Look();
    }
};

}  // namespace

TEST_F(Offers, ASaleIsForWhoHasBoughtAndRestsFourDays) {
    story.completed = {1, 0};
    save.LSGB = 2;     // its booth has been on offer
    save.PBYP = true;  // the berry pack rests
    save.BYPTS = clock.now + 4 * Day;
    EXPECT_THAT(Look(), IsEmpty());
    EXPECT_EQ(save.SSTS, 0) << "its timer stands still for others";
    story.isPurchaser = true;
    EXPECT_THAT(Look(), ElementsAre(SuperSale));
    EXPECT_THAT(LookAfter(3 * Hour), IsEmpty());
    EXPECT_THAT(LookAfter(4 * Day), ElementsAre(BerryPack)) << "it has rested";
    EXPECT_THAT(LookAfter(1), ElementsAre(BerryPack, SuperSale));
}

TEST_F(Offers, TheBigPackComesBackAfterThreeDays) {
    story.canSewOutfits = true;
    EXPECT_THAT(Look(), ElementsAre(BigPack));
    save.PBP = true;  // taken
    EXPECT_THAT(LookAfter(Hour), IsEmpty());
    EXPECT_THAT(LookAfter(3 * Day), IsEmpty());
    EXPECT_THAT(LookAfter(Day), ElementsAre(BigPack));
    EXPECT_THAT(LookAfter(Day), IsEmpty()) << "left alone, it goes too";
}

/// One evening the device believed that it was next year.
TEST_F(Offers, AnEndThatIsTooFarAwayIsOver) {
    story.completed = {1, 2};
    save.LSGB = 2;
    story.isPurchaser = story.canSewOutfits = true;
    clock.now += Year;
    clock.nextMorning += Year;
    EXPECT_THAT(Look(), ElementsAre(BerryPack, SuperSale, BigPack));
    EXPECT_TRUE(offers::IsTimeForNewAlpaca(save, story, clock));
    offers::RestBerryPack(save, clock.now);
    save.RSI = 5;
    save.SKET = clock.nextMorning;
    clock.now -= Year;
    clock.nextMorning -= Year;
    EXPECT_THAT(Look(), ElementsAre(BerryPack, SuperSale, BigPack));
    EXPECT_TRUE(offers::IsTimeForNewAlpaca(save, story, clock));
    EXPECT_FALSE(offers::IsTimeForNewAlpaca(save, story, clock)) << "one a day";
    EXPECT_EQ(offers::LookOfTheDay(save, {5, 6}, clock), 6);
    EXPECT_EQ(offers::LookOfTheDay(save, {5, 6}, clock), 6) << "all day long";

    save.LSGB = 0;
    story.completed = {0, 7};
    clock.now += Year;
    Look();
    EXPECT_EQ(offers::RestOfGoldenBooth(save, clock.now), 48 * 3600);
    clock.now -= Year;
    EXPECT_EQ(offers::RestOfGoldenBooth(save, clock.now), 0);
}

TEST_F(Offers, EachLandHasItsGoldenBoothForTwoDays) {
    story.completed = {0, 6};
    EXPECT_THAT(Look(), IsEmpty());
    story.completed = {0, 7};
    EXPECT_THAT(Look(), ElementsAre(GoldenBooth));
    EXPECT_EQ(save.SGB, 2);
    EXPECT_FALSE(save.HFP) << "the very first one looks like the truck";
    EXPECT_THAT(LookAfter(47 * Hour), ElementsAre(GoldenBooth));
    EXPECT_THAT(LookAfter(Hour), IsEmpty());
    EXPECT_THAT(LookAfter(10 * Day), IsEmpty()) << "each comes once";
    story.completed = {1, 7};
    save.PBYP = true;
    save.BYPTS = clock.now + Day;
    EXPECT_THAT(Look(), ElementsAre(GoldenBooth));
    EXPECT_EQ(save.SGB, 3);
    EXPECT_TRUE(save.HFP);
}

TEST_F(Offers, WhoseTeamIsTooWeakIsOfferedTheLastBoothAgain) {
    story.completed = {2, 0};
    bool isWeak = false;
    story.isTeamTooWeak = [&] { return isWeak; };
    const auto hasBooth = [&] { return testing::Value(Look(), testing::Contains(GoldenBooth)); };
    EXPECT_TRUE(hasBooth());
    clock.now += 3 * Day;
    EXPECT_FALSE(hasBooth());
    save.SWGB = 1;  // sessions without one
    isWeak = true;
    EXPECT_FALSE(hasBooth());
    save.SWGB = 2;
    story.ownsLastBooth = true;
    EXPECT_FALSE(hasBooth());
    story.ownsLastBooth = isWeak = false;
    EXPECT_FALSE(hasBooth());
    isWeak = true;
    EXPECT_TRUE(hasBooth());
    EXPECT_EQ(save.SGB, 3);
    clock.now += 3 * Day;
    EXPECT_FALSE(hasBooth());
    EXPECT_FALSE(hasBooth()) << "sessions count anew";
}

TEST_F(Offers, AtTheStartEachComesOnceAndWhatEndsSoonFirst) {
    EXPECT_THAT(offers::ForStart(save, {}), IsEmpty());
    EXPECT_FALSE(save.FOO);
    std::vector<OfferType> all{StarterPack, GoldenBooth, SuperSale, BigPack, Alpaca};
    for (const auto expected : {StarterPack, SuperSale, BigPack, GoldenBooth, Alpaca})
        EXPECT_THAT(offers::ForStart(save, all), ElementsAre(expected));
    all = {StarterPack, Alpaca};
    EXPECT_THAT(offers::ForStart(save, all), ElementsAre(StarterPack)) << "a new round never begins with the last one";
    EXPECT_THAT(offers::ForStart(save, {StarterPack}), ElementsAre(StarterPack)) << "unless there is no other";
}

}  // namespace tundrel
