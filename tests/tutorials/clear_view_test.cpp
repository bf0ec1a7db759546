#include "tutorials/clear_view.h"

#include <gtest/gtest.h>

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

}  // namespace tundrel
