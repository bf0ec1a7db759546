#include "farm/ui_input_controller.h"

#include "engine/scene/world.h"

namespace tundrel {

/// Steps that end with their game leave nothing locked in the next one.
static const engine::world::OnReset s_onReset([] {
    UIInputControllerBehaviour::DisableCameraMovement = false;
    UIInputControllerBehaviour::DisableClickZoom = false;
});

}  // namespace tundrel
