/*
 * Puts effects, render textures and particle systems into small scenes and checks single pixels,
 * counts and callbacks. The fixture shows one sprite at 100 pixels a unit; a test dresses it with
 * Wear(), sets values by name and reads colours with At(). Frame() runs a whole round: clock,
 * world::Update(), drawing, world::CleanUp(). At() runs such a round before it reads, so looking
 * at a pixel also moves time on by a sixtieth of a second. The particle tests steer by that clock
 * to tell when a flight has begun, arrived and reported.
 */
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/particles.h"
#include "engine/render/render_texture.h"
#include "engine/render/snapshots.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"

using namespace engine;

namespace {

const Color White{}, Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1}, Black{0, 0, 0};

/// A white sprite fills the middle 100 x 100 of 200 x 100 pixels, before black.
class Effects : public testing::Test {
protected:
    Effects() {
        clock::Drive(0);
        if (!device::Open(200, 100)) throw std::runtime_error("no OpenGL on this machine");
        Object& eye = Object::Make("Eye");
        eye.SetPosition({0, 0, -10});
        camera = &eye.Add<Camera>();
        camera->Orthographic = true;
        // One unit fills the 100 rows, so the sheet covers x from 50 to 150 and the full height,
        // with black on both sides.
        camera->Size = 0.5f;
        sheet = &Object::Make("Sheet").Add<SpriteRenderer>();
        sheet->SetSprite(Sprite::Of(Texture::Make(Picture(100, 100, White))));
    }
    ~Effects() override {
        world::Reset();
        device::Close();
    }
    // Updates before drawing, so that the frame shows the new state, and cleans up last, when
    // objects given to Destroy() can go.
    static void Frame(double seconds = 1.0 / 60) {
        clock::BeginFrame(seconds);
        world::Update();
        device::Draw();
        world::CleanUp();
    }
    static Color At(float x, float y) {
        Frame();
        return device::Read().At(int(x), 99 - int(y));
    }
    // Replaces the material of the sheet. A reference from an earlier call should not be used
    // afterwards unless something else still holds that material.
    Material& Wear(const char* effect) {
        sheet->Look = Material::Make(effect);
        return *sheet->Look;
    }

    Camera* camera;
    SpriteRenderer* sheet;
};

TEST_F(Effects, EveryEffectCompilesAndDraws) {
    for (const char* name : {"Sprite", "Coat", "Cutout", "Progress", "Dissolve", "Rarity", "Sheet", "Portrait", "Shear",
                             "Fade", "Video", "Drag", "Blur", "Scroll"}) {
        // A new capture for each effect, so that a message is blamed on the one that caused it.
        log::Capture lines;
        Material& look = Wear(name);
        if (std::string(name) == "Fade") look.Set("_Blend", 1.f);
        look.Set("_Alpha", 0.f);
        EXPECT_NE(At(100, 50), Black) << name;
        // The text after << is evaluated on failure alone, so front() is not called while the log
        // is empty.
        EXPECT_TRUE(lines.lines().empty()) << name << ": " << lines.lines().front().text;
    }
}

TEST_F(Effects, ValuesAreSetByNameAndUnknownOnesIgnored) {
    Material& bar = Wear("Progress");
    bar.Set("_BackColor", Blue);
    bar.Set("_Percentage", 0.25f);
    bar.Set("_Nonsense", 5.f);
    // A quarter of the sheet ends at x = 50 + 25 = 75: 70 is still filled and 80 shows the back
    // colour.
    EXPECT_EQ(At(70, 50), White);
    EXPECT_EQ(At(80, 50), Blue);
    EXPECT_FLOAT_EQ(bar.Float("_Percentage"), 0.25f);
    // An unknown name is no error: setting it does nothing, and reading it gives 0.
    EXPECT_EQ(bar.Float("_Nonsense"), 0);
    EXPECT_FALSE(bar.Has("_Nonsense"));

    const auto copy = bar.Copy();
    copy->Set("_Percentage", 1.f);
    EXPECT_EQ(At(80, 50), Blue) << "a copy has its own values";
    sheet->Look = copy;
    EXPECT_EQ(At(80, 50), White);
}

