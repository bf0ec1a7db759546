#include "engine/app/headless.h"

#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "engine/app/loop.h"
#include "engine/app/script.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/render_texture.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

/// A wool counter: each press adds one; and a field for the farm's name.
void LayOutCounter() {
    Object& panel = ReadTemplate(R"(
        <object name="Panel"> <Rect/> <Canvas/>
            <object name="More"> <Rect position="0,100" size="200,60"/> <Image color="#17898B"/> <Button/> </object>
            <object name="Wool"> <Rect size="200,60"/> <Text text="<color=#C94B3B>0</color> balls"/> </object>
            <object name="Shade" active="false"> <Rect margins="0"/> <Image color="#35202C80"/> </object>
            <object name="FarmName"> <Rect position="0,-100" size="200,60"/> <Image/> <TextInput label="Written"/>
                <object name="Written"> <Rect size="200,60"/> <Text/> </object>
            </object>
        </object>)",
                                 "counter.xml")
                        .Copy();
    auto label = panel.Find("Wool")->Get<Text>();
    panel.Find("More")->Get<Button>()->OnClick.Add(
        [label, count = 0]() mutable { label->SetText(std::to_string(++count) + " balls"); });
}

std::string Failure(const std::function<void()>& steps) {
    try {
        steps();
    } catch (const StepFailed& failed) {
        return failed.what();
    }
    return "no failure";
}

}  // namespace

TEST(Headless, PressesExpectsAndTypes) {
    Headless game;
    LayOutCounter();
    game.Frame();
    game.Expect("Wool", "0 balls");
    game.Press("More");
    game.Tap(640, 460);
    game.Expect("Wool", "2 balls");
    game.Press("FarmName");
    game.Type("Red Barn");
    game.Expect("FarmName", "Red Barn");
}

TEST(Headless, PressesWhatStandsInTheWorld) {
    Headless game;
    ReadTemplate(R"(
        <object name="World">
            <object name="Farm" position="0,0,-10"> <Camera/> </object>
            <object name="Map" position="50,0,-10"> <Camera orthographic="true" depth="1"/> </object>
            <object name="Town" position="53,2,0"> <BoxCollider center="0,1,0"/> <WorldText text="Mill Hill"/> </object>
            <object name="Barn"> <BoxCollider/> </object>
            <object name="Moon" position="0,90,0"> <BoxCollider/> </object>
            <object name="Sheet"> <Rect/> <Canvas/>
                <object name="Shade" active="false"> <Rect margins="0"/> <Image/> </object> </object>
        </object>)",
                 "world.xml")
        .Copy();
    game.Frame();
    game.Expect("Town", "Mill Hill");
    game.Press("Town");
    EXPECT_NEAR(glm::distance(input::GetPointer().position, Vec2(640 + 3 * 72, 360 + 3 * 72)), 0, 0.01);
    game.Press("Barn");
    EXPECT_NEAR(glm::distance(input::GetPointer().position, Vec2(640, 360)), 0, 0.01);
    EXPECT_THAT(Failure([&] { game.Press("Moon"); }), testing::HasSubstr("Moon lies outside of the screen"));
    world::FindByName("Shade")->SetActive(true);
    EXPECT_THAT(Failure([&] { game.Press("Barn"); }), testing::HasSubstr("Barn lies below Shade"));
}

TEST(Headless, PortraitsTakenBeforeTheFirstPictureAreNotEmpty) {
    Headless game({200, 200});
    auto& camera = Object::Make("Studio").Add<Camera>();
    camera.Background = Color::Hex(0x17898B);
    camera.Target = RenderTexture::Get(8, 8);
    camera.RenderNow();
    EXPECT_EQ(camera.Target->Read().At(4, 4), camera.Background);
}

