#include "farm/base_room.h"

#include <algorithm>
#include <array>

#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/farm_activity_manager.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/navigation/nav_room_modul.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/room_timer.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/item_factory.h"

namespace tundrel {

using engine::Ref;
using engine::Shared;

static const engine::KnownType<BaseRoom> known;

Ref<BaseRoom> BaseRoom::Of(const Building& building) {
    return building.SpawnedMesh ? building.SpawnedMesh->Get<BaseRoom>() : nullptr;
}

Ref<BaseRoom> BaseRoom::Of(const Shared<Building>& building) { return building ? Of(*building) : nullptr; }

bool BaseRoom::IsController() const {
    return m_buildingData && m_buildingData->controllerRoom() == m_buildingData->GetRoomID();
}

std::vector<Ref<BaseRoom>> BaseRoom::Group() const {
    std::vector<Ref<BaseRoom>> rooms;
    const auto grids = BaseGridSystem::Instance;
    const GridId grid(m_buildingData ? m_buildingData->GridID : 0);
    const auto leader =
        grids && m_buildingData ? grids->getRoom(RoomId(m_buildingData->controllerRoom()), grid) : nullptr;
    if (leader)
        for (const int id : *leader->combinedRooms)
            if (const auto room = BaseRoom::Of(grids->getRoom(RoomId(id), grid))) rooms.push_back(room);
    if (rooms.empty()) rooms.push_back(const_cast<BaseRoom*>(this));
    return rooms;
}

RoomInfo BaseRoom::GetDetails() const {
    return {const_cast<BaseRoom*>(this), LocaHelper::GetRoomName(m_buildingData->ItemTypeName())};
}

// --- It comes and goes

void BaseRoom::SetGridAndID(GridId grid, RoomId room, const Shared<Building>& buildingData) {
    m_buildingData = buildingData;
    GridID = grid;
    RoomID = room;
    ValidateBuildingLevelState();
    const bool isStale = !buildingData->IsBuilded && buildingData->Owner() != InventoryOwner::Editor &&
                         ProcessManager::Instance && !ProcessManager::Instance->RoomHasEventRunning(grid, room);
    if (isStale) {  // nobody would ever finish it
        buildingData->IsBuilded = true;
        buildingData->ChangeLevel(buildingData->Level() + 1);
    }
    const auto grids = BaseGridSystem::Instance;
    const auto* shape = grids ? grids->GetGridSystem(grid) : nullptr;
    if (const auto ways = object().Get<NavRoomModul>(); ways && shape) ways->SetGrid(*shape);
    UpdateBuildingState();
    SetMesh(true);
}

void BaseRoom::Destroyed() {
    RefreshNeighbours();
    if (BaseGridSystem::Instance) ResetRoomRoutine();
}

/// The booth grows with the office; of all others the office says how far they may have come.
void BaseRoom::ValidateBuildingLevelState() {
    const auto& type = m_buildingData->ItemTypeName();
    if (type == "Field") return;
    const uint most =
        type == "BoothShowcase" ? Inventory::Instance().GetHQLevel() : GamedataHandler::GetMaxBuildingLevelByHQ(type);
    if (most == 0) return;  // nobody has seen an office yet
    const bool isWrong = type == "BoothShowcase" ? m_buildingData->Level() != most : m_buildingData->Level() > most;
    if (isWrong) m_buildingData->ChangeLevel(most);
}

// --- Somebody comes and goes

void BaseRoom::EnterRoom(const Shared<Character>& character) {
    EmergingStoryManager::Instance->RoomHasChanged(m_buildingData->UniqueID);
    character->SetAnimationSpeed(0);
    TellLesson(character->UniqueID);
    if (TimerDrawer::Instance) TimerDrawer::Instance->UpdateTimer();
}

void BaseRoom::ExitRoom(const Shared<Character>& character) {
    EmergingStoryManager::Instance->RoomHasChanged(m_buildingData->UniqueID);
    EmergingStoryManager::Instance->RemoveEmeringID(character->UniqueID);
    if (TimerDrawer::Instance) TimerDrawer::Instance->UpdateTimer();
}

void BaseRoom::UseSubmitButton(const Shared<Character>& character) {
    ExitRoom(character);
    EnterRoom(character);
}

// --- Neighbours

std::vector<Ref<BaseRoom>> BaseRoom::ConnectedBaseRooms() const {
    std::vector<Ref<BaseRoom>> rooms;
    if (!m_buildingData || !BaseGridSystem::Instance) return rooms;
    for (const auto& building : BaseGridSystem::Instance->GetNeighbours(*m_buildingData))
        if (const auto room = BaseRoom::Of(building)) rooms.push_back(room);
    return rooms;
}

bool BaseRoom::IsConnected() const {
    using enum RoomDirection;
    if (!m_buildingData || !BaseGridSystem::Instance) return false;
    const auto isStairs = [](auto& building) { return building->IsStairs(); };
    std::vector<Shared<Building>> reached{m_buildingData};
    for (std::size_t i = 0; i < reached.size(); ++i) {
        const auto room = reached[i];
        if (room->ItemTypeName() == "Entrance") return true;
        for (const auto side : {Left, Right, Top, Bottom}) {
            auto comeIn = side;
            const auto next = BaseGridSystem::Instance->GetNeighbours(*room, side, comeIn);
            const bool isBeside = side == Left || side == Right;
            if (next && !std::ranges::count(reached, next) && (isBeside || (isStairs(room) && isStairs(next))))
                reached.push_back(next);
        }
    }
    return false;
}

bool BaseRoom::ValidState() const {
    return !IsController() || (IsConnected() && !BaseGridSystem::Instance->IsOverHanging(*m_buildingData));
}

// --- Upgrades

/// What is being made would be lost, and with it what was paid for it.
static bool IsAtWork(const Building& room) {
    using enum RoomProcess;
    const auto& jobs = *ProcessManager::Instance;
    return std::ranges::any_of(
        std::array{Breeding, Produce, CraftingDeco, CraftingUseable, UpgradeUseable, CraftingSpindle},
        [&](RoomProcess job) { return jobs.HasRoomEvent(job, room.GetRoomID(), room.GetGridID()); });
}

void BaseRoom::PreUpgrade(bool InstantUpgrade) {
    if (!IsController() || !ProcessManager::Instance) return;
    for (const auto* slots : {&AlpacaSlots, &workerSlots})
        for (const auto& slot : *slots)
            if (const auto& who = slot->assignedDynamic())
                EmergingStoryManager::Instance->RemoveEmeringID(who->UniqueID);
    EmergingStoryManager::Instance->RoomHasChanged(m_buildingData->UniqueID);
    if (InstantUpgrade)
        FinishUpgrade();
    else
        BeginUpgrade();
}

/// Nobody plays on a building site.
void BaseRoom::StopActivities() const {
    const auto activities = FarmActivityManager::Instance;
    if (!activities) return;
    activities->RemoveActivityByID(UniqueId(m_buildingData->UniqueID));
    for (const auto* slots : {&AlpacaSlots, &workerSlots})
        for (const auto& slot : *slots)
            if (slot->assignedDynamic()) activities->RemoveActivityByID(UniqueId(slot->assignedDynamic()->UniqueID));
}

/// Their jobs begin anew: wool and lessons that only wait for a tap come first, as when somebody leaves.
void BaseRoom::HandOutWhatWaits() const {
    const auto bubbles = PressableButtonSubmitManager::Instance;
    if (!bubbles || !m_buildingData->IsBuilded) return;
    for (const auto& room : Group())
        for (const auto& job : ProcessManager::Instance->GetProcessesByRoom(room->GridID, room->RoomID, false))
            if (job.IsCreature()) bubbles->TriggerCompleteButtonDynamic(UniqueId(job.DID), room->GridID, room->RoomID);
}

void BaseRoom::BeginUpgrade() {
    auto& jobs = *ProcessManager::Instance;
    auto& purse = *BaseRessourcesManager::Instance;
    const auto group = Group();
    if (!m_buildingData->IsNotOnUpgrade()) return;
    if (std::ranges::any_of(group, [](auto& room) { return IsAtWork(*room->m_buildingData); })) return;
    const auto& type = m_buildingData->ItemTypeName();
    const auto& price = GamedataHandler::GetBuildingInfoData(type, m_buildingData->Level() + 1);
    if (!purse.Pay(purse.GetCost(price, int(group.size()), false, type == "Office"))) return;

    HandOutWhatWaits();
    for (const auto& room : group) room->StopActivities();
    for (const auto& room : group) {
        room->m_buildingData->IsBuilded = false;
        room->m_buildingData->roomInformation->wasCombinedOnUpgrade = group.size() > 1;
        jobs.RemoveAllEventsFromRoom(room->GridID, room->RoomID);
    }
    for (const auto& room : group) jobs.AddRoomEvent(RoomProcess::Upgrade, GridID, room->RoomID, m_buildingData);
    for (const auto& room : group) room->UpdateBuildingState();
    const auto isBuilder = [](auto& alpaca) { return alpaca->HeroIndex == ItemFactory::BUILDING_HERO_INDEX; };
    if (std::ranges::any_of(Inventory::Instance().GetAllFarmAlpacas(false), isBuilder))
        m_buildingData->BuildingAlpacaSequence();
}

void BaseRoom::FinishUpgrade() {
    HandOutWhatWaits();
    auto& jobs = *ProcessManager::Instance;
    const auto group = Group();
    const auto size = m_buildingData->combinedRooms->size();
    const int controller = m_buildingData->controllerRoom();
    for (const auto& room : group) {
        auto& building = *room->m_buildingData;
        building.IsBuilded = true;
        building.ChangeLevel(building.Level() + 1);
        building.roomInformation->wasCombinedOnUpgrade = false;
        jobs.RemoveRoomEvent(RoomProcess::Upgrade, room->GridID, room->RoomID);
        jobs.RemoveAllEventsFromRoom(room->GridID, room->RoomID);
    }
    // They may have caught up with their neighbours
    for (const int id : group.front()->m_buildingData->GetSameTypeID()) {
        const auto building = BaseGridSystem::Instance->getRoom(RoomId(id), GridID);
        building->CheckCombine(true);
        if (const auto room = BaseRoom::Of(building)) {
            room->UpdateBuildingState();
            room->ReassignEvents();
        }
    }
    if (m_buildingData->combinedRooms->size() != size || m_buildingData->controllerRoom() != controller)
        CheckRoutineUpdate(true);
}

// --- What everybody in it does

/// The controller's routine serves all.
void BaseRoom::CheckRoutineUpdate(bool init) {
    const auto group = Group();
    const auto leader = std::ranges::find_if(group, [](auto& room) { return room->IsController(); });
    if (leader == group.end()) return;
    if (init)
        for (const auto& room : group) room->ResetRoomRoutine();
    if ((*leader)->roomRoutine) (*leader)->roomRoutine->StartRoomRoutine(init);
}

void BaseRoom::ResetRoomRoutine() {
    if (roomRoutine) roomRoutine->ReleaseCourtines();
}

std::vector<engine::Vec3> BaseRoom::GetFreerunTransformsForLeaving() const {
    return roomRoutine ? roomRoutine->RunFreePoints() : std::vector<engine::Vec3>();
}

}  // namespace tundrel
