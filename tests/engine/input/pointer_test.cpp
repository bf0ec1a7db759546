/*
 * Feeds touches and wheel turns into the input state and checks the pointer and pinch that each
 * frame shows, then shoots rays at a box collider. Touch events are collected between frames and
 * take effect in BeginFrame, so each test sends its events first, begins the frame and then looks.
 * The input state is shared by the process, which is why Reset comes before each play.
 */
#include "engine/input/pointer.h"

#include <gtest/gtest.h>

#include <vector>

#include "engine/input/picking.h"
#include "engine/scene/object.h"

using namespace engine;

namespace {

// Turns the pointer's flags into words in a fixed order, so that one comparison covers those that
// are set and those that are not.
std::string Flags() {
    const auto& p = input::GetPointer();
    std::string flags;
    if (p.isDown) flags += "down ";
    if (p.isHeld) flags += "held ";
    if (p.isUp) flags += "up ";
    if (p.hasMoved) flags += "moved ";
    if (p.isChanged) flags += "changed ";
    if (p.wasCancelled) flags += "cancelled ";
    return flags;
}

// One frame: what happens before it begins, and the flags that must hold during it.
struct Step {
    std::vector<std::function<void()>> happenings;
    std::string flags;
};

TEST(Pointer, EachFlagHoldsForOneWholeFrame) {
    const auto down = [](int f, float x) { return [=] { input::TouchDown(f, {x, 10}); }; };
    const auto move = [](int f, float x) { return [=] { input::TouchMove(f, {x, 10}); }; };
    const auto up = [](int f, float x) { return [=] { input::TouchUp(f, {x, 10}); }; };
    const auto cancel = [](int f) { return [=] { input::TouchCancel(f); }; };
    // Events that come too fast are spread out: two taps within one frame take four frames, with
    // one press or release in each, so that no tap is lost. When the pointer passes to another
    // finger, it counts as changed but not as a new press.
    const std::vector<std::pair<const char*, std::vector<Step>>> plays = {
        {"a tap that is over before the frame began",
         {{{down(0, 5), up(0, 5)}, "down changed "}, {{}, "up "}, {{}, ""}}},
        {"two taps within one frame",
         {{{down(0, 5), up(0, 5), down(0, 9), up(0, 9)}, "down changed "},
          {{}, "up "},
          {{}, "down "},
          {{}, "up "},
          {{}, ""}}},
        {"a finger that rests is held",
         {{{down(0, 5)}, "down changed "}, {{}, "held "}, {{}, "held "}, {{up(0, 5)}, "up "}}},
        {"moved stays true in the frame of the release",
         {{{down(0, 5)}, "down changed "},
          {{move(0, 90)}, "held moved "},
          {{move(0, 5)}, "held moved "},
          {{up(0, 5)}, "up moved "},
          {{}, ""}}},
        {"the system takes the finger away",
         {{{down(0, 5)}, "down changed "}, {{cancel(0)}, "up cancelled "}, {{}, ""}}},
        {"the second finger takes over",
         {{{down(3, 5)}, "down changed "},
          {{down(7, 50)}, "held changed "},
          {{up(3, 5)}, "up changed "},
          {{}, "held changed "},
          {{}, "held "}}},
        {"three fingers, then the first one alone",
         {{{down(0, 5), down(1, 50), down(2, 90)}, "down changed "},
          {{up(1, 50), up(2, 90)}, "held changed "},
          {{}, "held changed "},
          {{}, "held "}}},
        {"noise: moves and releases of nobody", {{{move(0, 5), up(0, 5), cancel(4)}, ""}}},
    };
    for (const auto& [what, steps] : plays) {
        input::Reset();
        for (std::size_t i = 0; i < steps.size(); ++i) {
            for (const auto& happening : steps[i].happenings) happening();
            input::BeginFrame();
            EXPECT_EQ(Flags(), steps[i].flags) << what << ", frame " << i;
        }
    }
}

TEST(Pointer, EachFingerKnowsWhetherItBeganOnAnElement) {
    input::Reset();
    input::TouchDown(0, {5, 5});
    input::TouchDown(1, {90, 5});
    input::BeginFrame();
    // The mark belongs to the finger, not to the pointer, so it can be set for a finger the
    // pointer isn't following.
    input::SetBeganOverUi(0, true);
    input::SetBeganOverUi(1, false);
    EXPECT_TRUE(input::GetPointer().beganOverUi);
    input::TouchUp(0, {5, 5});
    input::BeginFrame();
    EXPECT_TRUE(input::GetPointer().beganOverUi) << "still known when it is lifted";
    // Finger 0 keeps the pointer through the frame of its release; finger 1 takes over one frame
    // later and brings its own mark.
    input::BeginFrame();
    EXPECT_EQ(input::GetPointer().finger, 1);
    EXPECT_FALSE(input::GetPointer().beganOverUi);
}

TEST(Pointer, PinchIsWhatTwoFingersPartInAFrame) {
    input::TouchDown(0, {100, 0});
    input::TouchDown(1, {200, 0});
    input::BeginFrame();
    EXPECT_EQ(input::Pinch(), 0);
    // The distance grows from 100 to 130. The next frame without movement is back at 0, as a pinch
    // is the change within one frame.
    input::TouchMove(1, {230, 0});
    input::BeginFrame();
    EXPECT_EQ(input::Pinch(), 30);
    input::BeginFrame();
    EXPECT_EQ(input::Pinch(), 0);
    // Two steps of the wheel count as a pinch of 40, with the same sign.
    input::TurnWheel(-2);
    input::BeginFrame();
    EXPECT_EQ(input::Pinch(), -40);

    input::TouchUp(1, {230, 0});
    input::BeginFrame();
    // The distance to finger 0 is now 900 instead of 130, but it belongs to a new pair and must
    // not be compared with the old one.
    input::TouchDown(2, {900, 0});
    input::BeginFrame();
    EXPECT_EQ(input::Pinch(), 0) << "another finger came down elsewhere, nobody pinched";
}

TEST(Picking, RaysMeetTurnedBoxesRightAfterAMove) {
    Object& object = Object::Make("Gate");
    auto& box = object.Add<BoxCollider>();
    box.Size = {2, 2, 2};
    // Passes 1.3 beside the centre of a box that reaches only 1 to each side.
    const Ray ray{{1.3f, 0, -10}, {0, 0, 1}};
    EXPECT_FALSE(box.Hit(ray));
    // Turned by 45 degrees, the box reaches about 1.414 to the side. No frame runs in between, so
    // the collider must use the new rotation at once.
    object.SetRotation(glm::angleAxis(glm::radians(45.0f), Vec3(0, 1, 0)));
    ASSERT_TRUE(box.Hit(ray));  // its edge now points to the side
    // At 1.3 to the side the slanted face lies 1.414 - 1.3 = 0.114 before the centre, so the ray
    // meets it after about 9.886.
    EXPECT_NEAR(box.Hit(ray)->distance, 10 - (std::sqrt(2.0f) - 1.3f), 1e-4);
    EXPECT_NEAR(box.Bounds().second.x, std::sqrt(2.0f), 1e-5);
    object.SetPosition({5, 0, 0});
    EXPECT_FALSE(box.Hit(ray));
    // Turning about the vertical axis leaves the height alone: still 1 up and down from the
    // centre.
    EXPECT_TRUE(box.Contains({5, 0.9f, 0}));
    EXPECT_FALSE(box.Contains({5, 1.1f, 0}));

    // Back within reach of the ray, so that the misses below come from switching off the collider
    // or its object.
    object.SetPosition({1, 0, 0});
    EXPECT_TRUE(box.Hit(ray));
    box.SetEnabled(false);
    EXPECT_FALSE(box.Hit(ray));
    box.SetEnabled(true);
    object.SetActive(false);
    EXPECT_FALSE(box.Hit(ray));
    object.SetActive(true);
    object.SetScale({0, 1, 1});  // flat: no box, and no division by zero
    EXPECT_FALSE(box.Hit(ray));
    EXPECT_FALSE(box.Hit({{1, 0, 30}, {0, 0, 1}})) << "behind the ray";
}

}  // namespace
