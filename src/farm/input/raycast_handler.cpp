#include "farm/input/raycast_handler.h"

#include "engine/ui/events.h"

namespace tundrel {

bool RaycastHandler::HasUIHit(bool canReset) {
    if (!hasClicked) return engine::ui::IsPointerOverElement();
    if (canReset) hasClicked = false;
    return true;
}

}  // namespace tundrel
