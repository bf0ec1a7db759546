/*
 * Keeps at most one room selected, following the selection event. The previous room is always let
 * go before the new one is looked up.
 */
#include "farm/scene/room_selection.h"

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/kinds/building.h"

namespace tundrel {

static const engine::KnownType<RoomSelection> known;

void RoomSelection::Created() {
    Bus::StartListeningGeneric(EventName::SelectBuildingRoom, this, &RoomSelection::OnSelect);
}

void RoomSelection::Deselect() {
    if (m_room) m_room->DeselectBuilding();
    m_room = nullptr;
}

void RoomSelection::OnSelect(const EventArgs& args) {
    Deselect();
    // No arguments or a grid ID of 0 just clears the selection. Otherwise the first argument
    // carries the grid in ID and the room in valueInt.
    if (args.size() == 0 || args[0].ID == 0 || !BaseGridSystem::Instance) return;
    const auto building = BaseGridSystem::Instance->getRoom(RoomId(args[0].valueInt), GridId(args[0].ID));
    m_room = BaseRoom::Of(building);
    if (!m_room) return;
    m_room->SelectBuilding(SelectionState::Selected);
    m_room->GiveWay();
}

}  // namespace tundrel
