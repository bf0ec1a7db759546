#include "economy/openings.h"

#include "economy/progress_manager.h"
#include "items/inventory.h"

namespace tundrel {

bool Opening::IsReached() const {
    if (office > 1 && Inventory::Instance().GetHQLevel() < office) return false;
    const auto progress = ProgressManager::Instance;
    return market.Level < 0 || (progress && progress->AllreadyCompleted(market.Biom, market.Level));
}

}  // namespace tundrel
