#include <algorithm>

#include "economy/crafting_behavior.h"
#include "economy/process_manager.h"
#include "farm/base_grid_system.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/looks.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

// The player is content: the farm follows what he did with its stand-ins. A moved room is built anew at its place, and
// takes its jobs and everybody in it along.
namespace tundrel {

using engine::Ref, engine::Shared;
using Characters = std::vector<Shared<Character>>;

namespace {

Characters WhoLivesOnTheFarm() {
    Characters all;
    for (const auto owner : {InventoryOwner::Me, InventoryOwner::Init, InventoryOwner::Breeding})
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, owner)) all.push_back(alpaca);
    for (const auto& worker : Inventory::Instance().GetWorker(InventoryOwner::Me)) all.push_back(worker);
    return all;
}

bool IsSeen(const Character& character) { return character.Owner() != InventoryOwner::Breeding; }

void Hide(Character& character) {
    if (!character.SpawnedMesh) return;
    if (DynamicManager::Instance) DynamicManager::Instance->DestroyDynamicView(*character.SpawnedMesh);
    character.DestroyItem();
}

void Show(const Shared<Character>& character) {
    if (DynamicManager::Instance && IsSeen(*character)) DynamicManager::Instance->SpawnDynamic(character, true);
}

/// All of them who stand in this cell; they go out of sight.
Characters TakeOut(const Characters& all, int grid, int cell) {
    Characters there;
    for (const auto& character : all) {
        if (character->GridID != grid || character->GridCellIndex != cell) continue;
        Hide(*character);
        there.push_back(character);
    }
    return there;
}

void AddNew(auto& list, const auto& more) {
    for (const auto& one : more)
        if (!std::ranges::count(list, one)) list.push_back(one);
}

}  // namespace

void BaseGridSystem::AssignEditing() {
    baseState = BaseState::BaseIdle;
    RoomBaseInit = false;
    const auto everybody = WhoLivesOnTheFarm();
    std::erase_if(editorDeleteCopies, [](auto& record) { return record.building && record.building->IsDeleted; });

    struct Move {
        EditorDeleteCopy record;
        Shared<Building> room;
        Characters inhabitants;
    };
    std::vector<Move> moves;
    std::vector<Shared<Building>> refreshed;
    std::vector<Ref<BaseRoom>> neighbours;
    std::vector<std::pair<uint, uint>> newIDs;
    Characters others;  // in the other rooms of a group that has lost its leader
    for (const auto& record : editorDeleteCopies) {
        const auto old = getRoom(record.OriginRoomID, record.OriginGridID);
        if (!old) continue;
        if (record.OriginGridID == record.NewGridID && record.OriginRoomID == record.NewRoomID) {
            refreshed.push_back(old);
            continue;
        }
        Move move{.record = record, .inhabitants = TakeOut(everybody, record.OriginGridID, record.OriginRoomID)};
        if (old->controllerRoom() == old->GetRoomID())
            for (const int id : std::vector(*old->combinedRooms))
                if (id != old->GetRoomID()) AddNew(others, TakeOut(everybody, record.OriginGridID, id));
        if (const auto body = BaseRoom::Of(old)) AddNew(neighbours, body->ConnectedBaseRooms());
        move.room = Building::CreateEditCopy(*old, InventoryOwner::Me);
        const auto first = GetCoordsByCellID(record.NewRoomID, record.NewGridID);
        const int width = int(old->GetGridIndicies().size());
        move.room->GridID = record.NewGridID;
        move.room->GridIndicies = std::make_shared<std::vector<int>>();
        for (int i = 0; i < width; ++i)
            move.room->GridIndicies->push_back(GetCellID(first.x + i, first.y, record.NewGridID));
        newIDs.emplace_back(old->UniqueID, move.room->UniqueID);
        moves.push_back(std::move(move));
    }
    for (const auto& move : moves)
        std::erase_if(others, [&](auto& character) { return std::ranges::count(move.inhabitants, character) > 0; });

    // Jobs leave before their rooms go: who is deleted loses them, and his number may be given to the next one
    const auto processes = ProcessManager::Instance;
    std::vector<SwitchedEvents> switches;
    if (CraftingBehavior::Instance) CraftingBehavior::Instance->SwitchRoomID(newIDs);
    if (processes) {
        processes->SwitchRoomID(newIDs);
        for (const auto& [record, room, people] : moves)
            std::ranges::move(
                processes->SwitchEvents(record.OriginGridID, record.OriginRoomID, record.NewGridID, record.NewRoomID),
                std::back_inserter(switches));
    }

    // All are taken down first: rooms may change places with each other
    for (const auto& [record, room, people] : moves)
        FreeCells(removeRoom(record.OriginRoomID, record.OriginGridID), record.OriginGridID);
    for (const auto& [record, room, people] : moves) {
        addRoom(room);
        SetCells(room, CellState::Occupied);
        if (getRoom(RoomId(room->controllerRoom()), room->GetGridID())) refreshed.push_back(room);
    }
    if (processes) processes->ApplySwitchingEvents(std::move(switches));

    for (const auto& [record, room, people] : moves) {
        for (const auto& character : people) {
            character->SetGridID(room->GridID);
            character->SetRoomIndex(room->GetRoomID());
        }
        SetMeshToGridPos(room, {[room, people] {
                             const auto body = BaseRoom::Of(room);
                             if (!body) return;
                             for (const auto& character : people) {
                                 if (!IsSeen(*character)) continue;
                                 if (const auto alpaca = engine::Cast<Alpaca>(character)) body->AssignRawAlpaca(alpaca);
                                 if (const auto worker = engine::Cast<Worker>(character)) body->AssignRawWorker(worker);
                                 Show(character);
                             }
                             RefreshLooks(body->ConnectedBaseRooms());
                         }});
    }
    for (const auto& room : refreshed)
        if (const auto body = BaseRoom::Of(room)) body->CheckRoutineUpdate(true);
    FillUpWithFields();
    for (const auto& character : others) Show(character);
    RefreshLooks(neighbours);

    RoomBaseInit = true;
    if (ProcessManager::Instance) ProcessManager::Instance->SanityChecks();
    baseState = BaseState::Edit;
}

}  // namespace tundrel
