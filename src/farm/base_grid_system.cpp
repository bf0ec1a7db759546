#include "farm/base_grid_system.h"

#include <algorithm>

#include "farm/base_room.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

namespace tundrel {

engine::Ref<BaseGridSystem> BaseGridSystem::Instance;

void BaseGridSystem::Created() {
    if (!Instance) Instance = this;
}

const BaseGridSystem::GridSystem* BaseGridSystem::GetGridSystem(int gridID) const {
    const auto found = std::ranges::find(Grids, gridID, &GridSystem::GridID);
    return found == Grids.end() ? nullptr : &*found;
}

void BaseGridSystem::GridSystem::ApplyMoveableToInvisableRoom(Character& character, bool, engine::Vec3) const {
    const auto building = character.GetPlacedBuilding();
    const auto room = building && building->SpawnedMesh ? building->SpawnedMesh->Get<BaseRoom>() : nullptr;
    if (room) room->ExitRoom(character.As<Character>());
    character.SetGridID(GridID);
    character.SetRoomIndex(-1);
    if (character.SpawnedMesh && Instance)
        character.SpawnedMesh->SetWorldPosition({float(gridDimension.x) * Instance->cellSize.x, 0, 0});
}

int BaseGridSystem::GetCellID(int x, int y, int gridID) const {
    const auto* grid = GetGridSystem(gridID);
    return grid ? y + x * grid->gridDimension.y : 0;
}

GridPos BaseGridSystem::GetCoordsByCellID(int cellID, int gridID) const {
    const auto* grid = GetGridSystem(gridID);
    if (!grid || grid->gridDimension.y <= 0) return {};
    return {cellID / grid->gridDimension.y, cellID % grid->gridDimension.y};
}

engine::Shared<Building> BaseGridSystem::getRoom(int cellID, int gridID) const {
    for (auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (!room->IsDeleted && room->GridID == gridID && std::ranges::count(room->GetGridIndicies(), cellID))
            return room;
    return nullptr;
}

engine::Shared<Building> BaseGridSystem::GetNeighbours(const Building& building, RoomDirection side,
                                                       RoomDirection& comeIn) const {
    const auto* grid = GetGridSystem(building.GridID);
    if (!grid || building.GetGridIndicies().empty()) return nullptr;
    const GridPos first = GetCoordsByCellID(building.GetGridIndicies().front(), building.GridID);
    const GridPos last = GetCoordsByCellID(building.GetGridIndicies().back(), building.GridID);

    if (side == RoomDirection::Left && !grid->GridEntryPoints.empty() && grid->GridEntryPoints[0].OwnCell == first) {
        if (comeIn == RoomDirection::Left)
            comeIn = RoomDirection::Right;
        else if (comeIn == RoomDirection::Right)
            comeIn = RoomDirection::Left;
        const auto& entry = grid->GridEntryPoints[0];
        return getRoom(GetCellID(entry.CellTarget.x, entry.CellTarget.y, entry.ConnectedGridID), entry.ConnectedGridID);
    }

    GridPos cell = first;
    if (side == RoomDirection::Top)
        ++cell.y;
    else if (side == RoomDirection::Bottom)
        --cell.y;
    else if (side == RoomDirection::Left)
        --cell.x;
    else if (side == RoomDirection::Right)
        cell = {last.x + 1, last.y};
    else
        return nullptr;
    if (cell.x < 0 || cell.y < 0 || cell.x >= grid->gridDimension.x || cell.y >= grid->gridDimension.y) return nullptr;
    return getRoom(GetCellID(cell.x, cell.y, building.GridID), building.GridID);
}

}  // namespace tundrel