TEST(Headless, FingersAndPicturesMeetAPanelThatWasJustOpened) {
    Headless game({200, 200});
    Object& panel = ReadTemplate(R"(
        <object name="Panel" active="false"> <Rect/> <Canvas/>
            <object name="List"> <Rect size="720,720"/> <Column stretch="true"/>
                <object name="First"> <Rect size="9,360"/> <Image color="#17898B"/> <Button/> </object>
                <object name="Second"> <Rect size="9,360"/> <Image color="#C94B3B"/> <Button/> </object>
            </object>
        </object>)",
                                 "list.xml")
                        .Copy();
    std::string pressed;
    for (const char* name : {"First", "Second"})
        panel.Find(name)->Get<Button>()->OnClick.Add([&pressed, name] { pressed += name; });
    panel.SetActive(true);
    const std::string file = (app::HomeFolder() / "panel.png").string();
    game.Picture(file);
    std::ifstream bytes(file, std::ios::binary);
    const auto picture = Picture::FromPng(std::string(std::istreambuf_iterator<char>(bytes), {}));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->At(100, 70), Color::Hex(0x17898B));
    EXPECT_EQ(picture->At(100, 130), Color::Hex(0xC94B3B));

    for (const auto& tap : {std::function([&] { game.Press("First"); }), std::function([&] { game.Tap(100, 130); })}) {
        panel.SetActive(false);
        for (const char* name : {"First", "Second"}) panel.Find(name)->Get<Rect>()->SetPosition({0, 0});
        panel.SetActive(true);
        tap();
    }
    EXPECT_EQ(pressed, "FirstFirst");
}

/// What reads the fingers itself, such as the farm below the panels, meets them here too.
TEST(Headless, APressIsTheTapOfAFinger) {
    Headless game;
    LayOutCounter();
    struct Watch : Component {
        std::string seen;
        void Frame() override {
            const auto& pointer = input::GetPointer();
            if (pointer.isDown) seen += "down ";
            if (pointer.isUp) seen += pointer.beganOverUi && pointer.position == Vec2(640, 460) ? "up" : "elsewhere";
        }
    };
    auto& watch = Object::Make("Watch").Add<Watch>();
    game.Frame();
    game.Press("More");
    EXPECT_EQ(watch.seen, "down up");
}

TEST(Headless, KnowsWhatIsInViewWithoutDrawingIt) {
    Headless game;
    Object& eye = Object::Make("Eye");
    eye.SetPosition({0, 0, -10});
    eye.Add<Camera>();
    auto& sign = Object::Make("Sign").Add<SpriteRenderer>();
    sign.SetSprite(Sprite::Of(Texture::Make(Picture(20, 20, Color{1, 0, 0}))));
    game.Frame();
    EXPECT_TRUE(sign.WasSeen());
    sign.object().SetPosition({100, 0, 0});
    game.Run(0.1);
    EXPECT_FALSE(sign.WasSeen());
    sign.object().SetPosition({0, 0, 0});
    game.Run(0.1);
    EXPECT_TRUE(sign.WasSeen());
}

TEST(Headless, AStepThatFailsSaysWhyAndWhere) {
    Headless game;
    LayOutCounter();
    game.Frame();
    EXPECT_THAT(Failure([&] { game.Expect("Wool", "7 balls"); }),
                testing::AllOf(testing::HasSubstr("not \"7 balls\""), testing::HasSubstr("headless_test.cpp:")));
    EXPECT_THAT(Failure([&] { game.Press("Shade"); }), testing::HasSubstr("Shade is hidden"));
    EXPECT_THAT(Failure([&] { game.Press("Sheep"); }), testing::HasSubstr("there is no Sheep"));
    EXPECT_THAT(Failure([&] { game.Type("x"); }), testing::HasSubstr("no text field"));
    EXPECT_THAT(Failure([&] { game.RunUntil([] { return false; }, 1); }), testing::HasSubstr("waited in vain"));
    game.Find("More").Get<Button>()->SetInteractable(false);
    EXPECT_THAT(Failure([&] { game.Press("More"); }), testing::HasSubstr("switched off"));
    game.Find("Panel").Find("Shade")->SetActive(true);
    game.Frame();
    EXPECT_THAT(Failure([&] { game.Press("More"); }), testing::HasSubstr("Shade"));
    EXPECT_THAT(Failure([&] { game.Press("Shade"); }), testing::HasSubstr("does nothing"));
    game.Find("Shade").SetActive(false);
    game.Find("More").Get<Button>()->SetInteractable(true);
    game.Find("More").Get<Rect>()->SetPosition({0, 400});
    EXPECT_THAT(Failure([&] { game.Press("More"); }), testing::HasSubstr("More lies outside of the screen"));
}

