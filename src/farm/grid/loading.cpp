#include <algorithm>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/jobs/process_manager.h"
#include "farm/new_farm.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

// How rooms come to the grids, and leave them.
namespace tundrel {

using engine::Shared;
using Rooms = std::vector<Shared<Building>>;

namespace {

/// Who has his place in this room.
std::vector<Shared<Character>> LivingIn(const Building& room) {
    std::vector<Shared<Character>> people;
    const auto livesHere = [&](const Character& somebody) {
        return somebody.GridID == room.GridID && somebody.GridCellIndex == room.GetRoomID();
    };
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me))
        if (livesHere(*alpaca)) people.push_back(alpaca);
    for (const auto& worker : Inventory::Instance().GetWorker(InventoryOwner::Me))
        if (livesHere(*worker)) people.push_back(worker);
    return people;
}

}  // namespace

// --- One room

Shared<Building> BaseGridSystem::addRoom(const Shared<Building>& building) {
    const auto gridID = building->GetGridID();
    for (const int id : std::vector(building->GetGridIndicies())) {
        const auto before = getRoom(RoomId(id), gridID);
        if (!before || before == building) continue;
        const auto people = IsEditing() ? std::vector<Shared<Character>>{} : LivingIn(*before);
        FreeCells(removeRoom(RoomId(id), gridID), gridID);
        SendDynamicToFreeSlots(people, RoomId(id), gridID, false);
    }
    auto& registry = Registry(gridID);
    for (const int id : building->GetGridIndicies()) registry.m_rooms[id] = building;
    if (!std::ranges::count(registry.m_roomIndices, building)) registry.m_roomIndices.push_back(building);
    building->CheckCombine(true);
    return building;
}

std::vector<int> BaseGridSystem::removeRoom(RoomId roomID, GridId gridID) {
    const auto room = getRoom(roomID, gridID);
    if (!room) return {};
    room->CheckCombine(false);
    auto& registry = Registry(gridID);
    const auto cells = room->GetGridIndicies();
    for (const int id : cells) registry.m_rooms.erase(id);
    std::erase(registry.m_roomIndices, room);
    room->Delete();
    return cells;
}

void BaseGridSystem::SetMeshToGridPos(const Shared<Building>& building, std::vector<std::function<void()>> afterLoad) {
    if (!GetGridSystem(building->GridID)) return;
    std::ranges::sort(*building->GridIndicies);
    building->DestroyItem();
    const auto grid = building->GetGridID();
    const auto first = GetCoordsByCellID(building->GetRoomID(), grid);
    const auto place = GetRealPosByGridcoords(first, grid, int(building->GetGridIndicies().size()));
    engine::Guarded("putting up a room", [&] {
        auto& view = engine::Template("rooms/" + building->ItemTypeName()).Copy(nullptr, place);
        building->SetSpawnedMesh(&view);
        if (const auto room = view.Get<BaseRoom>()) room->SetGridAndID(grid, building->GetRoomID(), building);
        building->SetLoadedAction({});
    });
    for (const auto& action : afterLoad) engine::Guarded("a room is seen", action);
}

// --- The whole farm

/// No farm is one without its gate, its booth, its office and its storage.
static void PlaceWhatIsMissing(BaseGridSystem& grids) {
    auto& inventory = Inventory::Instance();
    for (const auto& element : InitBaseSpawn::Load().BasicSpawn) {
        const auto& type = element.BuildingType;
        const GridId grid(element.GridID);
        const bool isNeeded = element.cellState == CellState::Locked || type == "Office" || type == "Storage";
        auto owned = inventory.GetItemByIPlaceable(InventoryOwner::All);
        std::erase_if(owned, [&](auto& room) { return room->ItemTypeName() != type; });
        const auto isPlaced = [&](auto& room) { return grids.getRoom(room->GetRoomID(), room->GetGridID()) == room; };
        if (!isNeeded || !grids.GetGridSystem(grid) || std::ranges::any_of(owned, isPlaced)) continue;

        const int width = inventory.GetTypeSlotSize(type);
        const auto isFree = [&](int column) {
            for (int i = 0; i < width; ++i) {
                const auto there = grids.getRoom(grids.GetCellID(column + i, element.GridPos.y, grid), grid);
                if (column + i >= grids.GetGridDim(grid).x || (there && !there->IsField())) return false;
            }
            return true;
        };
        int column = element.GridPos.x;
        if (!isFree(column) && element.cellState != CellState::Locked)
            for (column = 0; column < grids.GetGridDim(grid).x && !isFree(column);) ++column;
        if (!isFree(column)) continue;
        const auto room =
            owned.empty() ? Building::Create(0, element.BuildingLevel, type, true, InventoryOwner::Me) : owned.front();
        room->GridIndicies->clear();
        for (int i = 0; i < width; ++i)
            room->GridIndicies->push_back(grids.GetCellID(column + i, element.GridPos.y, grid));
        room->GridID = grid;
        room->IsBuilded = true;
        grids.addRoom(room);
        grids.SetCells(room, element.cellState, element.FullColumState);
    }
}

