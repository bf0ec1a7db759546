#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "engine/app/headless.h"
#include "engine/assets/bundles.h"
#include "engine/render/device.h"
#include "engine/scene/world.h"
#include "farm/input/base_handler.h"
#include "farm/scene/farm_scene.h"
#include "world/map/over_world_manager.h"

// From the tap on the map button until the clouds are gone, and back to the farm, as a player waits for it who has just
// come from the farm: at most 300 ms each, at the pace of a phone.

using namespace engine;
using namespace tundrel;

namespace {

using Clock = std::chrono::steady_clock;
double Seconds(Clock::duration time) { return std::chrono::duration<double>(time).count(); }

struct Player {
    Headless game;
    double last = 1.0 / 60, longest = 0;  // what pictures have cost

    template <class Condition>
    double Until(Condition isThere) {
        double waited = 0;
        for (longest = 0; !isThere(); waited += last) {
            const auto began = Clock::now();
            game.Frame(last);
            const double took = Seconds(Clock::now() - began);
            longest = std::max(longest, took);
            last = std::max(took, 1.0 / 60);
        }
        return waited;
    }
};

void FarmToMapAndBack(benchmark::State& state) {
    if (!device::Open(1280, 720)) return state.SkipWithError("no OpenGL");
    Player player;
    bundles::ReadInBackground(true);
    player.game.Open("scenes/MainMenu");
    player.Until([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
    player.game.Run(2);
    double there = 0, back = 0;
    for (auto _ : state) {
        player.game.Press("MapButton");
        there = std::max(there, player.Until([] { return !world::Find<OverWorldManager>()->IsBlending(); }));
        state.counters["longest picture, ms"] = player.longest * 1000;
        player.game.Run(1);
        player.game.Press("CloseButton");
        back = std::max(back, player.Until([] {
            return BaseHandler::Instance->CurrentBaseUpdateState() ==
                   BaseHandler::BaseUpdateState::BaseSimulationUpdate;
        }));
        player.game.Run(1);
    }
    bundles::ReadInBackground(false);
    state.counters["to the map, ms"] = there * 1000;
    state.counters["back, ms"] = back * 1000;
}
BENCHMARK(FarmToMapAndBack)->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
