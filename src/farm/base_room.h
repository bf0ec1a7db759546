#pragma once

#include <functional>
#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/component.h"

namespace tundrel {

class Building;
class Character;

/// A room in the scene: who sits in it and what happens there. What is owned of it is a Building.
class BaseRoom : public engine::Component {
public:
    struct Slot {
        unsigned LevelDependency = 1;  // open from this level of the room on
    };
    std::vector<Slot> AlpacaSlots, workerSlots;

    /// Its picture has come to the screen.
    virtual void SetGridAndID(int GridID, int RoomID, const engine::Shared<Building>& buildingData) = 0;
    /// Seats an alpaca or a worker: at once, or he walks there. A dropped one gets the slot nearest to the position.
    virtual void SetDynamicToRoom(const engine::Shared<Character>& character, bool InstantSetToRoom,
                                  engine::Vec3 specificDragPos, std::function<void()> reachedAction,
                                  bool forceRoom = false) = 0;

    virtual void EnterRoom(const engine::Shared<Character>& character) = 0;
    virtual void ExitRoom(const engine::Shared<Character>& character) = 0;
    virtual void SetMesh(bool checkNeighbours) = 0;  ///< shows the picture that fits the size of its group
    virtual bool IsConnected() const = 0;            ///< a path leads to the entrance
    virtual void ResetRoomRoutine() = 0;             ///< before its object goes
};

}  // namespace tundrel
