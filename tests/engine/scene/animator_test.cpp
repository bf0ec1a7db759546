#include "engine/scene/animator.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A figure that only writes down what it is to show. Every clip lasts a second; those with a small letter loop.
class Doll : public Component, public Animated {
public:
    std::string shown;  // "Walk 0.5 > idle 0.2" : a blend

    bool HasClip(Name) override { return true; }
    float ClipLength(Name) override { return 1; }
    bool ClipLoops(Name clip) override { return std::islower(clip.Text()[0]); }
    void ResetPose() override { shown.clear(); }
    void Apply(Name clip, float time, float weight) override {
        if (!shown.empty()) shown += " > ";
        shown += clip.Text() + " " + Short(time) + (weight < 1 ? " at " + Short(weight) : "");
    }
    const std::vector<ClipEvent>& Events(Name clip) override {
        static const std::vector<ClipEvent> none, steps = {{0, "Begin"}, {0.5f, "Step"}, {1, "End"}};
        return clip == "walk" ? steps : none;
    }
    static std::string Short(float value) {
        char text[16];
        std::snprintf(text, sizeof text, "%g", std::round(value * 100) / 100);
        return text;
    }
};

class Legs : public Component {
public:
    std::vector<std::string> steps;
    float Height = 0;
    std::string Face;
    Color Tint;

    void Begin() { steps.push_back("begin"); }
    void Step() {
        steps.push_back("step");
        if (steps.size() > 2) throw std::runtime_error("stumbled");
    }

    BOOST_DESCRIBE_CLASS(Legs, (Component), (Height, Face, Tint), (), ())
};
const auto s_legs = KnownType<Legs>("TestLegs").Call<&Legs::Begin>().Call<&Legs::Step>();

struct AnimatorTest : testing::Test {
    Object& top = Object::Make("Alpaca");
    Doll& doll = Object::Make("Body", &top).Add<Doll>();

    Animator& Make(const std::string& xml) {
        animators::Add("test", xml);
        auto& animator = top.Add<Animator>();
        animator.SetController("test");
        return animator;
    }
};

constexpr auto Alpaca = R"(
<animator>
  <value name="Speed" is="1"/>
  <state name="Happy" on="Happy" fade="0"/>
  <state name="Faint" on="Faint" hold="true" fade="0"/>
  <poses while="IsLying" fade="0"/>
  <state name="run" while="Speed > 2, !IsTired" fade="0"/>
  <state name="walk" while="Speed > 1" speed="Speed" fade="0.5"/>
  <state name="idle" fade="0"/>
</animator>)";

}  // namespace

TEST_F(AnimatorTest, ParametersChooseTheState) {
    Animator& animator = Make(Alpaca);
    EXPECT_EQ(doll.shown, "idle 0");
    struct Case {
        std::function<void()> set;
        const char* state;
    };
    const Case cases[] = {
        {[] {}, "idle"},
        {[&] { animator.SetFloat("Speed", 1.5f); }, "walk"},
        {[&] { animator.SetFloat("Speed", 3); }, "run"},
        {[&] { animator.SetBool("IsTired", true); }, "walk"},
        {[&] { animator.SetBool("IsLying", true); }, "IsLying"},
        {[&] { animator.SetTrigger("Happy"); }, "Happy"},
        {[&] {
             animator.SetTrigger("Faint");
             animator.ClearTrigger("Faint");
         },
         "Happy"},
        {[&] { animator.SetFloat("NoSuchThing", 3); }, "Happy"},
        {[&] { PlayFrame(1); }, "IsLying"},
        {[&] {
             animator.SetTrigger("Faint");
             PlayFrames(3, 1);
         },
         "Faint"},
    };
    for (auto& one : cases) {
        one.set();
        PlayFrame(0.1);
        EXPECT_EQ(animator.State().Text(), one.state);
    }
    EXPECT_TRUE(animator.HasEnded());
    EXPECT_EQ(animator.GetFloat("Speed"), 3);
    EXPECT_FALSE(animator.GetBool("NoSuchThing"));
}

