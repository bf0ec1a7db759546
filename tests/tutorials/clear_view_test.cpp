#include "tutorials/clear_view.h"

#include <gtest/gtest.h>

#include "engine/input/picking.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "support/new_farm.h"

namespace tundrel {

using namespace engine;

/// A kitchen upstairs at one end of the house, the cook at the gate: purse, list and markets lie over none of them.
TEST(ClearView, ShowsBothEndsOfACarryClearOfButtons) {
    const std::vector<clear_view::Front> ends{{{{-4, 4.2f}, {6.4f, 4}}}, {{{14, 0}, {1.5f, 3}}}};
    const CameraBehavior::Bounds farm{.right = 26, .left = -14, .top = 12, .bottom = -2.5f};
    for (const Vec2 size : {Vec2(1280, 720), Vec2(1600, 720), Vec2(1024, 768)}) {
        const Vec2 top(0, size.y);
        const clear_view::Screen screen{size,
                                        60,
                                        {{top - Vec2(0, 96), {300, 96}},
                                         {top - Vec2(0, 196), {260, 84}},
                                         {{size.x / 2 - 268, size.y - 70}, {536, 70}},
                                         {{14, 24}, {202, 104}},
                                         {{size.x - 216, 14}, {202, 104}}}};
        const Vec3 before(6, 3, -9), after = clear_view::Best(ends, before, screen, farm);
        SCOPED_TRACE(testing::Message() << size.x << " x " << size.y << ", from " << after.x << "," << after.y << ","
                                        << after.z);
        EXPECT_GT(clear_view::Hidden(ends[0], before, screen), 0.1f);
        for (const auto& end : ends) EXPECT_LE(clear_view::Hidden(end, after, screen), 0.02f);
        EXPECT_GT(after.z, -16) << "no farther away than it takes";
    }
}

/// Over a head are a bubble and an arrow.
struct ClearViewOnFarm : NewFarm {};
TEST_F(ClearViewOnFarm, SomebodyHasRoomAroundHim) {
    Object& somebody = Object::Make("Somebody");
    somebody.SetPosition({9, 0, 0});
    auto& body = somebody.Add<BoxCollider>();
    body.Center = {0, 0.9f, 0};
    body.Size = {1, 1.8f, 1};
    Object& eye = Camera::Main()->object();
    eye.SetWorldPosition({3, 3, -9});
    const auto place = clear_view::Of({&somebody});
    ASSERT_TRUE(place);
    eye.SetWorldPosition(*place);
    const Box area = ui::AreaOf(somebody).value();
    const Vec2 screen = ui::ScreenSize();
    EXPECT_GT(area.min.x, screen.x * 0.15f);
    EXPECT_LT(area.max().x, screen.x * 0.85f);
    EXPECT_LT(area.max().y + area.size.y * 1.5f, screen.y);
}

}  // namespace tundrel
