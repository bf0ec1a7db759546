#include "trading/outcome/better_team.h"

#include <algorithm>

#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr float HardlyWeaker = 0.85f;

std::vector<Shared<Alpaca>> AtHome() {
    auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    const auto team = Booth::GetBoothAlpaca();
    std::erase_if(herd, [&](auto& alpaca) { return alpaca->IsExpecting() || std::ranges::count(team, alpaca) > 0; });
    return herd;
}

int PowerOf(const Shared<Alpaca>& alpaca) { return alpaca ? GetTradingPower(*alpaca) : 0; }

int Liking(CustomerTrend trend, const Shared<Alpaca>& alpaca) {
    return alpaca ? CombatStatContainer::GetTrendDmg(trend, alpaca->GetEquippedCombatStats()) : 0;
}

int Liking(CustomerTrend trend, const Shared<DecorationItem>& piece) {
    return piece ? CombatStatContainer::GetTrendDmg(trend, piece->CombatStats()) : 0;
}

}  // namespace

Shared<Alpaca> WhoMayRest() {
    const auto team = Booth::GetBoothAlpaca();
    if (int(team.size()) < Booth::GetMaxAlpacaSlots()) return nullptr;
    const auto weakest = std::ranges::min_element(team, {}, PowerOf);
    return weakest == team.end() ? nullptr : *weakest;
}

Shared<Alpaca> StrongerAtHome() {
    if (Booth::GetMaxAlpacaSlots() == 0) return nullptr;
    const auto herd = AtHome();
    const auto best = std::ranges::max_element(herd, {}, PowerOf);
    return best != herd.end() && PowerOf(*best) > PowerOf(WhoMayRest()) ? *best : nullptr;
}

Shared<Item> BetterLiked(CustomerTrend trend) {
    Shared<Item> best;
    int most = 0;
    const auto resting = WhoMayRest();
    for (const auto& alpaca : AtHome()) {
        const int gain = Liking(trend, alpaca) - Liking(trend, resting);
        if (gain > most && float(PowerOf(alpaca)) >= HardlyWeaker * float(PowerOf(resting))) best = alpaca, most = gain;
    }
    const auto& inventory = Inventory::Instance();
    const auto booth = inventory.OwnBooth();
    if (!booth) return best;
    const auto powerOf = [&](const Shared<DecorationItem>& piece) {
        return piece ? piece->PowerInEquipment(booth->Equipment(), booth->TradingPowerLevel()) : 0;
    };
    for (const auto& slot : booth->Equipment().EquipSlots) {
        const auto present = inventory.GetDecoItem(slot.DynID);
        for (const auto& piece : inventory.GetDecoration(InventoryOwner::Me, false)) {
            if (piece->m_slotPosition != slot.slotPosition) continue;
            const int gain = Liking(trend, piece) - Liking(trend, present);
            if (gain > most && powerOf(piece) >= HardlyWeaker * powerOf(present)) best = piece, most = gain;
        }
    }
    return best;
}

}  // namespace tundrel
