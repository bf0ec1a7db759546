#include "shop/pack_goods.h"

#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "scenes/play_sound.h"
#include "shop/in_app_purchasing_store.h"

namespace tundrel {

namespace {

void LetFly(const std::string& type, int pieces) {
    if (const auto store = InAppPurchasingStore::Instance) store->SpawnItemParticle(type, pieces);
}

}  // namespace

void pack_goods::GiveDiamonds(int amount, int pieces) {
    BaseRessourcesManager::Instance->AddPremiumCoins(amount, false);
    LetFly(BaseRessourcesManager::PREMIUMCOINKEY, pieces);
    PlaySound(SoundType::Buy_Diamonds);
}

void pack_goods::GiveCounted(const std::string& type, int amount, int pieces) {
    BaseRessourcesManager::Instance->AddResource(ResourceItem(uint(amount), type, InventoryOwner::Me));
    Inventory::Instance().SaveInventory(false);
    LetFly(type, pieces);
}

void pack_goods::GiveStack(const std::string& type, int amount, int pieces) {
    PremiumItem::Create(0, 1, type, amount, true, InventoryOwner::Me);
    Inventory::Instance().SaveInventory(false);
    LetFly(type, pieces);
}

namespace {

const PackGoods useables("com.quillmere.tundrel.diamonduseablespackage1", [] {
    pack_goods::GiveDiamonds(800);
    pack_goods::GiveStack(goods::GoldenMegaphone, 3);
});

}  // namespace

}  // namespace tundrel
