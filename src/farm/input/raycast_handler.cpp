#include "farm/input/raycast_handler.h"

#include "engine/ui/events.h"
#include "framework/farm_in_sight.h"

namespace tundrel {

bool RaycastHandler::HasUIHit(bool canReset) {
    if (!hasClicked) return engine::ui::IsPointerOverElement() || IsFarmBeingCovered();
    if (canReset) hasClicked = false;
    return true;
}

}  // namespace tundrel
