#include <algorithm>
#include <limits>
#include <utility>

#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

// Where a room comes best, for hints and guided steps.
namespace tundrel {

using engine::Shared;
using engine::Vec3;

/// Stairs are placed well where rooms and other stairs touch them.
int BaseGridSystem::GetPrioPointStair(const Building& stairs, bool isInTargetGrid) const {
    int points = (stairs.GetRoomID() == 0 ? 2 : 0) + (isInTargetGrid ? 1 : 0);
    for (auto side : {RoomDirection::Right, RoomDirection::Left, RoomDirection::Bottom, RoomDirection::Top}) {
        auto comeIn = side;
        const auto next = GetNeighbours(stairs, side, comeIn);
        if (!next || next->IsField()) continue;
        points += side == RoomDirection::Top && next->IsStairs() ? 4 : 2;
    }
    return points;
}

Shared<Building> BaseGridSystem::GetWorstPlacedStair(const std::string& plannedRoom) const {
    auto stairs = Inventory::Instance().GetItemByIPlaceable(IsEditing() ? InventoryOwner::Editor : InventoryOwner::Me);
    std::erase_if(stairs, [](auto& room) { return !room->IsStairs(); });
    const auto target = Inventory::Instance().GetBuildingType(plannedRoom);
    Shared<Building> worst = stairs.empty() ? nullptr : stairs.front();
    int least = std::numeric_limits<int>::max();
    for (const auto& room : stairs) {
        if (!room->SpawnedMesh) continue;
        const int points = GetPrioPointStair(*room, GetBuildingTypeOfGrid(room->GetGridID()) == target);
        if (points <= least) worst = room, least = points;
    }
    return worst;
}

BaseGridSystem::SlotSpace BaseGridSystem::GetBestSlotSpace(const std::vector<SlotSpace>& spaces,
                                                           const std::string& roomType, GridId gridID) const {
    const auto* cells = CellsOf(gridID);
    if (roomType != "Stairs" || !cells) return spaces.at(0);
    const auto hangsOver = [&](int x, int y) {  // a free place that something carries
        return cells->At({x, y}) && cells->StateOf({x, y}) == CellState::Empty &&
               cells->StateOf({x, y - 1}) != CellState::Empty;
    };
    const auto points = [&](const SlotSpace& space) {
        int sum = 0;
        for (const RoomId id : space.cellsIDs) {
            const auto [x, y] = GetCoordsByCellID(id, gridID);
            if (y == 0) continue;
            const auto* below = cells->At({x, y - 1});
            sum +=
                (below && below->room && below->room->IsStairs() ? 10 : 0) + hangsOver(x - 1, y) + hangsOver(x + 1, y);
        }
        return sum;
    };
    return *std::ranges::max_element(spaces, {}, points);
}

Vec3 BaseGridSystem::GetPossibleSlotspaceCenter(GridId gridID, const SlotSpace& space) const {
    const int size = int(space.cellsIDs.size());
    Vec3 sum(0);
    for (const RoomId id : space.cellsIDs)
        sum += GetRealPosByGridcoords(GetCoordsByCellID(id, gridID), gridID, 1) + Vec3(cellSize / 2.0f, 0);
    return size > 0 ? sum / float(size) : sum;
}

Vec3 BaseGridSystem::GetBestStairPosBySide(BuildingType side) const {
    if (side == BuildingType::Both) return Vec3(0);
    const auto grid = std::ranges::find(gridSystems, side, [](auto& own) { return own->buildingType; });
    if (grid == gridSystems.end()) return Vec3(0);
    const GridId gridID((*grid)->GridID);
    const auto spaces = GetSlotSpaces(gridID);
    return spaces.empty() ? Vec3(0) : GetPossibleSlotspaceCenter(gridID, GetBestSlotSpace(spaces, "Stairs", gridID));
}

/// Of all places together; zero where there is none.
Vec3 BaseGridSystem::GetPossibleSlotspaceCenter(GridId gridID, const std::string& roomType) {
    const auto before = std::exchange(RoomType, roomType);
    const auto spaces = GetSlotSpaces(gridID);
    RoomType = before;
    Vec3 sum(0);
    for (const auto& space : spaces) sum += GetPossibleSlotspaceCenter(gridID, space);
    return spaces.empty() ? sum : sum / float(spaces.size());
}

}  // namespace tundrel
