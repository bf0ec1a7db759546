/*
 * Gives alpacas and workers their places in a room and in the rooms grouped with it.
 * SetDynamicToRoom keeps a place somebody already has, then tries a free one through
 * TakeFreePlace, then lets the newcomer change places with whoever Displaced picks, and parks him
 * when nothing fits. Seat records who owns a place and Send brings him there, so a new place needs
 * Seat first: the arrival code reads the character from the slot. The slot's assignedDynamic is
 * the state all of this shares; searches read it, seating and vacating write it.
 */
#include <algorithm>
#include <limits>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

// Who sits where, who may come, and who has to go.
namespace tundrel {

using engine::Ref;
using engine::Shared;
using engine::Vec3;

namespace {

/// Children stay away from where it is too hot, too loud or too early for them.
bool Suits(const RoomSlot& slot, const Character& character) {
    // The cast fails for anyone who isn't an alpaca, so BabyIsAllowed never holds back a worker.
    const auto* alpaca = dynamic_cast<const Alpaca*>(&character);
    return !alpaca || alpaca->isAdult() || slot.BabyIsAllowed;
}

/// He borrows places here and there until there is one for him.
void Park(const Shared<Character>& character) {
    // His slot is emptied here, because the event below carries just his id and says nothing of
    // the room he left.
    if (const auto room = BaseRoom::Of(character->GetPlacedBuilding())) {
        room->RemoveFromRoom(*character);
        room->ExitRoom(character);
    }
    // -1 stands for no room. It is set before the event goes out, so that listeners already find
    // him without one.
    character->SetRoomIndex(-1);
    Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(character->UniqueID));
}

// A GridCellIndex of -1 is the condition for taking him out of the grid's invisible room; with
// another index, or without a grid, nothing happens. Callers do this before Seat, since Seat
// changes the GridID by which the old grid is found here.
void LeaveParking(const Shared<Character>& character) {
    const auto grids = BaseGridSystem::Instance;
    auto* grid = grids && character->GridCellIndex == -1 ? grids->GetGridSystem(character->GridID) : nullptr;
    if (grid) grid->RemoveMoveableFromInvisableRoom(character);
}

}  // namespace

// Returns a pointer to the member and not the list itself, so that one choice can be applied to
// each room of a group in turn. Whoever is neither alpaca nor worker gets specificSlots.
BaseRoom::Slots BaseRoom::* BaseRoom::SlotsFor(const Character& character) {
    if (dynamic_cast<const Alpaca*>(&character)) return &BaseRoom::AlpacaSlots;
    if (dynamic_cast<const Worker*>(&character)) return &BaseRoom::workerSlots;
    return &BaseRoom::specificSlots;
}

// A place with LevelDependency 3 is closed at level 2 and open from level 3 on. Without a building
// everything counts as closed.
bool BaseRoom::IsOpen(const RoomSlot& slot) const {
    return m_buildingData && m_buildingData->Level() >= slot.LevelDependency;
}

// The first fit wins, in the order of the group and then of the slots. The result also names the
// room, because that may be another one than this, and Seat and Send must run on the room that
// owns the slot. An empty Place tests as false.
BaseRoom::Place BaseRoom::FindPlace(const Character& character,
                                    const std::function<bool(const RoomSlot&)>& fits) const {
    const auto slots = SlotsFor(character);
    for (const auto& room : Group())
        for (const auto& slot : (*room).*slots)
            if (fits(*slot)) return {room, slot};
    return {};
}

// --- Asking

