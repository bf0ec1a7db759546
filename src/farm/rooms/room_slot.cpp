#include "farm/rooms/room_slot.h"

#include "engine/scene/type.h"
#include "items/kinds/character.h"

namespace tundrel {

static const engine::KnownType<RoomSlot> s_slot;
static const engine::KnownType<RoomAnimationEndpoint> s_endpoint;

void RoomSlot::SetAssignedDynamic(engine::Shared<Character> character) {
    m_assignedDynamic = std::move(character);
    if (m_assignedDynamic) InvisBlockassignedDynamic = nullptr;  // whoever had borrowed it looks for another place
    if (OnSlotChangeAction) OnSlotChangeAction();
}

}  // namespace tundrel
