#include <gtest/gtest.h>

#include <algorithm>

#include "core/event_bus.h"
#include "engine/render/device.h"
#include "engine/render/texture_store.h"
#include "framework/panel_example.h"
#include "support/new_farm.h"

using namespace engine;

namespace tundrel {

struct Pages : NewFarm {};

TEST_F(Pages, GoWithThePanelsThatNeededThem) {
    if (!game.PrepareScreen()) GTEST_SKIP() << "no OpenGL on this machine";
    OpenFarm(game);
    device::SetWatched(true);
    const auto rest = [&] {
        for (int i = 0; i < 40; ++i) game.Frame(0.3);
    };
    rest();
    const int before = TextureStore::PageCount();
    EXPECT_LT(before, 12);
    for (const char* panel : {"Booth", "SpecialOffer", "AlpacaShearing", "Shop"}) {
        PanelExample::Find(panel)->Open();
        for (int i = 0; i < 10; ++i) game.Frame(0.1);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        for (int i = 0; i < 5; ++i) game.Frame(0.1);
    }
    rest();
    // The first block is always there: within it, it doesn't matter where wide pictures have come to lie.
    EXPECT_LE(TextureStore::PageCount(), std::max(before + 1, TextureStore::FirstBlock));
}

}  // namespace tundrel
