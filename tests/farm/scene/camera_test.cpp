#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/input/pointer.h"
#include "engine/render/device.h"
#include "engine/scene/template.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_view.h"
#include "framework/ui_input_controller.h"
#include "support/frames.h"
#include "ui/farm/beside_sheet.h"

namespace tundrel {

using namespace engine;

/// A farm with nothing in it but somebody who looks.
class FarmCamera : public testing::Test {
protected:
    void SetUp() override {
        auto& eye = Object::Make("Camera");
        eye.Tag = "MainCamera";
        eye.Add<Camera>().FieldOfView = 60;
        eye.Add<ViewBlend>();
        auto& scene = ReadTemplate(R"(<object name="View"><CameraBehavior vCam="A" vCam02="B" boundsBox="Land"/>
            <object name="Land" position="12,4.75,0" scale="68,7.5,1"/> <object name="A"><ViewPoint/></object><object name="B"><ViewPoint/></object></object>)",
                                   "view.xml")
                          .Copy();
        view = scene.Get<CameraBehavior>();
        view->CameraBounds = {100, -100, 100, -100};
        Play(1);
    }
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) {
            world::ReadInbox();
            clock::BeginFrame(1.0 / 60);
            input::BeginFrame();
            world::Update();
            world::CleanUp();
        }
    }
    Vec3 Eye() { return view->MainCamera().object().WorldPosition(); }
    void Blend(std::vector<Vec3> points, float seconds = 0) {
        Bus::TriggerEventGeneric(EventName::BlendToPosition,
                                 {EventArgSpec(std::move(points), {.valueFloat = seconds}),
                                  EventArgSpec(std::function<void()>([this] { ++ended; }))});
    }
    Ref<CameraBehavior> view;
    int ended = 0;
};

TEST_F(FarmCamera, TheGrabbedPointStaysUnderTheFinger) {
    input::TouchDown(0, {640, 360});
    Play(1);
    const Vec3 grabbed = CameraBehavior::getWorldPosition({640, 360}, 5);
    for (const Vec2 at : {Vec2(500, 300), Vec2(200, 500), Vec2(900, 100)}) {
        input::TouchMove(0, at);
        Play(1);
        EXPECT_NEAR(glm::distance(CameraBehavior::getWorldPosition(at, 5), grabbed), 0, 1e-3);
    }
}

TEST_F(FarmCamera, BlendsEndThereAndSaySo) {
    const struct {
        float z, end;
    } cases[] = {{-2, -4}, {-20, -20}};
    for (const auto& [z, end] : cases) {
        ended = 0;
        Blend({{5, 6, z}});
        Play(15);
        EXPECT_EQ(ended, 0);
        Play(30);
        EXPECT_EQ(ended, 1);
        EXPECT_EQ(Eye(), Vec3(5, 6, end));
    }
}

/// A panel gives the view back and a task leads it on, in one frame.
TEST_F(FarmCamera, LedTwiceInOneFrameItGlidesAllTheSame) {
    Blend({{5, 6, -8}});
    Play(45);
    Blend({{0, 6, -8}});
    Blend({{30, 6, -8}});
    Play(3);
    EXPECT_NEAR(Eye().x, 5, 1);
    Play(45);
    EXPECT_EQ(Eye().x, 30);
}

TEST_F(FarmCamera, AVisitEndsWhereItBeganUnlessTheViewWasLedElsewhere) {
    const auto closePanels = [&] {
        Bus::TriggerEventWithID(EventName::AnimateIngameUI, 1);
        Play(45);
    };
    const Vec3 home = Eye();
    for (const Vec3 place : {Vec3(5, 6, -5), Vec3(8, 6, -7)}) {  // one sheet over the other
        view->Visit(place);
        Play(45);
        EXPECT_EQ(Eye(), place);
    }
    closePanels();
    EXPECT_EQ(Eye(), home);

    view->Visit({5, 6, -5});
    Blend({{20, 6, -9}});
    Play(45);
    closePanels();
    EXPECT_EQ(Eye(), Vec3(20, 6, -9));
}

