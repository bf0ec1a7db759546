/*
 * Turns a character's whereabouts into a phrase to show: a hike is checked first and wins over any
 * building, no building means the meadow, and "Entrance" is the gate.
 */
#include "ui/characters/widgets/where_is.h"

#include "core/loca_helper.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

namespace tundrel {

std::string WhereIs(const Character& who) {
    if (who.Owner() == InventoryOwner::Hikeing) return LocaHelper::GetPhrase("OnAHike");
    const auto room = who.GetPlacedBuilding();
    if (!room) return LocaHelper::GetPhrase("InTheMeadow");
    return room->ItemTypeName() == "Entrance" ? LocaHelper::GetPhrase("AtTheGate")
                                              : LocaHelper::GetRoomName(room->ItemTypeName());
}

}  // namespace tundrel
