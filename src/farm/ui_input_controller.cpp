#include "farm/ui_input_controller.h"

#include "engine/scene/world.h"

namespace tundrel {

/// Steps that end with their game leave nothing locked in the next one.
static const engine::world::OnReset s_onReset(UIInputControllerBehaviour::AllowAll);

void UIInputControllerBehaviour::AllowAll() {
    LockedAllowedUIElement = BlockedUIElement = LockedAllowed3DUIElement = {};
    AllowedUniqueInterAction = AllowedUniqueDrag = AllowedUniqueDragRoomTarget = {};
    AllowedGridCellsTarget = {};
    AllowedBuildingRoomTarget = {};
    PressableType = tundrel::PressableType::NoneLocked;
    DisableCameraMovement = DisableClickZoom = DisableBaseEditing = DisableSpecialEvent = DisableSalvage = false;
}

}  // namespace tundrel