bool BaseRoom::AssigningIsAllowed(const Shared<Character>& character, bool cantChange) const {
    const auto home = character->GetPlacedBuilding();
    if (!m_buildingData) return false;
    // Comes before the upgrade check, so somebody may be put back into his own room even while it
    // is being upgraded.
    if (home == m_buildingData) return true;
    if (!m_buildingData->IsNotOnUpgrade()) return false;
    // The controller answers for the whole group: one member that accepts him is enough. The other
    // members answer for themselves, which keeps the calls from going round in circles.
    if (IsController())
        for (const auto& room : Group())
            if (room.Get() != this && room->AssigningIsAllowed(character, cantChange)) return true;
    // An empty list means no restriction; otherwise just the listed rooms may be a target.
    const auto& targets = UIInputControllerBehaviour::AllowedUniqueDragRoomTarget;
    if (!targets.empty() && !std::ranges::count(targets, m_buildingData->UniqueID)) return false;

    const auto slots = SlotsFor(*character);
    if (slots == &BaseRoom::specificSlots) return false;
    bool isTaken = false;  // by somebody who could go
    for (const auto& slot : this->*slots) {
        // Places that fail here count neither as free nor as taken, so a room whose open places
        // all refuse a baby ends up refusing it below.
        if (!slot->IsEnterable || !IsOpen(*slot) || !Suits(*slot, *character)) continue;
        if (!slot->assignedDynamic()) return true;
        isTaken = isTaken || slot->assignedDynamic() != character;
    }
    // No free place was found. With cantChange that settles it; otherwise there must be somebody
    // else to change places with.
    if (cantChange || !isTaken) return false;
    // The two change places, so his own room must take the other one
    if (character->GridID == 0 || !home || !home->SpawnedMesh) return true;
    return home->Owner() == character->Owner() && home->IsNotOnUpgrade();
}

/// The one nearest to the finger, or else who came last.
Shared<Character> BaseRoom::Displaced(Slots BaseRoom::* slots, Vec3 dragPos, const Character* newcomer) const {
    // Smaller keys win in both modes. Without a drop the key is the time spent sitting: at now
    // 300, places taken at 100 and 250 give 200 and 50, so the one from 250 goes. A dragPos of
    // exactly zero means that nobody was dropped. On equal keys the first one found stays chosen.
    const auto now = Now();
    const bool wasDropped = dragPos != Vec3(0);
    Shared<Character> chosen;
    double least = std::numeric_limits<double>::max();
    for (const auto& room : Group())
        for (const auto& slot : (*room).*slots) {
            const auto& sitting = slot->assignedDynamic();
            const bool isHis = !sitting || sitting.get() == newcomer;
            if (isHis || !slot->IsEnterable || !IsOpen(*slot) || (newcomer && !Suits(*slot, *newcomer))) continue;
            // Measures to where he is drawn, which may be away from his slot while he walks; the
            // slot stands in when he has no view.
            const auto place = (sitting->SpawnedMesh ? *sitting->SpawnedMesh : slot->object()).WorldPosition();
            const double key = wasDropped ? double(glm::distance(engine::Vec2(dragPos), engine::Vec2(place)))
                                          : double(now - slot->assignTimeStemp);
            if (key < least) chosen = sitting, least = key;
        }
    return chosen;
}

Shared<Worker> BaseRoom::GetDependentWorker(Vec3 dragPos, const Shared<Worker>& worker) const {
    return engine::Cast<Worker>(Displaced(&BaseRoom::workerSlots, dragPos, worker.get()));
}

Shared<Alpaca> BaseRoom::GetDependentAlpaca(Vec3 dragPos, const Shared<Alpaca>& alpaca) const {
    return engine::Cast<Alpaca>(Displaced(&BaseRoom::AlpacaSlots, dragPos, alpaca.get()));
}

// --- Coming

void BaseRoom::SetDynamicToRoom(const Shared<Character>& character, bool isInstant, Vec3 dragPos,
                                std::function<void()> reachedAction, bool forceRoom) {
    // Somebody who already has a place anywhere in the group keeps it, along with its time stamp,
    // and is merely sent there again.
    const auto own = FindPlace(*character, [&](auto& slot) { return slot.assignedDynamic() == character; });
    if (own) return own.room->Send(character, own.slot, isInstant, reachedAction);
    if (TakeFreePlace(character, isInstant, reachedAction, forceRoom)) return;

    const auto alpaca = engine::Cast<Alpaca>(character);
    const auto worker = engine::Cast<Worker>(character);
    Shared<Character> leaving;
    // Instant placing pushes nobody out: leaving stays empty and the newcomer is parked.
    if (alpaca && !isInstant) leaving = GetDependentAlpaca(dragPos, alpaca);
    if (worker && !isInstant) leaving = GetDependentWorker(dragPos, worker);
    const auto place =
        leaving ? FindPlace(*leaving, [&](auto& slot) { return slot.assignedDynamic() == leaving; }) : Place{};
    if (!place || !Suits(*place.slot, *character)) return Park(character);

    // They change places
    const auto before = BaseRoom::Of(character->GetPlacedBuilding());
    // Nothing has been changed up to here, so both stay where they are, and reachedAction isn't
    // called.
    if (before && before->m_buildingData->Owner() != character->Owner()) return;
    if (before) {
        before->ExitRoom(character);
        before->RemoveFromRoom(*character);
    }
    LeaveParking(character);
    // The place must be empty before the newcomer is seated. Vacating afterwards would no longer
    // find the one who leaves, as Seat overwrites the slot's character.
    place.room->ExitRoom(leaving);
    place.room->RemoveFromRoom(*leaving);
    leaving->SetRoomIndex(-1);
    place.room->Seat(character, place.slot);
    place.room->Send(character, place.slot, false, reachedAction);
    // The newcomer's old place is free by now, so the other one usually fits into that group. He
    // may still be refused, for instance a baby where BabyIsAllowed is false, and is then parked.
    if (!before || !before->TakeFreePlace(leaving, false, nullptr, false)) Park(leaving);
}