TEST_F(Effects, APortraitShowsAFaceInItsRingAndHairAroundIt) {
    Wear("Portrait").Set("_Round", 1.f);
    const struct {
        float x, y;
        Color color;
        const char* what;
    } parts[] = {{100, 25, White, "face"},
                 {127, 25, Black, "rim"},
                 {135, 25, White, "hair behind the rim"},
                 {135, 4, Black, "shoulder"},
                 {127, 60, White, "hat"}};
    for (const auto& [x, y, color, what] : parts) EXPECT_EQ(At(x, y), color) << what;
}

TEST_F(Effects, TheCoatHasAGradientAndAnOrnament) {
    const Color yellow{1, 1, 0}, magenta{1, 0, 1};  // wool that takes ornament; all the way to the third colour
    auto mask = Sprite::Of(Texture::Make(Picture(100, 100, yellow)));
    // A copy gets the mask, so the sprite that the sheet was given first stays as it is.
    auto body = std::make_shared<Sprite>(*sheet->GetSprite());
    body->mask = mask;
    sheet->SetSprite(body);
    Material& coat = Wear("Coat");
    coat.Set("_Color0", Red);
    coat.Set("_Color1", Green);
    coat.Set("_Color2", Blue);
    EXPECT_EQ(At(100, 50), Red);
    // The layers lead to the three colours: black gives _Color0, white _Color1 and magenta
    // _Color2. _GradientIndex picks the layer.
    coat.Set("_GradientTexture", std::make_shared<TextureStack>(
                                     std::vector{Picture(4, 4, Black), Picture(4, 4, White), Picture(4, 4, magenta)}));
    EXPECT_EQ(At(100, 50), Red);
    coat.Set("_GradientIndex", 1);
    EXPECT_EQ(At(100, 50), Green);
    coat.Set("_GradientIndex", 2);
    EXPECT_EQ(At(100, 50), Blue);
    coat.Set("_GradientIndex", 0);
    coat.Set("_PatternTexture", std::make_shared<TextureStack>(std::vector{Picture(4, 4, Red)}));
    EXPECT_EQ(At(100, 50), Red) << "no strength, no ornament";
    coat.Set("_SimplePatternSwitch", 1.f);
    // With the switch on and some strength, the red ornament turns the coat to _Color1, although
    // gradient layer 0 alone would give _Color0.
    coat.Set("_Pattern_Strength", 3.f);
    EXPECT_EQ(At(100, 50), Green);
    body = std::make_shared<Sprite>(*body);
    // The mask has no green now. That channel lets the ornament through, so the coat falls back to
    // _Color0.
    body->mask = Sprite::Of(Texture::Make(Picture(100, 100, Red)));
    sheet->SetSprite(body);
    EXPECT_EQ(At(100, 50), Red) << "legs and neck stay plain";
}

