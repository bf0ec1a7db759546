#include "farm/characters/routines/room_routine.h"

#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "items/kinds/character.h"

namespace tundrel {

static const engine::KnownType<WorkPlace> s_place("WorkPlace");
static const engine::KnownType<RoomRoutine> s_routine("RoomRoutine");

void RoomRoutine::ReleaseCourtines() {
    if (BaseGridSystem::Instance)
        for (auto& [slot, routine] : routineTable) BaseGridSystem::Instance->Stop(routine.handle);
    routineTable.clear();
    InitSlotSize = -1;
}

}  // namespace tundrel
