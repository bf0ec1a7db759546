#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace tundrel {

/// The figure of an alpaca, a worker or a pet in the scene.
class CharacterModel : public engine::Component {
public:
    virtual void SetAnimationMoveSpeed(float speed) = 0;
    virtual void SetViewDir(engine::Vec3 direction) = 0;
    virtual void SetDrawOrder(int& counter) = 0;
    virtual void ResetAllAnimation() = 0;
    virtual void Trigger(const char* animation) = 0;

    // How fast it is on its feet; pets differ
    float WalkSpeedMultiplier = 1;
    float RunSpeedMultiplier = 1;
};

}  // namespace tundrel
