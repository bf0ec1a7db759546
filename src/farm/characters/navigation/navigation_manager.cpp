#include "farm/characters/navigation/navigation_manager.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "core/farm_steps.h"
#include "core/lessons.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/picking.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/pet_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/types/breeding_room.h"
#include "farm/rooms/types/shearing_room.h"
#include "farm/rooms/types/training_room.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "items/slot_lookups.h"

namespace tundrel {

using engine::Ref;
using engine::Shared;
using engine::Vec3;
using Path = std::vector<PathElement>;

static const engine::KnownType<NavigationManager> known;

static constexpr const char* NoPlace = "Fallback";  // the room of those who have none lies beyond the last column

void NavigationManager::Created() {
    Instance = this;
    FarmSteps::Join(FarmStep::ResetManager, this, [this] { ResetManager(); });
    Bus::StartIDListening(EventName::StopMoving, this, &NavigationManager::StopMoving);
    Bus::StartListening(EventName::UpdateMoveSpeed, this, &NavigationManager::initSpeed);
}

void NavigationManager::initSpeed() {
    Inventory::QueueAction(*this, [this] {
        alpacaMultiplier = SlotLookups::GetResidentValueInfo("Stable").ObjectMovementSpeed / 100 + 1;
        humanMultiplier = SlotLookups::GetResidentValueInfo("LivingQuarter").ObjectMovementSpeed / 100 + 1;
    });
}

void NavigationManager::SetMovementValues(float& movementSpeed, float& animationSpeed, MovementType movement) {
    constexpr std::pair<float, float> speeds[] = {{1.0f, 0.4f}, {3.0f, 3.0f}, {5.0f, 3.0f}};
    if (const auto row = std::size_t(movement); row < std::size(speeds))
        std::tie(movementSpeed, animationSpeed) = speeds[row];
}

// --- Frame by frame

void NavigationManager::Frame() {
    // Whoever arrives may send others on their way, or take them off it
    for (std::size_t i = 0; i < movedPairs.size();) {
        auto& walk = movedPairs[i];
        const bool isLost = !walk.points[walk.currentPoint].frame || !walk.points.back().frame;
        if (!walk.character->SpawnedMesh || (!isLost && !Advance(walk))) {
            ++i;
            continue;
        }
        const auto ended = std::move(walk);
        movedPairs.erase(movedPairs.begin() + std::ptrdiff_t(i));
        ended.character->SetAnimationSpeed(0);
        engine::Guarded("a walk ends", [&] { isLost ? LoseWay(ended) : Arrive(ended); });
    }
}

bool NavigationManager::Advance(PathLog& walk) const {
    auto& character = *walk.character;
    float speed = 0, animation = 0;
    if (!m_stopMoving && !std::ranges::count(stoppedMoveableIds, character.UniqueID)) {
        SetMovementValues(speed, animation, walk.movementType);
        if (dynamic_cast<Alpaca*>(&character)) speed *= alpacaMultiplier;
        if (dynamic_cast<Worker*>(&character)) speed *= humanMultiplier;
        if (walk.movementType == MovementType::Running) speed *= character.RunSpeedMultiplier();
        if (walk.movementType == MovementType::Walking) speed *= character.WalkSpeedMultiplier();
    }
    auto& figure = *character.SpawnedMesh;
    const Vec3 point = walk.points[walk.currentPoint].Place();
    const Vec3 place = engine::MoveTowards(figure.WorldPosition(), point, speed * engine::clock::Delta());
    figure.SetWorldPosition(place);
    character.SetAnimationSpeed(animation);
    character.SetDir(point - place);
    if (glm::distance(place, point) <= SwitchDistance) ++walk.currentPoint;
    return walk.currentPoint == walk.points.size();
}

void NavigationManager::Arrive(const PathLog& walk) {
    const auto& character = walk.character;
    if (const auto pet = engine::Cast<Pet>(character)) {
        if (PetManager::Instance)
            PetManager::Instance->MoveableReachedActionTarget(pet, walk.slot, 1, walk.targetRoom, false, false, false);
    } else if (!walk.slot) {
        // Through the gate; what comes then, the action knows
    } else if (character->GetPlacedGridCellID() == -1) {
        auto* grid = BaseGridSystem::Instance->GetGridSystem(character->GetPlacedGridID());
        if (grid) grid->MoveableReachedActionTarget(character, walk.slot, walk.targetRoom, false);
    } else if (const auto room = BaseRoom::Of(character->GetPlacedBuilding())) {
        room->ChangeSlotState(*walk.slot, true, false);
        room->EnterRoom(character);
    }
    if (walk.reachedAction) walk.reachedAction();
}

/// A room on his way is gone. Who still has his own is there at once; all others look for another place.
void NavigationManager::LoseWay(const PathLog& walk) {
    if (walk.originSlot) walk.originSlot->InvisBlockassignedDynamic = nullptr;
    const auto& character = walk.character;
    const auto& grids = BaseGridSystem::Instance;
    auto* grid = grids ? grids->GetGridSystem(character->GetPlacedGridID()) : nullptr;
    if (const auto pet = engine::Cast<Pet>(character)) {
        if (PetManager::Instance)
            PetManager::Instance->MoveableReachedActionTarget(pet, walk.slot, 0, nullptr, true, true, false);
    } else if (const auto room = BaseRoom::Of(character->GetPlacedBuilding())) {
        room->SetDynamicToRoom(character, true, Vec3(0), nullptr);
    } else if (grid && character->GetPlacedGridCellID() == -1) {
        grid->MoveableReachedActionTarget(character, walk.slot, grids->GetCurrentPlacedBuildingByPos(*character), true);
    } else if (grid) {
        grid->ApplyMoveableToInvisableRoom(character, true);
    }
}

void NavigationManager::AnimateRoom(Character& character, Vec3 target, MovementType movement) {
    if (!character.SpawnedMesh) return;
    float speed = 0, animation = 0;
    SetMovementValues(speed, animation, movement);
    auto& figure = *character.SpawnedMesh;
    character.SetAnimationSpeed(animation);
    character.SetDir(target - figure.WorldPosition());
    figure.SetWorldPosition(engine::MoveTowards(figure.WorldPosition(), target, speed * engine::clock::Delta()));
}

// --- Setting out

/// He begins at the point of the first room that is nearest to him, and never turns round on a floor for a point that
/// lies behind him.
static void Straighten(Path& path, const Shared<Building>& start, Vec3 here) {
    auto first = path.begin();
    float nearest = std::numeric_limits<float>::max();
    for (auto point = path.begin(); point != path.end(); ++point) {
        const float distance = point->SelectedBuilding == start ? glm::distance(point->Place(), here) : nearest;
        if (distance < nearest) nearest = distance, first = point;
    }
    path.erase(path.begin(), first);

    const auto isOnOneFloor = [](Vec3 a, Vec3 b) { return std::abs(a.y - b.y) < 0.3f; };
    for (std::size_t i = 0; i + 1 < path.size();) {
        const Vec3 from = i == 0 ? here : path[i - 1].Place(), over = path[i].Place(), to = path[i + 1].Place();
        const bool turnsRound = (over.x - from.x) * (to.x - over.x) < 0;
        if (turnsRound && isOnOneFloor(from, over) && isOnOneFloor(over, to)) {
            path.erase(path.begin() + std::ptrdiff_t(i));
            if (i > 0) --i;
        } else {
            ++i;
        }
    }
}

/// One walk for each; who goes there already goes on.
void NavigationManager::Register(PathLog walk, const Shared<Building>& start) {
    std::erase_if(walk.points, [](auto& point) { return !point.frame; });
    if (walk.points.empty()) return;
    const auto old = std::ranges::find(movedPairs, walk.character, &PathLog::character);
    if (old != movedPairs.end()) {
        if (walk.slot && old->slot == walk.slot) return;
        movedPairs.erase(old);
    }
    Straighten(walk.points, start, walk.character->SpawnedMesh->WorldPosition());
    movedPairs.push_back(std::move(walk));
}

/// Into the room beyond the last column, and out of it.
static Path FirstPoint(const Shared<Building>& building) {
    const auto modul = building->SpawnedMesh ? building->SpawnedMesh->Get<NavRoomModul>() : nullptr;
    const auto paths =
        modul ? modul->ConnectionPoints(RoomDirection::Center) : std::vector<engine::Ref<ConnectionPath>>{};
    if (paths.empty() || paths[0]->Elements.empty()) return {};
    return {{building, &paths[0]->object(), paths[0]->Elements[0]}};
}

static bool LiesBeyond(const Shared<Building>& building) { return building->ItemTypeName() == NoPlace; }

static Shared<Building> LastRoomBefore(const Shared<Building>& beyond) {
    return BaseGridSystem::Instance->GetLastBuilding(beyond->GetGridID(), 0);
}

void NavigationManager::MoveMoveableToRoom(Ref<RoomSlot> slot, const Shared<Building>& start,
                                           const Shared<Building>& target, Ref<RoomSlot> picked,
                                           std::function<void()> reachedAction, int SpeedOverride) {
    const auto character = slot ? slot->assignedDynamic() : nullptr;
    if (!start || !target || !character || !character->SpawnedMesh) return;
    int touchedRooms = std::numeric_limits<int>::max();
    Path path;
    if (start != target || !LiesBeyond(start)) {
        const bool comesFromBeyond = LiesBeyond(start), goesBeyond = LiesBeyond(target);
        path = GetPath(goesBeyond ? LastRoomBefore(target) : target, comesFromBeyond ? LastRoomBefore(start) : start,
                       touchedRooms, comesFromBeyond ? FirstPoint(start) : Path{});
        if (goesBeyond) std::ranges::move(FirstPoint(target), std::back_inserter(path));
    }
    if (!target->SpawnedMesh) picked = nullptr;
    if (picked) path.push_back({target, &picked->object()});
    Register({.character = character,
              .movementType = SpeedOverride == 2 ? MovementType::Running : MovementType::Walking,
              .points = std::move(path),
              .slot = slot,
              .originSlot = picked,
              .targetRoom = target,
              .reachedAction = std::move(reachedAction)},
             start);
}

/// A long way home is run, and so is every one while the player is being shown something.
static NavigationManager::MovementType PaceHome(int touchedRooms) {
    using enum NavigationManager::MovementType;
    if (!IsTaught()) return touchedRooms > 2 ? Running : Walking;
    const bool isEarly = IsLearning(Lesson::Crafting) || IsLearning(Lesson::Building) || IsLearning(Lesson::Breeding);
    return isEarly ? RunningSpecialTutorial : Running;
}

void NavigationManager::MoveMoveableToRoom(Ref<RoomSlot> slot, const Shared<Building>& start,
                                           std::function<void()> reachedAction) {
    const auto character = slot ? slot->assignedDynamic() : nullptr;
    if (!character || !character->SpawnedMesh) return;
    const auto home = character->GetPlacedBuilding();
    const Vec3 place = slot->object().WorldPosition();
    if (glm::distance(character->SpawnedMesh->WorldPosition(), place) <= 0.2f) {
        RemoveDynamicID(character->UniqueID);
        character->SpawnedMesh->SetWorldPosition(place);
        character->SetAnimationSpeed(0);
        if (const auto room = BaseRoom::Of(home)) {
            room->EnterRoom(character);
            room->ChangeSlotState(*slot, true, true);
        }
        if (reachedAction) reachedAction();
        return;
    }
    if (!start) return;
    int touchedRooms = std::numeric_limits<int>::max();
    auto path = LiesBeyond(start) ? GetPath(*slot, LastRoomBefore(start), touchedRooms, FirstPoint(start))
                                  : GetPath(*slot, start, touchedRooms);
    Register({.character = character,
              .movementType = PaceHome(touchedRooms),
              .points = std::move(path),
              .slot = slot,
              .targetRoom = home,
              .reachedAction = std::move(reachedAction)},
             start);
}

std::vector<Vec3> NavigationManager::WayToDoor(const Character& character, const Shared<Building>& room) const {
    const auto isInside = [&](const Shared<Building>& other) {
        return other->GridID == room->GridID && other->controllerRoom() == room->controllerRoom();
    };
    const auto here = BaseGridSystem::Instance->GetCurrentPlacedBuildingByPos(character);
    if (!here || isInside(here) || LiesBeyond(here)) return {};
    int touchedRooms = std::numeric_limits<int>::max();
    auto path = GetPath(room, here, touchedRooms);
    if (touchedRooms == std::numeric_limits<int>::max()) return {};
    Straighten(path, here, character.SpawnedMesh->WorldPosition());
    std::vector<Vec3> way;
    for (const auto& point : path) {
        if (isInside(point.SelectedBuilding)) break;
        way.push_back(point.Place());
    }
    return way;
}

void NavigationManager::SendMoveableToGateAndDelete(const Shared<Character>& character) {
    if (!character || !character->SpawnedMesh) return;
    for (const auto& collider : character->SpawnedMesh->GetAllInChildren<engine::BoxCollider>(true))
        collider->SetEnabled(false);
    const auto start = BaseGridSystem::Instance->GetCurrentPlacedBuildingByPos(*character);
    if (const auto room = BaseRoom::Of(character->GetPlacedBuilding())) {
        room->RemoveFromRoom(*character);
        room->ExitRoom(character);
    } else if (auto* grid = BaseGridSystem::Instance->GetGridSystem(character->GridID)) {
        grid->RemoveMoveableFromInvisableRoom(character);
    }
    // He is paid for already: if the game ends before he is through the gate, he must not be back at its next start.
    if (character->Owner() == InventoryOwner::Me)
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, character->ItemTypeName(), -1);
    character->ChangeOwner(InventoryOwner::DeleteOnInit, true);

