#include "farm/characters/pet_manager.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/characters/pet_model.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "scenes/object_pooler.h"

namespace tundrel {

using engine::Ref;
using engine::Routine;
using engine::Shared;
using Slots = std::vector<Ref<RoomSlot>>;

static const engine::KnownType<PetManager> known;

// --- Places

static Ref<BaseRoom> RoomOf(const Shared<Building>& building) {
    return building && !building->IsDeleted ? BaseRoom::Of(building) : nullptr;
}

/// Their own baskets first, then whatever nobody uses.
static Slots PlacesIn(const BaseRoom& room) {
    Slots places = room.specificSlots;
    places.insert(places.end(), room.AlpacaSlots.begin(), room.AlpacaSlots.end());
    places.insert(places.end(), room.workerSlots.begin(), room.workerSlots.end());
    return places;
}

static Ref<RoomSlot> FirstOf(const Slots& places, auto condition) {
    const auto found = std::ranges::find_if(places, [&](auto& place) { return place && condition(*place); });
    return found == places.end() ? nullptr : *found;
}

static bool IsFree(const RoomSlot& place) { return place.IsFree(); }

static void GiveBackPlaces(const Pet& pet) {
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All))
        if (const auto room = RoomOf(building))
            for (const auto& place : PlacesIn(*room))
                if (place->InvisBlockassignedDynamic.get() == &pet) place->InvisBlockassignedDynamic = nullptr;
}

Shared<Building> PetManager::PickRandomRoom() {
    const int grid = engine::random::Range(1, 3);
    std::vector<Shared<Building>> rooms, withPlace;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All)) {
        const auto room = RoomOf(building);
        if (!room || !FarmScene::IsInSight(*building)) continue;
        const auto& type = building->ItemTypeName();
        const bool isOpenToAll = type == "Entrance" || type == "BoothShowcase";
        if (building->GridID == grid && type != "Stairs") rooms.push_back(building);
        if (isOpenToAll ? bool(FirstOf(room->specificSlots, IsFree))
                        : building->GridID == grid && FirstOf(PlacesIn(*room), IsFree))
            withPlace.push_back(building);
    }
    const auto* picked = engine::random::Pick(withPlace.empty() ? rooms : withPlace);
    return picked ? *picked : nullptr;
}

// --- Coming and going

void PetManager::ApplyMoveableToInvisableRoom(const Shared<Pet>& pet) {
    RemoveMoveableFromInvisableRoom(pet);
    if (BaseGridSystem::Instance && BaseGridSystem::Instance->IsEditing()) return hiddenMoveables.push_back(pet);
    auto& slot = engine::Object::Make(pet->GetName(), &object()).Add<RoomSlot>();
    slot.SetAssignedDynamic(pet);
    freeSlots.push_back(&slot);
    Start(Arrive(pet, &slot));
}

Routine PetManager::Arrive(Shared<Pet> pet, Ref<RoomSlot> slot) {
    co_await engine::Until([] {
        const auto grids = BaseGridSystem::Instance;
        return grids && grids->RoomBaseInit && grids->AllMeshedArePlaced();
    });
    if (!slot) co_return;
    const bool isNew = lastAddedPet == pet->ItemTypeName();
    auto room = isNew ? engine::Cast<Building>(Inventory::Instance().GetFirstItem("Entrance")) : PickRandomRoom();
    if (isNew) lastAddedPet.clear();
    MoveableReachedActionTarget(pet, slot, isNew ? 1 : engine::random::Range(0, 2), room, true, true, isNew);
}

void PetManager::RemoveMoveableFromInvisableRoom(const Shared<Pet>& pet) {
    GiveBackPlaces(*pet);
    std::erase(hiddenMoveables, pet);
    std::erase_if(freeSlots, [&](auto& slot) {
        if (slot && slot->assignedDynamic() != pet) return false;
        if (slot) slot->object().Destroy();
        return true;
    });
}