/// At once one gets any place, also one that opens later or that nobody is sent to.
bool BaseRoom::TakeFreePlace(const Shared<Character>& character, bool isInstant,
                             const std::function<void()>& reachedAction, bool forceRoom) {
    // forceRoom lifts IsEnterable but not the level; isInstant lifts both. Suits holds in either
    // case.
    const auto place = FindPlace(*character, [&](const RoomSlot& slot) {
        if (slot.assignedDynamic() || !Suits(slot, *character)) return false;
        return isInstant || ((slot.IsEnterable || forceRoom) && IsOpen(slot));
    });
    if (!place) return false;
    // He leaves his old room after a place has been found, so a failed search changes nothing and
    // the caller can go on to an exchange.
    if (const auto before = BaseRoom::Of(character->GetPlacedBuilding())) {
        before->RemoveFromRoom(*character);
        if (!isInstant) before->ExitRoom(character);
    }
    LeaveParking(character);
    place.room->Seat(character, place.slot);
    place.room->Send(character, place.slot, isInstant, reachedAction);
    return true;
}

// The time is written before the character, because SetAssignedDynamic calls OnSlotChangeAction,
// and whoever listens should find the new time. That call also ends any borrowing of the slot.
void BaseRoom::Seat(const Shared<Character>& character, const Ref<RoomSlot>& slot) {
    character->SetGridID(GridID);
    character->SetRoomIndex(RoomID);
    slot->assignTimeStemp = Now();
    slot->SetAssignedDynamic(character);
}

/// To the place that is his already.
void BaseRoom::Send(const Shared<Character>& character, const Ref<RoomSlot>& slot, bool isInstant,
                    const std::function<void()>& reachedAction) {
    const auto view = character->SpawnedMesh;
    if (isInstant) {
        if (!view) return;  // it comes here by itself
        view->SetWorldPosition(slot->object().WorldPosition());
        ChangeSlotState(*slot, true, true);
        if (reachedAction) reachedAction();
        return;
    }
    // He counts as not arrived while he is on his way, so canAnimate stays false until a later
    // call reports his arrival.
    ChangeSlotState(*slot, false, false);
    const auto grids = BaseGridSystem::Instance;
    if (view && grids && NavigationManager::Instance) {
        const auto here = grids->GetCurrentPlacedBuildingByPos(*character);
        // From the lawn beside the house he goes straight there
        return NavigationManager::Instance->MoveMoveableToRoom(slot, here ? here : character->GetPlacedBuilding(),
                                                               reachedAction);
    }
    // Without a view, a grid or navigation there is no walk: he is put there and has arrived in
    // the same call.
    if (view) view->SetWorldPosition(slot->object().WorldPosition());
    ChangeSlotState(*slot, true, false);
    EnterRoom(character);
    if (reachedAction) reachedAction();
}

/// Only puts him there; all else is as it was before the farm was rebuilt.
void BaseRoom::AssignRaw(Slots& slots, const Shared<Character>& character) {
    // Takes the first empty slot without looking at level or age. When all are taken, nothing
    // happens and the caller isn't told.
    const auto free = std::ranges::find_if(slots, [](auto& slot) { return !slot->assignedDynamic(); });
    if (free != slots.end()) (*free)->SetAssignedDynamic(character);
}
void BaseRoom::AssignRawWorker(const Shared<Worker>& worker) { AssignRaw(workerSlots, worker); }
void BaseRoom::AssignRawAlpaca(const Shared<Alpaca>& alpaca) { AssignRaw(AlpacaSlots, alpaca); }

// --- Going

