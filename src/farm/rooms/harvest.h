#pragma once

#include "engine/base/math.h"

namespace tundrel {

/// What a room hands out at a tap, and what a happy farm adds to it.
struct Harvest {
    int amount, bonus;

    static Harvest Of(int amount);
    void Show(engine::Vec3 place, int picture) const;  ///< "1200 +120" floats up there
};

}  // namespace tundrel