TEST_F(AnimatorTest, StatesBlendAndFollowTheirSpeed) {
    Animator& animator = Make(Alpaca);
    PlayFrame(0.2);
    animator.SetFloat("Speed", 2);
    PlayFrame(0.1);
    EXPECT_EQ(doll.shown, "idle 0.3 > walk 0 at 0");
    PlayFrame(0.25);
    EXPECT_EQ(doll.shown, "idle 0.55 > walk 0.5 at 0.5");
    animator.Speed = 0;
    PlayFrame(1);
    EXPECT_EQ(doll.shown, "idle 0.55 > walk 0.5 at 0.5");
    animator.Speed = 1;
    PlayFrame(0.25);
    EXPECT_EQ(doll.shown, "walk 1");
    EXPECT_FLOAT_EQ(animator.StateTime(), 1);
}

TEST_F(AnimatorTest, HidingGoesBackToTheStart) {
    Animator& animator = Make(Alpaca);
    animator.SetBool("IsLying", true);
    PlayFrame(0.1);
    top.SetActive(false);
    top.SetActive(true);
    EXPECT_EQ(doll.shown, "idle 0");

    top.SetActive(false);
    animator.SetBool("IsLying", true);
    top.SetActive(true);
    EXPECT_EQ(doll.shown, "IsLying 0");
    top.SetActive(false);
    top.SetActive(true);
    EXPECT_EQ(doll.shown, "idle 0");

    animator.KeepsState = true;
    animator.SetTrigger("Faint");
    PlayFrames(2, 0.4);
    top.SetActive(false);
    top.SetActive(true);
    EXPECT_EQ(doll.shown, "Faint 0.4");
}

TEST_F(AnimatorTest, TriggersWorkInTheCallThatShows) {
    top.SetActive(false);
    EXPECT_EQ(top.Add<Animator>().State(), "") << "what was never shown may be asked";
    Animator& animator = Make(Alpaca);
    animator.SetTrigger("Faint");
    top.SetActive(true);
    EXPECT_EQ(doll.shown, "Faint 0");
    top.SetActive(false);
    top.SetActive(true);
    animator.SetTrigger("Faint");
    PlayFrame(0.1);
    EXPECT_EQ(animator.State(), "Faint");
}

TEST_F(AnimatorTest, StatesCanBePlayedFromAnyPoint) {
    Animator& animator = Make(Alpaca);
    PlayFrame(0.1);
    animator.Play("IsLying", 0, 0.4f);
    PlayFrame(0.1);
    EXPECT_EQ(doll.shown, "IsLying 0.5");
    PlayFrames(5, 1);
    EXPECT_EQ(animator.State(), "IsLying");
    animator.SetFloat("Speed", 1.5f);
    PlayFrame(0.1);
    EXPECT_EQ(animator.State(), "walk");
    animator.Play("None");
    EXPECT_EQ(animator.State(), "walk");
}

TEST_F(AnimatorTest, WhatIsPlayedStaysUntilTheParametersChange) {
    Animator& animator = Make(Alpaca);
    const auto stateAfterPlay = [&](const char* state) {
        animator.Play(state);
        PlayFrames(2, 0.1);
        return animator.State().Text();
    };
    animator.SetTrigger("Happy");
    PlayFrame(0.1);
    EXPECT_EQ(stateAfterPlay("IsLying"), "IsLying") << "in place of one that is played once";
    EXPECT_EQ(stateAfterPlay("walk"), "walk") << "in place of a played one";
    top.SetActive(false);
    animator.Play("IsLying", -1, 0.5f);
    top.SetActive(true);
    EXPECT_EQ(doll.shown, "IsLying 0.5");
    animator.SetBool("IsLying", true);
    PlayFrame(0.1);
    animator.SetBool("IsLying", false);
    PlayFrame(0.1);
    EXPECT_EQ(animator.State(), "idle") << "it had become the one to be played";

    top.SetActive(false);
    animator.SetBool("IsLying", true);
    top.SetActive(true);
    EXPECT_EQ(stateAfterPlay("idle"), "IsLying") << "a fresh start doesn't undo what was set for this showing";
}

