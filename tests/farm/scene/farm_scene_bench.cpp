#include <benchmark/benchmark.h>

#include <optional>

#include "engine/app/headless.h"
#include "engine/render/device.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/view_blend.h"

// A frame of the real farm when it is full: 40 alpacas, 30 workers and 60 rooms, all on the screen. At most 4 ms.
// What a graphics chip would do is left out, see tests/engine/render/farm_bench.cpp.

using namespace engine;
using namespace tundrel;

namespace {

constexpr int Rooms = 60, Alpacas = 40, Workers = 30, Floors = 8;

void FillTheFarm() {
    constexpr const char* types[] = {"Stable",  "ShearingRoom", "LoveShack", "Knittery",
                                     "Kitchen", "Office",       "Storage",   "LivingQuarter"};
    auto& inventory = Inventory::Instance();
    for (const auto& room : inventory.GetItemByIPlaceable(InventoryOwner::All)) room->Delete();
    for (int i = 0; i < Rooms; ++i) {
        const auto room = Building::Create(0, 1, types[i % std::size(types)], true, InventoryOwner::Me);
        room->GridID = 1;
        room->IsBuilded = true;
        for (int cell = 0; cell < 2; ++cell)
            room->GridIndicies->push_back(
                BaseGridSystem::Instance->GetCellID(i / Floors * 2 + cell, i % Floors, GridId(1)));
        room->SetControllerRoom(room->GetRoomID());
    }
    for (int i = 0; i < Alpacas; ++i)
        Alpaca::Create(0, 1, "Alpaca", true, Customview{inventory.GetRandomLookByRarity(Rarity(i % 5))},
                       InventoryOwner::Me);
    for (int i = 0; i < Workers; ++i)
        inventory.GetRandomHuman(1, "Worker", true, InventoryOwner::Me, HumanType::Employee);
}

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
