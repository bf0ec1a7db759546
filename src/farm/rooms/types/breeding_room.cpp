#include "farm/rooms/types/breeding_room.h"

#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"

namespace tundrel {

namespace {

/// The first two who live there; none where one is missing.
std::pair<engine::Shared<Alpaca>, engine::Shared<Alpaca>> Parents(GridId grid, RoomId room) {
    std::pair<engine::Shared<Alpaca>, engine::Shared<Alpaca>> parents;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me)) {
        if (alpaca->GridID != grid || alpaca->GridCellIndex != room) continue;
        if (parents.first) {
            parents.second = alpaca;
            break;
        }
        parents.first = alpaca;
    }
    return parents;
}

}  // namespace

std::pair<uint, uint> BreedingRoom::GetParentIDs(::tundrel::GridId grid, RoomId room) {
    const auto [first, second] = Parents(grid, room);
    return {first ? first->UniqueID : 0, second ? second->UniqueID : 0};
}

uint BreedingRoom::GetCalculatedBabyLevel(::tundrel::GridId grid, RoomId room, uint breedingRoomLVL) {
    const auto [first, second] = Parents(grid, room);
    if (!second) return 0;
    const auto& a = first->SkillLevel();
    const auto& b = second->SkillLevel();
    const int skill = (a.CombatLevel + a.ProduceLevel + b.CombatLevel + b.ProduceLevel) / 2;
    const auto [lowest, end] = GamedataHandler::BreedingLevelRange(breedingRoomLVL, skill);
    return uint(engine::random::Range(lowest, end));
}

}  // namespace tundrel
