#include "farm/rooms/types/working_room.h"

#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

static const engine::KnownType<WorkingRoom> known("WorkingRoom");

bool WorkingRoom::IsBuilt() const { return m_buildingData && m_buildingData->IsBuilded; }

bool WorkingRoom::IsFree(const Alpaca& alpaca) {
    const auto ways = NavigationManager::Instance;
    return !ProcessManager::Instance->CheckExhaustedState(alpaca.UniqueID) &&
           !(ways && ways->IsWalking(alpaca.UniqueID));
}

bool WorkingRoom::HasReachedMaxLevel() const {
    return m_buildingData->Level() >= GamedataHandler::MaxBuildingLevel(m_buildingData->ItemTypeName());
}

bool WorkingRoom::CanBeUpgrade() const { return IsBuilt() && !HasReachedMaxLevel(); }

bool WorkingRoom::HasSubupgrades() const {
    return IsBuilt() && GamedataHandler::MaxBuildingLevel(m_buildingData->ItemTypeName()) != 1;
}

void WorkingRoom::Upgrade(bool InstantUpgrade) {
    PreUpgrade(InstantUpgrade);
    Inventory::Instance().SaveInventory(false);
}

void WorkingRoom::InstantFinished(const IDRef& job) { ProcessManager::Instance->FinishRoomEvent(job, true); }

std::vector<IDRef> WorkingRoom::GetProcesses() const {
    return ProcessManager::Instance->GetProcessesByRoom(GridID, RoomID, false);
}

std::vector<IDRef> WorkingRoom::GetProcessesOfGroup() const {
    if (!IsController() || !m_buildingData->IsNotOnUpgrade()) return WorkingRoom::GetProcesses();
    std::vector<IDRef> all;
    for (const auto& room : Group()) {
        const auto jobs = ProcessManager::Instance->GetProcessesByRoom(room->GridID, room->RoomID, false);
        all.insert(all.end(), jobs.begin(), jobs.end());
    }
    return all;
}

}  // namespace tundrel