TEST_F(AnimatorTest, ClipsCallOperationsHoweverLongAFrameIs) {
    log::Capture log;
    auto& legs = top.Add<Legs>();
    Animator& animator = Make("<animator><state name='walk'/></animator>");
    PlayFrame(0.1);
    EXPECT_THAT(std::exchange(legs.steps, {}), ElementsAre("begin"));
    PlayFrame(0.3);
    EXPECT_THAT(legs.steps, IsEmpty());
    PlayFrame(2);
    EXPECT_THAT(std::exchange(legs.steps, {}), ElementsAre("step", "begin", "step", "begin"));
    EXPECT_TRUE(log.Has("stumbled"));
    EXPECT_EQ(animator.State(), "walk");
    legs.steps.clear();
    animator.Play("walk");
    PlayFrame(0.1);
    EXPECT_THAT(legs.steps, ElementsAre("begin"));
}

TEST_F(AnimatorTest, WaysLeadThroughAStory) {
    Animator& animator = Make(R"(
        <animator>
          <state name="Closed"><to state="Opening" on="Tap" when="Keys >= 2" fade="0"/></state>
          <state name="Opening" then="Open"/>
          <state name="Open"><to state="Closed" on="Tap"/></state>
        </animator>)");
    auto stateAfter = [&](double seconds) {
        PlayFrame(seconds);
        return animator.State().Text();
    };
    animator.SetTrigger("Tap");
    EXPECT_EQ(stateAfter(0.1), "Closed");
    animator.SetInt("Keys", 2);
    EXPECT_EQ(stateAfter(0.1), "Opening");
    EXPECT_EQ(stateAfter(0.9), "Opening");
    EXPECT_EQ(stateAfter(0.2), "Open");
    EXPECT_EQ(stateAfter(5), "Open");
    animator.SetTrigger("Tap");
    EXPECT_EQ(stateAfter(0.1), "Closed");
}

TEST_F(AnimatorTest, LayersPlaySideBySide) {
    Animator& animator = Make(R"(
        <animator>
          <layer><state name="idle"/></layer>
          <layer><state name="Blink" while="IsBlinking" fade="0"/><state name="look"/></layer>
        </animator>)");
    EXPECT_EQ(doll.shown, "idle 0 > look 0");
    animator.Play("Blink");
    PlayFrame(0.5);
    EXPECT_EQ(doll.shown, "idle 0.5 > Blink 0.5");
    EXPECT_EQ(animator.State(1), "Blink");
}

TEST_F(AnimatorTest, ControllersMoveTheObjectsBelow) {
    auto& legs = Object::Make("Door", &top).Add<Legs>();
    Object& door = legs.object();
    Object& star = Object::Make("Star", &door);
    door.SetPosition({1, 0, 0});
    door.SetScale(Vec3(2));
    Animator& animator = Make(R"(
        <animator>
          <state name="Shut"/>
          <state name="Open" on="Open" hold="true" fade="0"/>
          <clip name="Shut"><show object="Star" keys="0:false"/></clip>
          <clip name="Open" length="1">
            <move object="Door" keys="0:0,0 1:4,2" ease="linear"/>
            <turn object="Door" keys="0:0 1:90"/>
            <scale object="Door" keys="0:1 1:2"/>
            <set object="Door" field="TestLegs.height" keys="0:0 1:10" ease="linear"/>
            <set object="Door" field="TestLegs.tint" keys="0:#000000 1:#FFFFFF" ease="linear"/>
            <set object="Door" field="TestLegs.face" keys="0:sad 0.5:glad"/>
            <show object="Star" keys="0:false 0.5:true"/>
            <call name="Begin" at="1"/>
          </clip>
        </animator>)");
    top.Add<Legs>();
    EXPECT_FALSE(star.IsActive());
    animator.SetTrigger("Open");
    PlayFrame(0);
    EXPECT_EQ(legs.Face, "sad");
    PlayFrame(0.5);
    EXPECT_EQ(door.Position(), Vec3(3, 1, 0));
    EXPECT_EQ(door.Scale(), Vec3(3, 3, 2));
    EXPECT_FLOAT_EQ(legs.Height, 5);
    EXPECT_FLOAT_EQ(legs.Tint.g, 0.5f);
    EXPECT_EQ(legs.Face, "glad");
    EXPECT_TRUE(star.IsActive());
    PlayFrames(2, 0.5);
    EXPECT_NEAR(door.Up().x, -1, 1e-6);
    EXPECT_THAT(top.Get<Legs>()->steps, ElementsAre("begin"));
    top.SetActive(false);
    top.SetActive(true);
    EXPECT_EQ(door.Position(), Vec3(1, 0, 0));
    EXPECT_EQ(legs.Height, 0) << "all is as it was built";
    EXPECT_FALSE(star.IsActive());
}

