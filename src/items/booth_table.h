#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "items/line_up.h"

namespace tundrel {

class Alpaca;
class Booth;
class DecorationItem;
class Item;
class Worker;

/// The items of one side: who stands in the booth, and the booth itself, if there is one.
struct BoothTable {
    tundrel::InventoryOwner InventoryOwner{};
    engine::Shared<tundrel::Booth> Booth;
    std::vector<engine::Shared<Alpaca>> Alpacas;
    std::vector<engine::Shared<tundrel::Worker>> Worker;

    static engine::Shared<BoothTable> OfPlayer();  ///< with the booth only if there is one
};

// New items for this owner, in the order of the elements
BoothTable GetBoothTable(const TradingSet& set, InventoryOwner owner);
engine::Shared<Booth> GetBooth(const TradingSet& set, InventoryOwner owner);  ///< none without one
std::vector<engine::Shared<Alpaca>> GetAlpacas(const TradingSet& set, InventoryOwner owner);
std::vector<engine::Shared<Worker>> GetWorker(const TradingSet& set, InventoryOwner owner);

// What is owned joins the elements that are there.
void setBooth(TradingSet& set, const Booth& booth);
void setBoothByDecoration(TradingSet& set, const std::vector<engine::Shared<DecorationItem>>& pieces);
void setAlpaca(TradingSet& set, const std::vector<engine::Shared<Alpaca>>& alpacas);
void setWorker(TradingSet& set, const std::vector<engine::Shared<Worker>>& workers);

// What they are worth
int GetTradingPower(const Item& member);  ///< the booth, an alpaca or a worker, with all that is worn
std::vector<CombatStat> GetCombatStats(const EquippableSpawnElement& element);  ///< with those of what is carried
uint GetTradingPowerLevel(const EquippableSpawnElement& element);
int GetSumOfPowerEstimates(const TradingSet& set);
int GetTrendAffinity(const TradingSet& set, CustomerTrend trend);  ///< what guests of that trend see in this side

}  // namespace tundrel
