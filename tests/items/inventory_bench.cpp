/*
 * Measures how long it takes to save and to load the inventory of a large farm. Both benchmarks
 * begin with an empty home folder, build a Game and fill it, all outside the timed loop; the
 * loading one also saves once beforehand, so that there is a text to read.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/log.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"

using namespace tundrel;

namespace {

// Has to run before a Game is made, or the game would start from the save an earlier run left
// behind. Printing is switched off so that log output does not count into the times.
void CleanWorld() {
    engine::log::SetPrinting(false);
    engine::world::Reset();
    const auto home = std::filesystem::temp_directory_path() / "tundrel-bench";
    std::filesystem::remove_all(home);
    engine::app::SetHomeFolder(home);
}

/// What a player has collected after a year: 2,000 things.
void FillFarm(Game& game) {
    constexpr auto Me = InventoryOwner::Me;
    auto& inventory = game.inventory();
    const auto pieces = inventory.GetAllTypesByCategory("boothdecoration");
    const auto products = inventory.GetAllTypesByCategory("products");
    const std::vector<CombatStat> stats{
        {StatType::BaseAttraction, 120}, {StatType::AttractionSpeed, 40}, {StatType::CriticalAttractionBonus, 35}};
    for (int i = 0; i < 40; ++i) {
        // Each alpaca gets a look of its own, so 40 different looks are saved as well.
        const auto alpaca = Alpaca::Create(0, 30, "Alpaca", true, Customview{inventory.AddLookStat({.C0 = i})}, Me);
        alpaca->SetName("Dolly");
        alpaca->SetCombatStats(stats);
        alpaca->ResizeEquipment(3);
    }
    for (int i = 0; i < 30; ++i) Worker::Create(0, 25, "Worker", true, {}, Me, true);
    for (int i = 0; i < 60; ++i) {
        const auto room = Building::Create(0, 3, "Kitchen", true, Me);
        *room->GridIndicies = {i, i + 8};
        room->roomInformation->SubUpgrades = {1, 2, 3, 4};
    }
    // The remainder walks through all the types in turn; an empty list of types would divide by
    // zero.
    for (int i = 0; i < 1270; ++i)
        DecorationItem::Create(0, 40, pieces[std::size_t(i) % pieces.size()], true, Me)->SetCombatStats(stats);
    for (int i = 0; i < 600; ++i)
        FarmProduct::Create(0, 40, products[std::size_t(i) % products.size()], true, std::nullopt, Me)
            ->SetCombatStats(stats);
}

void SaveFarm(benchmark::State& state) {
    CleanWorld();
    Game game;
    FillFarm(game);
    for (auto _ : state) game.inventory().SaveInventory(true);
}

void LoadFarm(benchmark::State& state) {
    CleanWorld();
    Game game;
    FillFarm(game);
    game.inventory().SaveInventory(true);
    for (auto _ : state) game.inventory().ResetInventory(false);  // writes it once more, too
}

}  // namespace

BENCHMARK(SaveFarm)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadFarm)->Unit(benchmark::kMillisecond);
