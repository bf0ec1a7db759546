#pragma once

#include <memory>
#include <vector>

#include "engine/scene/component.h"

namespace tundrel {

class Character;

/// A room in the scene: who sits in it and what happens there. What is owned of it is a Building.
class BaseRoom : public engine::Component {
public:
    struct Slot {
        unsigned LevelDependency = 1;  // open from this level of the room on
    };
    std::vector<Slot> AlpacaSlots, workerSlots;

    virtual void EnterRoom(const std::shared_ptr<Character>& character) = 0;
    virtual void ExitRoom(const std::shared_ptr<Character>& character) = 0;
    virtual void SetMesh(bool checkNeighbours) = 0;  ///< shows the picture that fits the size of its group
    virtual bool IsConnected() const = 0;            ///< a path leads to the entrance
    virtual void ResetRoomRoutine() = 0;             ///< before its object goes
};

}  // namespace tundrel