    const auto gate = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Entrance"));
    int touchedRooms = std::numeric_limits<int>::max();
    Path path = start && gate ? GetPath(gate, start, touchedRooms) : Path{};
    const auto way = gate && gate->SpawnedMesh ? gate->SpawnedMesh->Find("PathToDoor") : nullptr;
    if (way && way->Get<PathRoute>()) Append(path, gate, *way->Get<PathRoute>());
    const auto leave = [id = character->UniqueID] {
        if (DynamicManager::Instance) DynamicManager::Instance->RemoveDynamic(id);
        Inventory::Instance().SaveInventory(false);
    };
    if (path.empty()) return leave();
    RemoveDynamicID(character->UniqueID);
    Register({.character = character, .points = std::move(path), .targetRoom = gate, .reachedAction = leave}, start);
}

// --- Who is on his way

bool NavigationManager::IsWalking(UniqueId id) const {
    return std::ranges::any_of(movedPairs, [&](auto& walk) { return walk.character->UniqueID == id; });
}

void NavigationManager::StopMovement(UniqueId id) { stoppedMoveableIds.push_back(id); }

void NavigationManager::StartMovement(UniqueId id) {
    const auto stopped = std::ranges::find(stoppedMoveableIds, uint(id));
    if (stopped != stoppedMoveableIds.end()) stoppedMoveableIds.erase(stopped);
}

