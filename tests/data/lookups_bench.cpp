#include <benchmark/benchmark.h>

#include "economy/gamedata_handler.h"
#include "game.h"
#include "items/kinds/building.h"

using namespace tundrel;

namespace {

/// Questions that screens ask in every frame: each should take some tens of nanoseconds.
template <auto ask>
void LookUp(benchmark::State& state) {
    engine::world::Reset();
    Game game;
    Building::Create(0, 4, "Office", true, InventoryOwner::Me);
    for (auto _ : state) benchmark::DoNotOptimize(ask());
}

const std::string kitchen = "Kitchen", socks = "Socks", booth = "Booth FjordHouse Premium";

int RoomPrice() { return GamedataHandler::GetBuildingInfoData(kitchen, 3).AlpacaCoinCost; }
int RoomLimit() { return GamedataHandler::CurrentMaxRoomLimit(kitchen); }
int ProductValue() { return GamedataHandler::GetProductInfoData(socks, 40).RareValue; }
int MissionFood() { return GamedataHandler::GetTradingMissionInfoData(9, 40).FoodCost; }
int GearScore() { return GamedataHandler::GetGearScoreStats(90, Rarity::epic); }
int Decoration() { return GamedataHandler::GetItemStatTemplateData(booth).MinBiom; }

}  // namespace

BENCHMARK(LookUp<RoomPrice>)->Name("LookUp/RoomPrice");
BENCHMARK(LookUp<RoomLimit>)->Name("LookUp/RoomLimit");
BENCHMARK(LookUp<ProductValue>)->Name("LookUp/ProductValue");
BENCHMARK(LookUp<MissionFood>)->Name("LookUp/MissionFood");
BENCHMARK(LookUp<GearScore>)->Name("LookUp/GearScore");
BENCHMARK(LookUp<Decoration>)->Name("LookUp/Decoration");
