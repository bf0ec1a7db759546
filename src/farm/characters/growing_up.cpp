#include "core/event_bus.h"
#include "engine/base/log.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/character_model.h"

// A baby, a child, an alpaca: each has another body, and another place in its room.
namespace tundrel {

void Alpaca::changeItemType(const std::string& newType, engine::Vec3 position) {
    auto& inventory = Inventory::Instance();
    if (!inventory.IsAllowed(newType)) return engine::log::Error("new type conv is not allowed to " + newType);

    const auto self = As<Alpaca>();
    const std::string oldType = ItemTypeName();
    if (Owner() == InventoryOwner::Me) {
        Count(oldType, -1);
        Count(newType, 1);
    }
    inventory.ChangeType(self, newType);

    const auto processes = ProcessManager::Instance;
    if (newType == CHILD_KEY) {
        if (oldType == BABY_KEY) Bus::TriggerEvent(EventName::UpdateUI);
        if (processes) processes->AddDynamicEvent({.DID = UniqueID}, ProcessManager::DynamicProcess::GrowingUp);
    }
    if (newType == ADAULT_KEY) {
        if (processes) processes->RemoveDynamicEvent(ProcessManager::DynamicProcess::GrowingUp, UniqueID);
        if (const auto building = GetPlacedBuilding()) {
            const auto room = BaseRoom::Of(building);
            if (room) {
                room->ExitRoom(self);
                room->EnterRoom(self);
            }
        } else if (auto* grid = BaseGridSystem::Instance ? BaseGridSystem::Instance->GetGridSystem(GridID) : nullptr) {
            grid->RemoveMoveableFromInvisableRoom(self);
        }
    }
    inventory.SaveInventory(false);
    if (!DynamicManager::Instance) return;

    if (SpawnedMesh) {
        position = SpawnedMesh->WorldPosition();
        DynamicManager::Instance->DestroyDynamicView(*SpawnedMesh);
        DestroyItem();
        SetLoadedAction([this] {
            if (const auto model = Model()) model->Trigger("Salto");
        });
    }
    DynamicManager::Instance->SpawnDynamic(self, true, position);
}

}  // namespace tundrel
