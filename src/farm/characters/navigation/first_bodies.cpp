#include "economy/process_manager.h"
#include "farm/grid/grid_system.h"

// What the grids do with those who have no room until their own files say more; those win over these.
namespace tundrel {

[[gnu::weak]] void ProcessManager::SanityChecks() {}
[[gnu::weak]] void GridSystem::AddHiddenMoveable() {}
[[gnu::weak]] void GridSystem::MoveableReachedActionTarget(const engine::Shared<Character>& character,
                                                           engine::Ref<RoomSlot>, const engine::Shared<Building>&,
                                                           bool InstantSetToRoom) {
    ApplyMoveableToInvisableRoom(character, InstantSetToRoom);
}

}  // namespace tundrel
