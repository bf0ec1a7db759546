#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <string>

#include "core/event_bus.h"
#include "engine/app/loop.h"
#include "engine/input/pointer.h"
#include "engine/render/device.h"
#include "farm/scene/full_farm.h"
#include "framework/panel_example.h"
#include "support/new_farm.h"

using namespace engine;

namespace tundrel {

/// Nobody sees the last digit, which graphics drivers round by what else they draw.
static bool AreAlike(const Picture& one, const Picture& other) {
    return std::ranges::equal(one.pixels, other.pixels, [](int a, int b) { return std::abs(a - b) <= 1; });
}

/// A frame draws only what changed since the last one. It has to look as if all of it had been drawn.
struct Redrawing : NewFarm {
    Redrawing() {
        if (!game.PrepareScreen()) throw std::runtime_error("no OpenGL on this machine");
        device::SetWatched(true);
    }

    void Play(const std::string& what, int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            game.Frame();
            const engine::Picture changed = device::Read();
            device::Redraw();
            const engine::Picture whole = device::Read();
            if (AreAlike(changed, whole)) continue;
            changed.Save(testing::TempDir() + "changed.png");
            whole.Save(testing::TempDir() + "whole.png");
            FAIL() << what << ", frame " << frame << " differs: compare the two pictures in " << testing::TempDir();
        }
    }
};

TEST_F(Redrawing, LooksLikeAWholeNewPicture) {
    FillTheFarm();
    OpenFarm(game);
    device::SetWatched(true);
    Play("the farm", 30);  // long enough to keep what stands still
    input::TouchDown(0, {640, 200});
    for (float x = 640; x > 500; x -= 35) {
        input::TouchMove(0, {x, 200});
        Play("the farm on its way", 1);
    }
    input::TouchUp(0, {500, 200});
    Play("the farm coming to rest", 5);
    for (const char* panel : {"Shop", "AlpacaShearing", "AcceptTOS"}) {
        PanelExample::Find(panel)->Open();
        Play(panel, 12);
        game.Run(0.5);
        Play(panel, 20);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        Play("back on the farm", 5);
    }
    for (const Vec2 size : {Vec2(900, 860), Vec2(1600, 500)}) {
        app::SetScreen(size, {Vec2(0), size});
        device::Redraw();
        Play("the farm in another size", 20);
    }
}

}  // namespace tundrel
