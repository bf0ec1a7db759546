#include "economy/base_ressources_manager.h"

#include <algorithm>
#include <limits>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "farm/rooms/types/generator_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"

namespace tundrel {

static const engine::KnownType<BaseRessourcesManager> known("BaseRessourcesManager");
engine::Ref<BaseRessourcesManager> BaseRessourcesManager::Instance;

BaseRessourcesManager::Purse::Purse(int diamonds, int coins, int food, int wood, int metal)
    : AlpacaCoins(coins),
      Food(food),
      PremiumCoins(diamonds),
      Wood(wood),
      Metal(metal),
      Max_AlpacaCoins(coins),
      Max_Food(food) {}

void BaseRessourcesManager::Purse::UpdateMax() {
    const auto storage = Inventory::Instance().GetStorage();
    if (!storage) {
        lastCheckedStorageLevel = 0;
        lastSettedCoinMax = Max_AlpacaCoins;
        lastSettedFoodMax = Max_Food;
        lastSettedWoodMax = Max_Wood;
        lastSettedMetalMax = Max_Metal;
        return;
    }
    if (storage->Level() == lastCheckedStorageLevel) return;
    lastCheckedStorageLevel = storage->Level();
    const auto& row = GamedataHandler::GetResourceData(*storage);
    lastSettedCoinMax = row.GoldCapacity;
    lastSettedFoodMax = row.FoodCapacity;
    lastSettedWoodMax = row.WoodCapacity;
    lastSettedMetalMax = row.MetalCapacity;
}

void BaseRessourcesManager::Purse::ForceUpdate() {
    const auto storage = Inventory::Instance().GetStorage();
    if (!storage) return;
    const auto values = GamedataHandler::GetStorageValueInfo(*storage);
    const auto& row = GamedataHandler::GetResourceData(*storage);  // slots may lag behind the room
    lastSettedCoinMax = std::max(values.GoldCapacity, row.GoldCapacity);
    lastSettedFoodMax = std::max(values.FoodCapacity, row.FoodCapacity);
    lastSettedWoodMax = std::max(values.WoodCapacity, row.WoodCapacity);
    lastSettedMetalMax = std::max(values.MetalCapacity, row.MetalCapacity);
}

void BaseRessourcesManager::Created() {
    if (Instance) return object().Destroy();
    Instance = this;
    SaveOwners::Register(SAVEGAME_KEY_PURSE, this, [this](bool resetData) { ResetPurse(resetData); });
    ResetPurse(!FileBasedPrefs::HasKey(SAVEGAME_KEY_PURSE));
    Inventory::QueueAction(*this, [this] { CheckIventory(); });
}

void BaseRessourcesManager::ResetPurse(bool resetData) {
    const Purse fresh(startPremiumAmount, startAlpacaCoinAmount, startFoodAmount, 0, 0);
    if (resetData) FileBasedPrefs::Store(SAVEGAME_KEY_PURSE, fresh, true);
    // A new purse keeps its own limits until there is a storage room; the save holds only the amounts.
    m_purse = resetData ? fresh : FileBasedPrefs::Load<Purse>(SAVEGAME_KEY_PURSE).value_or(fresh);
    bool wasNegative = false;
    for (int Purse::* value : {&Purse::AlpacaCoins, &Purse::Food, &Purse::PremiumCoins, &Purse::Wood, &Purse::Metal}) {
        wasNegative |= m_purse.*value < 0;
        m_purse.*value = std::max(0, m_purse.*value);
    }
    if (wasNegative) Save();
    KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
}

void BaseRessourcesManager::CheckIventory() {
    auto& inventory = Inventory::Instance();
    const auto takeIn = [&](const char* key, auto&& add) {
        for (const auto& item : inventory.GetItemByName(key)) {
            add(int(item->Level()));
            item->Delete();
        }
    };
    takeIn(ALPACACOINKEY, [&](int amount) { AddAlpacaCoins(amount, false, true); });
    takeIn(PREMIUMCOINKEY, [&](int amount) { AddPremiumCoins(amount, true); });
    takeIn(WOODKEY, [&](int amount) { AddWood(amount, false, true); });
    takeIn(METALKEY, [&](int amount) { AddMetal(amount, false, true); });
    inventory.SaveInventory(false);
}

void BaseRessourcesManager::Save() { FileBasedPrefs::Store(SAVEGAME_KEY_PURSE, m_purse, true); }

bool BaseRessourcesManager::Add(int Purse::* value, int (Purse::*limit)(), const char* key, int amount, bool clamp,
                                bool updateBar) {
    int& held = m_purse.*value;
    const int room = std::max(0, (m_purse.*limit)() - held);  // a purse above its limit may still be spent from
    if (clamp) amount = std::min(amount, room);
    if (amount > room) return false;
    if (std::int64_t(held) + amount < 0) amount = 0;
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, key, amount);
    held += amount;
    if (updateBar) KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
    Save();
    return true;
}