TEST_F(Effects, LookTheSameHoweverLargeThePictureLiesOnItsPage) {
    Picture wool(400, 400, White), mask(400, 400, {1, 1, 0});
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 200; ++x) wool.Set(x, y, y % 16 < 8 ? Black : Green), mask.Set(x, y, Red);
    sprites::Add(
        "herd", {wool, mask},
        {{.name = "body", .page = 0, .w = 400, .h = 400}, {.name = "body.mask", .page = 1, .w = 400, .h = 400}});
    sheet->SetSprite("body");
    sheet->Size = {1, 1};
    Picture ornament(8, 8, Black);
    // Fills columns 0 to 3 of all 8 rows, which makes the left half of the ornament red.
    for (int i = 0; i < 32; ++i) ornament.Set(i % 4, i / 4, Red);
    const auto ornaments = std::make_shared<TextureStack>(std::vector{ornament});
    for (const char* name : {"Sprite", "Coat", "Dissolve", "Blur", "Sheet", "Scroll"}) {
        // Every effect gets the same list of values; names that it does not know are ignored.
        Material& look = Wear(name);
        look.Set("_Color0", Red);
        look.Set("_Color1", Blue);
        look.Set("_PatternTexture", ornaments);
        look.Set("_SimplePatternSwitch", 1.f);
        look.Set("_Pattern_Strength", 3.f);
        look.Set("_Coat_Size", 120.f);
        look.Set("_Dissolve", 0.5f);
        look.Set("_Columns", 2.f);
        look.Set("_Rows", 2.f);
        camera->Size = 0.125f;  // a quarter fills the screen
        // At 400 pixels a unit the picture is shown in its own size, and five frames let the store
        // lay it out that large.
        for (int i = 0; i < 5; ++i) Frame();
        camera->Size = 0.5f;
        // A single frame after zooming out: the picture is now shown at a quarter of its size but
        // still lies large on its page.
        Frame();
        const Picture large = device::Read();
        // 15 seconds in the smaller view, after which the store has had time to lay it out
        // smaller.
        for (int i = 0; i < 30; ++i) Frame(0.5);
        const Picture small = device::Read();
        long different = 0;
        // Counts single channels, of which there are 200 * 100 * 4 = 80000, and passes over
        // differences up to 40, as smoothing from another size shifts edges a little.
        for (std::size_t i = 0; i < large.pixels.size(); ++i)
            different += std::abs(large.pixels[i] - small.pixels[i]) > 40;
        EXPECT_LT(different, 200) << name << ", of " << large.pixels.size();
    }
    sprites::Remove("herd");
}

TEST_F(Effects, StacksAreMadeOfNumberedSprites) {
    sprites::Add("coats",
                 {Picture(8, 4, Black), Picture(8, 1500, White), Picture(9, 4, White)},  // one has a page of its own
                 {{.name = "gradient#0", .page = 0, .w = 8, .h = 4},
                  {.name = "gradient#1", .page = 1, .w = 8, .h = 4},
                  {.name = "uneven#0", .page = 0, .w = 8, .h = 4},
                  {.name = "uneven#1", .page = 2, .w = 9, .h = 4}});
    // Gathers gradient#0 and gradient#1 in the order of their numbers. The second is cut from a
    // page 1500 pixels high, so each layer must take its own rectangle and not the whole page.
    const auto stack = TextureStack::Named("gradient");
    EXPECT_EQ(stack->Count(), 2);
    auto body = std::make_shared<Sprite>(*sheet->GetSprite());
    body->mask = Sprite::Of(Texture::Make(Picture(100, 100, Red)));
    sheet->SetSprite(body);
    Material& coat = Wear("Coat");
    coat.Set("_Color0", Red);
    coat.Set("_Color1", Blue);
    coat.Set("_GradientTexture", stack);
    EXPECT_EQ(At(100, 50), Red);
    coat.Set("_GradientIndex", 1);
    EXPECT_EQ(At(100, 50), Blue);
    // The layers of a stack must be equally large, and 8 x 4 does not go with 9 x 4. An unknown
    // name gives an empty stack, not a null pointer.
    EXPECT_THROW(TextureStack::Named("uneven"), std::invalid_argument);
    EXPECT_EQ(TextureStack::Named("unknown")->Count(), 0);
    sprites::Remove("coats");
}

TEST_F(Effects, TheOverlayIsDarkButForItsHoles) {
    sheet->Size = {2, 1};
    Material& dark = Wear("Cutout");
    dark.Set("_BGColor", Blue);
    EXPECT_EQ(At(100, 50), Blue);
    dark.Set("_PosSize", Vec4(0.25f, 0.25f, 0, 0));  // x in widths, y in heights / aspect: pixel 50, 50
    // Lengths are in widths of the screen, so this is 0.1 * 200 = 20 pixels: 65 is 15 from the
    // centre and clear, 75 is 25 away and dark.
    dark.Set("_Radius", 0.1f);
    // A box of 40 x 20 pixels round 150, 50. The point 165, 57 is inside, 150, 63 is above it and
    // 175, 50 is to its right.
    dark.Set("_PosSize1", Vec4(0.75f, 0.25f, 0.2f, 0.1f));
    dark.Set("_RectMode1", 1);
    const std::pair<Vec2, Color> pixels[] = {{{50, 50}, Black}, {{65, 50}, Black},  {{75, 50}, Blue},
                                             {{100, 50}, Blue}, {{150, 50}, Black}, {{165, 57}, Black},
                                             {{150, 63}, Blue}, {{175, 50}, Blue}};
    for (auto [pixel, color] : pixels) EXPECT_EQ(At(pixel.x, pixel.y), color) << pixel.x << "," << pixel.y;
}

