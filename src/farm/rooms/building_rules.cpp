#include "farm/rooms/building_rules.h"

#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "items/inventory.h"

namespace tundrel {

int OwnedRooms(const std::string& roomType) { return int(Inventory::Instance().GetItemByName(roomType).size()); }

int AllowedRooms(const std::string& roomType) {
    return GamedataHandler::GetBuildingHQCap(roomType, Inventory::Instance().GetHQLevel());
}

static constexpr BiomLevel NoMission = Opening{}.market;

BiomLevel MissionFor(const std::string& roomType) {
    if (roomType == "OnlineShop") return opens::OnlineShop.market;
    const bool hasOne = OwnedRooms("Barbershop") > 0 || Inventory::Instance().GetHQLevel() == 1;
    return roomType == "Barbershop" && !hasOne ? opens::Barbershop.market : NoMission;
}

BuildingLock LockOf(const std::string& roomType) {
    const auto mission = MissionFor(roomType);
    if (!Opening{.market = mission}.IsReached()) return BuildingLock::Mission;
    const int owned = OwnedRooms(roomType);
    if (owned >= GamedataHandler::MaxRoomLimit(roomType)) return BuildingLock::RoomLimit;
    return owned >= AllowedRooms(roomType) ? BuildingLock::OfficeLevel : BuildingLock::None;
}

int RoomsLeftToBuild(BuildingType side) {
    const auto isTooEarly = [](const std::string& type) {
        return (type == "Kitchen" && !opens::Kitchen.IsReached()) ||
               (type == "OnlineShop" && !opens::OnlineShop.IsReached()) ||
               (type == "Barbershop" && !opens::Barbershop.IsReached());
    };
    int left = 0;
    for (const auto& [type, allowed] : GamedataHandler::GetPossibleBuilds())
        if (Inventory::Instance().GetBuildingType(type) == side && !isTooEarly(type))
            left += allowed - OwnedRooms(type);
    return left;
}

}  // namespace tundrel
