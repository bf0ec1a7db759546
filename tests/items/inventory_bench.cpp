#include <benchmark/benchmark.h>

#include <filesystem>

#include "core/kvr_utils.h"
#include "engine/base/log.h"
#include "items/pebble.h"

using namespace tundrel;

namespace {

/// Saves as much about itself as an alpaca does.
class Friend : public Pebble {
public:
    using Pebble::Pebble;
    IBM GetIBM() const override {
        IBM record = Item::GetIBM();
        record.IT = Number;
        record.iD = {int(UniqueID % 50), 1, 12, 2, 0, 0, 0};
        record.sD = {JsonHelper::ToJson(stats), "3*4*2*0*0*0*1", "", "", "Dolly", gear.ToShortJson()};
        return record;
    }
    static void Create(uint level, const std::string& typeName) {
        std::make_shared<Friend>(level, typeName, InventoryOwner::Me)->Store(0, true);
    }
    static std::shared_ptr<Item> Read(const IBM& record, const std::string& typeName, bool) {
        auto item = std::make_shared<Friend>(record.L, typeName, record.O);
        item->Store(record.UI, false);
        item->stats = JsonHelper::FromJson<CombatStat>(record.Text(0));
        item->gear = EquippedItems::FromSaved("", &record.Text(5));
        return item;
    }
    std::vector<CombatStat> stats{
        {StatType::BaseAttraction, 120}, {StatType::AttractionSpeed, 40}, {StatType::Coolness, 7}};
    EquippedItems gear{
        EquippedItemsSet{{{SlotPosition::AlpacaAccessoirie, 1200}, {SlotPosition::AlpacaAccessoirie, 0}}}};
};

const Item::Kind friends{Pebble::Number, Pebble::Tag, nullptr, &Friend::Read};

void CleanWorld() {
    engine::log::SetPrinting(false);
    engine::world::Reset();
    const auto home = std::filesystem::temp_directory_path() / "tundrel-bench";
    std::filesystem::remove_all(home);
    engine::app::SetHomeFolder(home);
}

void FillFarm(Game& game) {
    const auto types = game.inventory().GetAllTypesByCategory("boothdecoration");
    for (int i = 0; i < 2000; ++i) Friend::Create(uint(i % 100), types[std::size_t(i) % types.size()]);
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
    for (auto _ : state) game.inventory().ResetInventory(false);
}

}  // namespace

BENCHMARK(SaveFarm)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadFarm)->Unit(benchmark::kMillisecond);