TEST_F(Effects, WhatIsShornOffShowsWhatLiesBelow) {
    // Ten cells on 100 pixels: cell 0, 9 covers x from 50 to 60 and y from 90 to 100. Rows count
    // upwards here, whereas the first row of a Picture is its highest.
    auto mask = MaskTexture::Make(10, 10);
    Wear("Shear").Set("_Blend", mask);
    EXPECT_EQ(At(55, 95), White);
    mask->Set(0, 9, Green);
    mask->Set(1, 9, Red);
    EXPECT_EQ(mask->Get(0, 9), Green);
    EXPECT_EQ(mask->Get(9, 9), (Color{0, 0, 0, 0}));
    EXPECT_THROW(mask->Set(10, 0, Green), std::out_of_range);
    EXPECT_EQ(At(55, 95), White) << "shown only when applied";
    mask->Apply();
    EXPECT_EQ(At(54, 95), Black) << "row 9 is the highest";
    EXPECT_EQ(At(54, 5), White);
    EXPECT_EQ(mask->Get(1, 9), Red);
    // Moves the lookup up by nine rows, so y = 5, which read row 0, now reads the painted row 9.
    sheet->Look->SetOffset("_Blend", {0, 0.9f});
    EXPECT_EQ(At(54, 5), Black);

    // Turns the effect round: the sheet is seen where the mask is painted and hidden elsewhere.
    sheet->Look->Set("_Shorn", 1);
    EXPECT_EQ(At(54, 5), White) << "what lies below the wool is seen where that is gone,";
    EXPECT_EQ(At(105, 5), Black) << "and nowhere else";
    sheet->Look->Set("_Shorn", 0);

    mask->Clear(Green);
    mask->Apply();
    camera->Target = RenderTexture::Get(16, 8);
    // No Frame() lies between Apply() and this call, so the new mask has to reach the device by
    // itself.
    camera->RenderNow();
    EXPECT_EQ(camera->Target->Read().At(8, 4).a, 0) << "a picture taken at once shows what was just painted";
}

TEST_F(Effects, ACameraDrawsIntoATextureThatOthersShow) {
    Object& studio = Object::Make("Studio");
    studio.SetPosition({100, 0, -10});
    auto& lens = studio.Add<Camera>();
    lens.Orthographic = true;
    lens.Size = 0.5f;
    lens.Target = RenderTexture::Get(64, 64);
    auto& model = Object::Make("Model").Add<SpriteRenderer>();
    model.SetSprite(Sprite::Of(Texture::Make(Picture(100, 50, Red))));
    // The model is half a unit high, so it fills the upper half of what the lens sees. A target
    // shown upside down would swap the two colours below.
    model.object().SetPosition({100, 0.25f, 0});
    sheet->SetSprite(Sprite::Of(lens.Target));
    sheet->Size = {1, 1};
    EXPECT_EQ(At(100, 75), Red) << "upper half, the right way up";
    EXPECT_EQ(At(100, 25), Black) << "nothing there: the texture is clear";

    studio.SetActive(false);
    model.Tint = Blue;
    EXPECT_EQ(At(100, 75), Red) << "a hidden camera rests";
    // White, so that the blue tint comes out as pure blue once the lens draws again.
    model.SetSprite(Sprite::Of(Texture::Make(Picture(100, 50, White))));
    snapshots::Queue("a", [&] { ADD_FAILURE() << "replaced"; });
    snapshots::Queue("b", [&] { lens.RenderNow(); });
    // The same key again: this replaces the waiting job, whose failure must not be run. The
    // picture made by "b" is then seen in the second frame from here.
    snapshots::Queue("a", [] {});
    EXPECT_EQ(At(100, 75), Red);
    EXPECT_FALSE(snapshots::IsWaiting("a"));
    EXPECT_EQ(At(100, 75), Blue);
}

