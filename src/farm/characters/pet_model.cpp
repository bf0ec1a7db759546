#include "farm/characters/pet_model.h"

#include "engine/scene/type.h"
#include "items/kinds/pet.h"

namespace tundrel {

static const auto known = engine::KnownType<PetModel>().Call<&PetModel::StartNewStep>();

void PetModel::Init(const engine::Shared<Pet>& pet) {
    m_pet = pet;
    if (pet && IsBodyOf(*pet)) Frame();
}

void PetModel::SetAnimationMoveSpeed(float speed) {
    if (!Animator) return;
    ResetAllAnimation();
    if (speed > 1)
        Animator->SetBool("IsRunning", true);
    else if (speed != 0)
        Animator->SetBool("IsWalking", true);
    Animator->KeepsState = true;
}

void PetModel::SetRoutine(int routine) {
    if (!Animator) return;
    ResetAllAnimation();
    Animator->SetInt("Routine", routine);
    m_playsRoutine = true;
}

void PetModel::StartNewStep() {
    if (m_playsRoutine) RoutineComplete = true;
}

void PetModel::ResetAllAnimation() {
    if (!Animator) return;
    Animator->SetBool("IsWalking", false);
    Animator->SetBool("IsRunning", false);
}

void PetModel::SetViewDir(engine::Vec3 direction) {
    if (ParentTransform) Face(*ParentTransform, direction);
}

void PetModel::Trigger(const char* animation) {
    if (Animator) Animator->SetTrigger(animation);
}

void PetModel::Started() {
    if (Animator) FallOutOfStep(*Animator);
}

void PetModel::Frame() {
    if (!Animator || m_entry) return;
    if (DraworderManager::Instance) {
        if (m_pet) m_entry.Register(m_pet);
        return;
    }
    m_elements.Collect(Animator->object(), {BlobShadow});
    m_elements.SetOrderByDepth(object().WorldPosition().z, 100);
}

void PetModel::SetDrawOrder(int& counter) {
    if (Animator) m_elements.Collect(Animator->object(), {BlobShadow});
    m_elements.SetOrder(counter);
}

}  // namespace tundrel
