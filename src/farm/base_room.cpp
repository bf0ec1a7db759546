#include "farm/base_room.h"

#include <algorithm>
#include <limits>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

namespace tundrel {

static const engine::KnownType<BaseRoom> known("BaseRoom");

std::vector<engine::Ref<BaseRoom>> BaseRoom::Group() const {
    std::vector<engine::Ref<BaseRoom>> rooms;
    const auto grids = BaseGridSystem::Instance;
    const GridId grid(m_buildingData ? m_buildingData->GridID : 0);
    const auto leader =
        grids && m_buildingData ? grids->getRoom(RoomId(m_buildingData->controllerRoom()), grid) : nullptr;
    if (leader)
        for (const int id : *leader->combinedRooms) {
            const auto member = grids->getRoom(RoomId(id), grid);
            const auto room = member && member->SpawnedMesh ? member->SpawnedMesh->Get<BaseRoom>() : nullptr;
            if (room) rooms.push_back(room);
        }
    if (rooms.empty()) rooms.push_back(const_cast<BaseRoom*>(this));
    return rooms;
}

void BaseRoom::SetGridAndID(GridId grid, RoomId room, const engine::Shared<Building>& buildingData) {
    m_buildingData = buildingData;
    GridID = grid;
    RoomID = room;
    SetMesh(true);
}

/// The controller shows one picture for all.
void BaseRoom::SetMesh(bool) {
    if (!m_buildingData || !m_walls) return;
    const int leader = m_buildingData->controllerRoom();
    const bool leads = leader == -1 || leader == m_buildingData->GetRoomID();
    const auto size = std::clamp<std::size_t>(m_buildingData->combinedRooms->size(), 1, 3);
    const auto picture = "room-" + m_buildingData->ItemTypeName() + (size > 1 ? "-" + std::to_string(size) : "");
    m_walls->SetSprite(picture);
    m_walls->SetEnabled(leads);
    if (!m_front) return;
    m_front->SetSprite(picture + "-front");
    m_front->SetEnabled(leads);
}

// --- Who sits where

engine::Shared<Character> BaseRoom::Displaced(Slots BaseRoom::* slots, engine::Vec3 dragPos,
                                              const Character* newcomer) const {
    const auto now = UnbiasedTime::GetNetworkTime().Ticks;
    const bool wasDropped = dragPos != engine::Vec3(0);
    engine::Shared<Character> chosen;
    double least = std::numeric_limits<double>::max();
    for (const auto& room : Group())
        for (const auto& slot : (*room).*slots) {
            const auto& sitting = slot->assignedDynamic();
            const bool isOpen = slot->IsEnterable && m_buildingData && m_buildingData->Level() >= slot->LevelDependency;
            if (!sitting || sitting.get() == newcomer || !isOpen) continue;
            const auto place = (sitting->SpawnedMesh ? *sitting->SpawnedMesh : slot->object()).WorldPosition();
            const double key = wasDropped ? double(glm::distance(engine::Vec2(dragPos), engine::Vec2(place)))
                                          : double(now - slot->assignTimeStemp);
            if (key < least) chosen = sitting, least = key;
        }
    return chosen;
}

engine::Shared<Worker> BaseRoom::GetDependentWorker(engine::Vec3 dragPos, const engine::Shared<Worker>& worker) const {
    return engine::Cast<Worker>(Displaced(&BaseRoom::workerSlots, dragPos, worker.get()));
}

engine::Shared<Alpaca> BaseRoom::GetDependentAlpaca(engine::Vec3 dragPos, const engine::Shared<Alpaca>& alpaca) const {
    return engine::Cast<Alpaca>(Displaced(&BaseRoom::AlpacaSlots, dragPos, alpaca.get()));
}

void BaseRoom::SetDynamicToRoom(const engine::Shared<Character>& character, bool, engine::Vec3,
                                std::function<void()> reachedAction, bool) {
    const auto slots = engine::Cast<Alpaca>(character) ? &BaseRoom::AlpacaSlots : &BaseRoom::workerSlots;
    engine::Ref<RoomSlot> place;
    engine::Ref<BaseRoom> home;
    for (const auto& room : Group())
        for (const auto& slot : (*room).*slots) {
            const bool isHis = slot->assignedDynamic() == character;
            if (isHis || (!place && !slot->assignedDynamic())) place = slot, home = room;
            if (isHis) break;
        }
    if (!place)
        return KVREventManager::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(character->UniqueID));

    place->SetAssignedDynamic(character);
    place->assignTimeStemp = UnbiasedTime::GetNetworkTime().Ticks;
    place->canAnimate = true;
    character->SetGridID(home->GridID);
    character->SetRoomIndex(home->RoomID);
    if (character->SpawnedMesh) character->SpawnedMesh->SetWorldPosition(place->object().WorldPosition());
    if (reachedAction) reachedAction();
}

void BaseRoom::Vacate(Slots& slots, const Character& character) {
    const auto slot = std::ranges::find(slots, &character, [](auto& own) { return own->assignedDynamic().get(); });
    if (slot == slots.end()) return;
    (*slot)->SetAssignedDynamic(nullptr);
    (*slot)->assignTimeStemp = 0;
    (*slot)->canAnimate = false;
}

void BaseRoom::RemoveAlpacaFromRoom(const Alpaca& alpaca) { Vacate(AlpacaSlots, alpaca); }
void BaseRoom::RemoveWorkerFromRoom(const Worker& worker) { Vacate(workerSlots, worker); }

void BaseRoom::EnterRoom(const engine::Shared<Character>& character) { character->SetAnimationSpeed(0); }

void BaseRoom::UseSubmitButton(const engine::Shared<Character>& character, PressButtonUI&) {
    ExitRoom(character);
    EnterRoom(character);
}

// --- The way out

bool BaseRoom::IsConnected() const {
    using enum RoomDirection;
    if (!m_buildingData || !BaseGridSystem::Instance) return false;
    const auto isStairs = [](auto& building) { return building->ItemTypeName() == "Stairs"; };
    std::vector<engine::Shared<Building>> reached{m_buildingData};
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

void BaseRoom::ResetRoomRoutine() {
    if (roomRoutine) roomRoutine->ReleaseCourtines();
}

}  // namespace tundrel
