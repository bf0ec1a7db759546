#include "farm/characters/pet_manager.h"

#include "items/kinds/pet.h"

namespace tundrel {

void PetManager::ApplyMoveableToInvisableRoom(const engine::Shared<Pet>& pet) {
    auto& slot = engine::Object::Make(pet->GetName(), &object()).Add<RoomSlot>();
    slot.SetAssignedDynamic(pet);
    freeSlots.push_back(&slot);
}

}  // namespace tundrel
