/*
 * Poses and dresses a small doll of three parts, draws it on a 200 by 100 screen and checks single
 * pixels or the places of its bones. The fixture opens the device, registers pictures and rig, and
 * sets up camera and figure. At() then draws a new frame and reads it back, so a change to the rig
 * shows in the next call. Faulty rig texts are tried last, without a screen.
 */
#include "engine/render/rig.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

// A body of 200 drawn units with a head of 100 on it; 100 units are one of the world, 10 pixels of the screen.
const char* Doll = R"(<rig unit="100">
  <bone name="body" at="0,-100"><bone name="head" at="0,-150"/></bone>
  <part name="Body" bone="body" category="Body" label="Wool"/>
  <part name="Head" bone="head" category="Head" label="Plain"/>
  <part name="Neck" bone="body" category="Neck" label="Wool" follow="Body" order="5"/>
  <library name="adult" sprites="doll/">
    <label category="Body" name="Wool" sprite="big"/>
    <label category="Body" name="Shorn" sprite="thin"/>
    <label category="Neck" name="Wool" sprite="thin"/>
    <label category="Neck" name="Shorn" sprite="thin"/>
    <label category="Head" name="Plain" sprite="small"/>
    <label category="Head" name="Hat" sprite="hat"/>
  </library>
  <library name="hero" sprites="doll/"><label category="Head" name="Plain" sprite="hat"/></library>
  <build name="young"><bone name="body" scale="0.5"/></build>
  <build name="slim"><bone name="body" stretch="0.5,1"/></build>
  <clip name="Nod" length="2">
    <move bone="head" keys="0:0,0 1:100,0 2:0,0"/>
    <show part="Head" keys="0:Hat 1.5:-"/>
    <call name="StartNewStep" at="1"/>
  </clip>
  <clip name="Salto" length="1"><turn bone="body" keys="0:0 1:360"/></clip>
  <clip name="Turn" length="1" loop="true"><turn bone="body" keys="0:90" ease="linear"/></clip>
</rig>)";

// A default Color is white, and so is the camera's background: white means bare wall where no
// white picture lies.
const Color White{}, Red{1, 0, 0}, Blue{0, 0, 1};

class Figure : public testing::Test {
protected:
    Figure() {
        clock::Drive(0);
        if (!device::Open(200, 100)) throw std::runtime_error("no OpenGL on this machine");
        std::vector<Picture> pages;
        std::vector<SpriteInfo> sprites;
        auto add = [&](const char* name, int width, int height, Color color) {
            // The page number is read before the picture is added below, so it is the index that
            // picture will get.
            sprites.push_back({.name = name, .page = int(pages.size()), .w = width, .h = height});
            pages.emplace_back(width, height, color);
        };
        add("doll/big", 200, 200, White);
        add("doll/big.mask", 200, 200, Red);
        // 40 units larger than the body, so the line stands out by 20 on each side.
        add("doll/big.line", 240, 240, Color{0, 1, 0});
        add("doll/thin", 50, 200, White);
        add("doll/small", 100, 100, Blue);
        add("doll/hat", 100, 100, Red);
        sprites::Add("doll", pages, sprites);
        rigs::Add("doll", Doll);

        Object& eye = Object::Make("Eye");
        eye.SetPosition({0, 0, -10});
        auto& camera = eye.Add<Camera>();
        camera.Orthographic = true;
        camera.Background = White;
        rig = &Object::Make("Doll").Add<Rig>();
        rig->SetModel("doll");
        rig->object().SetPosition({0, -3, 0});
        rig->Shadow = false;
    }
    ~Figure() override {
        // Objects go first, while the sprites and the device they draw with still exist.
        world::Reset();
        sprites::Remove("doll");
        device::Close();
    }

    /// The screen's colour at a place in drawn units from the figure's feet, y up.
    Color At(float x, float y) {
        clock::BeginFrame(1.0 / 60);
        device::Draw();
        const Picture picture = device::Read();
        // The feet stand at -3, 30 pixels below the middle of the screen and so 20 above its lower
        // edge; rows count from the top, hence the 99. At(-115, 100) reads column 100 - 11 = 89
        // and row 99 - 30 = 69.
        return picture.At(100 + int(x / 10), 99 - int(20 + y / 10));
    }

