#include <benchmark/benchmark.h>

#include "engine/app/headless.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/characters/navigation/navigation_manager.h"

// The longest way there is: both grids at full size, nothing but stairs. At most 0.1 ms.

using namespace tundrel;

namespace {

struct FullOfStairs : private engine::Headless, FarmWithRooms {
    engine::Shared<Building> from, to;

    FullOfStairs() {
        for (const auto& grid : grids.gridSystems) {
            const GridId id(grid->GridID);
            grid->gridDimension = {id == Barn ? 35 : 15, 8};
            grid->m_cellGrid.Resize(grid->gridDimension);
            for (int x = 0; x < grid->gridDimension.x; ++x)
                for (int y = 0; y < 8; ++y) (id == Barn ? from : to) = Build("Stairs", {x, y}, id);
        }
    }
    std::size_t LongestPath() const {
        int rooms = 1000;
        return NavigationManager::Instance->GetPath(to, from, rooms).size();
    }
};

void LongestPath(benchmark::State& state) {
    const FullOfStairs farm;
    std::size_t points = 0;
    for (auto _ : state) points = farm.LongestPath();
    if (points < 60) state.SkipWithError("there is no way");
    state.counters["points"] = double(points);
}
BENCHMARK(LongestPath)->Unit(benchmark::kMicrosecond);

/// The first one after a room has come or gone.
void LongestPathAnew(benchmark::State& state) {
    const FullOfStairs farm;
    auto& cell = *farm.grids.GetGridSystem(Barn)->m_cellGrid.At({20, 7});
    const auto room = cell.room;
    for (auto _ : state) {
        cell.room = cell.room ? nullptr : room;
        benchmark::DoNotOptimize(farm.LongestPath());
    }
}
BENCHMARK(LongestPathAnew)->Unit(benchmark::kMicrosecond);

}  // namespace
