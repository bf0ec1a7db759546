#include "framework/ui_animator.h"

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "support/frames.h"

using namespace engine;
using namespace tundrel;

namespace {

struct UIAnimatorTest : testing::Test {
    Object& icon = Object::Make("Icon");
    Rect& rect = icon.Add<Rect>();
    UIAnimator& animator = icon.Add<UIAnimator>();

    void Play(std::shared_ptr<UIAnimationBase> motion, float duration) {
        animator.SetAnimation(std::move(motion));
        animator.SetDuration(duration);
        animator.Animate();
        PlayFrame(0);
    }
    float Angle() const { return glm::degrees(2 * std::asin(icon.Rotation().z)); }
};

}  // namespace

TEST_F(UIAnimatorTest, PlayingAgainEndsTheRunningMotionFirst) {
    auto grow = std::make_shared<UIAnimation_Scale>();
    grow->scaleFactor = 3;
    grow->moveEase = Ease::Linear;
    Play(grow, 1);
    PlayFrame(0.5);
    EXPECT_EQ(icon.Scale(), Vec3(2));
    animator.Animate();
    EXPECT_EQ(icon.Scale(), Vec3(1));
    PlayFrame(0);
    PlayFrame(1);
    EXPECT_EQ(icon.Scale(), Vec3(3));
    icon.SetActive(false);
    EXPECT_EQ(icon.Scale(), Vec3(1));
}

TEST_F(UIAnimatorTest, RotatingSwingsFourTimesAndEndsStraight) {
    auto swing = std::make_shared<UIAnimation_Rotate>();
    swing->angle = 20;
    Play(swing, 2);
    std::vector<int> angles;
    for (int i = 0; i < 4; ++i) {
        PlayFrame(0.5);
        angles.push_back(int(std::lround(Angle())));
    }
    EXPECT_THAT(angles, testing::ElementsAre(20, 0, -20, 0));
    EXPECT_EQ(icon.Rotation(), Quat(1, 0, 0, 0));
}

TEST_F(UIAnimatorTest, AnIdleIndicatorWigglesEverySixSeconds) {
    animator.isLooping = true;
    Play(std::make_shared<UI_AnimationIndicatorIdle>(), 1);
    for (int round = 0; round < 2; ++round) {
        PlayFrames(50, 0.1);
        EXPECT_NEAR(icon.Scale().x, 1, 1e-5);
        PlayFrame(0.25);
        EXPECT_NEAR(Angle(), -30, 0.01);
        PlayFrame(0.75);
        PlayFrame(0);
    }
    PlayFrames(52, 0.1);
    icon.SetActive(false);
    EXPECT_EQ(icon.Scale(), Vec3(1));
    EXPECT_NEAR(Angle(), 0, 0.01);
}

TEST_F(UIAnimatorTest, APulseIsSwitchedOnAndOff) {
    auto grow = std::make_shared<UIAnimation_Scale>();
    grow->scaleFactor = 3;
    animator.SetAnimation(grow);
    animator.SetDuration(1);
    animator.playOnShow = animator.isLooping = true;
    animator.SetEnabled(false);
    icon.SetActive(false);
    icon.SetActive(true);
    PlayFrames(5, 0.3);
    EXPECT_EQ(icon.Scale(), Vec3(1));
    animator.SetEnabled(true);
    PlayFrames(10, 0.3);
    EXPECT_NE(icon.Scale(), Vec3(1));
    animator.SetEnabled(false);
    PlayFrames(5, 0.3);
    EXPECT_EQ(icon.Scale(), Vec3(1));
}

TEST_F(UIAnimatorTest, SlidingHomeRemembersWhereHomeIs) {
    rect.SetPosition({100, 50});
    auto slide = std::make_shared<UI_Animation_TranslateToOrigin>();
    slide->setAnimationOffsetPosition({0, -40, 0});
    Play(slide, 1);
    EXPECT_EQ(rect.Position(), Vec2(100, 10));
    PlayFrame(0.5);
    EXPECT_GT(rect.Position().y, 10);
    animator.Animate();
    EXPECT_EQ(rect.Position(), Vec2(100, 10));
    PlayFrame(0);
    PlayFrame(1);
    EXPECT_EQ(rect.Position(), Vec2(100, 50));
    EXPECT_FALSE(slide->init);
}

TEST(UIAnimationSequenceTest, ElementsThatSlideHomeTogetherHaveEachTheirOwnHome) {
    Object& panel = ReadTemplate(R"(<object name="Panel"><Rect/><UIAnimationSequence animators="Left;Right"/>
        <object name="Left"><Rect position="-200,0"/><UIAnimator animation="SlideHome" duration="0.5"/></object>
        <object name="Right"><Rect position="200,0"/><UIAnimator animation="SlideHome" duration="0.5"/></object>
        </object>)",
                                 "panel.xml")
                        .Copy();
    for (int opening = 0; opening < 2; ++opening) {
        panel.Get<UIAnimationSequence>()->StartSequence();
        for (const float share : {0.3f, 1.0f}) {
            PlayFrames(int(60 * share));
            EXPECT_FLOAT_EQ(panel.Find("Left")->Get<Rect>()->Position().x, -200);
            EXPECT_FLOAT_EQ(panel.Find("Right")->Get<Rect>()->Position().x, 200);
        }
    }
}

TEST_F(UIAnimatorTest, TranslatingGoesOnWhileTheGameStandsStill) {
    clock::SetScale(0);
    PlayFrame();
    auto move = std::make_shared<UIAnimation_Translate>();
    move->targetPosition = {30, 0, 0};
    move->isRelativeMovement = true;
    const float start = rect.Position().x;
    Play(move, 1);
    PlayFrame(1);
    EXPECT_FLOAT_EQ(rect.Position().x, start + 30);
}

TEST_F(UIAnimatorTest, WhatIsMissingIsSaid) {
    log::Capture log;
    animator.Animate();
    EXPECT_TRUE(log.Has("No Animation assigned"));
    animator.SetAnimation(std::make_shared<UIAnimation_Color>());
    EXPECT_THROW(animator.Animate(), std::logic_error);
    EXPECT_TRUE(log.Has("Cannot Animate color without image component"));
}

TEST(Motions, AreReadFromThePackage) {
    auto pulse = std::dynamic_pointer_cast<UIAnimation_Scale>(FindUIAnimation("Pulse"));
    ASSERT_TRUE(pulse);
    EXPECT_FLOAT_EQ(pulse->scaleFactor, 1.15f);
    EXPECT_EQ(pulse->moveEase, Ease::InOutSine);
    EXPECT_FALSE(FindUIAnimation("NoSuchMotion"));
}
