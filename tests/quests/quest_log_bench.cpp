#include <benchmark/benchmark.h>

#include <ctime>

#include "core/event_bus.h"
#include "engine/app/headless.h"
#include "engine/render/device.h"
#include "farm/scene/farm_scene.h"
#include "quests/example_quests.h"

// The list of tasks opens in one frame: under 16 ms, also for the first time.

using namespace engine;
using namespace tundrel;

namespace {

double Seconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

void OpenTheTasks(benchmark::State& state) {
    if (!device::Open(1280, 720)) return state.SkipWithError("no OpenGL");
    Headless game;
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); }, 60);
    FillExampleQuests();
    game.Run(3);
    double first = 0;
    for (auto _ : state) {
        const double start = Seconds();
        Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 1);
        game.Frame();
        const double took = Seconds() - start;
        if (first == 0) first = took;
        state.SetIterationTime(took);
        game.Run(0.5);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.1);
    }
    state.counters["first time, ms"] = first * 1000;
}
BENCHMARK(OpenTheTasks)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(20);

}  // namespace