TEST(Headless, ScriptsPlayTheSameSteps) {
    Headless game;
    LayOutCounter();
    game.Frame();
    const std::string picture = (app::HomeFolder() / "farm.png").string();
    Script::Parse(
        "press More\nexpect Wool \"1 balls\"\ndrag 200 300 900 300 0.5\npinch 1.5\ntap 640 460\n"
        "expect Wool \"2 balls\"\npause\nresume\npress FarmName\ntype \"Red Barn\"\nkey return\npicture " +
        picture)
        .Play(game);
    std::ifstream file(picture, std::ios::binary);
    auto read = Picture::FromPng(std::string(std::istreambuf_iterator<char>(file), {}));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 1280);
    EXPECT_EQ(read->At(560, 250), Color::Hex(0x17898B)) << "the button's own colour";
    game.Expect("FarmName", "Red Barn");
    EXPECT_FALSE(input::WantsText()) << "Return ends the writing";
}

TEST(Headless, FingersTravelAsTold) {
    Headless game;
    struct Watch : Component {
        float pinch = 0, farthest = 0;
        void Frame() override {
            pinch += input::Pinch();
            farthest = std::max(farthest, input::GetPointer().position.x);
        }
    };
    auto& watch = Object::Make("Watch").Add<Watch>();
    game.Frame();
    game.Drag({200, 300}, {900, 300}, 0.5);
    EXPECT_EQ(watch.farthest, 900);
    EXPECT_NEAR(clock::Now(), 0.55, 0.05);
    game.Pinch(1.5);
    EXPECT_GT(watch.pinch, 100);
    watch.pinch = 0;
    game.Pinch(0.5);
    EXPECT_LT(watch.pinch, -100);
}

TEST(Headless, TheFirstReturnIsToldRightAfterTheStart) {
    Headless game;
    struct Watch : Component {
        std::string calls;
        void Paused() override { calls += "p"; }
        void Resumed() override { calls += "r"; }
    };
    Object::Make("Splash").Add<Watch>();
    game.Frame();
    auto& watch = Object::Make("Watch").Add<Watch>();
    game.Frame();
    EXPECT_EQ(watch.calls, "r");
    game.Pause();
    game.Pause();
    const double before = clock::SinceStart();
    const double played = clock::Now();
    game.Resume(3600);
    EXPECT_EQ(watch.calls, "rpr");
    EXPECT_NEAR(clock::SinceStart() - before, 3600, 1);
    EXPECT_NEAR(clock::Now() - played, 0, 0.1) << "the game did not play on meanwhile";
}

TEST(Device, TheReturnSeesThePresentTime) {
    struct Watch : Component {
        double at = 0;
        void Resumed() override { at = clock::SinceStart(); }
    };
    clock::Reset();
    auto& watch = Object::Make("Watch").Add<Watch>();
    app::RunFrame();
    app::Leave();
    const double left = clock::SinceStart();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    app::Return();
    EXPECT_GE(watch.at, left + 0.02);
}

TEST(Headless, AFingerThatWasDownWhenThePlayerLeftDoesNothing) {
    Headless game;
    LayOutCounter();
    input::TouchDown(0, {640, 460});
    game.Frame();
    game.Pause();
    game.Resume(5);
    EXPECT_TRUE(input::GetPointer().isUp && input::GetPointer().wasCancelled);
    game.Frame();
    EXPECT_TRUE(input::Touches().empty());
    game.Expect("Wool", "0 balls");
}

TEST(Headless, ASecondPlayInTheSameHomeGoesOnLater) {
    const auto home = app::HomeFolder() / "kept";
    std::int64_t end = 0;
    {
        Headless game({1280, 720}, home);
        game.MoveClock(86400);
        end = clock::UtcTicks();
    }
    Headless game({1280, 720}, home);
    EXPECT_EQ(clock::UtcTicks(), end);
}

TEST(Headless, WhatAPressAsksForIsAnsweredInALaterFrame) {
    Headless game;
    LayOutCounter();
    game.Frame();
    bool isAnswered = false;
    game.Find("More").Get<Button>()->OnClick.Add([&] { world::Post([&] { isAnswered = true; }); });
    game.Tap(640, 460);
    game.Expect("Wool", "1 balls");
    EXPECT_FALSE(isAnswered);
    game.Frame();
    EXPECT_TRUE(isAnswered);
}
