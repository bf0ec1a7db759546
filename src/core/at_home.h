#pragma once

#include <functional>

namespace tundrel {

/// What the player has asked for away from his farm opens there as soon as he is back. Where he is shown something else
/// first, the wish is forgotten: it would come days later.
struct AtHome {
    static void Open(std::function<void()> what);
    static bool IsAwaited();
    static bool Begin(bool isFree);  ///< false when nothing opens
};

}  // namespace tundrel
