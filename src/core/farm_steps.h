#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace tundrel {

/// What happens on the screen when a new game or another save takes the farm's place, in this order.
enum class FarmStep {
    // The farm goes
    ReleaseSpawn,      // rooms let go of what they show
    ResetManager,      // paths are forgotten
    ResetAllButton,    // nothing is left to collect
    ResetAllBuilding,  // the cells are free
    // The farm is back
    StartUpManager,    // characters come in anew
    FillUpWithFields,  // free cells get their ground
};

/// Whoever has a share in it says so once:
///
///     FarmSteps::Join(FarmStep::FillUpWithFields, this, [this] { FillUpWithFields(); });
struct FarmSteps {
    static void Join(FarmStep step, engine::Component* owner, std::function<void()> call);  ///< ends with the owner
    static void Take(FarmStep step);
};

}  // namespace tundrel
