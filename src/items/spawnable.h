#pragma once

#include <functional>

#include "items/interfaces.h"

namespace tundrel {

/// The body of an item in the scene, and the calls that wait until it stands there.
class Spawnable : public ISpawnable {
public:
    engine::Ref<engine::Object> SpawnedMesh;  // none until the item's bundle is loaded

    void SetSpawnedMesh(engine::Ref<engine::Object> mesh) override { SpawnedMesh = mesh; }
    engine::Ref<engine::Object> GetSpawnedMesh() const override { return SpawnedMesh; }

    /// With a body: runs what waits, then the action. Without: the action joins what waits. Each runs once, in order.
    void SetLoadedAction(std::function<void()> action);
    void SetLoadedAction(const engine::Component& owner, std::function<void()> action);  ///< ends with its owner
    bool HasLoadedAction() const { return m_loadedAction != nullptr; }

    void DestroyItem();  ///< takes the body out of the scene; the item stays

protected:
    std::function<void()> m_loadedAction;
};

}  // namespace tundrel