/// On a farm that is higher than its land is wide: what lies there is known by its roofs alone.
TEST_F(FarmCamera, APaperThatGoesGivesTheViewBackUnlessItWasLedElsewhere) {
    constexpr float Floor = 0, Share = 0.4f;
    const Vec3 home = Eye(), upstairs(30, 40, -12);
    for (const Vec3 end : {home, upstairs}) {
        view->RiseAbovePaper(Floor, Share);
        Play(45);
        EXPECT_LT(Eye().y, home.y - 0.5f);
        if (end != home) Blend({end});
        Play(45);
        view->PaperIsGone();
        Play(45);
        EXPECT_EQ(Eye(), end);
    }
}

TEST_F(FarmCamera, AVisitMayOutlastItsPanelForAMoment) {
    const Vec3 home = Eye();
    view->Visit({5, 6, -5});
    Play(45);
    view->StayAfterVisit({7, 6}, 2);
    Bus::TriggerEventWithID(EventName::AnimateIngameUI, 1);
    Play(100);
    EXPECT_EQ(Eye(), Vec3(7, 6, -5));
    Play(70);
    EXPECT_EQ(Eye(), home);
}

TEST_F(FarmCamera, AVisitStaysWithWhoeverWalksAbout) {
    constexpr float Beside = 3, Left = 0, Right = 4;
    auto& walker = Object::Make("Walker");
    view->Visit({1 + Beside, 2, -3});
    view->StayWith(walker, Beside, Left, Right);
    const struct {
        float walksTo, isSeenAt;
    } steps[] = {{1.5f, 1}, {3.5f, 2.9f}, {9, Right}, {-5, Left}};
    for (const auto& [walksTo, isSeenAt] : steps) {
        walker.SetWorldPosition({walksTo, 0, 0});
        Play(300);
        EXPECT_NEAR(Eye().x - Beside, isSeenAt, 0.01f) << walksTo;
    }
}

/// A window is dragged, a phone is turned or unfolded.
TEST_F(FarmCamera, AVisitFollowsTheShapeOfTheScreen) {
    const auto show = [] { ShowAbovePaper({0, 0}, {12, 3}, 588, 148); };
    show();
    for (const Vec2 size : {Vec2(920, 860), Vec2(1600, 700), Vec2(1280, 720)}) {
        Play(45);
        const Vec3 before = Eye();
        device::Resize(int(size.x), int(size.y));
        Play(60);
        const Vec3 followed = Eye();
        show();
        Play(45);
        EXPECT_EQ(Eye(), followed) << size.x;
        EXPECT_NE(Eye(), before) << size.x;
    }
}

/// It is not seen whole from any distance that the view has.
TEST_F(FarmCamera, AVeryLongBarnStandsOnThePaperToo) {
    constexpr float Paper = 258;
    device::Resize(1024, 768);
    ShowAbovePaper({0, 0}, {70, 6}, 0, Paper);
    Play(60);
    const Camera& camera = view->MainCamera();
    const float below = std::abs(Eye().z) * CameraBehavior::HalfTangent(camera.FieldOfView) - Eye().y;
    const float height = 2 * std::abs(Eye().z) * CameraBehavior::HalfTangent(camera.FieldOfView);
    EXPECT_NEAR(below / height * UnitsOf(camera).y, Paper, 1);
    device::Resize(1280, 720);
}

TEST_F(FarmCamera, ATapStopsABlendWhereItIs) {
    for (const bool isLocked : {false, true}) {
        UIInputControllerBehaviour::DisableClickZoom = isLocked;
        ended = 0;
        const float start = Eye().x;
        Blend({{start + 40, 3, -11}}, 1);
        Play(30);
        input::TouchDown(0, {640, 360});
        Play(1);
        input::TouchUp(0, {640, 360});
        Play(60);
        EXPECT_EQ(ended, isLocked ? 1 : 0);
        if (!isLocked) EXPECT_TRUE(Eye().x > start + 5 && Eye().x < start + 35) << Eye().x;
    }
}

TEST(FarmInput, LocksEndWithTheirGame) {
    UIInputControllerBehaviour::DisableCameraMovement = UIInputControllerBehaviour::DisableClickZoom = true;
    world::Reset();
    EXPECT_FALSE(UIInputControllerBehaviour::DisableCameraMovement);
    EXPECT_FALSE(UIInputControllerBehaviour::DisableClickZoom);
}

