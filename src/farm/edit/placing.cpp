#include <algorithm>
#include <set>

#include "core/calls.h"
#include "core/lessons.h"
#include "engine/base/log.h"
#include "farm/base_grid_system.h"
#include "farm/characters/gestures.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/looks.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

// Rooms are taken out, split, and put down elsewhere.
namespace tundrel {

using engine::Ref, engine::Shared;

void RefreshLooks(const std::vector<Ref<BaseRoom>>& rooms) {
    for (const auto& room : rooms) {
        const auto building = room ? room->m_buildingData : nullptr;
        if (!building) continue;
        const int leader = building->controllerRoom();
        const auto shown = leader == -1
                               ? room
                               : BaseRoom::Of(BaseGridSystem::Instance->getRoom(RoomId(leader), building->GetGridID()));
        if (shown) shown->SetMesh(false);
    }
}

namespace {

using Record = BaseGridSystem::EditorDeleteCopy;

void Append(std::vector<Ref<BaseRoom>>& rooms, const Shared<Building>& centre) {
    const auto body = BaseRoom::Of(centre);
    if (!body) return;
    const auto around = body->ConnectedBaseRooms();
    rooms.insert(rooms.end(), around.begin(), around.end());
}

using Records = std::vector<Record>;

/// Of what the player has put into this cell.
Records::iterator RecordAt(Records& records, GridId grid, int cell) {
    return std::ranges::find_if(
        records, [&](const Record& record) { return record.NewGridID == grid && record.NewRoomID == cell; });
}

void LayAside(Record& record) {
    record.NewGridID = {};
    record.NewRoomID = RoomId(-1);
}

/// A part of a group lies beside the farm on its own. True when it has only now left its first place.
bool LayAsidePart(Records& records, const Shared<Building>& part, GridId grid) {
    auto record = RecordAt(records, grid, part->GetRoomID());
    const bool isFirstTime = record == records.end();
    if (isFirstTime) {
        records.push_back({.OriginGridID = grid, .OriginRoomID = part->GetRoomID()});
        record = std::prev(records.end());
    }
    record->building = part;
    LayAside(*record);
    record->Combined = {int(record->OriginRoomID)};
    return isFirstTime;
}

/// The whole group lies beside the farm, and carries what was put beside it.
void LayAsideWhole(Records& records, const Shared<Building>& room, const std::vector<int>& parts, GridId grid) {
    auto own = std::ranges::find(records, room, &Record::building);
    if (own == records.end())
        return records.push_back(
            {.building = room, .OriginGridID = grid, .OriginRoomID = room->GetRoomID(), .Combined = parts});
    own->Combined.clear();
    for (const int id : parts) {
        const auto record = RecordAt(records, grid, id);
        if (record == records.end()) continue;
        const int origin = record->OriginRoomID;
        if (record->building != room) records.erase(record);
        own = std::ranges::find(records, room, &Record::building);
        own->Combined.push_back(origin);
    }
    if (own->Combined.size() != parts.size())
        for (const int id : parts)
            if (id != own->NewRoomID && !std::ranges::count(own->Combined, id)) own->Combined.push_back(id);
    LayAside(*own);
}

/// What stood there came from elsewhere itself: the new one takes over where from.
void InheritOrigin(Records& records, Record& record) {
    const auto before = std::ranges::find_if(records, [&](const Record& other) {
        return other.NewGridID == record.OriginGridID && other.NewRoomID == record.OriginRoomID &&
               other.building->IsDeleted;
    });
    if (before == records.end()) return;
    record.OriginGridID = before->OriginGridID;
    record.OriginRoomID = before->OriginRoomID;
    records.erase(before);
}

bool HasMoved(const Record& record) {
    return record.OriginGridID != record.NewGridID || record.OriginRoomID != record.NewRoomID;
}

}  // namespace

// --- Out

void BaseGridSystem::RemoveRoomFromGrid(const EventArgs& args) {
    const GridId gridID(args[0].ID);
    const RoomId cell(args[0].valueInt);
    const bool split = args[0].valueBool;
    const auto room = GetGridSystem(gridID) ? getRoom(cell, gridID) : nullptr;
    if (!room) return;
    const auto parts = *room->combinedRooms;
    std::vector<Ref<BaseRoom>> connected;
    if (split) {
        for (const int id : parts)
            if (const auto part = getRoom(RoomId(id), gridID); part && LayAsidePart(editorDeleteCopies, part, gridID))
                Append(connected, part);
    } else {
        Append(connected, room);
        LayAsideWhole(editorDeleteCopies, room, parts, gridID);
    }
    Bus::TriggerEvent(EventName::UpdateListToPlace);
    for (const int id : parts) FreeCells(removeRoom(RoomId(id), gridID), gridID);
    for (const auto& record : editorDeleteCopies)  // on its own again, as the player will put it down
        if (split && record.NewGridID == 0 && std::ranges::count(parts, int(record.building->GetRoomID())))
            record.building->combinedRooms = std::make_shared<std::vector<int>>(record.Combined);
    FillUpWithFields();
    RefreshLooks(connected);
    Bus::TriggerEvent(EventName::UpdateStyle);
    CheckBuildingConnection(false);
}

// --- And down again

void BaseGridSystem::SwitchRoomPosition(std::vector<SlotSpace> spaces, GridId gridID) {
    const auto tapped = TappedCell(gridID);
    if (!selectedDeletedCopie || !tapped) return;
    const auto cell = GetCellID(tapped->x, tapped->y, gridID);
    for (auto& space : spaces) {
        if (!std::ranges::count(space.cellsIDs, cell)) continue;
        std::ranges::sort(space.cellsIDs);
        return PlaceTakenRoom({space.cellsIDs.begin(), space.cellsIDs.end()}, gridID);
    }
    SetFarmState(BaseState::Edit);
    Tell(HintStep::STOPBUILDING);
}

/// Rooms that were taken out as one come down side by side, each with its own record.
void BaseGridSystem::PlaceTakenRoom(std::vector<int> cells, GridId gridID) {
    const auto taken = selectedDeletedCopie;
    auto origins = *taken->combinedRooms;
    if (origins.empty()) origins.push_back(taken->GetRoomID());
    const auto width = std::ptrdiff_t(cells.size() / origins.size());
    GridId originGrid = taken->GetGridID();
    auto& records = editorDeleteCopies;
    if (const auto own = std::ranges::find(records, taken, &Record::building); own != records.end()) {
        originGrid = own->OriginGridID;
        records.erase(own);
    }
    std::vector<Shared<Building>> placed;
    for (std::size_t i = 0; i < origins.size(); ++i) {
        const auto copy = Building::CreateEditCopy(*taken, InventoryOwner::Editor);
        const auto first = cells.begin() + std::ptrdiff_t(i) * width;
        copy->GridIndicies = std::make_shared<std::vector<int>>(first, first + width);
        copy->GridID = gridID;
        Record record{.building = copy,
                      .OriginGridID = originGrid,
                      .NewGridID = gridID,
                      .OriginRoomID = RoomId(origins[i]),
                      .NewRoomID = copy->GetRoomID()};
        InheritOrigin(records, record);
        records.push_back(std::move(record));
        addRoom(copy);
        SetCells(copy, CellState::Occupied);
        placed.push_back(copy);
    }
    FillUpWithFields();
    for (const auto& copy : placed)
        SetMeshToGridPos(copy, {[copy] {
                             const auto body = BaseRoom::Of(copy);
                             if (!body) return;
                             body->SetMesh(true);
                             RefreshLooks(body->ConnectedBaseRooms());
                             gestures::PushIn(*copy, false);
                         }});
    RemovePreviews();
    SetFarmState(BaseState::Edit);
    selectedDeletedCopie = nullptr;
    Bus::TriggerEvent(EventName::UpdateListToPlace);
    Bus::TriggerEvent(EventName::UpdateStyle);
    CheckBuildingConnection(false);
    Tell(HintStep::PLACEDROOM);
}

// --- Does it hold?

bool BaseGridSystem::EditingIsValid() const {
    return HasUnassignRooms() == 0 && UnconnectedRooms() == 0 && HasOverhangingRooms() == 0;
}

int BaseGridSystem::HasUnassignRooms() const {
    return int(std::ranges::count_if(editorDeleteCopies, [](auto& record) { return record.NewGridID == 0; }));
}

int BaseGridSystem::UnconnectedRooms() const {
    return int(std::ranges::count_if(Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor),
                                     [](auto& room) { return !room->IsField() && !room->IsConnected(); }));
}