    Rig* rig;
};

TEST_F(Figure, StandsAsBuiltWithOneLineUnderAllItsParts) {
    rig->Coat = Material::Make("Coat");
    rig->Coat->Set("_Color0", Color{0, 0, 1});
    EXPECT_EQ(At(5, 100), Blue) << "the mask gives the wool its colour";
    EXPECT_EQ(At(5, 255), Blue);
    EXPECT_EQ(At(-115, 100), (Color{0, 1, 0})) << "the line looks out at the edge";
    rig->Outline = false;
    EXPECT_EQ(At(-115, 100), White);
}

TEST_F(Figure, IsCutOutWithARimOfPaper) {
    const Color bare = At(125, 100);
    const auto coat = Material::Make("Coat");
    coat->Set("_Rim", 1);
    rig->Coat = coat;
    EXPECT_EQ(bare, White);
    // Blue tells paper from wall: 0xEE is about 0.93 against 1 for white, well beyond the
    // tolerance, while red is 0xFF in both.
    EXPECT_NEAR(At(125, 100).b, Color::Hex(0xFFF9EE).b, 0.02f);
    EXPECT_EQ(At(115, 100), (Color{0, 1, 0}));
    EXPECT_EQ(At(145, 100), White);
}

TEST_F(Figure, IsDressedByLabels) {
    EXPECT_TRUE(rig->SetLabel("Head", "Hat"));
    EXPECT_EQ(At(5, 255), Red);
    EXPECT_FALSE(rig->SetLabel("Wing", "Hat"));
    EXPECT_TRUE(rig->SetLabel("Body", "Shorn"));
    EXPECT_EQ(rig->FindPart("Neck")->label, Name("Shorn")) << "the neck goes with the body";
    // Back to the plain label first, so that red can come from the hero's library alone.
    rig->SetLabel("Head", "Plain");
    rig->SetLibrary("hero");
    EXPECT_EQ(At(5, 255), Red) << "a hero's plain head";
    // The first library fills in by category: the hero has a Head of its own, so the adult's Hat
    // is not listed.
    EXPECT_EQ(rig->Labels("Head"), (std::vector<Name>{"Plain"}));
    EXPECT_EQ(rig->Labels("Body"), (std::vector<Name>{"Wool", "Shorn"})) << "what a library lacks comes from the first";
    rig->FindPart("Head")->Visible = false;
    EXPECT_EQ(At(5, 255), White);
}

TEST_F(Figure, ProportionsReachWhatHangsOnTheBone) {
    const auto head = [&] { return Vec2(rig->BonePlace("head")[3]) - Vec2(0, -3); };
    // The body's bone is 100 above the feet and the head's 150 above that: 250 drawn units are 2.5
    // of the world.
    EXPECT_EQ(head(), Vec2(0, 2.5f));
    rig->SetBuild("young");
    // Scale shortens the way to the head as well: 100 + 150 * 0.5 = 175. The head, now 50 high,
    // reaches from 150 to 200, so 195 hits it and 215 misses.
    EXPECT_EQ(head(), Vec2(0, 1.75f));
    EXPECT_EQ(At(5, 195), Blue);
    EXPECT_EQ(At(5, 215), White) << "the head is half as large";
    rig->SetBuild("slim");
    // The stretch halves widths alone, and the head hangs straight above the body, so its bone
    // stays put.
    EXPECT_EQ(head(), Vec2(0, 2.5f));
}

