#include "tutorials/lessons/first_team.h"

#include <algorithm>

#include "core/event_bus.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "items/booth_table.h"
#include "items/factory_data.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "tutorials/acts.h"

namespace tundrel {

static const std::string Socks = "Socks";

void FillBooth() {
    for (const auto& alpaca : AlpacasIn("Entrance")()) Seat(alpaca, "Stable");
    for (const auto& helper : HelpersIn("Entrance")()) Seat(helper, "BoothShowcase", false);
    const auto resting = AlpacasIn("Stable")();
    if (AlpacasIn("BoothShowcase")().empty() && !resting.empty()) Seat(resting.front(), "BoothShowcase", false);
    constexpr int Everybody = -1;
    if (NavigationManager::Instance) NavigationManager::Instance->SetInstantToTarget(Everybody);
}

bool IsSomebodyDressed() {
    return std::ranges::any_of(Inventory::Instance().GetWorker(InventoryOwner::All),
                               [](auto& helper) { return !helper->GetEquippedItem().empty(); });
}

ProductRecipe LearnSocks() {
    static const LookStats RedWithYellowHearts{.C0 = 1, .C0T = int(ColorType::advanced), .C1 = 5, .C2 = 5};
    ProductRecipe recipe(Socks, FindRoom("Knittery"));
    recipe.Learn();
    recipe.SetFirstLook(RedWithYellowHearts);
    return recipe;
}

void KnitSocks() {
    const auto recipe = LearnSocks();
    const bool hasPair = !Inventory::Instance().GetItemByName(Socks, InventoryOwner::Me).empty();
    if (recipe.Level() == 0 || (!hasPair && !IsSomebodyDressed())) recipe.FillForFree();
}

void DressHelpers() {
    KnitSocks();
    if (IsSomebodyDressed()) return;
    const auto helpers = Inventory::Instance().GetWorker(InventoryOwner::All);
    auto helper = helpers.begin();
    for (const auto& pair : Inventory::Instance().GetItemByName(Socks, InventoryOwner::Me))
        if (helper != helpers.end()) (*helper++)->EquipItem(pair);
}

int PiecesOnBooth() {
    const auto booth = Inventory::Instance().OwnBooth();
    return booth ? int(booth->GetEquippedItem().size()) : 0;
}

void PutOnBooth(const engine::Shared<Item>& piece) {
    const auto booth = Inventory::Instance().OwnBooth();
    if (!booth || !piece) return;
    booth->EquipItem(piece);
    Bus::TriggerEventGeneric(EventName::SpawnBooth, {EventArgSpec(BoothTable::OfPlayer())});
    Inventory::Instance().SaveInventory(false);
}

}  // namespace tundrel
