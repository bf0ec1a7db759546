#include "engine/render/rehearsal.h"

#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "engine/app/loop.h"
#include "engine/render/device.h"
#include "engine/render/painter.h"
#include "farm/scene/full_farm.h"
#include "framework/panel_example.h"
#include "support/new_farm.h"

using namespace engine;

namespace tundrel {

struct Rehearsed : NewFarm {
    Rehearsed() {
        if (!game.PrepareScreen()) throw std::runtime_error("no OpenGL on this machine");
        device::Restore();                                      // it knows nothing, whatever was played before
        app::SetScreen({320, 180}, {Vec2(0), Vec2(320, 180)});  // small: it is only about what is drawn
    }
};

/// The game halts where the graphics side meets an effect that it doesn't know.
TEST_F(Rehearsed, NothingIsNewToTheGraphicsSide) {
    FillTheFarm();
    OpenFarm(game);
    device::SetWatched(true);
    Rehearsal rehearsal;
    for (int frame = 0; frame < 120; ++frame) {
        game.Frame();
        while (rehearsal.GoOn()) {
        }
    }
    const int known = Painter::KnownEffects();
    for (const std::string& panel : PanelExample::Names()) {
        PanelExample::Find(panel)->Open();
        for (int frame = 0; frame < 3; ++frame) game.Frame(0.2);
        EXPECT_EQ(Painter::KnownEffects(), known) << panel << " shows a new one: add it to the rehearsal";
        Bus::TriggerEvent(EventName::CloseAllPanels);
    }
}

}  // namespace tundrel
