#include <benchmark/benchmark.h>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"

using namespace tundrel;

namespace {

class Ear : public engine::Component {
public:
    void Hear(int id) { m_sum += id; }

private:
    int m_sum = 0;
};

/// The goal is a microsecond.
void EventWithTenListeners(benchmark::State& state) {
    for (int i = 0; i < 10; ++i)
        Bus::StartIDListening(EventName::ChangeAlpacaAccessoire, &engine::Object::Make("Ear").Add<Ear>(), &Ear::Hear);
    for (auto _ : state) Bus::TriggerEventWithID(EventName::ChangeAlpacaAccessoire, 7);
    engine::world::Reset();
}
BENCHMARK(EventWithTenListeners);

Inventory::InventorySave FarmOf(int items) {
    Inventory::InventorySave save;
    for (int i = 0; i < items; ++i) {
        ItemInfoS item;
        item.DS.L = 17;
        item.DS.IT = 7;
        item.DS.UI = 1000 + unsigned(i);
        item.DS.TI = 83;
        item.DS.iD = {3, 12, 40, 118, 2, 0, -1, 7};
        item.DS.sD = {"Granny's favourite", ""};
        save.itemsS.push_back(item);
    }
    return save;
}

/// All that a save asks of the frame in which it begins; the file is written behind its back. The goal is 2 ms.
void SnapshotOfTwoThousandItems(benchmark::State& state) {
    engine::log::SetPrinting(false);
    const auto home = std::filesystem::temp_directory_path() / "tundrel-bench";
    engine::app::SetHomeFolder(home);
    const auto farm = FarmOf(2000);
    engine::Object::Make("Game").Add<GameDataManager>();
    engine::world::Update();
    for (auto _ : state) {
        FileBasedPrefs::Store("inventorySave", farm, false);
        FileBasedPrefs::ManualySave();
    }
    engine::world::Reset();
    std::filesystem::remove_all(home);
}
BENCHMARK(SnapshotOfTwoThousandItems)->Unit(benchmark::kMillisecond);

/// The goal, with the making of the items, is 50 ms.
void ReadTwoThousandItems(benchmark::State& state) {
    const auto text = engine::json::Write(FarmOf(2000));
    for (auto _ : state) benchmark::DoNotOptimize(engine::json::Read<Inventory::InventorySave>(text));
}
BENCHMARK(ReadTwoThousandItems)->Unit(benchmark::kMillisecond);

}  // namespace
