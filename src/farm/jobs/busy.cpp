#include "economy/resources.h"
#include "farm/jobs/process_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

// Who has a job, and which room.
namespace tundrel {

bool Alpaca::IsBusy(bool includeBoothWorkshopRooms, bool ignoreBaseEmote) const {
    const auto room = GetPlacedBuilding();
    if (!room) return false;
    if (ProcessManager::Instance && ProcessManager::Instance->DynamicHasEventLock(UniqueID, ignoreBaseEmote))
        return true;
    return includeBoothWorkshopRooms && room->ItemTypeName() == "BoothShowcase";
}

bool Worker::IsBusy(bool includeBoothWorkshopRooms, bool ignoreBaseEmote) const {
    const auto room = GetPlacedBuilding();
    if (!room) return false;
    if (ProcessManager::Instance && ProcessManager::Instance->DynamicHasEventLock(UniqueID, ignoreBaseEmote))
        return true;
    return (includeBoothWorkshopRooms && room->ItemTypeName() == "BoothShowcase") ||
           room->ItemTypeName() == "Entrance" || Resource::MadeIn(room->ItemTypeName());
}

bool Building::HasUpgradeRunning() const {
    return ProcessManager::Instance && ProcessManager::Instance->CheckUpgradingState(*this);
}

}  // namespace tundrel
