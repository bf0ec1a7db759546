#include "shop/storage_fill.h"

#include <algorithm>

#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/math.h"
#include "scenes/play_sound.h"

namespace tundrel {

namespace {

using Manager = BaseRessourcesManager;
using Purse = Manager::Purse;

struct Supply {
    ResourceType type;
    int Purse::* held;
    int (Purse::*limit)();
    bool (Manager::*add)(int amount, bool clampOnMax, bool updateBarInstant);
    SoundType sound;
};
constexpr Supply supplies[] = {
    {ResourceType::AlpacaCoin, &Purse::AlpacaCoins, &Purse::GetAlpacaCoinLimit, &Manager::AddAlpacaCoins,
     SoundType::ItemCollect_Gold},
    {ResourceType::Food, &Purse::Food, &Purse::GetFoodLimit, &Manager::AddFood, SoundType::ItemCollect_Food},
    {ResourceType::Wood, &Purse::Wood, &Purse::GetWoodLimit, &Manager::AddWood, SoundType::ItemCollect_Wood},
    {ResourceType::Metal, &Purse::Metal, &Purse::GetMetalLimit, &Manager::AddMetal, SoundType::ItemCollect_Metal},
};

const Supply* Find(ResourceType type) {
    const auto found = std::ranges::find(supplies, type, &Supply::type);
    return found == std::end(supplies) ? nullptr : found;
}

}  // namespace

StorageFill StorageFill::Of(ResourceType type, FillState state) {
    const auto* supply = Find(type);
    if (!supply || !Manager::Instance) return {};
    auto& purse = Manager::Instance->PlayerPurse();
    StorageFill fill{.held = purse.*supply->held, .limit = (purse.*supply->limit)()};
    fill.amount = fill.limit - fill.held;
    if (state == FillState::Perc10) fill.amount = engine::ToInt(float(fill.limit) * 0.1f);
    if (state == FillState::Perc50) fill.amount = engine::ToInt(float(fill.limit) * 0.5f);
    fill.isPossible = fill.amount > 0 && fill.held + fill.amount <= fill.limit;
    fill.price = Manager::Instance->GetPremiumCost(type, std::max(0, fill.amount));
    if (state != FillState::Free) return fill;

    fill.price = 0;
    fill.amount = GamedataHandler::GetStorageFillFreeRessource(type);
    fill.isPossible = fill.isPossible && fill.amount > 0;
    return fill;
}

bool StorageFill::Buy(ResourceType type, const StorageFill& asked) {
    const auto now = Of(type, FillState::Full);
    const int amount = std::min(asked.amount, now.amount);
    if (amount <= 0) return false;
    const int price = std::min(asked.price, Manager::Instance->GetPremiumCost(type, amount));
    if (price > 0 && !Manager::Instance->Purchase_WithPremium(price)) return false;
    Give(type, amount);
    return true;
}

void StorageFill::Give(ResourceType type, int amount) {
    const auto* supply = Find(type);
    if (!supply) return;
    (Manager::Instance.Get()->*supply->add)(amount, true, false);
    PlaySound(supply->sound);
}

}  // namespace tundrel
