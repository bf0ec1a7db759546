#include <benchmark/benchmark.h>

#include "farm/jobs/working_farm.h"

// A farm with forty jobs opens, and its jobs catch up with all the time that the player was away: a year may cost no
// more than a minute. At most 2 ms.

using namespace tundrel;

namespace {

struct FullFarm : WorkingFarm {
    FullFarm() {
        constexpr const char* Types[] = {"Spindle", "Kitchen", "ShearingRoom", "Knittery"};
        using enum RoomProcess;
        for (int i = 0; i < 20; ++i) {
            const RoomId cell(i);
            const auto building = Build(Types[i % 4], cell);
            Show(building);
            const auto process = i % 4 == 1 ? GenerateResources : i % 4 == 0 ? CraftingSpindle : Produce;
            const auto alpaca = Settle(cell);
            if (i % 4 == 2)
                Put(IDRef::Creature(alpaca->UniqueID, Grid, cell), {{0, 30, int(DynamicProcess::Shearing), 0, 10}});
            else
                Put(IDRef::Room(Grid, cell), {{0, 60, int(process), building->UniqueID}});
            Put(IDRef::Creature(alpaca->UniqueID), {{0, 3600, int(DynamicProcess::BaseEmote)}});
        }
        Put(IDRef::Feature(ExternalProcess::EndlessTicketCounter, 0), {{0, 3600, 3, 0, 3}});
        jobs.SaveOnDestroy();
    }
};

void OpensAfter(benchmark::State& state, double seconds) {
    for (auto _ : state) {
        state.PauseTiming();
        {
            FullFarm farm;
            engine::clock::Sleep(seconds);
            state.ResumeTiming();
            farm.jobs.RemoveAllEvents(false);
            farm.jobs.SanityChecks();
            PlayFrames(20);
            state.PauseTiming();
        }
        engine::world::Reset();
        state.ResumeTiming();
    }
}

void FarmAfterAMinute(benchmark::State& state) { OpensAfter(state, 60); }
void FarmAfterAYear(benchmark::State& state) { OpensAfter(state, 365 * 86400.0); }
BENCHMARK(FarmAfterAMinute)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(FarmAfterAYear)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
