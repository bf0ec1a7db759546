/*
 * Draws small scenes on a hidden screen of 200 x 100, reads the pixels back and compares them with
 * colours worked out from the camera. The fixture opens the device, makes one camera and
 * afterwards empties the world before it closes the device. A test puts sprites, texts or
 * components into the world, then calls Draw(), which moves the hand-driven clock on and returns a
 * picture. Tests of the texture store also watch its page count, because pictures are read, laid
 * on shared pages, moved and dropped as frames and seconds pass.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <sstream>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/render/device.h"
#include "engine/render/draw_list.h"
#include "engine/render/gl.h"
#include "engine/render/render_texture.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/texture_store.h"
#include "engine/scene/object.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

// Channels of 0 or 1 come back exactly from pictures with eight bits a channel, so colours can be
// compared with EXPECT_EQ.
const Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

/// A small screen that nobody sees, and a camera of which 10 pixels are one unit.
class Render : public testing::Test {
protected:
    Render() {
        // From here on time moves by what BeginFrame() is given, so the ageing of pictures does
        // not depend on the speed of the machine.
        clock::Drive(0);
        if (!device::Open(200, 100)) throw std::runtime_error("no OpenGL on this machine");
        if (!fonts::Find("")) {
            std::ifstream file("/usr/share/fonts/opentype/cantarell/Cantarell-ExtraBold.otf", std::ios::binary);
            std::stringstream bytes;
            bytes << file.rdbuf();
            fonts::Add("Cantarell", bytes.str());
        }
        Object& eye = Object::Make("Eye");
        eye.SetPosition({0, 0, -10});
        camera = &eye.Add<Camera>();
        camera->Orthographic = true;
        // Size is half the height in view: 10 units on 100 pixels make 10 pixels a unit, with the
        // world's origin at pixel 100, 50.
        camera->Size = 5;
    }
    ~Render() override {
        // The objects hold sprites and textures, so they go while the device is still open.
        // `camera` must not be used after this.
        world::Reset();
        device::Close();
    }

    /// A square sprite of one colour, `units` of the world wide.
    static SpriteRef Square(Color color, float units = 2) {
        // A copy, so that the new scale stays with this square and does not change the sprite that
        // Sprite::Of() returned.
        auto sprite = std::make_shared<Sprite>(*Sprite::Of(Texture::Make(Picture(20, 20, color))));
        // At scale 1 a sprite has 100 pixels a unit. Here 20 pixels spread over 2 units give 20 /
        // (2 * 100) = 0.1, and over 20 units 0.01.
        sprite->scale = 20 / (units * 100);
        return sprite;
    }
    // The object stays in the world until the test destroys it or the fixture resets the world, so
    // what is put there in a loop piles up.
    static SpriteRenderer& Put(SpriteRef sprite, Vec3 at, int order = 0) {
        Object& object = Object::Make("Thing");
        object.SetPosition(at);
        auto& renderer = object.Add<SpriteRenderer>();
        renderer.SetSprite(std::move(sprite));
        renderer.Order = order;
        return renderer;
    }
    /// Draws a frame; TUNDREL_PICTURES=DIR keeps it for a look.
    Picture Draw() {
        clock::BeginFrame(1.0 / 60);
        device::Draw();
        Picture picture = device::Read();
        // The file is named after the test alone, so of several frames in one test the last one
        // remains.
        if (const char* folder = std::getenv("TUNDREL_PICTURES"))
            picture.Save(std::string(folder) + "/" + testing::UnitTest::GetInstance()->current_test_info()->name() +
                         ".png");
        return picture;
    }
    static Color At(const Picture& picture, Vec2 pixel) {
        // Tests count y upwards like WorldToScreen(), but the first row of a picture is its
        // highest: y = 70 is row 100 - 1 - 70 = 29.
        return picture.At(int(pixel.x), picture.height - 1 - int(pixel.y));
    }
    // Counts pixels by their red channel, the first of four bytes. White letters count, while
    // green and blue sprites do not.
    static int Ink(const Picture& picture) {
        int ink = 0;
        for (std::size_t i = 0; i < picture.pixels.size(); i += 4) ink += picture.pixels[i] > 100;
        return ink;
    }

    Camera* camera;
};

TEST(Sprites, TheLogNamesEachPictureThatIsMissing) {
    log::Capture log;
    // Two renderers ask for the same missing name and one line is expected: a name is reported
    // once, not once for each that wants it.
    for (int i = 0; i < 2; ++i) {
        auto& picture = Object::Make("Lamp").Add<SpriteRenderer>();
        picture.SetSprite("no such lamp");
        EXPECT_FALSE(picture.GetSprite());
    }
    ASSERT_EQ(log.lines().size(), 1u);
    EXPECT_TRUE(log.Has("'no such lamp'"));
}

TEST_F(Render, ASpriteLandsWhereTheCameraSays) {
    Put(Square(Red), {4, 2, 0});
    const Picture picture = Draw();
    const Vec3 at = camera->WorldToScreen({4, 2, 0});
    // x = 100 + 4 * 10 and y = 50 + 2 * 10. The square covers 130 to 150 by 60 to 80, so 131, 61
    // is just inside, and 128 and 152 are just beyond its sides.
    EXPECT_EQ(Vec2(at), Vec2(140, 70));
    EXPECT_EQ(At(picture, Vec2(at)), Red);
    EXPECT_EQ(At(picture, {131, 61}), Red);
    EXPECT_NE(At(picture, {128, 70}), Red);
    EXPECT_NE(At(picture, {152, 70}), Red);
}

TEST_F(Render, HigherOrdersLieOnTopThenNearerOnes) {
    struct Case {
        const char* what;
        float firstZ;
        int firstOrder;
        float secondZ;
        int secondOrder;
        Color seen;
    };
    // The camera looks from z = -10 towards higher z, so the smaller z is nearer. In the third
    // case the green square is nearer at -3, but order 5 beats order 4. The last case makes sure
    // that an order close to the limit of int survives the sorting.
    const Case cases[] = {
        {"equal ones as they were made", 0, 0, 0, 0, Green}, {"the nearer one", 0, 0, 3, 0, Red},
        {"the order, however far", 0, 5, -3, 4, Red},        {"orders below 0", 0, -1, 0, -2, Red},
        {"large orders", 0, 2'000'000'000, 0, 1, Red},
    };
    for (const Case& test : cases) {
        auto& first = Put(Square(Red), {0, 0, test.firstZ}, test.firstOrder);
        auto& second = Put(Square(Green), {0, 0, test.secondZ}, test.secondOrder);
        EXPECT_EQ(At(Draw(), {100, 50}), test.seen) << test.what;
        // Both go at once, so that the next case does not find them in the middle of the screen.
        first.object().DestroyNow();
        second.object().DestroyNow();
    }
}

TEST_F(Render, SeveralCamerasShareTheScreenByDepthAndLayer) {
    Put(Square(Red), {0, 0, 0});
    auto& sign = Put(Square(Green), {0, 0, 5});
    sign.object().Layer = 8;
    // Bit n of Layers stands for layer n, so this camera sees everything except the sign.
    camera->Layers = ~(1u << 8);
    EXPECT_EQ(At(Draw(), {100, 50}), Red);
    Object& second = Object::Make("Second");
    second.SetPosition({0, 0, -10});
    auto& over = second.Add<Camera>();
    over.Orthographic = true;
    // Twice the size means 5 pixels a unit: the sign covers 95 to 105, and the red square, which
    // reaches to 110, shows beside it at 107.
    over.Size = 10;
    over.Layers = 1u << 8;
    over.Depth = 1;
    const Picture both = Draw();
    EXPECT_EQ(At(both, {100, 50}), Green) << "the higher camera, though its sign is farther away";
    EXPECT_EQ(At(both, {107, 50}), Red) << "what the lower one drew stays";
    // The camera with the lower depth draws first, so now the red square covers the sign.
    over.Depth = -1;
    EXPECT_EQ(At(Draw(), {100, 50}), Red);
    second.SetActive(false);
    // The inner brackets keep the commas within one macro argument. No active camera sees layer 8
    // any more, and two frames are drawn so that the earlier sighting no longer counts.
    EXPECT_FALSE((Draw(), Draw(), sign.WasSeen()));
    EXPECT_EQ(second.Copy().Get<Camera>()->Layers, 1u << 8);
}

/// Draws a picture of its own while the screen is drawn, clips, and fails.
class Clumsy : public Visual {
public:
    Ref<Camera> studio;

private:
    // Disturbs the frame in three ways: it renders into another target halfway, leaves an empty
    // clip pushed, and throws. The blue box is in the list before the exception and must still be
    // seen.
    void Draw(DrawList& list) override {
        studio->RenderNow();
        list.Fill({Vec2(-1), Vec2(2)}, Mat4(1), {Color{0, 0, 1}, 5});
        list.PushClip({Vec2(0), Vec2(0)}, Mat4(1));
        throw std::runtime_error("dropped the brush");
    }
};

TEST_F(Render, OneThatFailsLeavesTheOthersAsTheyAre) {
    auto& clumsy = Object::Make("Clumsy").Add<Clumsy>();
    Object& studio = Object::Make("Studio");
    // An inactive camera is left out of the frame, so the studio draws through RenderNow() alone.
    // Its mask 2 is layer 1, where nothing lies in this test.
    studio.SetActive(false);
    clumsy.studio = &studio.Add<Camera>();
    clumsy.studio->Layers = 2;
    clumsy.studio->Target = RenderTexture::Get(16, 16);
    Put(Square(Red), {5, 0, 0});
    log::Capture lines;
    const Picture picture = Draw();
    EXPECT_EQ(At(picture, {100, 50}), Blue);
    // The square would be missing here if the empty clip outlived the exception, or if drawing
    // went on into the 16 x 16 target.
    EXPECT_EQ(At(picture, {150, 50}), Red);
    EXPECT_TRUE(lines.Has("dropped the brush"));
    clumsy.object().Destroy();
    EXPECT_EQ(At(Draw(), {100, 50}), (Color{0, 0, 0})) << "gone from the call on, not from the next frame";
}

TEST_F(Render, APictureDrawnOnTheWayTakesNothingFromTheOther) {
    struct Framed : Visual {
        Ref<Camera> studio;
        SpriteRef frame;
        // The red sprite is already in the outer list when the inner render begins and asks for
        // the green one. Getting the green one ready must not make the store forget what the outer
        // list still waits for.
        void Draw(DrawList& list) override {
            list.Draw(*frame, object().WorldMatrix());
            studio->RenderNow();
        }
    };
    Object& studio = Object::Make("Studio");
    studio.SetPosition({0, 0, -10});
    studio.SetActive(false);
    auto& lens = studio.Add<Camera>();
    lens.Layers = 2;
    lens.Target = RenderTexture::Get(16, 16);
    auto& model = Put(Square(Green, 20), {0, 0, 0});
    model.object().Layer = 1;
    const SpriteRef frame = Square(Red);
    // Layer 0 alone. The green model is 20 units wide and would fill the screen if this camera saw
    // it too.
    camera->Layers = 1;
    Draw();  // both pictures are known by now, but neither was seen

    auto& framed = Object::Make("Framed").Add<Framed>();
    framed.studio = &lens;
    framed.frame = frame;
    EXPECT_EQ(At(Draw(), {100, 50}), Red);
    EXPECT_EQ(lens.Target->Read().At(8, 8), Green);
}

TEST_F(Render, WhatTheInterfaceDrewMayGoAtOnce) {
    struct Flash : Component {
        void DrawInterface() override {
            float x = 0;
            for (auto [color, size] : {std::pair(Red, 1500), {Green, 20}, {Blue, 20}}) {
                // The texture is a temporary and its pointer is gone at the end of this statement,
                // so the interface has to hold on to the picture until the frame is finished. One
                // large picture beside two small ones tries both sizes.
                device::Interface().Draw(*Texture::Make(Picture(size, size, color)), {{x, 0}, {50, 50}}, Mat4(1));
                x += 50;
            }
        }
    };
    Object::Make("Flash").Add<Flash>();
    world::Update();
    for (int frame = 0; frame < 2; ++frame) {
        const Picture picture = Draw();
        EXPECT_EQ(At(picture, {25, 25}), Red);
        EXPECT_EQ(At(picture, {75, 25}), Green);
        EXPECT_EQ(At(picture, {125, 25}), Blue);
    }
}

TEST_F(Render, APortraitIsSmoothWhenItIsShownSmall) {
    struct Small : Component {
        std::shared_ptr<Texture> portrait;
        void DrawInterface() override { device::Interface().Draw(*portrait, {{96, 46}, {8, 8}}, Mat4(1)); }
    };
    Picture stripes(64, 64, Color{0, 0, 0});
    // Two columns in eight are white, so a fair average is 2 / 8 = 0.25. Shown at an eighth of its
    // size, the first pixel has its centre at column 4.0, right between the two white ones:
    // reading just the nearest texels would give 1 instead.
    for (int x = 0; x < 64; ++x)
        for (int y = 0; y < 64 && (x % 8 == 3 || x % 8 == 4); ++y) stripes.Set(x, y, Color{1, 1, 1});
    Put(Sprite::Of(Texture::Make(stripes)), {50, 0, 0});
    Object& studio = Object::Make("Studio");
    studio.SetPosition({50, 0, -10});
    auto& lens = studio.Add<Camera>();
    lens.Orthographic = true;
    // 0.64 units high, which is what 64 pixels measure at 100 a unit, so the stripes enter the
    // target unscaled. They stand at x = 50, out of sight of the main camera.
    lens.Size = 0.32f;
    lens.Target = RenderTexture::Get(64, 64);
    Object::Make("Small").Add<Small>().portrait = lens.Target;
    world::Update();
    EXPECT_NEAR(At(Draw(), {100, 50}).r, 0.25f, 0.1f);
}

TEST_F(Render, TwoShortLivedPicturesOfACameraKeepApart) {
    struct Flash : Component {
        Ref<Camera> lens;
        void DrawInterface() override {
            for (auto [color, x] : {std::pair(Red, 0), {Blue, 50}}) {
                // The second round asks for the same size just after the first let its target go.
                // It must not be given the texture that the interface has yet to draw, or both
                // boxes would turn blue.
                lens->Target = RenderTexture::Get(16, 16);
                lens->Background = color;
                lens->RenderNow();
                device::Interface().Draw(*lens->Target, {{x, 0}, {50, 50}}, Mat4(1));
                lens->Target = nullptr;
            }
        }
    };
    Object& studio = Object::Make("Studio");
    studio.SetActive(false);
    Object::Make("Flash").Add<Flash>().lens = &studio.Add<Camera>();
    world::Update();
    const Picture picture = Draw();
    EXPECT_EQ(At(picture, {25, 25}), Red);
    EXPECT_EQ(At(picture, {75, 25}), Blue);
}

TEST_F(Render, PerspectiveRaysMeetWhatTheCameraShows) {
    camera->Orthographic = false;
    camera->object().SetPosition({3, 1, -8});
    const Vec3 world{4, 2, 1};
    const Vec3 screen = camera->WorldToScreen(world);
    // Depth runs along the view, from z = -8 to z = 1. The same 9 leads ScreenToWorld() back to
    // the point below.
    EXPECT_NEAR(screen.z, 9, 1e-4);
    const PlaneHit hit = OnPlane(camera->ScreenRay(Vec2(screen)), 1);
    EXPECT_TRUE(hit.ahead);
    EXPECT_LT(glm::distance(hit.point, world), 1e-3f);
    EXPECT_LT(glm::distance(camera->ScreenToWorld(Vec2(screen), 9), world), 1e-3f);
    // The plane z = -20 lies behind the camera, which looks from -8 towards higher z.
    EXPECT_FALSE(OnPlane(camera->ScreenRay(Vec2(screen)), -20).ahead);
    // This ray keeps z = 3 and cannot meet z = 0. The result then holds the start of the ray, not
    // a division by zero.
    const PlaneHit parallel = OnPlane({{1, 2, 3}, {1, 0, 0}}, 0);
    EXPECT_FALSE(parallel.ahead);
    EXPECT_EQ(parallel.point, Vec3(1, 2, 3));
    Put(Square(Red), world);
    EXPECT_EQ(At(Draw(), Vec2(screen)), Red);
}

TEST_F(Render, PicturesStayWhenMoreAndMoreAreMadeAndDropped) {
    // Fills several pages, so that the store grows, and frees every second place for others.
    std::vector<std::shared_ptr<Texture>> kept;
    for (int i = 0; i < 40; ++i) {
        // The green value i / 255 tells the even pictures apart and survives eight bits exactly.
        // The red ones die at the end of their round and leave gaps between those that are kept.
        auto texture = Texture::Make(Picture(500, 700, i % 2 ? Red : Color{0, float(i) / 255, 1}));
        Draw();  // only then it gets its place
        if (i % 2 == 0) kept.push_back(texture);
    }
    for (int i = 0; i < 20; ++i) Put(Sprite::Of(kept[i]), {0, 0, 0}, i).Size = Vec2(1);
    for (int i = 0; i < 20; ++i) {
        // Orders from 100 upwards lift one picture after the other above the rest, so a single
        // pixel tests each of them. kept[3] comes from round 6 and must show green 6 / 255;
        // anything else means its place was overwritten or lost as the store grew.
        auto found = Put(Sprite::Of(kept[i]), {0, 0, 0}, 100 + i).GetSprite();
        EXPECT_EQ(At(Draw(), {100, 50}), (Color{0, float(2 * i) / 255, 1})) << i;
    }
}

TEST_F(Render, WhatStaysOfAFullScreenKeepsNoneOfItsPages) {
    // Lets 35 seconds pass in five frames, so that the store gives up what is no longer drawn, and
    // returns the pages that remain.
    const auto rest = [] {
        for (int i = 0; i < 5; ++i) {
            clock::BeginFrame(7);
            device::Draw();
        }
        return TextureStore::PageCount();
    };
    const int others = rest();  // what other suites have left behind
    struct Label : Visual {
        TextBlock text;
        void Draw(DrawList& list) override { list.Draw(text, object().WorldMatrix()); }
    };
    auto& label = Object::Make("Label").Add<Label>();
    label.object().SetPosition({-9, 0, 0});
    label.text.Set("A", {.size = 3}, {5, 5});
    const auto put = [](int width, int height, Color color, Vec3 at) -> SpriteRenderer& {
        // Holds copies of its values, because the store calls it for the pixels after `put` has
        // returned.
        const auto make = [=] { return Picture(width, height, color); };
        auto& shown = Put(Sprite::Of(TextureStore::Make(width, height, make)), at);
        shown.Size = Vec2(width, height) / 10.f;  // each pixel is one of the screen
        return shown;
    };
    const auto small = put(40, 490, Green, {5, 0, 0}).GetSprite();  // too high for the rest of another page
    std::vector<Object*> screen;
    // Each covers far more than the screen. At z = 5 they lie behind the letters and the green
    // strip, which stay in front.
    for (int i = 0; i < 3; ++i) screen.push_back(&put(2000, 490, Red, {0, 0, 5}).object());
    Draw();
    EXPECT_GE(TextureStore::PageCount(), 4);
    for (Object* large : screen) large->DestroyNow();
    const Picture before = Draw();
    // Letters and strip have to end up together on one page more than the others use, even if they
    // must move for it.
    EXPECT_LE(rest(), others + 1);
    // The strip has no red, so this counts letters and shows that the comparison below is not
    // between two blank pictures.
    EXPECT_GT(Ink(before), 0);
    const Picture after = Draw();
    int largest = 0;
    for (std::size_t i = 0; i < after.pixels.size(); ++i)
        largest = std::max(largest, std::abs(after.pixels[i] - before.pixels[i]));
    EXPECT_LE(largest, 2);  // rounded from another place on the page
}

/// A panel brings dozens of them at once: one thread alone would halt the game.
TEST_F(Render, NewPicturesAreUnpackedSideBySide) {
    constexpr int Together = 2;
    // Atomic, since the unpacking may run on several threads at once. `alone` counts pictures that
    // waited in vain for a second one.
    std::atomic<int> begun = 0, alone = 0;
    std::vector<SpriteRef> sprites;
    for (const Color color : {Red, Green, Blue}) {
        const auto unpack = [&, color] {
            ++begun;
            // A picture waits until two have begun. With a single thread the deadline ends the
            // wait, so the test fails instead of hanging. `begun` does not fall again, so a later
            // picture goes straight on.
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
            while (begun < Together)
                if (std::chrono::steady_clock::now() > end) return ++alone, Picture(300, 300, color);
            return Picture(300, 300, color);
        };
        sprites.push_back(Sprite::Of(TextureStore::Make(300, 300, unpack)));
    }
    for (int i = 0; i < 3; ++i) Put(sprites[i], {5 * i - 5, 0, 0}).Size = Vec2(4);
    // The colours are checked in this very frame, so Draw() has to wait until the pictures are
    // unpacked.
    const Picture picture = Draw();
    EXPECT_EQ(alone, 0);
    EXPECT_EQ(At(picture, {50, 50}), Red);
    EXPECT_EQ(At(picture, {100, 50}), Green);
    EXPECT_EQ(At(picture, {150, 50}), Blue);
}

TEST_F(Render, BelowACoverPicturesAreGotReadyAPageWithEachFrame) {
    // Kept in an optional so that reset() can lift the cover in the middle of the test.
    std::optional<device::Cover> cover(std::in_place);
    const int before = TextureStore::PageCount();
    for (int i = 0; i < 3; ++i)
        Put(Sprite::Of(TextureStore::Make(2000, 490, [] { return Picture(2000, 490, Red); })), {0, 0, 0}).Size =
            Vec2(200, 49);
    EXPECT_NE(At(Draw(), {100, 50}), Red);
    EXPECT_EQ(TextureStore::PageCount(), before);

    int frames = 0;
    // `pages` is the count after the frame before: a frame may add two at most, which spreads the
    // work. The limit of 20 ends the loop even if the store does not get ready.
    for (int pages = before; !device::IsReadyToUncover() && frames < 20; ++frames) {
        device::Draw();
        EXPECT_LE(TextureStore::PageCount(), pages + 2);
        pages = TextureStore::PageCount();
    }
    EXPECT_LT(frames, 8);
    EXPECT_GE(TextureStore::PageCount(), 3);
    cover.reset();
    const int uploads = TextureStore::uploads;
    EXPECT_EQ(At(Draw(), {100, 50}), Red);
    // Nothing may be left to upload once the cover is gone, or the first visible frame would halt.
    EXPECT_EQ(TextureStore::uploads, uploads);
}

TEST_F(Render, PicturesLieOnTheirPagesAboutAsLargeAsTheyAreShown) {
    const auto stripes = [] {  // they would flicker where they lie too large, and turn grey where too small
        Picture picture(1000, 400, Color{});
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x)
                if (x % 4 < 2) picture.Set(x, y, {0, 0, 0});
        return picture;
    };
    const auto rest = [](int frames, double seconds) {
        for (int i = 0; i < frames; ++i) {
            clock::BeginFrame(seconds);
            device::Draw();
        }
    };
    const auto look = [&](float pixelsPerUnit) {  // 100 are its own size
        // Half of the 100 rows, in units. At 10 pixels a unit the pictures take 100 x 40 pixels;
        // at 100 they take 1000 x 400 and reach beyond the screen.
        camera->Size = 50 / pixelsPerUnit;
        return Draw();
    };
    // Checks 80 columns of the middle row, which the picture covers at both scales, for green
    // between 0.1 and 0.9. At 10 pixels a unit a black and white pair is 0.4 pixels wide, so all
    // 80 are grey; at 100 a stripe fills two whole pixels and none is.
    const auto countGrey = [](const Picture& picture) {
        int grey = 0;
        for (int x = 60; x < 140; ++x) grey += std::abs(At(picture, {x, 50}).g - 0.5f) < 0.4f;
        return grey;
    };
    rest(40, 0.5);  // what other tests drew has gone
    const int before = TextureStore::PageCount();
    for (int i = 0; i < 8; ++i) Put(Sprite::Of(TextureStore::Make(1000, 400, stripes)), {0, 0, 0}, i);
    EXPECT_EQ(countGrey(look(10)), 80);
    EXPECT_LE(TextureStore::PageCount(), before + 1);

    look(100);
    // The look before asked for larger pictures; these ten frames give the store time to lay them
    // out anew.
    rest(10, 1 / 60.0);
    EXPECT_EQ(countGrey(Draw()), 0);
    EXPECT_GE(TextureStore::PageCount(), 4);

    look(10);
    rest(40, 0.5);
    EXPECT_EQ(countGrey(Draw()), 80);
    EXPECT_LE(TextureStore::PageCount(), before + 1);

    // No frames of grace this time: after the change from unwatched to watched, the very first
    // frame has to be sharp.
    device::SetWatched(false);
    device::SetWatched(true);
    EXPECT_EQ(countGrey(look(100)), 0) << "who looks again sees the first picture sharp";
}

TEST_F(Render, OnlyWhatCanBeSeenIsReadAndWhatAPanelHidesStays) {
    struct Sheet : Component {
        SpriteRef sprite;
        Vec2 place;
        void DrawInterface() override { device::Interface().Draw(*sprite, Box{place, Vec2(20)}, Mat4(1)); }
    };
    // Grows whenever the store asks for the pixels, which tells a picture that was kept from one
    // that was dropped and read again.
    int reads = 0;
    auto& sheet = Object::Make("Sheet").Add<Sheet>();
    sheet.sprite = Sprite::Of(TextureStore::Make(20, 20, [&] { return ++reads, Picture(20, 20, Red); }));
    sheet.place = {250, 0};
    world::Update();
    Draw();
    EXPECT_EQ(reads, 0) << "it lies beside the screen";
    // Leaves the sheet out of sight for 35 seconds, brings it back and tells whether the first
    // frame shows it. `place` changes without another world::Update(), so the test relies on
    // DrawInterface() running as a frame is drawn.
    const auto comeBack = [&] {
        sheet.place = {250, 0};
        for (int i = 0; i < 5; ++i) {
            clock::BeginFrame(7);
            device::Draw();
        }
        sheet.place = {0, 0};
        return At(Draw(), {10, 10}) == Red;
    };
    EXPECT_TRUE(comeBack());
    EXPECT_EQ(reads, 1);
    EXPECT_TRUE(comeBack());
    EXPECT_EQ(reads, 2) << "nobody had drawn it for long";
    device::KeepHidden(true);
    EXPECT_TRUE(comeBack());
    device::KeepHidden(false);
    EXPECT_EQ(reads, 2);
}

TEST_F(Render, PicturesOfAnyShapeKeepTheirSides) {
    for (glm::ivec2 size : {glm::ivec2(2048, 200), {2048, 1024}, {2040, 1010}, {300, 2048}, {2048, 2048}, {7, 1500}}) {
        Picture picture(size.x, size.y, Red);
        // Row 0 is the highest, so the lower half turns blue. Shown 10 pixels high round y = 50,
        // the picture must be red at 52 and blue at 48, however it lies on its page.
        for (int y = size.y / 2; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x) picture.Set(x, y, Blue);
        Put(Sprite::Of(Texture::Make(picture)), {0, 0, 0}).Size = Vec2(1);
        const Picture seen = Draw();
        EXPECT_EQ(At(seen, {100, 52}), Red) << size.x << " x " << size.y;
        EXPECT_EQ(At(seen, {100, 48}), Blue) << size.x << " x " << size.y;
    }
    // 2048 is the longest side allowed; one pixel more is refused when the texture is made.
    EXPECT_THROW(Texture::Make(Picture(2049, 8)), std::invalid_argument);
}

TEST_F(Render, WhatIsFetchedWhileDrawingIsSeenInTheSameFrame) {
    struct Late : Visual {
        SpriteRef sprite;
        void Draw(DrawList& list) override {
            // The texture comes into being while the frame is already being drawn, so its upload
            // cannot be settled beforehand.
            if (!sprite) sprite = Square(Green);
            list.Draw(*sprite, object().WorldMatrix());
        }
    };
    Put(Square(Red), {5, 0, 0});
    Object::Make("Late").Add<Late>();
    const Picture picture = Draw();
    EXPECT_EQ(At(picture, {100, 50}), Green);
    EXPECT_EQ(At(picture, {150, 50}), Red);
}

TEST_F(Render, NineSlicesKeepTheirCorners) {
    // A red frame of 4 pixels round a blue middle.
    Picture frame(20, 20, Red);
    for (int y = 4; y < 16; ++y)
        for (int x = 4; x < 16; ++x) frame.Set(x, y, Blue);
    auto sprite = std::make_shared<Sprite>(*Sprite::Of(Texture::Make(frame)));
    sprite->border = Vec4(4);
    camera->Size = 0.5f;  // 100 pixels a unit: the sprite's own pixels
    // 160 x 80 pixels, from 20, 10 to 180, 90. The frame has to stay 4 pixels wide. Stretched as a
    // whole it would be 32 wide at the sides and 16 high, and the inner points, 14 pixels from the
    // edges, would be red.
    Put(sprite, {0, 0, 0}).Size = {1.6f, 0.8f};
    const Picture picture = Draw();
    for (Vec2 edge : {Vec2(22, 12), Vec2(22, 50), Vec2(100, 12), Vec2(177, 87), Vec2(177, 50)})
        EXPECT_EQ(At(picture, edge), Red) << edge.x;
    for (Vec2 inside : {Vec2(34, 24), Vec2(100, 24), Vec2(166, 76)}) EXPECT_EQ(At(picture, inside), Blue) << inside.x;
}

TEST_F(Render, EveryLanguageHasItsLetters) {
    const char* texts[] = {"Upgrade",   "Größe ändern",         "Améliorer çà",     "Mejorar ñandú ¿sí?",
                           "Città più", "Ulepszyć źdźbło łąki", "Улучшить ферму Ёж"};
    auto& text = Object::Make("Text").Add<WorldText>();
    text.Style.size = 120;
    text.Area = {2000, 900};
    for (const char* words : texts) {
        text.SetText(words);
        EXPECT_GT(Ink(Draw()), 150) << words;
    }
}

TEST(WorldText, TakesItsStyleFromTheLayout) {
    const auto& sign = ReadTemplate(R"(<object name="Sign">
        <WorldText text="+5" font="thin" fontSize="40" color="#00FF00" alignX="Left" alignY="Top" outline="4" outlineColor="#0000FF"/>
    </object>)",
                                    "sign.xml");
    // The whole style is compared, so what the layout leaves out must keep its default. Left and
    // Top are not repeated here and have to equal the defaults.
    const TextStyle style{.font = "thin", .size = 40, .color = {0, 1, 0}, .outlineColor = {0, 0, 1}, .outline = 4};
    EXPECT_EQ(sign.Copy().Get<WorldText>()->Style, style);
}

TEST_F(Render, LettersAppearOneByOne) {
    auto& text = Object::Make("Text").Add<WorldText>();
    text.Style.size = 200;
    text.Area = {2000, 900};
    text.SetText("<color=#FFFFFF>Alp</color>aca");
    int last = 0;
    // The tag does not count, which leaves the six letters of "Alpaca". With 0 there must be no
    // ink, each further letter must add some, and -1 below shows as much as all six.
    for (int letters = 0; letters <= 6; ++letters) {
        text.VisibleLetters = letters;
        const int ink = Ink(Draw());
        EXPECT_EQ(ink > last, letters > 0) << letters;
        last = ink;
    }
    text.VisibleLetters = -1;
    EXPECT_EQ(Ink(Draw()), last);
    EXPECT_TRUE(text.WasSeen());
    text.object().SetPosition({40, 0, 0});
    EXPECT_FALSE((Draw(), Draw(), text.WasSeen()));
}

TEST_F(Render, TextsAreMeasuredWrappedAndAsked) {
    TextStyle style;
    style.size = 20;
    TextBlock block;
    // A width of 0 means no wrapping, so this measures the text on one line. The widths below are
    // derived from it and hold for whatever font is loaded.
    block.Set("one two three", style, {0, 0});
    const Vec2 line = block.PreferredSize();
    EXPECT_EQ(block.LineCount(), 1);
    EXPECT_EQ(block.CharacterCount(), 13);

    block.Set("one two three", style, {line.x - 1, 100});
    EXPECT_EQ(block.LineCount(), 2);
    EXPECT_FLOAT_EQ(block.PreferredSize().y, 2 * line.y);
    // Caret(9) is in "or" and Caret(5) in "two". "one two or" would fit the first line, but "or"
    // has to move down.
    block.Set("one two or three", style, {line.x, 100});
    EXPECT_LT(block.Caret(9).y, block.Caret(5).y) << "no word stands alone: \"or\" goes with \"three\"";
    EXPECT_NEAR(block.Bounds().max().y, 100, 0.01);

    style.alignX = AlignX::Center;
    // 27 characters against the 13 of `line`. Filling the first line to the brim would take nearly
    // 1.8 times `line` and leave "six" alone, so the lines have to be evened out.
    block.Set("one two three four five six", style, {1.8f * line.x, 100});
    EXPECT_EQ(block.LineCount(), 2);
    EXPECT_LT(block.PreferredSize().x, 1.4f * line.x) << "no word stands alone below a long line";
    style.alignX = AlignX::Left;

    block.Set("onetwothree", style, {line.x / 3, 0});
    EXPECT_GT(block.LineCount(), 2) << "a word longer than the line is broken";

    block.Set("Food 3 702", style, {1000, 100});
    const float whole = block.PreferredSize().x;
    // One unit too narrow for a single line. The break must come after "Food", not at the space
    // between 3 and 702, where characters 5 and 7 stand.
    block.Set("Food 3 702", style, {whole - 1, 100});
    EXPECT_LT(block.Caret(5).y, block.Caret(3).y) << "a number stays together";
    EXPECT_FLOAT_EQ(block.Caret(7).y, block.Caret(5).y);

    block.Set("see <link=\"shop\">the shop</link> now", style, {400, 30});
    EXPECT_EQ(block.CharacterCount(), 16);
    // Characters are counted without tags, so 6 is the last letter of "the" inside the link. The
    // small step moves from the caret into the letter.
    const Vec2 inLink = block.Caret(6) + Vec2(1, 5);
    EXPECT_EQ(block.LinkAt(inLink), "shop");
    EXPECT_EQ(block.LinkAt(block.Caret(1) + Vec2(1, 5)), std::nullopt);
    EXPECT_EQ(block.CharacterAt(inLink), 6);

    style.tags = false;
    block.Set("<color=#FF0000>me</color>", style, {400, 30});
    EXPECT_EQ(block.CharacterCount(), 25) << "what players type is shown as it stands";
    // Tags cut short, tags without a partner and bytes that are not valid UTF-8: each must still
    // give a block with at least one line.
    for (const char* broken : {"<", "<color=", "<color=#12>x", "</color>", "a\xC3", "\xFF\xFE", "<link=>x", "x\n\n"}) {
        style.tags = true;
        block.Set(broken, style, {50, 30});
        EXPECT_GE(block.LineCount(), 1) << broken;
    }
}

}  // namespace
