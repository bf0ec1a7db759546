#include <benchmark/benchmark.h>

#include "engine/app/headless.h"
#include "farm/characters/built_rooms.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "scenes/game_start.h"

// The longest way there is: both grids at full size, nothing but stairs. At most 0.1 ms.

using namespace tundrel;

namespace {

struct FullOfStairs {
    engine::Headless game;
    engine::Shared<Building> from, to;

    FullOfStairs() {
        StartServices();
        StartFarmManagers();
        game.RunUntil([] { return Inventory::IsLoaded(); });
        for (const auto& grid : BaseGridSystem::Instance->gridSystems) {
            grid->gridDimension = {grid->GridID == 1 ? 35 : 15, 8};
            for (int x = 0; x < grid->gridDimension.x; ++x)
                for (int y = 0; y < 8; ++y)
                    (grid->GridID == 1 ? from : to) = PutUp("Stairs", GridId(grid->GridID), {x, y});
        }
    }
};

void LongestPath(benchmark::State& state) {
    FullOfStairs farm;
    const auto& ways = engine::Object::Make("Navigation").Add<NavigationManager>();
    std::size_t points = 0;
    for (auto _ : state) {
        int rooms = 1000;
        points = ways.GetPath(farm.to, farm.from, rooms).size();
    }
    if (points < 60) state.SkipWithError("there is no way");
    state.counters["points"] = double(points);
}
BENCHMARK(LongestPath)->Unit(benchmark::kMicrosecond);

/// The first one after a room has come or gone.
void LongestPathAnew(benchmark::State& state) {
    FullOfStairs farm;
    const auto& ways = engine::Object::Make("Navigation").Add<NavigationManager>();
    auto& cells = BaseGridSystem::Instance->gridSystems[0]->m_cellGrid;
    const auto corner = cells.At({20, 7})->room;
    for (auto _ : state) {
        cells.At({20, 7})->room = cells.At({20, 7})->room ? nullptr : corner;
        int rooms = 1000;
        benchmark::DoNotOptimize(ways.GetPath(farm.to, farm.from, rooms));
    }
}
BENCHMARK(LongestPathAnew)->Unit(benchmark::kMicrosecond);

}  // namespace
