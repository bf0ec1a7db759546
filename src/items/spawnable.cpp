/*
 * Runs actions that need an item's body, or chains them into one stored function until a later
 * call finds it there.
 */
#include "items/spawnable.h"

#include <utility>

#include "engine/base/log.h"
#include "engine/scene/while.h"

namespace tundrel {

void Spawnable::SetLoadedAction(std::function<void()> action) {
    // The member is emptied before anything runs, so an action that calls SetLoadedAction itself
    // does not start the earlier ones again.
    auto all = [before = std::exchange(m_loadedAction, nullptr), action = std::move(action)] {
        if (before) before();
        if (action) engine::Guarded("what waited for a view", action);
    };
    if (SpawnedMesh)
        all();
    else
        m_loadedAction = std::move(all);
}

void Spawnable::SetLoadedAction(const engine::Component& owner, std::function<void()> action) {
    SetLoadedAction(engine::While(&owner, std::move(action)));
}

void Spawnable::DestroyItem() {
    if (SpawnedMesh) SpawnedMesh->Destroy();
    SpawnedMesh = nullptr;
}

}  // namespace tundrel