TEST_F(Effects, ParticlesFlyToTheirTargetAndSaySoOnceEach) {
    // The callbacks write to this string, and the fixture resets the world after it is gone. A
    // flight must therefore have reported before the test ends.
    std::string said;
    auto make = [&] {
        auto& sparks = Object::Make("Sparks").Add<ParticleSystem>();
        sparks.SetSprite(sheet->GetSprite());
        sparks.Lifetime = Vec2(5);
        // Four at once and 16 single ones 0.02 seconds apart, 20 in all. The last is born after 15
        // * 0.02 = 0.3 seconds, before the first check at 0.45.
        sparks.Bursts = {{0, 4}, {0, 1, 16, 0.02f}};
        sparks.Play();
        sparks.FlyTo([] { return Vec3(3, 0, 0); }, 0.5f, 0.5f, [&] { said += 'f'; }, [&] { said += 'l'; });
        return Ref(&sparks);
    };
    auto sparks = make();
    // No frame has passed yet, so Play() itself has to release the first burst.
    EXPECT_GE(sparks->Count(), 4);
    while (clock::Now() < 0.45) Frame();
    EXPECT_EQ(sparks->Count(), 20);
    EXPECT_EQ(said, "");
    while (clock::Now() < 0.9) Frame();
    EXPECT_EQ(said, "f");
    while (clock::Now() < 1.2) Frame();
    EXPECT_EQ(said, "fl");
    EXPECT_EQ(sparks->Count(), 0);

    sparks = make();
    Frame();
    sparks->object().SetActive(false);
    // A flight cut short reports both its first and its last arrival at once, so whoever counts on
    // them does not wait for ever.
    EXPECT_EQ(said, "flfl") << "the counter counts even when the panel closes";
    sparks->object().SetActive(true);
    EXPECT_GE(sparks->Count(), 4) << "off and on starts again";

    sparks = make();
    sparks->object().Destroy();
    Frame();
    EXPECT_EQ(said, "flflfl");

    sparks = make();
    Ref<Object> icon = &Object::Make("Icon");
    // A second flight on the same particles: the first one still has to give its "fl" before this
    // one reports "FL".
    sparks->FlyTo([icon] { return icon->WorldPosition(); }, 0, 1, [&] { said += 'F'; }, [&] { said += 'L'; });
    icon->Destroy();
    Frame();
    EXPECT_EQ(said, "flflflflFL") << "the icon is gone; what was collected counts";
    sparks->object().SetActive(false);
    // The system is inactive, so both callbacks are due within the call, without any frame.
    sparks->FlyTo([] { return Vec3(0); }, 0, 1, [&] { said += 'f'; }, [&] { said += 'l'; });
    EXPECT_EQ(said, "flflflflFLfl") << "nobody sees it fly";

    said.clear();
    sparks->object().SetActive(true);
    sparks->Loops = true;
    sparks->Rate = 50;
    sparks->Play();
    sparks->FlyTo([] { return Vec3(0); }, 0.1f, 0.2f, [&] { said += 'f'; }, [&] { said += 'l'; });
    for (int i = 0; i < 30; ++i) Frame();
    EXPECT_EQ(said, "fl") << "even an endless stream comes to its end";
}

TEST_F(Effects, NobodyIsLeftBehindHoweverLongAPictureTakes) {
    for (const double picture : {1 / 60.0, 1 / 30.0, 0.1}) {
        auto& sparks = Object::Make("Sparks").Add<ParticleSystem>();
        sparks.Lifetime = Vec2(5);
        sparks.Bursts = {{0, 12}, {0, 1, 16, 0.02f}};
        sparks.Play();
        // The last of 12 + 16 = 28 particles is born at 0.3 seconds, just before 0.32. With frames
        // of 0.1 seconds several births fall into one frame, and none may be lost. Flights without
        // callbacks are allowed.
        sparks.FlyTo([] { return Vec3(3, 0, 0); }, 0.32f, 0.6f, nullptr, nullptr);
        int most = 0;
        for (double time = 0; time < 1; time += picture) {
            Frame(picture);
            most = std::max(most, sparks.Count());
        }
        EXPECT_EQ(most, 28) << picture;
    }
}

