#include <algorithm>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/scene/farm_scene.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

// Who has no room of his own visits those of the others: he borrows a free place, stays for a while and goes on.
namespace tundrel {

using engine::Ref, engine::Shared;
using Places = std::vector<Ref<RoomSlot>>;

namespace {

Places& PlacesFor(const Character& character, BaseRoom& room) {
    return dynamic_cast<const Worker*>(&character) ? room.workerSlots : room.AlpacaSlots;
}

/// One does something there, or goes away again.
bool IsForActivity(const Building& room) {
    static const std::string Types[] = {"LoveShack",     "ShearingRoom", "Entrance",
                                        "BoothShowcase", "Barbershop",   "FitnessRoom"};
    return std::ranges::count(Types, room.ItemTypeName()) > 0;
}

void PutThere(const Character& character, const BaseRoom& room, const Ref<RoomSlot>& place) {
    if (!character.SpawnedMesh) return;
    auto where = place ? place->object().WorldPosition() : room.object().WorldPosition();
    if (!place) where.x += room.m_buildingData->GetRoomGridCenterPosition().x;
    character.SpawnedMesh->SetWorldPosition(where);
}

}  // namespace

// --- The invisible room beyond the last column

void GridSystem::Started() {
    auto& body = engine::Template("farm/BeyondTheFence").Copy(&object());
    GridBuilding = std::make_shared<Building>(1, "Fallback", InventoryOwner::Me);
    GridBuilding->GridID = GridID;
    *GridBuilding->GridIndicies = {0};
    GridBuilding->SetSpawnedMesh(&body);
    GridBaseRoom = body.Get<BaseRoom>();
    GridBaseRoom->m_buildingData = GridBuilding;
    Bus::StartIDListening(EventName::SetMoveableToInvisableRoom, this, &GridSystem::SetToInvisableRoom);
}

void GridSystem::Frame() {
    const auto grids = BaseGridSystem::Instance;
    if (!grids) return;
    if (GridBaseRoom && LastsettedSize != gridDimension.x) {
        LastsettedSize = gridDimension.x;
        GridBaseRoom->object().SetWorldPosition(
            grids->GetRealPosByGridcoords({gridDimension.x, 0}, ::tundrel::GridId(GridID), 1));
    }
    if (!GameDataManager::IsFarmReady() || grids->IsEditing()) return;
    while (!delayedLoadedAction.empty()) {
        const auto action = std::move(delayedLoadedAction.front());
        delayedLoadedAction.erase(delayedLoadedAction.begin());
        engine::Guarded("a visit", action);
    }
}

void GridSystem::ResetInvisableRoom() {
    ForgetSlots();
    hiddenMoveables.clear();
    if (!GridBaseRoom) return;
    for (const auto* places : {&GridBaseRoom->AlpacaSlots, &GridBaseRoom->workerSlots})
        for (const auto& place : *places) place->InvisBlockassignedDynamic = nullptr;
}

void GridSystem::ForgetSlots() {
    for (const auto& slot : freeSlots)
        if (slot) slot->object().Destroy();
    freeSlots.clear();
}

// --- Somebody comes

void GridSystem::SetToInvisableRoom(int id) {
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(uint(id)));
    if (character && character->GetPlacedGridID() == GridID) ApplyMoveableToInvisableRoom(character, false);
}

void GridSystem::ApplyMoveableToInvisableRoom(const Shared<Character>& character, bool InstantSetToRoom) {
    const auto home = character->GetPlacedBuilding();
    if (const auto room = home ? BaseRoom::Of(*home) : nullptr) room->RemoveFromRoom(*character);
    BaseGridSystem::Instance->Start(StartAfterSpawning(character, InstantSetToRoom));
}

engine::Routine GridSystem::StartAfterSpawning(Shared<Character> character, bool InstantSetToRoom) {
    const Ref<GridSystem> self(this);
    co_await engine::Until([self] {
        const auto grids = BaseGridSystem::Instance;
        return !self || !grids || (grids->RoomBaseInit && grids->AllMeshedArePlaced());
    });
    if (!self || !BaseGridSystem::Instance || character->IsDeleted) co_return;

    auto room = character->GetPlacedBuilding();
    auto slot = SlotOf(character);
    if (slot && room) engine::log::Error("Warning " + room->ItemTypeName());
    if (!slot) {
        if (const auto body = room ? BaseRoom::Of(*room) : nullptr) {
            body->RemoveFromRoom(*character);
            if (!InstantSetToRoom) body->ExitRoom(character);
        }
        const auto seen =
            InstantSetToRoom ? nullptr : BaseGridSystem::Instance->GetCurrentPlacedBuildingByPos(*character);
        if (seen && (!room || room->GridID != seen->GridID)) room = seen;
        slot = &engine::Object::Make(character->GetName(), &object()).Add<RoomSlot>();
        slot->SetAssignedDynamic(character);
        freeSlots.push_back(slot);
        character->SetGridID(GridID);
        character->SetRoomIndex(-1);
        Inventory::Instance().SaveInventory(false);
    }
    if (!room || room->IsDeleted || !room->SpawnedMesh) room = PickRandomRoom(*character);
    if (!room) {
        engine::log::Error("warning");
        co_return;
    }
    room->SetLoadedAction(*this, [=, this, there = std::weak_ptr(room)] {  // the action waits in the room itself
        if (const auto stands = there.lock()) MoveableReachedActionTarget(character, slot, stands, InstantSetToRoom);
    });
}

// --- What next?

