#include "items/kinds/character.h"

#include <algorithm>

#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character_model.h"

namespace tundrel {

void Character::Delete() {
    Item::Delete();
    DestroyItem();
}

engine::Shared<Building> Character::GetPlacedBuilding() const {
    for (auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (room->GridID == GridID && std::ranges::count(room->GetGridIndicies(), GridCellIndex)) return room;
    return nullptr;
}

std::pair<int, int> Character::RollSkillLevels(uint level) {
    const int one = engine::random::Range(1, int(level));
    const int other = int(level) - one + 1;
    const auto [produce, combat] = engine::random::Range(0, 2) == 0 ? std::pair(one, other) : std::pair(other, one);
    return {std::max(1, produce), std::max(1, combat)};
}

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

}  // namespace tundrel
