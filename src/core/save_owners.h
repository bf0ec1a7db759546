#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/component.h"

namespace tundrel {

/// Whoever holds a copy of a record of the save says so here, to hear when a new game or another save takes its place:
///
///     SaveOwners::Register("TUTS", this, [this](bool resetData) { ResetTutorial(nullptr, resetData); });
struct SaveOwners {
    /// resetData: begin anew and store that; else: read what the save holds. Ends with the owner.
    using Reset = std::function<void(bool resetData)>;
    static void Register(std::string_view key, engine::Component* owner, Reset reset);

    /// False when nobody holds that record at the moment.
    static bool Call(std::string_view key, bool resetData);
};

}  // namespace tundrel
