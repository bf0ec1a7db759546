#include "shop/storage_fill.h"

#include <algorithm>

#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/resources.h"
#include "engine/base/math.h"
#include "scenes/play_sound.h"

namespace tundrel {

using Manager = BaseRessourcesManager;

StorageFill StorageFill::Of(ResourceType type, FillState state) {
    const auto* supply = Resource::Of(type);
    if (!supply || !Manager::Instance) return {};
    StorageFill fill{.held = supply->Held(), .limit = supply->Limit()};
    fill.amount = fill.limit - fill.held;
    if (state == FillState::Perc10) fill.amount = engine::ToInt(float(fill.limit) * 0.1f);
    if (state == FillState::Perc50) fill.amount = engine::ToInt(float(fill.limit) * 0.5f);
    if (state == FillState::Free) fill.amount = GamedataHandler::GetStorageFillFreeRessource(type);
    fill.isPossible = fill.amount > 0 && fill.held + fill.amount <= fill.limit;
    if (state != FillState::Free) fill.price = Manager::Instance->GetPremiumCost(type, std::max(0, fill.amount));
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
    Overflow::Note(type, Manager::Instance->Add(type, amount, false));
    PlayCollected(type);
}

}  // namespace tundrel
