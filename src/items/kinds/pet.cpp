#include "items/kinds/pet.h"

#include "items/kinds/character_model.h"
#include "items/saved_kind.h"

namespace tundrel {

Pet::Pet(uint level, const std::string& typeName, InventoryOwner owner) : Character(level, typeName, owner) {}

engine::Shared<Pet> Pet::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                InventoryOwner owner) {
    auto pet = std::make_shared<Pet>(level, typeName, owner);
    pet->Store(uniqueID, validate);
    return pet;
}

const SavedKind Pet::Saved{
    PETSTYPE,
    TYPEPETS,
    &SavedKind::New<Pet>,
    {{GRIDID, iD[0], &Pet::GridID}, {GRIDINDEX, iD[1], &Pet::GridCellIndex}, {VIEWNAME, sD[0], &Pet::Name}},
    SavedKind::Holder::Nobody};

float Pet::WalkSpeedMultiplier() const {
    const auto model = Model();
    return model ? model->WalkSpeedMultiplier : 1;
}

float Pet::RunSpeedMultiplier() const {
    const auto model = Model();
    return model ? model->RunSpeedMultiplier : 1;
}

}  // namespace tundrel
