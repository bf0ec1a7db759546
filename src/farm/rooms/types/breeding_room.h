#pragma once

#include <utility>

#include "farm/base_room.h"

namespace tundrel {

/// Two alpacas that live here together get a baby.
class BreedingRoom : public BaseRoom {
public:
    static std::pair<uint, uint> GetParentIDs(::tundrel::GridId grid, RoomId room);  ///< 0 where one is missing
    /// Rolled anew at every call.
    static uint GetCalculatedBabyLevel(::tundrel::GridId grid, RoomId room, uint breedingRoomLVL);
    static bool CanBreedingProcess(::tundrel::GridId grid, RoomId room);  ///< two rested parents and no child yet

    void BreedByRoom();  ///< the baby is there
    engine::Shared<Alpaca> Breed(const Alpaca& a, const Alpaca& b, uint itemLevel) const;
};

}  // namespace tundrel
