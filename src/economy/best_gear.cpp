#include <algorithm>
#include <map>

#include "economy/progress_manager.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"

// The best team and booth that the player could send, put together from copies of what he owns.
namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr auto Copies = InventoryOwner::TradingObjects;  // these are never saved
constexpr int ByPower = 0;

template <class Gear>
Shared<Gear> WithValuesOf(const Gear& original, Shared<Gear> copy) {
    copy->SetCombatStats(original.CombatStats());
    copy->SetRarity(original.ItemRarity());
    return copy;
}

Shared<Booth> BestBooth(uint playerLevel) {
    auto booth = Booth::Create(0, 1, std::string(Booth::BOOTH_KEY), true, Copies);
    for (const auto& piece : Inventory::Instance().GetDecoration(Me, true))
        if (piece->CheckItemImprovementOnSlot(booth->Equipment(), playerLevel, 0))
            booth->EquipItem(
                WithValuesOf(*piece, DecorationItem::Create(0, piece->Level(), piece->ItemTypeName(), true, Copies)));
    return booth;
}

template <class Character>
std::vector<Shared<Character>> First(std::vector<Shared<Character>> sorted, int count) {
    sorted.resize(std::min(sorted.size(), std::size_t(std::max(count, 0))));
    return sorted;
}

/// Of each type the strongest, as many as there are sellers.
std::vector<Shared<FarmProduct>> BestProducts(std::size_t sellers) {
    std::map<std::string, std::vector<Shared<FarmProduct>>> byType;
    for (const auto& product : Inventory::Instance().GetProducts(Me, true)) {
        auto& kept = byType[product->ItemTypeName()];
        if (kept.size() < sellers) {
            kept.push_back(product);
            continue;
        }
        const auto weaker = std::ranges::find_if(kept, [&](auto& one) { return one->Level() < product->Level(); });
        if (weaker != kept.end()) *weaker = product;
    }
    std::vector<Shared<FarmProduct>> copies;
    for (const auto& [type, kept] : byType)
        for (const auto& product : kept)
            copies.push_back(WithValuesOf(
                *product, FarmProduct::Create(0, product->Level(), type, true, product->GetCustomView(), Copies)));
    return copies;
}

/// He takes what makes him stronger, and leaves to the next one what he gave up for something better.
void Dress(Worker& seller, std::vector<Shared<FarmProduct>>& products, uint playerLevel) {
    std::vector<Shared<FarmProduct>> tried;
    for (auto product = products.begin(); product != products.end();) {
        const int combatLevel = int(seller.SkillLevel().CombatLevel);
        if (!(*product)->CheckItemImprovementOnSlot(seller.Equipment(), playerLevel, combatLevel)) {
            ++product;
            continue;
        }
        const int weakest = seller.GetBadestSlot((*product)->ItemTypeName());
        if (weakest >= 0 && seller.Equipment().EquipSlots[std::size_t(weakest)].DynID != 0)
            seller.UnequipItem(
                Inventory::Instance().GetItemByID(seller.Equipment().EquipSlots[std::size_t(weakest)].DynID));
        seller.EquipItem(*product);
        tried.push_back(*product);
        product = products.erase(product);
    }
    const auto worn = seller.GetEquippedItem();
    for (const auto& product : tried)
        if (std::ranges::find(worn, product) == worn.end()) products.push_back(product);
}

}  // namespace

void ProgressManager::UpdateBestGear(uint playerLevel) {
    auto& inventory = Inventory::Instance();
    for (const auto& item : inventory.GetItemsByOwner(Copies)) item->Delete();
    OptimalPlayerTraidingSet = {};
    setBooth(OptimalPlayerTraidingSet, *BestBooth(playerLevel));

    TradingSet team;  // without what they wear now
    setAlpaca(team,
              First(inventory.GetAlpacasSortedBySortingType(true, Me, ByPower, false), Booth::GetMaxAlpacaSlots()));
    setWorker(team, First(inventory.GetWorkerSortedBySortingType(Me, ByPower, false), Booth::GetMaxWorkerSlots()));
    for (auto& element : team.spawnElements) element.equipedSpawnElements.clear();

    setAlpaca(OptimalPlayerTraidingSet, GetAlpacas(team, Copies));
    const auto sellers = GetWorker(team, Copies);
    auto products = BestProducts(sellers.size());
    for (const auto& seller : sellers) Dress(*seller, products, playerLevel);
    setWorker(OptimalPlayerTraidingSet, sellers);
}

}  // namespace tundrel
