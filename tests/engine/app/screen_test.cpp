/*
 * Draws small templates with a real OpenGL device and compares the pixels with what a finger would
 * meet at the same place. The fixture opens the device, Put copies a template into the world, and
 * At plays a frame and reads one pixel of it. Later tests change the screen size, let an element
 * throw and take the graphics context away, and look at the picture again.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/app/headless.h"
#include "engine/app/loop.h"
#include "engine/render/device.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

/// What the player sees, and what his finger meets.
class Screen : public testing::Test {
protected:
    Screen() {
        if (!device::Open(1280, 720)) throw std::runtime_error("no OpenGL on this machine");
    }
    ~Screen() override { device::Close(); }

    static Object& Put(const std::string& elements) { return ReadTemplate(elements, "test").Copy(); }
    // Each call moves the game on by a frame. The picture counts its rows the other way round: y
    // 50 is row 669. The 719 fits only the height of 720 that the fixture opens.
    Color At(Vec2 pixel) {
        game.Frame();
        return device::Read().At(int(pixel.x), 719 - int(pixel.y));
    }

    // Made before the constructor's body and destroyed after the destructor's, so the device opens
    // and closes while the game exists.
    Headless game;
};

TEST_F(Screen, AMaskCutsTheCanvasesBelowIt) {
    Object& sheet = Put(R"(
        <object name='Sheet'><Rect/><Canvas/>
          <object name='Window'><Rect size='200,200'/><Mask/>
            <object name='Inner'><Rect size='400,400'/><Canvas/>
              <object name='Paper'><Rect margins='0'/><Image color='#FF0000'/></object></object></object></object>)");
    // The window reaches from x 540 to 740, the paper in it from 440 to 840. So 760 lies on the
    // paper but outside the mask, and must be neither drawn nor touched.
    EXPECT_EQ(At({640, 360}).r, 1);
    EXPECT_EQ(At({760, 360}).r, 0);
    EXPECT_EQ(ui::TopmostAt({640, 360}), sheet.Find("Paper"));
    EXPECT_EQ(ui::TopmostAt({760, 360}), nullptr);
}

TEST_F(Screen, AFingerMeetsThePanelThatIsSeen) {
    constexpr auto Panel =
        R"(<object><Rect/><Canvas/><object name='Paper'><Rect margins='0'/><Image/></object></object>)";
    Object &red = Put(Panel), &blue = Put(Panel);
    red.Find("Paper")->Get<Image>()->SetColor(Color::Hex(0xFF0000));
    blue.Find("Paper")->Get<Image>()->SetColor(Color::Hex(0x0000FF));
    for (Object* again : {&red, &blue}) {
        again->SetActive(false);
        again->SetActive(true);
        // Which panel ends on top is left open; what counts is that the finger meets the one whose
        // colour is seen.
        const bool isRed = At({640, 360}).r == 1;
        EXPECT_EQ(ui::TopmostAt({640, 360}), (isRed ? red : blue).Find("Paper"));
    }
}

TEST_F(Screen, WhatIsSwitchedOffStillFades) {
    Object& button =
        *Put(R"(<object><Rect/><Canvas/><object name='Buy'><Rect/><Image/><Button/></object></object>)").Find("Buy");
    button.Get<Button>()->SetInteractable(false);
    const float pale = At({640, 360}).r;
    EXPECT_GT(pale, 0);
    EXPECT_LT(pale, 1);
    // The paleness of a switched-off button must not replace the image's own alpha: 0 still leaves
    // nothing.
    button.Get<Image>()->SetAlpha(0);
    EXPECT_EQ(At({640, 360}).r, 0);
}

TEST_F(Screen, ChangesItsSizeAtAnyMoment) {
    Put(R"(<object><Rect/><Canvas/><object><Rect margins='0'/><Image color='#FF0000'/></object></object>)");
    for (const Vec2 size : {Vec2(700, 1600), Vec2(1600, 700), Vec2(1, 1), Vec2(1280, 720)}) {
        app::SetScreen(size, {Vec2(0), size});
        device::Redraw();  // the system asks for a picture before there is one of this size
        game.Frame();
        const Picture drawn = device::Read();
        ASSERT_EQ(Vec2(drawn.width, drawn.height), size);
        // Red is 1 in each of two opposite corners, so the sum is 2 only if the panel reaches
        // both. At 1 x 1 they are the same pixel.
        EXPECT_EQ(drawn.At(0, 0).r + drawn.At(drawn.width - 1, drawn.height - 1).r, 2) << size.x << " x " << size.y;
        device::Redraw();
        EXPECT_EQ(device::Read().pixels, drawn.pixels);
    }
}

/// A picture that nobody can measure or draw.
class Torn : public Image {
    // One fails while sizes are worked out, the other while drawing, so both passes have to get
    // over it.
    Vec2 PreferredSize(float) const override { throw std::runtime_error("torn"); }
    void Draw(DrawList&, const Box&, int) override { throw std::runtime_error("torn"); }
};
const KnownType<Torn> s_torn("TestTorn");

TEST_F(Screen, OneBrokenElementLeavesTheOthers) {
    Object& sheet = Put(R"(
        <object><Rect/><Canvas/>
          <object name='Torn'><Rect/><TestTorn/><FitContent/></object>
          <object name='Row'><Rect anchor='0,0' pivot='0,0' size='10,100'/><Row fit='true'/>
            <object name='Paper'><Rect size='200,100'/><Image/></object></object></object>)");
    // Not laid out, the 200 wide paper would lie around the middle of the 10 wide row, from -95 to
    // 105, and miss 150. The row moves it to 0 to 200, and the later width of 300 covers 250.
    EXPECT_EQ(At({150, 50}).r, 1) << "laid out and drawn after it";
    sheet.Find("Paper")->Get<Rect>()->SetWidth(300);
    EXPECT_EQ(At({250, 50}).r, 1);
}

TEST_F(Screen, ComesBackWhenTheSystemHasTakenAllPictures) {
    game.Open("gallery");
    for (const char* page : {"HerdTab", "WoolTab"}) {  // cameras and coats; a mask
        game.Press(page);
        // No time passes in this frame or the one after the loss, or moving things would differ
        // between the pictures.
        game.Frame(0);
        const Picture before = device::Read();
        SDL_Window* window = SDL_GL_GetCurrentWindow();
        SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
        // The new context is current at once but has none of the old one's textures, so
        // RestoreScreen must come before the next frame.
        ASSERT_TRUE(SDL_GL_CreateContext(window));
        app::RestoreScreen();
        game.Frame(0);
        const Picture after = device::Read();
        int different = 0;
        for (std::size_t i = 0; i < before.pixels.size(); ++i)
            different += std::abs(before.pixels[i] - after.pixels[i]) > 8;
        EXPECT_LT(different, 500) << page << ", of " << before.pixels.size();
    }
}

}  // namespace
