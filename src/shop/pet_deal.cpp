#include "shop/pet_deal.h"

#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "farm/characters/newcomers.h"
#include "framework/ask_to_proceed.h"
#include "items/inventory.h"

namespace tundrel {

namespace {

bool IsOwned(const std::string& type) { return bool(Inventory::Instance().GetFirstItem(type)); }

void Adopt(const std::string& type, int price) {
    auto& purse = *BaseRessourcesManager::Instance;
    if (IsOwned(type) || !purse.Purchase_WithPremium(price)) return;
    WelcomeNewPet(type);
    Inventory::Instance().SaveInventory(false);
    TellGladly(LocaHelper::GetPhrase("PurchaseOfXWasSuccesful", LocaHelper::GetItemName(type)));
    Report("pet_purchase",
           {{"pet_name", type}, {"diamonds_used", price}, {"diamonds_final", purse.PlayerPurse().PremiumCoins}});
}

}  // namespace

bool PetDeal::CanPay(int price) { return BaseRessourcesManager::Instance->CanPurchaseWithPremium(price); }

void PetDeal::AdoptOrShow(const std::string& type, int price) {
    if (IsOwned(type)) return ShowPet(type);
    AskToProceed(LocaHelper::GetItemName(type), price, [type, price] { Adopt(type, price); });
}

}  // namespace tundrel
