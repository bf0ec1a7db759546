#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "engine/base/clock.h"
#include "engine/scene/template.h"
#include "ui/framework/ui_animation.h"
#include "ui/framework/ui_panel.h"

namespace tundrel {

using namespace engine;

struct Ears : Component {
    int cancels = 0, taps = 0;
    void Created() override {
        KVREventManager::StartListening(EventName::ScreenCancel, this, &Ears::Cancel);
        KVREventManager::StartListening(EventName::ForeGroundClick, this, &Ears::Tap);
    }
    void Cancel() { ++cancels; }
    void Tap() { ++taps; }
};

class Panels : public testing::Test {
protected:
    Headless game;
    Ears& ears = Object::Make("Ears").Add<Ears>();
    Object& panel = ReadTemplate(R"(<object name="Panel"><Rect/><Canvas/><UIPanel isStacking="true"/>
        <object name="Shade"><Rect margins="0"/><Image color="#35202C80"/><UIPanel_BackgroundControl/></object>
        <object name="Content"><Rect size="400,300"/><Image color="#FFF9EE"/><UIPanel_ForegroundControl/>
            <object name="Close"><Rect size="60,60"/><Image color="#17898B"/><Button/><UICloseButton/></object>
            <object name="Icon"><Rect size="40,40" position="-100,0"/><UIAnimator motion="rise" duration="0.5"/></object>
        </object></object>)",
                                 "panel.xml")
                        .Copy();
    void SetUp() override { game.Frame(); }
};

TEST_F(Panels, CloseByTheirButtonAndByATapBesideThem) {
    EXPECT_TRUE(panel.Get<UIPanel>()->IsStacking());
    game.Tap(640, 360);
    EXPECT_EQ(ears.cancels, 1);
    panel.SetActive(false);
    panel.SetActive(true);
    game.Press("Close");
    EXPECT_EQ(ears.cancels, 2) << "once, however often it was shown";

    game.Tap(640, 480);
    EXPECT_EQ(ears.taps, 1);
    EXPECT_EQ(ears.cancels, 2);

    int clicks = 0;
    auto shade = panel.GetInChildren<UIPanel_BackgroundControl>();
    shade->OnClick.Add([&] { ++clicks; });
    game.Tap(50, 50);
    EXPECT_EQ(ears.cancels, 3);
    shade->enableOnClickScreenCancel(false);
    game.Tap(50, 50);
    EXPECT_EQ(ears.cancels, 3);
    EXPECT_EQ(clicks, 2);
}

TEST_F(Panels, ASlideThatIsInterruptedStillKnowsItsHome) {
    auto icon = panel.Find("Icon")->Get<Rect>();
    auto animator = icon->object().Get<UIAnimator>();
    animator->InstantiateAnimationCopy();
    animator->Animate();
    EXPECT_EQ(icon->Position(), Vec2(-100, -90));
    game.Run(0.1);
    animator->Animate();
    EXPECT_EQ(icon->Position(), Vec2(-100, -90));
    game.Run(1);
    EXPECT_EQ(icon->Position(), Vec2(-100, 0));
}

TEST_F(Panels, MotionsTakeTheirTimeAndEndWhereTheyBegan) {
    auto rect = panel.Find("Icon")->Get<Rect>();
    UIAnimation_Rotate swing;
    swing.angle = 30;
    int ended = 0;
    const auto end = [&] { ++ended; };
    swing.Animate(*rect, 2, 0.5f, end);
    game.Run(1);  // half a second of waiting, then a quarter of the swing: fully out
    EXPECT_NEAR(glm::degrees(glm::angle(rect->object().Rotation())), 30, 1);
    game.Run(1.4);
    EXPECT_EQ(ended, 0);
    game.Run(0.2);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(rect->object().Rotation(), Quat(1, 0, 0, 0));

    UIAnimation_Translate slide;
    slide.targetPosition = {50, 0, 0};
    slide.isRelativeMovement = true;
    clock::SetScale(0);
    slide.Animate(*rect, 0.5f, 0, end);
    game.Run(0.6);
    EXPECT_EQ(rect->Position(), Vec2(-50, 0)) << "also while the game stands still";
    EXPECT_ANY_THROW(UIAnimation_Color().Animate(*rect, 1, 0, end));
}

}  // namespace tundrel
