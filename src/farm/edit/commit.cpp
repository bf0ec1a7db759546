#include <algorithm>

#include "farm/base_grid_system.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/looks.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/types/generator_room.h"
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

/// What the player did with the stand-ins, done on the farm itself.
class Rebuilding {
public:
    explicit Rebuilding(BaseGridSystem& farm) : m_farm(farm) {}

    void PackUp() {
        const auto everybody = WhoLivesOnTheFarm();
        for (const auto& record : m_farm.editorDeleteCopies) {
            const auto old = m_farm.getRoom(record.OriginRoomID, record.OriginGridID);
            if (!old) continue;
            if (record.OriginGridID == record.NewGridID && record.OriginRoomID == record.NewRoomID)
                m_refreshed.push_back(old);
            else
                PackUp(record, old, everybody);
        }
        for (const auto& move : m_moves)
            std::erase_if(m_others,
                          [&](auto& character) { return std::ranges::count(move.inhabitants, character) > 0; });
    }

    /// Before their rooms go: who is deleted loses them, and his number may be given to the next one.
    std::vector<SwitchedEvents> TakeJobs() const {
        std::vector<std::pair<uint, uint>> newIDs;
        for (const auto& move : m_moves) newIDs.emplace_back(move.oldID, move.room->UniqueID);
        if (CraftingBehavior::Instance) CraftingBehavior::Instance->SwitchRoomID(newIDs);
        std::vector<SwitchedEvents> jobs;
        const auto processes = ProcessManager::Instance;
        if (!processes) return jobs;
        processes->SwitchRoomID(newIDs);
        for (const auto& [record, room, oldID, people] : m_moves)
            std::ranges::move(
                processes->SwitchEvents(record.OriginGridID, record.OriginRoomID, record.NewGridID, record.NewRoomID),
                std::back_inserter(jobs));
        return jobs;
    }

    /// All are taken down first: rooms may change places with each other.
    void PutUp() {
        for (const auto& [record, room, oldID, people] : m_moves)
            m_farm.FreeCells(m_farm.removeRoom(record.OriginRoomID, record.OriginGridID), record.OriginGridID);
        for (const auto& [record, room, oldID, people] : m_moves) {
            m_farm.addRoom(room);
            m_farm.SetCells(room, CellState::Occupied);
            if (m_farm.getRoom(RoomId(room->controllerRoom()), room->GetGridID())) m_refreshed.push_back(room);
        }
    }

    void MoveIn() const {
        for (const auto& [record, room, oldID, people] : m_moves) {
            for (const auto& character : people) {
                character->SetGridID(room->GridID);
                character->SetRoomIndex(room->GetRoomID());
            }
            m_farm.SetMeshToGridPos(room, {[room, people] { Settle(room, people); }});
        }
        for (const auto& room : m_refreshed)
            if (const auto body = BaseRoom::Of(room)) body->CheckRoutineUpdate(true);
        m_farm.FillUpWithFields();
        for (const auto& character : m_others) Show(character);
        RefreshLooks(m_neighbours);
    }

private:
    using Record = BaseGridSystem::EditorDeleteCopy;
    struct Move {
        Record record;
        Shared<Building> room;  // the new one
        uint oldID;
        Characters inhabitants;
    };

    void PackUp(const Record& record, const Shared<Building>& old, const Characters& everybody) {
        auto inhabitants = TakeOut(everybody, record.OriginGridID, record.OriginRoomID);
        if (old->controllerRoom() == old->GetRoomID())
            for (const int id : std::vector(*old->combinedRooms))
                if (id != old->GetRoomID()) AddNew(m_others, TakeOut(everybody, record.OriginGridID, id));
        if (const auto body = BaseRoom::Of(old)) AddNew(m_neighbours, body->ConnectedBaseRooms());
        const auto room = Building::CreateEditCopy(*old, InventoryOwner::Me);
        const auto first = m_farm.GetCoordsByCellID(record.NewRoomID, record.NewGridID);
        room->GridID = record.NewGridID;
        room->GridIndicies = std::make_shared<std::vector<int>>();
        for (int i = 0; i < int(old->GetGridIndicies().size()); ++i)
            room->GridIndicies->push_back(m_farm.GetCellID(first.x + i, first.y, record.NewGridID));
        m_moves.push_back({record, room, old->UniqueID, std::move(inhabitants)});
    }

    static void Settle(const Shared<Building>& room, const Characters& people) {
        const auto body = BaseRoom::Of(room);
        if (!body) return;
        for (const auto& character : people) {
            if (!IsSeen(*character)) continue;
            if (const auto alpaca = engine::Cast<Alpaca>(character)) body->AssignRawAlpaca(alpaca);
            if (const auto worker = engine::Cast<Worker>(character)) body->AssignRawWorker(worker);
            Show(character);
        }
        RefreshLooks(body->ConnectedBaseRooms());
    }

    BaseGridSystem& m_farm;
    std::vector<Move> m_moves;
    std::vector<Shared<Building>> m_refreshed;
    std::vector<Ref<BaseRoom>> m_neighbours;
    Characters m_others;  // in the other rooms of a group that has lost its leader
};

}  // namespace

void BaseGridSystem::AssignEditing() {
    baseState = BaseState::BaseIdle;  // the farm itself answers from here on
    GeneratorRoom::SettleAll();
    RoomBaseInit = false;
    std::erase_if(editorDeleteCopies, [](auto& record) { return record.building && record.building->IsDeleted; });

    Rebuilding work(*this);
    work.PackUp();
    auto jobs = work.TakeJobs();
    work.PutUp();
    if (ProcessManager::Instance) ProcessManager::Instance->ApplySwitchingEvents(std::move(jobs));
    work.MoveIn();

    RoomBaseInit = true;
    if (ProcessManager::Instance) ProcessManager::Instance->SanityChecks();
    baseState = BaseState::Edit;
}

}  // namespace tundrel
