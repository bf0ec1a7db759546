#include "items/spawnable.h"

#include <utility>

namespace tundrel {

void Spawnable::SetLoadedAction(std::function<void()> action) {
    auto all = [before = std::exchange(m_loadedAction, nullptr), action = std::move(action)] {
        if (before) before();
        if (action) action();
    };
    if (SpawnedMesh)
        all();
    else
        m_loadedAction = std::move(all);
}

void Spawnable::DestroyItem() {
    if (SpawnedMesh) SpawnedMesh->Destroy();
    SpawnedMesh = nullptr;
}

}  // namespace tundrel
