#include "items/kinds/pet.h"

#include "items/kinds/character_model.h"
#include "items/kinds/stored_text.h"

namespace tundrel {

static const Item::Kind kind{Item::PETSTYPE, Item::TYPEPETS, &Pet::Read, &Pet::Read};

Pet::Pet(uint level, const std::string& typeName, InventoryOwner owner) : Character(level, typeName, owner) {}

engine::Shared<Pet> Pet::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                InventoryOwner owner) {
    auto pet = std::make_shared<Pet>(level, typeName, owner);
    pet->Store(uniqueID, validate);
    return pet;
}

std::vector<std::string> Pet::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEPETS));
    pairs.push_back(Pair(GRIDID, GridID));
    pairs.push_back(Pair(GRIDINDEX, GridCellIndex));
    pairs.push_back(Pair(VIEWNAME, stored::Name(Name)));
    return pairs;
}

IBM Pet::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = PETSTYPE;
    record.iD = {GridID, GridCellIndex};
    record.sD = {Name};
    return record;
}

engine::Shared<Item> Pet::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto pet = Create(saved.uniqueID, saved.level, saved.typeName, false, saved.owner);
    pet->GridCellIndex = GetValue<int>(GRIDINDEX, pairs);
    pet->GridID = GetValue<int>(GRIDID, pairs);
    pet->Name = GetValue(VIEWNAME, pairs);
    return pet;
}

engine::Shared<Item> Pet::Read(const IBM& record, const std::string& typeName, bool) {
    auto pet = Create(record.UI, record.L, typeName, false, record.O);
    pet->GridID = record.Int(0);
    pet->GridCellIndex = record.Int(1);
    pet->Name = record.Text(0);
    return pet;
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
