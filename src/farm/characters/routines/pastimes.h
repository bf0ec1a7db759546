#pragma once

#include "engine/scene/routine.h"
#include "farm/characters/routines/room_routine.h"

namespace tundrel {

struct Pastime;

/// Somebody does something for a while: in his slot, or at a place to which he walks and from which he comes back. Then
/// the room gives him something else to do. When he leaves, it ends without more.
engine::Routine Spend(engine::Ref<RoomRoutine> room, engine::Ref<RoomSlot> slot, engine::Ref<WorkPlace> place,
                      const Pastime& pastime);

/// Goes round the booth and has something to do at each place of that name, beginning in his slot.
engine::Routine TourOfBooth(engine::Ref<RoomRoutine> room, engine::Ref<RoomSlot> slot,
                            std::vector<engine::Ref<WorkPlace>> stations);

/// Runs along the way to a feast, is glad there with all others, and runs back.
engine::Routine CheerThere(engine::Ref<RoomRoutine> room, engine::Ref<RoomSlot> slot, std::vector<engine::Vec3> way,
                           float seconds);

}  // namespace tundrel
