#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "farm/rooms/room_slot.h"

namespace tundrel {

class BaseRoom;
class Building;
class Character;
class Pet;

/// Lets the pets roam: from room to room, with a nap or a game in each. There is none outside the farm.
class PetManager : public engine::Component {
public:
    static engine::Ref<PetManager> Instance;

    void ApplyMoveableToInvisableRoom(const engine::Shared<Pet>& pet);  ///< it has just come
    void RemoveMoveableFromInvisableRoom(const engine::Shared<Pet>& pet);
    /// It has arrived, or is tired of what it does. Type 0 goes elsewhere, 1 plays here.
    void MoveableReachedActionTarget(const engine::Shared<Character>& pet, engine::Ref<RoomSlot> slot, int actionType,
                                     engine::Shared<Building> building, bool InstantSetToRoom, bool init,
                                     bool lastAdded);
    void AddHiddenMoveable();  ///< while the farm is rebuilt
    void ReapplyHiddenMoveable();
    void ResetInvisableRoom();

    std::string lastAddedPet;  // the type of the newest one

private:
    void Created() override { Instance = this; }
    engine::Routine Arrive(engine::Shared<Pet> pet, engine::Ref<RoomSlot> slot);
    engine::Routine Play(engine::Shared<Pet> pet, engine::Ref<RoomSlot> slot, engine::Ref<RoomSlot> spot,
                         engine::Shared<Building> room, bool init);
    static engine::Shared<Building> PickRandomRoom();

    std::vector<engine::Ref<RoomSlot>> freeSlots;  // one for each pet
    std::vector<engine::Shared<Pet>> hiddenMoveables;
};

}  // namespace tundrel
