#pragma once

namespace tundrel {

/// Tells taps on panels from those on the farm. Where the finger is, engine::input knows.
struct RaycastHandler {
    static inline bool hasClicked = false;  // a panel has just taken the tap, and may be gone

    static bool HasUIHit(bool canReset);
};

}  // namespace tundrel
