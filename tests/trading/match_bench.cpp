#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/log.h"
#include "game.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/match/trading_match.h"

using namespace tundrel;

namespace {

/// Seconds of the market played in a second of the machine: more than 1,000.
void PlayAMatch(benchmark::State& state) {
    engine::log::SetPrinting(false);
    engine::world::Reset();
    engine::app::SetHomeFolder(std::filesystem::temp_directory_path() / "tundrel-bench");
    Game game;
    double played = 0;
    std::uint64_t seed = 0;
    for (auto _ : state) {
        auto mission = std::make_shared<TradingSequence>(*TradingLoadingManager::Mission(5, 20));
        mission->PlayerTraidingSet = mission->EnemyTraidingSet;
        TradingMatch match;
        match.Begin(TradingType::Mission, mission, ++seed);
        while (!match.runningSimulationComplete) match.Step();
        played += match.Now();
    }
    state.counters["times faster"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
}
BENCHMARK(PlayAMatch)->Unit(benchmark::kMillisecond);

}  // namespace
