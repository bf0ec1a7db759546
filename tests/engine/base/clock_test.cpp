/*
 * Checks the game clock, the random draws and the stepwise movement of vectors. The clock tests
 * move time by hand with BeginFrame and compare scaled, unscaled and wall time, which share one
 * state in the process.
 */
#include "engine/base/clock.h"

#include <gtest/gtest.h>

#include "engine/base/math.h"
#include "engine/base/random.h"

using namespace engine;

TEST(Clock, ScaleHoldsFromTheNextFrameOn) {
    clock::BeginFrame(0.5);
    clock::SetScale(2);
    EXPECT_EQ(clock::Scale(), 2);
    EXPECT_EQ(clock::Delta(), 0.5f);
    // The first frame still ran at scale 1, this one at 2, so game time is 0.5 + 1 and unscaled
    // time 0.5 + 0.5.
    clock::BeginFrame(0.5);
    EXPECT_EQ(clock::Delta(), 1);
    EXPECT_EQ(clock::UnscaledDelta(), 0.5f);
    EXPECT_DOUBLE_EQ(clock::Now(), 1.5);
    EXPECT_DOUBLE_EQ(clock::UnscaledNow(), 1);
}

TEST(Clock, SleepAndAChangedDateMoveOnlyWhatTheyShould) {
    clock::Drive(1000 * clock::TicksPerSecond, 3600 * clock::TicksPerSecond);
    double start = clock::SinceStart();
    clock::BeginFrame(1);
    clock::Sleep(60);
    EXPECT_DOUBLE_EQ(clock::SinceStart() - start, 61);
    EXPECT_EQ(clock::UtcTicks(), 1061 * clock::TicksPerSecond);
    clock::MoveWallClock(-100 * clock::TicksPerSecond);
    clock::BeginFrame(1);
    EXPECT_DOUBLE_EQ(clock::SinceStart() - start, 62);
    // 1000 + 1 + 60 - 100 + 1 seconds make 962; the hour is the local offset. Game time below
    // counts the two frames but not the sleep.
    EXPECT_EQ(clock::LocalTicks(), (962 + 3600) * clock::TicksPerSecond);
    EXPECT_DOUBLE_EQ(clock::Now(), 2);
}

TEST(Random, DrawsStayInTheirBoundsAndCanBeScripted) {
    struct Case {
        double fraction;
        int open, closed;
        float share;
    };
    // A fraction of 1 is the edge case: the open range must still stay below 5.
    for (auto& one : {Case{0, 2, 2, 2}, Case{0.5, 3, 4, 3.5f}, Case{1, 4, 5, 5}}) {
        random::Script({one.fraction, one.fraction, one.fraction});
        EXPECT_EQ(random::Range(2, 5), one.open);
        EXPECT_EQ(random::RangeInclusive(2, 5), one.closed);
        EXPECT_EQ(random::Range(2.0f, 5.0f), one.share);
    }
    EXPECT_EQ(random::Range(7, 7), 7);
    EXPECT_EQ(random::Range(7, 3), 7);
    EXPECT_EQ(random::Range(0.1f, 0.1f), 0.1f);
    std::vector<int> none, one{42};
    EXPECT_EQ(random::Pick(none), nullptr);
    EXPECT_EQ(*random::Pick(one), 42);
}

TEST(Math, MovingTowardsLandsExactly) {
    Vec3 at(0), target(0.1f, 0.7f, 0);
    int steps = 0;
    while (at != target && ++steps < 100) at = MoveTowards(at, target, 0.1f);
    // The way is about 0.707 long: seven full steps and a short one.
    EXPECT_EQ(steps, 8);
    EXPECT_EQ(MoveTowards(target, target, 0), target);
}