void PetManager::ResetInvisableRoom() {
    StopAll();
    for (const auto& slot : std::exchange(freeSlots, {}))
        if (slot) slot->object().Destroy();
}

void PetManager::AddHiddenMoveable() {
    for (const auto& slot : freeSlots)
        if (const auto pet = slot ? engine::Cast<Pet>(slot->assignedDynamic()) : nullptr)
            if (!std::ranges::count(hiddenMoveables, pet)) {
                hiddenMoveables.push_back(pet);
                GiveBackPlaces(*pet);
            }
    StopAll();
}

void PetManager::ReapplyHiddenMoveable() {
    ResetInvisableRoom();
    for (const auto& pet : std::exchange(hiddenMoveables, {})) ApplyMoveableToInvisableRoom(pet);
}

// --- What next?

void PetManager::MoveableReachedActionTarget(const Shared<Character>& character, Ref<RoomSlot> slot, int actionType,
                                             Shared<Building> building, bool InstantSetToRoom, bool init,
                                             bool lastAdded) {
    const auto pet = engine::Cast<Pet>(character);
    if (!pet || !slot) return;
    pet->SetAnimationSpeed(0);
    if (!RoomOf(building)) building = PickRandomRoom();
    const auto room = RoomOf(building);
    Ref<RoomSlot> spot;
    if (room && pet->SpawnedMesh) {
        spot = FirstOf(PlacesIn(*room), [&](const RoomSlot& place) {
            return init ? place.IsFree() : place.InvisBlockassignedDynamic == character;
        });
        if (spot) spot->InvisBlockassignedDynamic = pet;
        if (InstantSetToRoom) {
            const engine::Vec3 middle(building->GetRoomGridCenterPosition().x, 0, 0);
            pet->SpawnedMesh->SetWorldPosition(spot ? spot->object().WorldPosition()
                                                    : room->object().WorldPosition() + middle);
        }
        if (lastAdded && ObjectPooler::instance)
            ObjectPooler::instance->SpawnFromPool("FX_PuffCloud", pet->SpawnedMesh->WorldPosition());
    }
    if (actionType == 0 && room && pet->SpawnedMesh) {
        const auto destination = PickRandomRoom();
        const auto there = RoomOf(destination);
        if (const auto next = there ? FirstOf(PlacesIn(*there), IsFree) : nullptr) {
            if (spot) spot->InvisBlockassignedDynamic = nullptr;
            next->InvisBlockassignedDynamic = pet;
            if (const auto model = pet->SpawnedMesh->GetInChildren<PetModel>(); model && !lastAdded)
                model->Trigger("Interrupt");
            if (NavigationManager::Instance)
                NavigationManager::Instance->MoveMoveableToRoom(slot, building, destination, next, nullptr,
                                                                engine::random::Range(0, 10));
            return;
        }
    }
    Start(Play(pet, slot, spot, building, init));
}

/// Plays once, unless somebody else needs the place.
Routine PetManager::Play(Shared<Pet> pet, Ref<RoomSlot> slot, Ref<RoomSlot> spot, Shared<Building> room, bool init) {
    constexpr int Games = 4;  // that pets know
    const auto model = pet->SpawnedMesh ? pet->SpawnedMesh->GetInChildren<PetModel>(true) : nullptr;
    if (model) {
        if (init) {
            model->SetAnimationMoveSpeed(0.1f);
            co_await engine::NextFrame();
        }
        const bool hasSpot = bool(spot);
        if (model) {
            model->RoutineComplete = false;
            model->SetRoutine(engine::random::Range(0, Games));
        }
        while (model && !model->RoutineComplete &&
               (!hasSpot || (spot && !spot->assignedDynamic() && spot->InvisBlockassignedDynamic == pet)))
            co_await engine::NextFrame();
    } else {
        co_await engine::Seconds(1);
    }
    MoveableReachedActionTarget(pet, slot, 0, room, false, false, false);
}

}  // namespace tundrel