void BaseRoom::Vacate(Slots& slots, const Character& character) {
    // Compares addresses, so it must be given the very object that sits there. Somebody who isn't
    // in the list is simply skipped, which lets RemoveFromRoom try both lists. His own grid and
    // room index stay as they are; callers see to those.
    const auto slot = std::ranges::find(slots, &character, [](auto& own) { return own->assignedDynamic().get(); });
    if (slot == slots.end()) return;
    (*slot)->SetAssignedDynamic(nullptr);
    (*slot)->assignTimeStemp = 0;
    ChangeSlotState(**slot, false, false);
}

void BaseRoom::RemoveAlpacaFromRoom(const Alpaca& alpaca) { Vacate(AlpacaSlots, alpaca); }
void BaseRoom::RemoveWorkerFromRoom(const Worker& worker) { Vacate(workerSlots, worker); }
void BaseRoom::RemoveFromRoom(const Character& somebody) {
    Vacate(AlpacaSlots, somebody);
    Vacate(workerSlots, somebody);
}

/// Who isn't the player's leaves for good; all others look for another place.
void BaseRoom::MakeSpace(Slots& slots) {
    // One empty slot is room enough, so somebody goes only when the list is full.
    if (slots.empty() || std::ranges::any_of(slots, [](auto& slot) { return !slot->assignedDynamic(); })) return;
    // The smallest stamp has been here longest: of 100, 250 and 300 the one from 100 goes.
    const auto first = std::ranges::min_element(slots, {}, [](auto& slot) { return slot->assignTimeStemp; });
    // A copy, not a reference: Vacate clears the slot's pointer, and the id is still needed after
    // that.
    const auto leaving = (*first)->assignedDynamic();
    if (leaving->Owner() != InventoryOwner::Init || !DynamicManager::Instance)
        return Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(leaving->UniqueID));
    Vacate(slots, *leaving);
    DynamicManager::Instance->RemoveDynamic(leaving->UniqueID);
}

// --- The state of a place

void BaseRoom::ChangeSlotState(RoomSlot& slot, bool hasArrived, bool init) {
    // Set first, so that ReassignEvents and CheckRoutineUpdate find the new state. Turning him
    // needs both an endpoint on the slot's object and somebody in the slot; -1 on x looks left.
    slot.canAnimate = hasArrived;
    const auto end = slot.object().Get<RoomAnimationEndpoint>();
    if (hasArrived && end && slot.assignedDynamic()) slot.assignedDynamic()->SetDir({end->Isleft ? -1.0f : 1.0f, 0, 0});
    if (hasArrived && m_buildingData && m_buildingData->IsNotOnUpgrade()) ReassignEvents();
    CheckRoutineUpdate(init);
}

// Gives the position of his slot, not of himself, so it holds while he is still walking. Nobody's
// place in this group gives nullopt.
std::optional<Vec3> BaseRoom::PlaceOf(const Character& character) const {
    const auto place = FindPlace(character, [&](auto& slot) { return slot.assignedDynamic().get() == &character; });
    return place ? std::optional(place.slot->object().WorldPosition()) : std::nullopt;
}

// Room by room, alpacas before workers; specificSlots are left out.
std::vector<Ref<RoomSlot>> BaseRoom::GetAllRoomSlots() const {
    std::vector<Ref<RoomSlot>> all;
    if (!m_buildingData) return all;
    for (const auto& room : Group()) {
        all.insert(all.end(), room->AlpacaSlots.begin(), room->AlpacaSlots.end());
        all.insert(all.end(), room->workerSlots.begin(), room->workerSlots.end());
    }
    return all;
}

/// The team of the booth leads all lists of alpacas, in the order of its places.
void BaseRoom::SortAlpaca() {
    auto& inventory = Inventory::Instance();
    int place = 0;
    for (const auto& slot : AlpacaSlots) {
        // Fetched anew for each slot, because the switch below changes the order and would make
        // earlier indexes wrong.
        const auto everybody = inventory.GetAlpacas(true, InventoryOwner::All);
        const auto found = std::ranges::find(everybody, slot->assignedDynamic());
        // The position advances only for somebody who was found, so gaps close up: slots holding
        // A, nobody and B put A at 0 and B at 1.
        if (slot->assignedDynamic() && found != everybody.end())
            inventory.SwitchAlpacaArrayPos(place++, int(found - everybody.begin()));
    }
    inventory.SaveInventory(false);
}

}  // namespace tundrel
