#include "farm/rooms/building_rules.h"

#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "items/inventory.h"

namespace tundrel {

int OwnedRooms(const std::string& roomType) { return int(Inventory::Instance().GetItemByName(roomType).size()); }

int AllowedRooms(const std::string& roomType) {
    return GamedataHandler::GetBuildingHQCap(roomType, Inventory::Instance().GetHQLevel());
}

static constexpr BiomLevel NoMission{0, -1}, Barbershop{1, 7};

BiomLevel MissionFor(const std::string& roomType) {
    if (roomType == "OnlineShop") return {0, 3};
    const bool hasOne = OwnedRooms("Barbershop") > 0 || Inventory::Instance().GetHQLevel() == 1;
    return roomType == "Barbershop" && !hasOne ? Barbershop : NoMission;
}

BuildingLock LockOf(const std::string& roomType) {
    const auto mission = MissionFor(roomType);
    const auto progress = ProgressManager::Instance;
    if (mission != NoMission && !(progress && progress->AllreadyCompleted(mission.Biom, mission.Level)))
        return BuildingLock::Mission;
    const int owned = OwnedRooms(roomType);
    if (owned >= GamedataHandler::MaxRoomLimit(roomType)) return BuildingLock::RoomLimit;
    return owned >= AllowedRooms(roomType) ? BuildingLock::OfficeLevel : BuildingLock::None;
}

int RoomsLeftToBuild(BuildingType side) {
    const auto progress = ProgressManager::Instance;
    const auto [biome, mission] = progress ? progress->GetHighestCompletedLevel(false) : std::pair(0, -1);
    const auto isTooEarly = [&, biome = biome, mission = mission](const std::string& type) {
        if (type == "Kitchen") return biome < 1 && mission < 0;
        if (type == "OnlineShop") return biome < 1 && mission < 3;
        return type == "Barbershop" && !(progress && progress->AllreadyCompleted(Barbershop.Biom, Barbershop.Level));
    };
    int left = 0;
    for (const auto& [type, allowed] : GamedataHandler::GetPossibleBuilds())
        if (Inventory::Instance().GetBuildingType(type) == side && !isTooEarly(type))
            left += allowed - OwnedRooms(type);
    return left;
}

}  // namespace tundrel