TEST_F(Effects, TheFirstArrivalMaySendTheNextOnes) {
    auto& sparks = Object::Make("Sparks").Add<ParticleSystem>();
    sparks.Lifetime = Vec2(5);
    std::string said;
    const auto target = [] { return Vec3(3, 0, 0); };
    sparks.Emit(1);
    sparks.FlyTo(
        target, 0, 0.2f,
        [&] {
            said += 'f';
            // Starts a new flight on the same system from within its own callback. The "l" of the
            // old flight must not be lost with it, and the "F" and "L" must wait for the new
            // particles.
            sparks.FlyTo(target, 0.1f, 0.2f, [&] { said += 'F'; }, [&] { said += 'L'; });
            sparks.Rate = 50;
            sparks.Play();
        },
        [&] { said += 'l'; });
    while (said.empty()) Frame();
    EXPECT_EQ(said, "fl");
    for (int i = 0; i < 30; ++i) Frame();
    EXPECT_EQ(said, "flFL");
}

TEST_F(Effects, WhatIsCollectedFliesFasterAndFaster) {
    auto& sparks = Object::Make("Sparks").Add<ParticleSystem>();
    sparks.Speed = Vec2(0);
    sparks.Lifetime = Vec2(5);
    sparks.Emit(1);
    sparks.FlyTo([] { return Vec3(10, 0, 0); }, 0, 1, nullptr, nullptr);
    std::vector<float> places;
    for (int i = 0; i < 11; ++i) {
        Frame(0.1);
        // The particle is gone once it arrives, so the places may be fewer than the frames; the
        // check below guards the index.
        if (sparks.Count()) places.push_back(sparks.Particles()[0].position.x);
    }
    ASSERT_GE(places.size(), 9u);
    // Half a second into a flight of one second the way is 10 * 0.5 * 0.5 = 2.5, where an even
    // speed would give 5.
    EXPECT_NEAR(places[5], 2.5f, 0.2f) << "a quarter of the way in half the time";
    EXPECT_GT(places.back(), 8) << "and all of it at the end";
}

TEST_F(Effects, ParticlesAreBornByRateAndEndWithTheirObject) {
    auto& smoke = Object::Make("Smoke").Add<ParticleSystem>();
    smoke.Rate = 10;
    smoke.Duration = 1;
    smoke.Lifetime = Vec2(0.45f);
    smoke.DestroysItself = true;
    Ref<Object> object = &smoke.object();
    Frame();
    EXPECT_TRUE(object) << "it has not begun yet";
    smoke.Play();
    double end = clock::Now() + 0.99;
    while (clock::Now() < end) Frame(0.05);
    // 10 births a second times a life of 0.45 seconds leave 4 or 5 alive, give or take one for the
    // frame they fall in.
    EXPECT_NEAR(smoke.Count(), 5, 1);
    // Ends one particle by hand. After Stop() no birth can make up for it, so the count must fall
    // in the next frame.
    smoke.Particles().front().remaining = 0;
    const int before = smoke.Count();
    smoke.Stop();
    Frame(0.01);
    EXPECT_LT(smoke.Count(), before);
    // Longer than any particle lives, so the system runs empty and takes its object with it.
    end = clock::Now() + 0.6;
    while (clock::Now() < end) Frame(0.05);
    EXPECT_FALSE(object);
}

TEST_F(Effects, ParticlesOnAPanelInTheWorldAreAsLargeAsItsElements) {
    sheet->Visible = false;
    Object& panel = Object::Make("Panel");
    panel.Add<Rect>();
    panel.Add<Canvas>().SetKind(Canvas::Kind::World);
    panel.SetPosition(Vec3(0));
    // One unit of the panel is a hundredth of the world's. The sprite counts as 100 panel units
    // and so covers x from 50 to 150; at 100 pixels a unit it would shrink to a single pixel.
    panel.SetScale(Vec3(0.01f));
    auto& sparks = Object::Make("Sparks", &panel).Add<ParticleSystem>();
    sparks.SetSprite(sheet->GetSprite());
    sparks.Speed = sparks.Fade = Vec2(0);
    sparks.Emit(1);
    EXPECT_EQ(At(60, 10), White);
    EXPECT_EQ(At(40, 50), Black);
}

