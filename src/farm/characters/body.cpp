#include "farm/character_model.h"
#include "items/kinds/character.h"
#include "items/kinds/pet.h"

// What characters pass on to their body, while there is one.
namespace tundrel {

engine::Ref<CharacterModel> Character::Model() const {
    return SpawnedMesh ? SpawnedMesh->GetInChildren<CharacterModel>(true) : nullptr;
}

void Character::SetAnimationSpeed(float speed) {
    if (const auto model = Model()) model->SetAnimationMoveSpeed(speed);
}

void Character::SetDir(engine::Vec3 direction) {
    if (const auto model = Model()) model->SetViewDir(direction);
}

void Character::SetDrawOrder(int& counter) {
    constexpr int DrawOrders = 50;  // as many lie between two characters
    const auto model = Model();
    if (!model) return;
    model->SetDrawOrder(counter);
    counter -= DrawOrders;
}

void Character::ResetAllAnimation() {
    if (const auto model = Model()) model->ResetAllAnimation();
}

float Pet::WalkSpeedMultiplier() const {
    const auto model = Model();
    return model ? model->WalkSpeedMultiplier : 1;
}

float Pet::RunSpeedMultiplier() const {
    const auto model = Model();
    return model ? model->RunSpeedMultiplier : 1;
}

}  // namespace tundrel