int BaseGridSystem::HasOverhangingRooms() const {
    return int(std::ranges::count_if(Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor),
                                     [this](auto& room) { return IsOverHanging(*room); }));
}

bool BaseGridSystem::IsOverHanging(const Building& building) const {
    const auto* grid = GetGridSystem(building.GridID);
    return grid && std::ranges::any_of(building.GetGridIndicies(), [&](int id) {
               const auto [x, y] = GetCoordsByCellID(RoomId(id), building.GetGridID());
               return y > grid->BasementSize && grid->m_EditcellGrid.StateOf({x, y - 1}) == CellState::Empty;
           });
}

/// The moved rooms find their new cells free on the farm itself, too.
bool BaseGridSystem::SwitchingIsValid() const {
    std::vector<Record> moved, pending;
    std::ranges::copy_if(editorDeleteCopies, std::back_inserter(moved), HasMoved);
    pending = moved;
    const auto takeFrom = [](std::vector<Record>& records, const Building& room) {
        const auto own = std::ranges::find_if(records, [&](const Record& record) {
            return record.OriginGridID == room.GridID && record.OriginRoomID == room.GetRoomID();
        });
        if (own == records.end()) return std::optional<Record>();
        const auto record = *own;
        records.erase(own);
        return std::optional(record);
    };
    std::set<std::pair<int, int>> occupied;  // grid and cell
    std::vector<Shared<Building>> travellers;
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me)) {
        if (room->IsField()) continue;
        if (takeFrom(moved, *room))
            travellers.push_back(room);
        else
            for (const int id : room->GetGridIndicies()) occupied.insert({room->GridID, id});
    }
    for (const auto& room : travellers) {
        const auto record = takeFrom(pending, *room);
        const int step = GetGridDim(record->NewGridID).y;
        for (std::size_t i = 0; i < room->GetGridIndicies().size(); ++i) {
            if (occupied.insert({record->NewGridID, record->NewRoomID + int(i) * step}).second) continue;
            engine::log::Error(room->ItemTypeName() + " " + std::to_string(room->GetRoomID()) + " " +
                               std::to_string(room->GridID));
            return false;
        }
    }
    return pending.empty();
}

