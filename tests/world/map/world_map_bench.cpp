#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "engine/app/headless.h"
#include "engine/assets/bundles.h"
#include "engine/render/device.h"
#include "engine/scene/world.h"
#include "farm/scene/farm_scene.h"
#include "world/map/over_world_manager.h"

// From the tap on the map button until the clouds are gone, and back to the farm, as a player waits for it who has just
// come from the farm: at most 300 ms each, at the pace of a phone.

using namespace engine;
using namespace tundrel;

namespace {

/// Of this thread, so that a busy machine changes little.
double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

struct Player {
    Headless game;
    double there = 0, back = 0, longest = 0;  // what he waited at most, and for one picture

    /// The clock of the game goes on while a picture is made.
    double Frame(double last) {
        const double began = Worked();
        game.Frame(last);
        const double took = Worked() - began;
        longest = std::max(longest, took);
        return std::max(took, 1.0 / 60);
    }
    void GoThereAndBack() {
        double waited = 0, last = 1.0 / 60;
        game.Press("MapButton");
        while (world::Find<OverWorldManager>()->IsBlending()) waited += last = Frame(last);
        there = std::max(there, waited);
        game.Run(1);
        game.Press("CloseButton");  // the farm is seen in the next picture
        back = std::max(back, Frame(1.0 / 60));
        game.Run(1);
    }
};

void FarmToMapAndBack(benchmark::State& state) {
    if (!device::Open(1280, 720)) return state.SkipWithError("no OpenGL");
    Player player;
    bundles::ReadInBackground(true);
    player.game.Open("scenes/MainMenu");
    player.game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
    player.GoThereAndBack();
    player.there = player.back = player.longest = 0;
    for (auto _ : state) player.GoThereAndBack();
    bundles::ReadInBackground(false);
    state.counters["to the map, ms"] = player.there * 1000;
    state.counters["back, ms"] = player.back * 1000;
    state.counters["longest picture, ms"] = player.longest * 1000;
}
BENCHMARK(FarmToMapAndBack)->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
