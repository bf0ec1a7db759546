#include <benchmark/benchmark.h>

#include "engine/app/headless.h"
#include "engine/render/device.h"
#include "engine/scene/world.h"
#include "farm/scene/farm_scene.h"
#include "farm/scene/full_farm.h"
#include "scenes/view_blend.h"

// A frame of the real farm when it is full: 40 alpacas, 30 workers and 60 rooms, all on the screen. At most 4 ms.
// What a graphics chip would do is left out, see tests/engine/render/farm_bench.cpp.

using namespace engine;
using namespace tundrel;

namespace {

void FullFarm(benchmark::State& state) {
    if (!device::Open(1280, 720)) return state.SkipWithError("no OpenGL");
    Headless game;
    const auto open = [&] {
        game.Open("scenes/MainMenu");
        game.RunUntil([] { return FarmScene::Instance->IsOpen(); }, 60);
    };
    open();
    FillTheFarm();
    open();
    world::Find<ViewPoint>()->object().SetWorldPosition({19, 13, -25});
    game.Run(1);
    for (auto _ : state) game.Frame();
    state.counters["rooms"] = double(FarmScene::Instance->Rooms().size());
    state.counters["quads"] = device::LastFrame().quads;
    state.counters["calls"] = device::LastFrame().calls;
}
BENCHMARK(FullFarm)->Unit(benchmark::kMillisecond);

}  // namespace