void GridSystem::MoveableReachedActionTarget(const Shared<Character>& character, Ref<RoomSlot> slot,
                                             const Shared<Building>& building, bool InstantSetToRoom) {
    constexpr int maxActionCount = 3;  // one of them is to go on
    if (!slot || !std::ranges::count(freeSlots, slot)) return;
    character->SetAnimationSpeed(0);
    const auto room = building && !building->IsDeleted ? building : PickRandomRoom(*character);
    const auto body = room ? BaseRoom::Of(*room) : nullptr;
    const auto place = body ? Borrow(character, *room) : nullptr;
    if (body && InstantSetToRoom) PutThere(*character, *body, place);

    const bool goesOn = !body || IsForActivity(*room) || engine::random::Range(0, maxActionCount) == 0;
    const auto target = goesOn ? PickRandomRoom(*character) : nullptr;
    const auto next = target ? GetFreeRoomSlot(*target, *character) : nullptr;
    if (!body || !next || !NavigationManager::Instance) {  // he waits here, and then tries again
        delayedLoadedAction.push_back([=, this] { Start(StayAndIdle(slot, room, place)); });
        return;
    }
    if (place) place->InvisBlockassignedDynamic = nullptr;
    next->InvisBlockassignedDynamic = character;
    delayedLoadedAction.push_back([=] {
        if (slot && NavigationManager::Instance)
            NavigationManager::Instance->MoveMoveableToRoom(slot, room, target, next, {}, 0);
    });
}

/// Until he is tired of it, or somebody claims the place.
engine::Routine GridSystem::StayAndIdle(Ref<RoomSlot> slot, Shared<Building> room, Ref<RoomSlot> place) {
    const double end = engine::clock::Now() + engine::random::Range(5.0f, 20.0f);
    const bool hadPlace = bool(place);
    while (slot && engine::clock::Now() < end) {
        const bool isHis =
            place && !place->assignedDynamic() && place->InvisBlockassignedDynamic == slot->assignedDynamic();
        if (hadPlace && !isHis) break;
        co_await engine::NextFrame();
    }
    if (slot) MoveableReachedActionTarget(Shared<Character>(slot->assignedDynamic()), slot, room, false);
}

Shared<Building> GridSystem::PickRandomRoom(const Character& character) const {
    const auto pick = [](const std::vector<Shared<Building>>& rooms) {
        return rooms.empty() ? nullptr : rooms[std::size_t(engine::random::Range(0, int(rooms.size())))];
    };
    std::vector<Shared<Building>> inviting, reachable;
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All)) {
        const auto& type = room->ItemTypeName();
        if (room->GridID != GridID || room->IsDeleted || !BaseRoom::Of(*room) || type == "Stairs") continue;
        if (!FarmScene::IsInSight(*room)) continue;
        if (type != "Entrance" && type != "BoothShowcase") reachable.push_back(room);
        if (!IsForActivity(*room) && !room->HasLoadedAction() && GetFreeRoomSlot(*room, character))
            inviting.push_back(room);
    }
    if (!inviting.empty()) return pick(inviting);
    if (GridBuilding && GetFreeRoomSlot(*GridBuilding, character)) return GridBuilding;
    return pick(reachable);
}

Ref<RoomSlot> GridSystem::GetFreeRoomSlot(const Building& building, const Character& character) const {
    const auto room = BaseRoom::Of(building);
    if (!room) return nullptr;
    const auto& places = PlacesFor(character, *room);
    const auto free = std::ranges::find_if(places, [](auto& place) { return place->IsFree(); });
    return free == places.end() ? nullptr : *free;
}

/// The one he has reserved on his way, or else a free one.
Ref<RoomSlot> GridSystem::Borrow(const Shared<Character>& character, const Building& building) const {
    const auto room = BaseRoom::Of(building);
    if (!room) return nullptr;
    const auto& places = PlacesFor(*character, *room);
    const auto own = std::ranges::find(places, character, [](auto& place) { return place->InvisBlockassignedDynamic; });
    const auto place = own != places.end() ? *own : GetFreeRoomSlot(building, *character);
    if (place) place->InvisBlockassignedDynamic = character;
    return place;
}

// --- He has a room of his own again, or the farm is rebuilt

Ref<RoomSlot> GridSystem::SlotOf(const Shared<Character>& character) const {
    const auto slot = std::ranges::find(freeSlots, character, [](auto& own) { return own->assignedDynamic(); });
    return slot == freeSlots.end() ? nullptr : *slot;
}

void GridSystem::ClearMoveableFromAllSlots(const Shared<Character>& character) const {
    const auto clear = [&](BaseRoom& room) {
        for (const auto& place : PlacesFor(*character, room)) {
            if (place->InvisBlockassignedDynamic == character) place->InvisBlockassignedDynamic = nullptr;
            if (place->assignedDynamic() == character) place->SetAssignedDynamic(nullptr);
        }
    };
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (const auto room = BaseRoom::Of(*building)) clear(*room);
    if (GridBaseRoom) clear(*GridBaseRoom);
}

void GridSystem::RemoveMoveableFromInvisableRoom(const Shared<Character>& character) {
    std::erase(hiddenMoveables, character);
    const auto slot = SlotOf(character);
    if (!slot) return;
    ClearMoveableFromAllSlots(character);
    std::erase(freeSlots, slot);
    slot->object().Destroy();
}

void GridSystem::AddHiddenMoveable() {
    for (const auto& slot : freeSlots)
        if (!std::ranges::count(hiddenMoveables, slot->assignedDynamic()))
            hiddenMoveables.push_back(slot->assignedDynamic());
    for (const auto& character : hiddenMoveables) ClearMoveableFromAllSlots(character);
    ForgetSlots();
    delayedLoadedAction.clear();
    StopAll();
}

void GridSystem::ReapplyHiddenMoveable() {
    for (const auto& character : std::exchange(hiddenMoveables, {})) ApplyMoveableToInvisableRoom(character, true);
}

}  // namespace tundrel