bool BaseRessourcesManager::AddAlpacaCoins(int amount, bool clampOnMax, bool updateBarInstant) {
    return Add(&Purse::AlpacaCoins, &Purse::GetAlpacaCoinLimit, ALPACACOINKEY, amount, clampOnMax, updateBarInstant);
}
bool BaseRessourcesManager::AddFood(int amount, bool clampOnMax, bool updateBarInstant) {
    return Add(&Purse::Food, &Purse::GetFoodLimit, FOODKEY, amount, clampOnMax, updateBarInstant);
}
bool BaseRessourcesManager::AddWood(int amount, bool clampOnMax, bool updateBarInstant) {
    return Add(&Purse::Wood, &Purse::GetWoodLimit, WOODKEY, amount, clampOnMax, updateBarInstant);
}
bool BaseRessourcesManager::AddMetal(int amount, bool clampOnMax, bool updateBarInstant) {
    return Add(&Purse::Metal, &Purse::GetMetalLimit, METALKEY, amount, clampOnMax, updateBarInstant);
}

bool BaseRessourcesManager::AddPremiumCoins(int amount, bool updateBarInstant) {
    if (std::int64_t(m_purse.PremiumCoins) + amount < 0) return false;
    amount = std::min(amount, std::numeric_limits<int>::max() - m_purse.PremiumCoins);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, PREMIUMCOINKEY, amount);
    m_purse.PremiumCoins += amount;
    if (updateBarInstant) KVREventManager::TriggerEvent(EventName::UpdateResourceUI);
    Save();
    return true;
}

int BaseRessourcesManager::ShareOf(const char* key, int held, float percent) {
    const int limit = GetResourceCapacity(key);
    return std::clamp(engine::ToInt(percent / 100.0f * float(limit)), 0, std::max(0, limit - held));
}

void BaseRessourcesManager::AddResource(const ResourceItem& item) {
    const std::string& key = item.ItemTypeName();
    const int amount = int(std::min<uint>(item.Level(), std::numeric_limits<int>::max()));
    // A purse above its limit takes nothing more, and loses nothing either.
    const auto fitting = [&](int held) {
        const int fits = std::clamp(GetResourceCapacity(key) - held, 0, amount);
        Overflow::Note(key, amount - fits);
        return fits;
    };
    if (key == ALPACACOINKEY)
        AddAlpacaCoins(fitting(m_purse.AlpacaCoins), false, true);
    else if (key == FOODKEY)
        AddFood(fitting(m_purse.Food), false, true);
    else if (key == WOODKEY)
        AddWood(fitting(m_purse.Wood), false, true);
    else if (key == METALKEY)
        AddMetal(fitting(m_purse.Metal), false, true);
    else if (key == PREMIUMCOINKEY)
        AddPremiumCoins(amount, true);
    else if (key == "Quest Scrolls" || key == "Magic Fabric" || key == "AlpacaSlotUnlock" || key == "ColorPigment" ||
             key == "Auction Tickets") {
        auto& inventory = Inventory::Instance();
        if (!inventory.GetFirstItem(key)) ResourceItem::Create(0, 0, key, true, InventoryOwner::Me);
        if (const auto stack = inventory.GetFirstItem(key)) stack->ChangeLevel(stack->Level() + uint(amount));
        if (key == "Quest Scrolls") ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "COLEFM", amount);
    }
}

void BaseRessourcesManager::RemoveResource(const ResourceItem& item) {
    const std::string& key = item.ItemTypeName();
    const int amount = int(std::min<uint>(item.Level(), std::numeric_limits<int>::max()));
    if (key == ALPACACOINKEY)
        AddAlpacaCoins(-std::min(amount, m_purse.AlpacaCoins), false, true);
    else if (key == FOODKEY)
        AddFood(-std::min(amount, m_purse.Food), false, true);
    else if (key == WOODKEY)
        AddWood(-std::min(amount, m_purse.Wood), false, true);
    else if (key == METALKEY)
        AddMetal(-std::min(amount, m_purse.Metal), false, true);
    else if (key == PREMIUMCOINKEY)
        AddPremiumCoins(-std::min(amount, m_purse.PremiumCoins), true);
}

int BaseRessourcesManager::GetResourceCapacity(const std::string& key) {
    if (key == ALPACACOINKEY) return m_purse.GetAlpacaCoinLimit();
    if (key == FOODKEY) return m_purse.GetFoodLimit();
    if (key == WOODKEY) return m_purse.GetWoodLimit();
    if (key == METALKEY) return m_purse.GetMetalLimit();
    return 0;
}

int BaseRessourcesManager::GetOverallResourceProductionPerHour(const std::string& key) const {
    int amount = 0;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me)) {
        const auto room = building->SpawnedMesh ? building->SpawnedMesh->Get<GeneratorRoom>() : nullptr;
        if (room && room->GetGeneratedType() == key) amount += room->GetCurrentRessourcePerHour();
    }
    return amount;
}

std::string BaseRessourcesManager::RessourceFormating(int amount) {
    std::string text = std::to_string(amount);
    if (text.size() < 4) return text;
    for (int at = int(text.size()) - 3; at > 0; at -= 3) text.insert(std::size_t(at), " ");
    return text;
}

std::string BaseRessourcesManager::MapResourceEnumToItemTypeName(ResourceType type) {
    switch (type) {
        case ResourceType::AlpacaCoin:
            return ALPACACOINKEY;
        case ResourceType::Food:
            return FOODKEY;
        case ResourceType::Wood:
            return WOODKEY;
        case ResourceType::Metal:
            return METALKEY;
        default:
            return "";
    }
}

}  // namespace tundrel
