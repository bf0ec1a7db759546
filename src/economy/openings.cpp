#include "economy/openings.h"

#include "economy/progress_manager.h"
#include "items/inventory.h"

namespace tundrel {

bool Opening::IsReached() const {
    if (office > 1 && Inventory::Instance().GetHQLevel() < office) return false;
    return market.Level < 0 || ProgressManager::Instance->AllreadyCompleted(market.Biom, market.Level);
}

}  // namespace tundrel