TEST_F(Effects, APictureShowsWhatTheCameraOfItsLayoutSees) {
    sheet->Visible = false;
    Object& stages = ReadTemplate(R"(<object name="Stages">
        <object name="Eye" position="0,500,-10"> <Camera orthographic="true" target="32,16" background="#FF0000"/> </object>
        <object name="Panel" scale="0.01"> <Rect/> <Canvas kind="World"/>
            <object name="Live"> <Rect size="100,100"/> <RawImage camera="Eye"/> </object> </object> </object>)",
                                  "stages.xml");
    Object& stage = stages.Copy();
    EXPECT_EQ(At(100, 50), Red);
    Object& other = stages.Copy();
    // Changes the second copy alone. Each RawImage must have found the "Eye" of its own copy, or
    // both panels would show the same colour.
    other.Find("Eye")->Get<Camera>()->Background = Blue;
    // 50 pixels to the right: the first panel is alone at 60, the second lies on top at 140.
    other.Find("Panel")->SetPosition({0.5f, 0, 0});
    EXPECT_EQ(At(60, 50), Red) << "each one has a picture of its own";
    EXPECT_EQ(At(140, 50), Blue);
    // With its camera gone the image has nothing to show, not even the last picture drawn.
    stage.Find("Eye")->Destroy();
    EXPECT_EQ(At(60, 50), Black);
}

TEST_F(Effects, ParticlesLieAmongTheElementsOfTheirCanvas) {
    sheet->Visible = false;
    Object& panel = ReadTemplate(R"(<object name="Panel" scale="0.01"> <Rect/> <Canvas kind="World" order="5"/>
        <object name="Card"> <Rect size="200,100"/> <Image color="#FF0000"/>
            <object name="Window"> <Rect size="100,100" position="-50,0"/> <Mask/>
                <object name="Sparks"> <ParticleSystem speed="0,0" fade="0,0" lifetime="99,99"/> </object>
            </object>
        </object>
        <object name="Popup"> <Rect size="200,40"/> <Image color="#0000FF"/> </object> </object>)",
                                 "panel.xml")
                        .Copy();
    auto& sparks = *panel.Find("Sparks")->Get<ParticleSystem>();
    // Centred in the window at x = 50, the sprite reaches from -50 to 150, while the window ends
    // at 100. The popup covers y from 30 to 70.
    sparks.SetSprite(Sprite::Of(Texture::Make(Picture(200, 100, Green))));
    sparks.Emit(1);
    EXPECT_EQ(At(50, 10), Green) << "over the card it burns on";
    EXPECT_EQ(At(50, 50), Blue) << "a popup covers them";
    EXPECT_EQ(At(150, 10), Red) << "and the window cuts them";
    EXPECT_TRUE(sparks.WasSeen());
    // The canvas itself has order 5, so this 1 must count from there. It lifts the particles above
    // the popup and out of the mask, which is why 120 turns green.
    sparks.Order = 1;
    EXPECT_EQ(At(50, 50), Green) << "unless they fly over all of it";
    EXPECT_EQ(At(120, 10), Green);
    sparks.object().SetActive(false);
    EXPECT_EQ(At(50, 10), Red);

    panel.Get<Canvas>()->SetKind(Canvas::Kind::Overlay);
    // A child of the first system and no direct element of the window, yet it has to find the same
    // canvas above it.
    auto& glow = Object::Make("Glow", &sparks.object()).Add<ParticleSystem>();
    sparks.object().SetActive(true);
    EXPECT_TRUE(sparks.IsOnSheet() && glow.IsOnSheet()) << "also those that belong to others";
}

}  // namespace