TEST_F(FarmCamera, WhoWaitsForABlendGoesOnWhenTheFarmIsLeft) {
    Object& farm = view->object();
    Blend({{30, 6, -10}}, 1);
    Play(20);
    farm.SetActive(false);
    Play(2);
    EXPECT_EQ(ended, 1);
    Blend({{5, 6, -2}});
    EXPECT_EQ(ended, 1) << "never inside the call";
    Play(2);
    EXPECT_EQ(ended, 2);
    farm.SetActive(true);
    Play(2);
    EXPECT_EQ(Eye(), Vec3(5, 6, -4));
}

/// From near by less of the ground can be seen.
TEST_F(FarmCamera, LedHomeFromNearByItIsWhereItWas) {
    const std::vector<RoomPlace> rooms = {{.type = "Office", .corner = {-20, 9}, .width = 40, .height = 3}};
    const Vec3 home(10, 5, -15.6f), nearBy(10, 4, -4);
    for (const Vec3 place : {home, nearBy, home}) {
        view->blendCamera(place, {});
        for (int i = 0; i < 45; ++i) {
            farm_view::LookOverRoofs(*view, rooms);
            Play(1);
        }
        EXPECT_EQ(Eye(), place) << place.z;
    }
}

/// Who zooms himself keeps what he has chosen.
TEST_F(FarmCamera, ComesNearerToLowHousesWhenAFingerHasLedItThere) {
    const std::vector<RoomPlace> rooms = {{.type = "Office", .corner = {-10, 9}, .width = 10, .height = 3},
                                          {.type = "Stable", .corner = {20, 0}, .width = 40, .height = 3}};
    const auto push = [&](float way) {
        Vec2 finger(640, 500);
        input::TouchDown(0, finger);
        for (int i = 0; i < 20; ++i) {
            Play(1);
            input::TouchMove(0, finger -= Vec2(way / 20, 0));
        }
        input::TouchUp(0, finger);
        for (int i = 0; i < 120; ++i) {
            Play(1);
            farm_view::StepUpToHouses(*view, rooms);
        }
        return -Eye().z;
    };
    view->blendCamera({-5, 6, -15}, 0, {});
    Play(3);
    EXPECT_GT(push(20), 13) << "the house is high";
    EXPECT_LT(push(1200), 10);
    EXPECT_GT(push(-2000), 13);

    input::TouchDown(0, {500, 300});
    input::TouchDown(1, {700, 300});
    Play(1);
    input::TouchMove(1, {720, 300});
    Play(1);
    input::TouchUp(0, {500, 300});
    input::TouchUp(1, {720, 300});
    Play(1);
    const float chosen = -Eye().z;
    EXPECT_EQ(push(1200), chosen);
}

TEST(CameraRules, TheViewStaysInItsBounds) {
    const CameraBehavior::Bounds bounds{20, 0, 10, -2};
    const Vec3 inside = CameraBehavior::Corrected({30, 30, -4}, bounds, 60, 16 / 9.0f);
    const float halfHeight = 4 * std::tan(glm::radians(30.0f));
    EXPECT_NEAR(inside.y, 10 - halfHeight, 1e-4);
    EXPECT_NEAR(inside.x, 20 - halfHeight * 16 / 9, 1e-4);
    const Vec3 wide = CameraBehavior::Corrected({30, 0, -16}, bounds, 60, 16 / 9.0f);
    EXPECT_NEAR(wide.x, 16 * std::tan(glm::radians(30.0f)) * 16 / 9, 1e-3) << "too wide: the left edge wins";
}

TEST(CameraRules, AllPointsFitIntoTheFrame) {
    const Vec3 eye = CameraBehavior::Framing({{0, 0, 0}, {20, 4, 0}}, 60, 16 / 9.0f, {0, 0, 1});
    EXPECT_NEAR(eye.x, 10, 1e-4);
    EXPECT_NEAR(eye.y, 2, 1e-4);
    EXPECT_GT(-eye.z * std::tan(glm::radians(30.0f)) * 16 / 9, 10) << "with air around";
}

TEST(CameraRules, MatchesAreSeenFromNearerOnWideScreens) {
    CameraTradingBehavior camera;
    EXPECT_EQ(camera.PositionFor(1), Vec3(0, 7, -22));
    EXPECT_NEAR(camera.PositionFor(1.7777778f).z, -22 + 0.8163f * 5.3f, 0.01);
    EXPECT_EQ(camera.PositionFor(3), Vec3(0, 5, -15.6f));
}

}  // namespace tundrel
