#include "engine/scene/feel.h"

#include <gtest/gtest.h>

#include "support/frames.h"

using namespace engine;

/// Else whoever is touched twice keeps the wrong size, or hangs in the air.
TEST(Feel, OneWordAfterAnotherEndsAtRest) {
    const Vec3 place(3, 1, 0), size(-0.8f, 0.8f, 1);
    Object& thing = Object::Make("Thing");
    thing.SetPosition(place);
    thing.SetScale(size);
    const auto begin = [&](int word) {
        if (word == 0) feel::Hop(thing);
        if (word == 1) feel::Squash(thing);
        if (word == 2) feel::Land(thing, place + Vec3(0, 4, 0));
    };
    for (int first = 0; first < 3; ++first)
        for (int second = 0; second < 3; ++second) {
            begin(first);
            PlayFrame(0.03);
            PlayFrame(0.08);
            EXPECT_TRUE(thing.Position() != place || thing.Scale() != size);
            begin(second);
            for (int i = 0; i < 20; ++i) PlayFrame(0.05);
            EXPECT_LT(glm::distance(thing.Position(), place), 1e-4f) << first << second;
            EXPECT_LT(glm::distance(thing.Scale(), size), 1e-4f) << first << second;
        }
}