void NavigationManager::RemoveDynamicID(UniqueId id) {
    const auto walk = std::ranges::find(movedPairs, uint(id), [](auto& own) { return own.character->UniqueID; });
    if (walk != movedPairs.end()) movedPairs.erase(walk);
}

void NavigationManager::ResetManager() {
    movedPairs.clear();
    stoppedMoveableIds.clear();
}

void NavigationManager::SetInstantToTarget(int uniqueID) {
    const auto isMeant = [&](const PathLog& walk) {
        return walk.character->SpawnedMesh && (uniqueID == -1 || int(walk.character->UniqueID) == uniqueID);
    };
    std::vector<PathLog> walks;
    std::ranges::copy_if(movedPairs, std::back_inserter(walks), isMeant);
    std::erase_if(movedPairs, isMeant);
    for (const auto& walk : walks)
        engine::Guarded("a walk is cut short", [&] {
            if (walk.originSlot) walk.originSlot->InvisBlockassignedDynamic = nullptr;
            const bool hasRoom = walk.slot && walk.character->GetPlacedGridCellID() != -1;
            if (const auto room = hasRoom ? BaseRoom::Of(walk.character->GetPlacedBuilding()) : nullptr) {
                room->SetDynamicToRoom(walk.character, true, Vec3(0), nullptr);
                room->EnterRoom(walk.character);
            }
            if ((hasRoom || !walk.slot) && walk.reachedAction) walk.reachedAction();
        });
    if (uniqueID != -1) return;
    if (BaseGridSystem::Instance)
        for (const auto& grid : BaseGridSystem::Instance->gridSystems) grid->AddHiddenMoveable();
    if (PetManager::Instance) PetManager::Instance->AddHiddenMoveable();
}

