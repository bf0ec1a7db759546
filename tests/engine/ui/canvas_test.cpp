#include "engine/ui/canvas.h"

#include <gtest/gtest.h>

#if defined(__has_feature) && __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include "engine/render/draw_list.h"
#include "engine/render/render_texture.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "stage.h"

using namespace engine;

namespace {

/// The world on a screen of 1280 x 720: 72 pixels are one unit.
Camera& MakeCamera() {
    Object& eye = Object::Make("Eye");
    eye.SetPosition({1, 0, -10});
    auto& camera = eye.Add<Camera>();
    camera.Orthographic = true;
    return camera;
}

constexpr auto Sign = "<object name='Sign'><Rect anchor='0,0' pivot='0,0' size='200,100'/><Image/><Button/></object>";

TEST(Canvas, ASignInTheWorldIsPressedThroughTheCamera) {
    MakeCamera();
    Stage stage(Sign);
    stage.canvas.Get<Canvas>()->SetKind(Canvas::Kind::World);
    stage.canvas.Get<Rect>()->SetSize({400, 200});
    stage.canvas.SetScale(Vec3(0.01f));
    stage.canvas.SetPosition({3, 2, 0});
    int clicks = 0;
    stage.Get<Button>("Sign").OnClick.Add([&] { ++clicks; });
    const Vec2 middle(640 + (3 - 1 - 1) * 72, 360 + (2 - 0.5f) * 72);
    EXPECT_NEAR(glm::distance(stage.Get<Rect>("Sign").ScreenCenter(), middle), 0, 0.01);
    stage.Tap(middle);
    stage.Tap(middle + Vec2(80, 0));
    EXPECT_EQ(clicks, 1);
}

TEST(Canvas, FillsTheViewOfACameraThatMoves) {
    Camera& camera = MakeCamera();
    Stage stage(Sign);
    stage.canvas.Get<Canvas>()->SetKind(Canvas::Kind::Camera);
    for (const bool flat : {true, false}) {
        camera.Orthographic = flat;
        camera.object().SetPosition({7, -3, flat ? -10.0f : -4.0f});
        stage.Frame();
        EXPECT_NEAR(glm::distance(stage.Get<Rect>("Sign").ScreenCenter(), Vec2(100, 50)), 0, 0.01);
        EXPECT_EQ(ui::TopmostAt({199, 99}), &stage.Find("Sign"));
        EXPECT_EQ(ui::TopmostAt({201, 99}), nullptr);
    }
}

/// A camera that follows somebody: it moves last in a frame.
struct Follower : Component {
    void LateFrame() override { object().SetPosition(object().Position() + Vec3(1, 0, 0)); }
};

TEST(Canvas, DoesNotTrailBehindACameraThatMovesLast) {
    Camera& camera = MakeCamera();
    camera.object().Add<Follower>();
    Stage stage(Sign);
    stage.canvas.Get<Canvas>()->SetKind(Canvas::Kind::Camera);
    DrawList list;
    for (int i = 0; i < 3; ++i) {
        stage.Frame();
        stage.canvas.Get<Canvas>()->Draw(list);
        EXPECT_FLOAT_EQ(stage.canvas.WorldPosition().x, camera.object().WorldPosition().x);
    }
}

TEST(Canvas, WhatNoCameraShowsIsUnderNoFinger) {
    Camera& farm = MakeCamera();
    Camera& map = MakeCamera();
    map.Layers = 1u << 5;
    Stage stage(Sign);
    auto& sheet = *stage.canvas.Get<Canvas>();
    sheet.SetKind(Canvas::Kind::World);
    stage.canvas.SetScale(Vec3(0.01f));
    const auto isMet = [&] { return bool(ui::TopmostAt(stage.Get<Rect>("Sign").ScreenCenter())); };
    EXPECT_TRUE(isMet());
    farm.object().SetActive(false);
    EXPECT_FALSE(isMet()) << "the map is shown, and signs of the farm are not on it";
    sheet.SetCamera(&farm);
    EXPECT_FALSE(isMet());
    sheet.SetCamera(&map);
    stage.canvas.Layer = 5;
    EXPECT_TRUE(isMet());
    map.Target = RenderTexture::Get(1280, 720);
    EXPECT_FALSE(isMet()) << "it is seen in a picture, wherever that hangs";
}

TEST(Canvas, TheCameraThatDrawsLaterLiesOnTop) {
    Camera& world = MakeCamera();
    Camera& screen = MakeCamera();
    screen.Depth = 1;
    Stage panel(Sign), sign(Sign);
    for (const auto& [stage, camera] : {std::pair(&panel, &screen), std::pair(&sign, &world)}) {
        stage->canvas.Get<Canvas>()->SetKind(Canvas::Kind::Camera);
        stage->canvas.Get<Canvas>()->SetCamera(camera);
    }
    sign.canvas.Get<Canvas>()->SetOrder(105);
    panel.Frame();
    EXPECT_EQ(ui::TopmostAt({100, 50}), &panel.Find("Sign"));
}

TEST(Canvas, AThingOfTheWorldHasItsPlaceAmongTheElements) {
    auto& eye = ReadTemplate("<object name='UICamera'> <Camera/> <ScreenCamera/> </object>", "eye.xml").Copy();
    Camera& world = MakeCamera();
    EXPECT_EQ(Camera::Main(), &world);
    Stage stage(Sign);
    for (const Vec2 size : {Vec2(1280, 720), Vec2(2560, 1200)}) {
        device::Resize(int(size.x), int(size.y));
        stage.Frame();
        const Vec3 screen = world.WorldToScreen({3, 2, 5});
        stage.Find("Sign").SetWorldPosition(eye.Get<Camera>()->ScreenToWorld(Vec2(screen), 10));
        EXPECT_NEAR(glm::distance(stage.Get<Rect>("Sign").ToScreen({0, 0}), Vec2(screen)), 0, 0.01);
        const Vec3 back = eye.Get<Camera>()->WorldToScreen(stage.Find("Sign").WorldPosition());
        EXPECT_NEAR(glm::distance(Vec2(back), Vec2(screen)), 0, 0.01);
    }
}

#if defined(__has_feature) && __has_feature(address_sanitizer)
thread_local int s_allocations = 0;  // of this thread: others may still read ahead

TEST(Canvas, AStandingPanelTakesNoMemory) {
    std::string panel = "<object name='Panel'><Rect margins='0'/><Image/><Grid cell='60,40' columns='20'/>";
    for (int i = 0; i < 150; ++i)
        panel += "<object><Rect/><Image/><Button/><object><Rect margins='2'/><Text text='Build'/></object></object>";
    Stage stage(panel + "</object>");
    DrawList list;
    const auto frame = [&] {
        stage.Frame();
        stage.canvas.Get<Canvas>()->Draw(list);
    };
    input::MouseHover({640, 360});
    for (int i = 0; i < 5; ++i) frame();
    static const int hooks = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++s_allocations; }, [](const volatile void*) {});
    ASSERT_GT(hooks, 0);
    s_allocations = 0;
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_EQ(s_allocations, 0);
    stage.Get<Rect>("Panel").SetWidth(900);
    frame();
    EXPECT_GT(s_allocations, 0) << "the layout of a change takes some, so they are counted";
}
#endif

}  // namespace
