#pragma once

#include "engine/base/math.h"
#include "engine/scene/object.h"

namespace engine {
class Animator;
}

namespace tundrel {

struct ISpawnable;

/// The figure of an alpaca, a worker or a pet in the scene.
class CharacterModel : public engine::Component {
public:
    virtual void SetAnimationMoveSpeed(float speed) = 0;
    /// To the right above 0, to the left below; nearly 0 changes nothing.
    virtual void SetViewDir(engine::Vec3 direction) { Face(object(), direction); }
    virtual void SetDrawOrder(int& counter) = 0;
    virtual void ResetAllAnimation() = 0;
    virtual void Trigger(const char* animation) = 0;

    static void Face(engine::Object& figure, engine::Vec3 direction);
    /// Those who come together don't breathe and blink together.
    static void FallOutOfStep(engine::Animator& animator);

    // How fast it is on its feet; pets differ
    float WalkSpeedMultiplier = 1;
    float RunSpeedMultiplier = 1;

protected:
    /// Not only a picture of somebody who stands elsewhere. A body has its place among the others from its first
    /// picture on.
    bool IsBodyOf(const ISpawnable& character) const;
};

}  // namespace tundrel