void BaseGridSystem::ReadyWithLoading() {
    if (RoomBaseInit || !Inventory::IsLoaded()) return;
    InitIsReady = false;
    DeleteOldEditorBuilding();
    const auto saved = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All);
    if (saved.empty())
        PlaceFirst();
    else {
        PlaceSaved(saved);
        PlaceWhatIsMissing(*this);
    }
    FillUpWithFields();
    RoomBaseInit = true;
    for (const auto& grid : gridSystems)
        for (const auto& room : GetBuildingsFromGrid(GridId(grid->GridID), ""))
            if (!room->SpawnedMesh) SetMeshToGridPos(room, {});
    GamedataHandler::UpdatePlayerLevel();  // a new farm's first rooms count at once
    Bus::TriggerEvent(EventName::UpdateStyle);
    InitIsReady = true;
}

/// They are left over when the game ended while the farm was rebuilt.
void BaseGridSystem::DeleteOldEditorBuilding() {
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor)) room->Delete();
}

/// Rooms that lie outside of their grid or over others stay in the inventory, and in the save.
void BaseGridSystem::PlaceSaved(const Rooms& rooms) {
    const auto start = InitBaseSpawn::Load().BasicSpawn;
    const auto fits = [this](const Building& room) {
        const auto* grid = GetGridSystem(room.GridID);
        if (!grid || room.GetGridIndicies().empty()) return false;
        const auto first = GetCoordsByCellID(room.GetRoomID(), room.GetGridID());
        for (int i = 0; i < int(room.GetGridIndicies().size()); ++i) {
            const RoomId id(room.GetGridIndicies()[std::size_t(i)]);
            const auto other = getRoom(id, room.GetGridID());
            if (id != GetCellID(first.x + i, first.y, room.GetGridID()) || id < 0) return false;
            if (!grid->m_cellGrid.At({first.x + i, first.y}) || (other && !other->IsField())) return false;
        }
        return true;
    };
    for (const auto& grid : gridSystems)
        for (const auto& room : rooms) {
            if (room->GridID != grid->GridID) continue;
            std::ranges::sort(*room->GridIndicies);
            if (!fits(*room)) {
                if (room->IsField()) room->Delete();  // grass grows anywhere
                continue;
            }
            addRoom(room);
            const auto element = std::ranges::find_if(start, [&](auto& first) {
                return first.GridID == room->GridID &&
                       first.GridPos == GetCoordsByCellID(room->GetRoomID(), room->GetGridID());
            });
            const auto state = element == start.end() ? CellState::Occupied : element->cellState;
            SetCells(room, room->IsField() ? CellState::Empty : state, state == CellState::Locked);
        }
}

void BaseGridSystem::PlaceFirst() {
    auto& inventory = Inventory::Instance();
    const auto start = InitBaseSpawn::Load();
    for (const auto& element : start.BasicSpawn) {
        const int width = inventory.GetTypeSlotSize(element.BuildingType);
        const GridId grid(element.GridID);
        if (width == 0 || !GetGridSystem(grid)) continue;
        const auto room = Building::Create(0, element.BuildingLevel, element.BuildingType, true, InventoryOwner::Me);
        for (int i = 0; i < width; ++i)
            room->GridIndicies->push_back(GetCellID(element.GridPos.x + i, element.GridPos.y, grid));
        room->GridID = grid;
        room->IsBuilded = true;
        if (ProcessManager::Instance && Resource::MadeIn(element.BuildingType))
            ProcessManager::Instance->AddRoomEvent(RoomProcess::GenerateResources, grid, room->GetRoomID(), room);
        addRoom(room);
        SetCells(room, element.cellState, element.FullColumState);
    }
    inventory.SaveInventory(true);
}

std::vector<Shared<Building>> BaseGridSystem::GetBuildingProcesses() const {
    if (!ProcessManager::Instance) return {};
    auto rooms = ProcessManager::Instance->GetProcessesByType(RoomProcess::Building);
    const auto upgraded = ProcessManager::Instance->GetProcessesByType(RoomProcess::Upgrade);
    rooms.insert(rooms.end(), upgraded.begin(), upgraded.end());
    std::erase_if(rooms, [](auto& room) { return room->controllerRoom() != room->GetRoomID(); });
    return rooms;
}

void BaseGridSystem::ResetAllBuilding() {
    roomDics.clear();
    editRoomDics.clear();
    for (const auto& grid : gridSystems) {
        grid->m_cellGrid = grid->m_EditcellGrid = {};
        grid->m_cellGrid.Resize(grid->gridDimension);
    }
    RoomBaseInit = InitIsReady = false;
}

}  // namespace tundrel
