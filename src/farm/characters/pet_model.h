#pragma once

#include "engine/base/shared.h"
#include "engine/input/picking.h"
#include "engine/scene/animator.h"
#include "farm/characters/draw_order_entry.h"
#include "farm/characters/drawn_elements.h"
#include "items/kinds/character_model.h"

namespace tundrel {

class Pet;

/// The figure of a cat or a dog.
class PetModel : public CharacterModel {
public:
    void Init(const engine::Shared<Pet>& pet);

    void SetAnimationMoveSpeed(float speed) override;  ///< above 1 it runs
    void SetRoutine(int routine);                      ///< plays one of its own; RoutineComplete when it is through
    void ResetAllAnimation() override;
    void SetViewDir(engine::Vec3 direction) override;
    void SetDrawOrder(int& counter) override;
    void Trigger(const char* animation) override;
    void StartNewStep();  ///< called by the animation when a routine has been played once

    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Object> ParentTransform;  // what turns when it faces the other way
    engine::Ref<engine::BoxCollider> ClickCollider;
    engine::Ref<engine::Visual> BlobShadow;
    bool RoutineComplete = false;

private:
    void Started() override;
    void Frame() override;
    engine::Shared<Pet> m_pet;
    DrawnElements m_elements;
    DrawOrderEntry m_entry;
    bool m_playsRoutine = false;

    BOOST_DESCRIBE_CLASS(PetModel, (engine::Component),
                         (WalkSpeedMultiplier, RunSpeedMultiplier, Animator, ParentTransform, ClickCollider,
                          BlobShadow),
                         (), ())
};

}  // namespace tundrel
