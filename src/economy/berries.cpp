#include "economy/berries.h"

#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

int Berries::CostFor(int eaten) { return eaten < 50 ? eaten + 1 : 5 * eaten - 195; }
int Berries::CostFor(const Alpaca& alpaca) { return CostFor(alpaca.PowerInfused); }

void Berries::Feed(Alpaca& alpaca) {
    auto& inventory = Inventory::Instance();
    inventory.ReduceCount(goods::Berry, CostFor(alpaca), true, 1, -1, InventoryOwner::Me);
    CombatStatContainer stats;
    stats.AddCombatStat(alpaca.CombatStats());
    stats.AddCombatStat(
        CombatStat{StatType::Coolness, GamedataHandler::GetBonbonCoolnessBuff(alpaca.SkillLevel().CombatLevel)});
    alpaca.SetCombatStats(stats.combatStats);
    ++alpaca.PowerInfused;
    inventory.SaveInventory(false);
}

}  // namespace tundrel
