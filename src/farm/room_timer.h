#pragma once

#include <functional>

#include "economy/process_manager.h"
#include "engine/scene/component.h"

namespace tundrel {

/// The clock that hangs over a room while something takes its time there.
class RoomTimer : public engine::Component {
public:
    virtual void StartBuilderSequence() = 0;  ///< the builders come
};

struct TimerDrawer {
    /// The timer of a room's jobs; the farm that draws them sets this. Without a farm there is none.
    static std::function<engine::Ref<RoomTimer>(const IDRef& key)> FindByIDRef;
    static engine::Ref<RoomTimer> GetDrawerByIDRef(const IDRef& key) {
        return FindByIDRef ? FindByIDRef(key) : nullptr;
    }
};

}  // namespace tundrel
