#pragma once

#include <functional>

#include "data/ids.h"

namespace tundrel {

/// Whoever had a story to tell stops when something else happens to him or to his room. Unset, nobody has one.
struct StoryHooks {
    std::function<void(UniqueId room)> EnterRoom, ExitRoom;
    std::function<void(UniqueId character)> RemoveEmeringID;
    static StoryHooks Ask;
};

}  // namespace tundrel