void BaseGridSystem::CheckBuildingConnection(bool ignoreController) {
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor))
        if (const auto body = BaseRoom::Of(room); body && !room->IsField()) body->DisplayConnection(ignoreController);
}

// --- A room has come where somebody was grazing

void BaseGridSystem::SendDynamicToFreeSlots(std::vector<Shared<Character>> characters, RoomId start, GridId gridID,
                                            bool move) {
    const auto [x, y] = GetCoordsByCellID(start, gridID);
    const int width = GetGridDim(gridID).x;
    const auto settle = [&](int column, bool isFull) {
        if (column < 0 || column >= width) return;
        const auto field = getRoom(GetCellID(column, y, gridID), gridID);
        const auto body = BaseRoom::Of(field);
        if (!body || !field->IsField()) return;
        std::erase_if(characters, [&](const Shared<Character>& character) {
            if (!body->AssigningIsAllowed(character, isFull)) return false;
            if (move && DynamicManager::Instance) {
                DynamicManager::Instance->DraggingMoveable = character;
                DynamicManager::Instance->MoveDynamic(field, true);
            } else {
                body->SetDynamicToRoom(character, true, engine::Vec3(0), {});
            }
            return true;
        });
    };
    for (int distance = 0; distance < width && !characters.empty(); ++distance) {
        settle(x - distance, false);
        settle(x + distance, true);
    }
    for (const auto& character : characters)
        Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(character->UniqueID));
}

}  // namespace tundrel
