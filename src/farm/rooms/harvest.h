#pragma once

#include "engine/base/math.h"

namespace tundrel {

/// What a room hands out at a tap, and what a happy farm adds to it.
struct Harvest {
    static constexpr float FlyingUp = 0.5f;  ///< seconds; until then it hides whoever stands there
    int amount, bonus;

    static Harvest Of(int amount);
    void Show(engine::Vec3 place, int picture) const;  ///< "1200 +120" floats up there
};

}  // namespace tundrel
