#include "farm/base_room.h"
#include "farm/grid/grid_system.h"

// What rooms and grids do with arrivals until their own files say more; those win over these.
namespace tundrel {

[[gnu::weak]] void BaseRoom::ChangeSlotState(RoomSlot& slot, bool hasArrived, bool) { slot.canAnimate = hasArrived; }
[[gnu::weak]] std::vector<engine::Vec3> BaseRoom::GetFreerunTransformsForLeaving() const { return {}; }
[[gnu::weak]] void BaseRoom::MakeSpaceInRoomForWorker() {}
[[gnu::weak]] void BaseRoom::MakeSpaceInRoomForAlpaca(bool) {}
[[gnu::weak]] void BaseRoom::SortAlpaca() {}
[[gnu::weak]] void GridSystem::AddHiddenMoveable() {}
[[gnu::weak]] void GridSystem::MoveableReachedActionTarget(const engine::Shared<Character>& character,
                                                           engine::Ref<RoomSlot>, const engine::Shared<Building>&,
                                                           bool InstantSetToRoom) {
    ApplyMoveableToInvisableRoom(character, InstantSetToRoom);
}

}  // namespace tundrel
