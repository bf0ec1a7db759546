#include "farm/rooms/building_rules.h"

#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "items/inventory.h"

namespace tundrel {

int OwnedRooms(const std::string& roomType) { return int(Inventory::Instance().GetItemByName(roomType).size()); }

int AllowedRooms(const std::string& roomType) {
    return GamedataHandler::GetBuildingHQCap(roomType, Inventory::Instance().GetHQLevel());
}

BiomLevel MissionFor(const std::string& roomType) {
    const bool hasBarber = OwnedRooms("Barbershop") > 0 || Inventory::Instance().GetHQLevel() == 1;
    const bool isSeenBefore = roomType == "Kitchen" || (roomType == "Barbershop" && hasBarber);
    return isSeenBefore ? Opening{}.market : opens::OfRoom(roomType).market;
}

BuildingLock LockOf(const std::string& roomType) {
    const auto mission = MissionFor(roomType);
    if (!Opening{.market = mission}.IsReached()) return BuildingLock::Mission;
    const int owned = OwnedRooms(roomType);
    if (owned >= GamedataHandler::MaxRoomLimit(roomType)) return BuildingLock::RoomLimit;
    return owned >= AllowedRooms(roomType) ? BuildingLock::OfficeLevel : BuildingLock::None;
}

int RoomsLeftToBuild(BuildingType side) {
    int left = 0;
    for (const auto& [type, allowed] : GamedataHandler::GetPossibleBuilds())
        if (Inventory::Instance().GetBuildingType(type) == side && opens::OfRoom(type).IsReached())
            left += allowed - OwnedRooms(type);
    return left;
}

}  // namespace tundrel
