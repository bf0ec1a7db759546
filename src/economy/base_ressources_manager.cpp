#include "economy/base_ressources_manager.h"

#include <algorithm>
#include <limits>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"

namespace tundrel {

static const engine::KnownType<BaseRessourcesManager> known;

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
        lastSettedWoodMax = lastSettedMetalMax = 0;
        return;
    }
    if (storage->Level() == lastCheckedStorageLevel) return;
    lastCheckedStorageLevel = storage->Level();
    const auto& row = GamedataHandler::GetResourceData(*storage);
    for (const auto& kind : Resources) this->*kind.limit = row.*kind.capacity;
}

void BaseRessourcesManager::Purse::ForceUpdate() {
    const auto storage = Inventory::Instance().GetStorage();
    if (!storage) return;
    const auto shelves = GamedataHandler::GetStorageValueInfo(*storage);
    const auto& row = GamedataHandler::GetResourceData(*storage);  // slots may lag behind the room
    for (const auto& kind : Resources) this->*kind.limit = std::max(shelves.*kind.capacity, row.*kind.capacity);
}

// --- What there is to know of a kind

int Resource::Held() const { return BaseRessourcesManager::Instance->PlayerPurse().*held; }

int Resource::Limit() const {
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    purse.UpdateMax();
    return purse.*limit;
}

const Resource* Resource::Of(ResourceType type) {
    const auto* found = std::ranges::find(Resources, type, &Resource::type);
    return found == std::end(Resources) ? nullptr : found;
}

const Resource* Resource::Of(const std::string& item) {
    const auto* found = std::ranges::find(Resources, item, &Resource::item);
    return found == std::end(Resources) ? nullptr : found;
}

const Resource* Resource::MadeIn(const std::string& room) {
    const auto* found = std::ranges::find(Resources, room, &Resource::room);
    return found == std::end(Resources) ? nullptr : found;
}

int BaseRessourcesManager::GetResourceCapacity(const std::string& key) {
    const auto* kind = Resource::Of(key);
    return kind ? kind->Limit() : 0;
}

std::string BaseRessourcesManager::MapResourceEnumToItemTypeName(ResourceType type) {
    const auto* kind = Resource::Of(type);
    return kind ? kind->item : "";
}

// --- From the save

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
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

void BaseRessourcesManager::CheckIventory() {
    auto& inventory = Inventory::Instance();
    for (const char* key : {ALPACACOINKEY, PREMIUMCOINKEY, WOODKEY, METALKEY})
        for (const auto& item : inventory.GetItemByName(key)) {
            AddResource(ResourceItem(item->Level(), key, InventoryOwner::Me));
            item->Delete();
        }
    inventory.SaveInventory(false);
}

void BaseRessourcesManager::Save() { FileBasedPrefs::Store(SAVEGAME_KEY_PURSE, m_purse, true); }

// --- Adding and spending

int BaseRessourcesManager::Add(ResourceType kind, int amount, bool updateBarInstant) {
    const auto* resource = Resource::Of(kind);
    if (!resource) return amount;
    amount = std::max(0, amount);
    const int fitting = std::clamp(resource->Limit() - resource->Held(), 0, amount);
    return Change(kind, fitting, false, updateBarInstant) ? amount - fitting : amount;
}

bool BaseRessourcesManager::Change(ResourceType kind, int amount, bool clampOnMax, bool updateBarInstant) {
    const auto& resource = *Resource::Of(kind);
    int& held = m_purse.*resource.held;
    const int room = std::max(0, resource.Limit() - held);  // a purse above its limit may still be spent from
    if (clampOnMax) amount = std::min(amount, room);
    if (amount > room) return false;
    if (std::int64_t(held) + amount < 0) amount = 0;
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, resource.item, amount);
    held += amount;
    if (updateBarInstant) Bus::TriggerEvent(EventName::UpdateResourceUI);
    Save();
    return true;
}

bool BaseRessourcesManager::AddPremiumCoins(int amount, bool updateBarInstant) {
    if (std::int64_t(m_purse.PremiumCoins) + amount < 0) return false;
    amount = std::min(amount, std::numeric_limits<int>::max() - m_purse.PremiumCoins);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, PREMIUMCOINKEY, amount);
    m_purse.PremiumCoins += amount;
    if (updateBarInstant) Bus::TriggerEvent(EventName::UpdateResourceUI);
    Save();
    return true;
}

void BaseRessourcesManager::AddResource(const ResourceItem& item) {
    const std::string& key = item.ItemTypeName();
    const int amount = int(std::min<uint>(item.Level(), std::numeric_limits<int>::max()));
    if (const auto* kind = Resource::Of(key))
        Overflow::Note(key, Add(kind->type, amount));
    else if (key == PREMIUMCOINKEY)
        AddPremiumCoins(amount, true);
    else if (key == goods::Scrolls || key == goods::Fabric || key == goods::Key || key == goods::Pigment ||
             key == goods::Tickets) {
        auto& inventory = Inventory::Instance();
        if (!inventory.GetFirstItem(key)) ResourceItem::Create(0, 0, key, true, InventoryOwner::Me);
        if (const auto stack = inventory.GetFirstItem(key)) stack->ChangeLevel(stack->Level() + uint(amount));
        if (key == goods::Scrolls) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "COLEFM", amount);
    }
}

void BaseRessourcesManager::RemoveResource(const ResourceItem& item) {
    const std::string& key = item.ItemTypeName();
    const int amount = int(std::min<uint>(item.Level(), std::numeric_limits<int>::max()));
    if (const auto* kind = Resource::Of(key))
        Change(kind->type, -std::min(amount, kind->Held()), false, true);
    else if (key == PREMIUMCOINKEY)
        AddPremiumCoins(-std::min(amount, m_purse.PremiumCoins), true);
}

std::string BaseRessourcesManager::RessourceFormating(int amount) {
    std::string text = std::to_string(amount);
    if (text.size() < 4) return text;
    for (int at = int(text.size()) - 3; at > 0; at -= 3) text.insert(std::size_t(at), " ");
    return text;
}

}  // namespace tundrel