TEST_F(AnimatorTest, AWheelRollsOutWithoutAJerk) {
    Object& wheel = Object::Make("Wheel", &top);
    Animator& animator = Make(R"(
        <animator>
          <state name="Still"/>
          <state name="Spin" on="Spin" fade="0" hold="true"> <to state="Land" on="Land" at="end" fade="0"/> <to state="Still" on="Stop" fade="1"/> </state>
          <state name="Land"/>
          <clip name="Still" length="1"><turn object="Wheel" keys="0:0"/></clip>
          <clip name="Spin" length="0.5" loop="true"><turn object="Wheel" keys="0:0 0.5:-360" ease="linear"/></clip>
          <clip name="Land" length="1"><turn object="Wheel" keys="0:0 1:-720" ease="linear"/></clip>
        </animator>)");
    const auto angle = [&] { return glm::degrees(2 * std::atan2(wheel.Rotation().z, wheel.Rotation().w)); };
    double last = 0;
    const auto turned = [&] {
        PlayFrame(1.0 / 64);
        return std::remainder(angle() - std::exchange(last, angle()), 360);
    };
    animator.SetTrigger("Spin");
    PlayFrame(0.01);
    for (int frame = 0; frame < 100; ++frame) {
        if (frame == 50) animator.SetTrigger("Land");
        EXPECT_NEAR(turned(), -11.25, 0.01) << "in frame " << frame;
        if (frame == 51) EXPECT_EQ(animator.State(), "Spin") << "till the end of its round";
    }
    EXPECT_EQ(animator.State(), "Land");

    animator.Play("Spin", 0, 0.9f);
    animator.SetTrigger("Stop");
    PlayFrame(0);
    PlayFrame(0.5);
    EXPECT_NEAR(std::remainder(angle(), 360), 18, 0.01) << "half of the short way back";
}

TEST_F(AnimatorTest, OneControllerMayBeLikeAnother) {
    animators::Add("woolly", Alpaca);
    Animator& animator = Make("<animator like='woolly'><state name='idle' clip='heroIdle'/></animator>");
    EXPECT_EQ(doll.shown, "heroIdle 0");
    animator.SetBool("IsLying", true);
    PlayFrame(0.1);
    EXPECT_EQ(animator.State(), "IsLying");
    animator.SetController("woolly");
    EXPECT_EQ(doll.shown, "idle 0");
}

TEST_F(AnimatorTest, ErrorsNameFileAndLine) {
    struct Case {
        const char* xml;
        const char* message;
    };
    const Case cases[] = {
        {"<animator/>", "broken.xml:1: there is no state"},
        {"<animator>\n<state name='A' while='Speed >'/></animator>", "broken.xml:2: while=\"Speed >\""},
        {"<animator>\n<state name='A' while='Speed => 1'/></animator>", "broken.xml:2: while="},
        {"<animator>\n<state name='A' then='B'/></animator>", "broken.xml:2: there is no state 'B'"},
        {"<animator>\n<state name='A'/>\n<clip name='A'><move keys='0:x'/></clip></animator>", "broken.xml:3: keys="},
        {"<animator>\n<state name='A'/>\n<clip name='A'><move keys='1:0 0:0'/></clip></animator>",
         "broken.xml:3: keys are"},
        {"<animator like='none'/>", "broken.xml:1: there is no animator 'none'"},
    };
    for (auto& one : cases) {
        try {
            animators::Add("broken", one.xml);
            ADD_FAILURE() << one.xml;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(one.message));
        }
    }
}
