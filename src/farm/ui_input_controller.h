#pragma once

namespace tundrel {

/// What the guided steps forbid while they lead the player.
struct UIInputControllerBehaviour {
    static inline bool DisableCameraMovement = false;  // no panning, no zooming
    static inline bool DisableClickZoom = false;       // a tap does not cut a camera on its way
};

}  // namespace tundrel
