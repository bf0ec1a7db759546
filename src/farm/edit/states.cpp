#include "farm/base_grid_system.h"
#include "items/inventory.h"

// What the player does with the rooms: nothing, choose a place for a new one, or rearrange them.
namespace tundrel {

void BaseGridSystem::ChangeState(int state) {
    ResetEdit();
    if (state < int(BaseState::BaseIdle) || state > int(BaseState::EditBuilding)) return;
    baseState = BaseState(state);
    if (baseState == OldbaseState) return;
    RemovePreviews();
    if (baseState == BaseState::Building) {
        UpdatePreview();
        KVREventManager::TriggerEventGeneric(EventName::SelectBuildingRoom, EventArgs(EventArg{}));
    }
    OldbaseState = baseState;
}

}  // namespace tundrel