/// Wool grows and lessons go on while the farm is away, also for who had not quite arrived.
static void BeginWithoutFarm(const engine::Shared<Character>& character) {
    const auto room = character->GetPlacedBuilding();
    if (!room || !ProcessManager::Instance) return;
    const auto& type = room->ItemTypeName();
    const auto grid = room->GetGridID();
    const auto id = room->GetRoomID();
    if (type == "LoveShack") BreedingRoom::EnterRoomOnDestroy(character, grid, id, room);
    if (type == "ShearingRoom") ShearingRoom::EnterRoomOnDestroy(character, grid, id);
    if (type == "Barbershop" || type == "FitnessRoom") TrainingRoom::EnterRoomOnDestroy(character, grid, id);
}

/// The farm is left: what begins with an arrival begins now.
void NavigationManager::SetInstantToTargetOnDestroy() {
    for (const auto& walk : std::exchange(movedPairs, {})) {
        if (walk.slot) walk.slot->InvisBlockassignedDynamic = nullptr;
        if (walk.reachedAction) engine::Guarded("a walk ends with its scene", walk.reachedAction);
        if (walk.slot) engine::Guarded("work begins without the farm", [&] { BeginWithoutFarm(walk.character); });
    }
    if (ProcessManager::Instance) ProcessManager::Instance->SaveOnDestroy();
}

}  // namespace tundrel