TEST_F(Figure, ClipsMoveAndDressItForAWhile) {
    rig->Apply("Nod", 1);
    // At 1 s the head has moved 100 to the right and covers 50 to 150, wearing the clip's hat.
    EXPECT_EQ(At(105, 255), Red);
    rig->ResetPose();
    rig->Apply("Nod", 1, 0.5f);
    // Half the weight gives half the way: 50 drawn units.
    EXPECT_NEAR(rig->BonePlace("head")[3].x, 0.5f, 1e-5);
    rig->Apply("Nod", 1.7f);
    // The key 1.5:- hides the head without touching the label that was set on the part.
    EXPECT_EQ(rig->FindPart("Head")->label, Name("Plain")) << "its own label waits";
    EXPECT_EQ(At(35, 255), White);
    rig->ResetPose();
    EXPECT_EQ(At(5, 255), Blue);
    rig->Apply("Turn", 7.5f);
    // A looping clip of 1 s takes 7.5 as 0.5, and its single key holds 90 degrees throughout. The
    // head's 1.5 above the body become 1.5 to its right.
    EXPECT_NEAR(rig->BonePlace("head")[3].x, 1.5f, 1e-5) << "clockwise";
    // A clip the rig lacks must not throw.
    rig->Apply("Unknown", 1);
    EXPECT_EQ(rig->Events("Nod").at(0).call, Name("StartNewStep"));
}

TEST_F(Figure, StaysUprightWhenASaltoEnds) {
    rig->Apply("Salto", 1);
    rig->Apply("Nod", 0, 0.5f);
    // Upright, the head is at -3 + 1 + 1.5 = -0.5. Mixing 360 and 0 degrees as plain numbers would
    // give 180 and hang it at -3.5.
    EXPECT_NEAR(rig->BonePlace("head")[3].y, -0.5f, 1e-4);
    rig->Apply("Salto", 0, 0.5f);
    EXPECT_NEAR(rig->BonePlace("head")[3].y, -0.5f, 1e-4);
}

TEST_F(Figure, ACopyIsDressedTheSameAndOnItsOwn) {
    rig->SetLabel("Head", "Hat");
    Object& copy = rig->object().Copy();
    rig->SetLabel("Head", "Plain");
    // The copy stands in the same place, so the original must be hidden for the pixel to show the
    // copy's hat.
    rig->object().SetActive(false);
    EXPECT_EQ(At(5, 255), Red);
    EXPECT_EQ(copy.Get<Rig>()->PartCount(), 3);
}

TEST_F(Figure, ACrowdNeitherDarkensItselfNorCostsMoreCalls) {
    rig->Shadow = true;
    const Color shadow = At(125, 60);
    EXPECT_LT(shadow.r, 0.95f) << "to the right of the body, on the wall";
    EXPECT_EQ(At(-170, 60), White) << "light comes from the left";
    device::Redraw();
    // Counted with one figure; the same count is expected below with six.
    const int calls = device::LastFrame().calls;
    for (int i = 0; i < 5; ++i) rig->object().Copy();
    EXPECT_EQ(At(125, 60), shadow) << "six shadows in one place are one";
    device::Redraw();
    EXPECT_EQ(device::LastFrame().calls, calls);
}

TEST(RigFile, TellsTheLineOfAMistake) {
    struct Case {
        const char* xml;
        const char* error;
    };
    // Each error is a piece that the message must contain, so the wording around it may change but
    // the line number may not. Keys must rise in time, which is why 0:3 after 1:5 is refused.
    const Case cases[] = {
        {"<rig>\n<bone name='a'/>\n<bone name='a'/></rig>", "line 3: a second bone is called a"},
        {"<rig>\n<part name='p' category='c' bone='b'/></rig>", "line 2: no bone is called b"},
        {"<rig><bone name='a' at='x'/></rig>", "line 1: at=\"x\" can't be read"},
        {"<rig><bone name='a'/>\n<clip name='c'><turn bone='a' keys='1:5 0:3'/></clip></rig>",
         "line 2: the key 0:3 can't be read"},
        {"<rig><clip name='c'><jump/></clip></rig>", "line 1: a clip knows"},
        {"<rig unit='0'/>", "line 1: unit must be above 0"},
        {"<rig>\n<part", "line 2"},
        {"", "line 1"},
    };
    for (const Case& test : cases) {
        try {
            rigs::Add("broken", test.xml);
            // Reached when the faulty text was accepted without an exception.
            ADD_FAILURE() << test.xml;
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find(test.error), std::string::npos) << error.what();
        }
    }
}

}  // namespace
