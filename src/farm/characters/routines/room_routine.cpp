#include "farm/characters/routines/room_routine.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "core/lessons.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/routines/pastimes.h"
#include "farm/characters/routines/room_kinds.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

using engine::Ref;

static const engine::KnownType<WorkPlace> s_place;
static const engine::KnownType<RoomRoutine> s_routine;

static const RoomKind* KindOf(const BaseRoom& room) {
    return room.m_buildingData ? RoomKind::Of(room.m_buildingData->ItemTypeName()) : nullptr;
}

static engine::Vec3 EndOf(const WorkPlace& place) { return place.WorldPoint(int(place.Elements.size()) - 1); }
static float Between(const WorkPlace& place, const RoomSlot& slot) {
    return std::abs(EndOf(place).x - slot.object().WorldPosition().x);
}

// --- Coming and going

void RoomRoutine::StartRoomRoutine(bool init) {
    if (init) ReleaseCourtines();
    InitCoroutines();
    CheckChangedSlots();
}

void RoomRoutine::ReleaseCourtines() {
    if (BaseGridSystem::Instance)
        for (auto& routine : routineTable) BaseGridSystem::Instance->Stop(routine.handle);
    routineTable.clear();
    InitSlotSize = -1;
}

/// Another room has joined the group or left it: there are other places now, and as many rests as slots.
void RoomRoutine::InitCoroutines() {
    const auto& room = *object().Get<BaseRoom>();
    const auto slots = room.GetAllRoomSlots();
    if (InitSlotSize == int(slots.size())) return;
    ReleaseCourtines();
    InitSlotSize = int(slots.size());
    availablePositions = FindPlaces();
    availableCoroutines.clear();
    for (const auto& slot : slots)
        if (slot->canAnimate && slot->assignedDynamic() && slot->assignedDynamic()->SpawnedMesh)
            slot->assignedDynamic()->SpawnedMesh->SetWorldPosition(slot->object().WorldPosition());

    const auto* kind = KindOf(room);
    if (!kind) return;
    const auto rests = slots.size() * std::size_t(kind->restsPerSlot);
    availableCoroutines.assign(rests, &kind->activities.front());
    const bool staysCalm = kind->calmInTutorials && IsTaught();
    const int level =
        ProgressManager::Instance ? ProgressManager::Instance->GetHighestCompletedLevel(false).second : -1;
    if (staysCalm || (kind->walksFromLevel > 0 && level < kind->walksFromLevel)) return;
    for (const auto& activity : kind->activities)
        for (const auto& place : availablePositions)
            if (place->Routine == activity.key) availableCoroutines.push_back(&activity);
}

/// Up to three rooms share one picture, each with a piece of it. In a longer row all look like the first.
std::vector<Ref<WorkPlace>> RoomRoutine::FindPlaces() const {
    constexpr std::size_t Pieces = 3;
    auto rooms = object().Get<BaseRoom>()->Group();
    std::ranges::sort(rooms, {}, [](auto& room) { return room->object().WorldPosition().x; });
    std::vector<Ref<WorkPlace>> places;
    for (std::size_t i = 0; i < rooms.size(); ++i) {
        const int piece = rooms.size() <= Pieces ? int(i) + 1 : 1;
        if (const auto routine = rooms[i]->object().Get<RoomRoutine>())
            std::ranges::copy_if(routine->m_places, std::back_inserter(places),
                                 [&](auto& place) { return place->Piece == 0 || place->Piece == piece; });
    }
    return places;
}

/// Those who have left give back first what the others can use.
void RoomRoutine::CheckChangedSlots() {
    const auto slots = object().Get<BaseRoom>()->GetAllRoomSlots();
    for (const auto& slot : slots) {
        const auto entry = EntryOf(*slot);
        if (entry == routineTable.end()) continue;
        if (!slot->canAnimate || entry->AssignedMoveable != slot->assignedDynamic()) freeCoroutine(*slot, true);
    }
    for (const auto& slot : slots)
        if (slot->canAnimate && EntryOf(*slot) == routineTable.end()) MakeWay(*slot);
    for (const auto& slot : slots)
        if (slot->canAnimate && EntryOf(*slot) == routineTable.end()) startRandomCoroutineSlot(slot);
}

/// Who is at work where a newcomer has his own place does something else.
void RoomRoutine::MakeWay(const RoomSlot& newcomer) {
    const auto* kind = KindOf(*object().Get<BaseRoom>());
    if (!kind || kind->restsPerSlot == 0) return;
    std::vector<Ref<RoomSlot>> tooNear;
    for (const auto& entry : routineTable)
        if (entry.lockedPath && Between(*entry.lockedPath, newcomer) < Apart) tooNear.push_back(entry.slot);
    for (const auto& slot : tooNear) freeCoroutine(*slot, true);
}

std::vector<RoomRoutine::RoutineContainer>::iterator RoomRoutine::EntryOf(const RoomSlot& slot) {
    return std::ranges::find_if(routineTable, [&](auto& entry) { return entry.slot == &slot; });
}

std::vector<engine::Vec3> RoomRoutine::RunFreePoints() const {
    std::vector<engine::Vec3> points;
    for (const auto& place : m_places)
        for (int i = 0; place->Routine == "leaving" && i < int(place->Elements.size()); ++i)
            points.push_back(place->WorldPoint(i));
    return points;
}

// --- What next?

void RoomRoutine::CheckCourtineState(const Ref<RoomSlot>& slot) {
    if (slot->canAnimate) startRandomCoroutineSlot(slot);
}

/// Without anything left to do he stands there until somebody comes or goes.
void RoomRoutine::startRandomCoroutineSlot(const Ref<RoomSlot>& slot) {
    const auto& character = slot->assignedDynamic();
    if (!character || !character->SpawnedMesh) return;
    if (const auto* picked = GetAvailableCoroutine(*slot)) StartCoroutineByType(slot, *picked);
}

/// How far it is to the next one who stands there, or will: all come back to their own places, but for a workshop's.
float RoomRoutine::AirAround(const WorkPlace& place, const RoomSlot& own) const {
    const auto& room = *object().Get<BaseRoom>();
    const auto* kind = KindOf(room);
    float least = std::numeric_limits<float>::max();
    if (kind && kind->restsPerSlot > 0)
        for (const auto& slot : room.GetAllRoomSlots())
            if (slot->assignedDynamic() && slot != &own) least = std::min(least, Between(place, *slot));
    for (const auto& entry : routineTable)
        if (entry.lockedPath && entry.slot != &own)
            least = std::min(least, std::abs(EndOf(place).x - EndOf(*entry.lockedPath).x));
    return least;
}

/// Where he stands in nobody's way; those with the most air while there are any, so that all spread over the room. Who
/// comes back from there stays in his own part of it, and an alpaca strolls only where there is room for nose and tail.
std::vector<Ref<WorkPlace>> RoomRoutine::FreePlaces(const Activity& activity, const RoomSlot& own) const {
    constexpr float NoseAndTail = 1.4f, Airy = 2, Tie = 0.01f;
    const auto* kind = KindOf(*object().Get<BaseRoom>());
    const bool comesBack = kind && kind->restsPerSlot > 0;
    const float least = comesBack && engine::Cast<Alpaca>(own.assignedDynamic()) ? NoseAndTail : Apart;
    std::vector<std::pair<float, Ref<WorkPlace>>> fitting;
    float most = 0;
    for (const auto& place : availablePositions) {
        if (!place || place->Routine != activity.key) continue;
        const float air = std::min(Airy, AirAround(*place, own));
        if (air < least || (comesBack && air < std::min(Airy, Between(*place, own)) - Tie)) continue;
        fitting.emplace_back(air, place);
        most = std::max(most, air);
    }
    std::vector<Ref<WorkPlace>> free;
    for (const auto& [air, place] : fitting)
        if (air >= most) free.push_back(place);
    return free;
}

/// Everything that suits him is equally likely.
const Activity* RoomRoutine::GetAvailableCoroutine(const RoomSlot& slot) {
    const auto* kind = KindOf(*object().Get<BaseRoom>());
    if (!kind) return nullptr;
    const Character& character = *slot.assignedDynamic();
    const auto* rest = &kind->activities.front();
    std::vector<const Activity*> choice;
    std::ranges::copy_if(availableCoroutines, std::back_inserter(choice), [&](auto* activity) {
        return activity->For(character) && (activity == rest || !FreePlaces(*activity, slot).empty());
    });
    const auto* alpaca = dynamic_cast<const Alpaca*>(&character);
    const bool rests = (alpaca && alpaca->SimpleRoomAnimation && kind->calmInTutorials) ||
                       (kind->storytellersStay && EmergingStoryManager::HasStory(character));
    if (rests && std::ranges::count(choice, rest)) choice = {rest};
    const engine::random::Aside luck;
    const auto* picked = engine::random::Pick(choice);
    if (!picked) return nullptr;
    availableCoroutines.erase(std::ranges::find(availableCoroutines, *picked));
    return *picked;
}

void RoomRoutine::StartCoroutineByType(const Ref<RoomSlot>& slot, const Activity& pickedCoroutine) {
    const auto free = FreePlaces(pickedCoroutine, *slot);
    const auto* drawn = [&] {
        const engine::random::Aside luck;
        return engine::random::Pick(free);
    }();
    const auto place = drawn ? *drawn : Ref<WorkPlace>();
    std::erase(availablePositions, place);

    const auto& character = slot->assignedDynamic();
    auto stations = TourFrom(*slot);
    auto body = stations.empty() ? Spend(this, slot, place, *pickedCoroutine.For(*character))
                                 : TourOfBooth(this, slot, std::move(stations));
    routineTable.push_back({slot, &pickedCoroutine, character, place, body.Handle()});
    BaseGridSystem::Instance->Start(std::move(body));
}

/// The first worker of the booth goes round it. Later the way is shorter.
std::vector<Ref<WorkPlace>> RoomRoutine::TourFrom(const RoomSlot& slot) const {
    constexpr uint ShortWay = 5;  // from this office on
    std::vector<Ref<WorkPlace>> stations;
    const auto& workers = object().Get<BaseRoom>()->workerSlots;
    if (workers.empty() || workers.front() != &slot) return stations;
    const char* tour = Inventory::Instance().GetHQLevel() < ShortWay ? "tour" : "laterTour";
    std::ranges::copy_if(m_places, std::back_inserter(stations), [&](auto& place) { return place->Routine == tour; });
    return stations;
}

void RoomRoutine::freeCoroutine(const RoomSlot& slot, bool stopCoroutine) {
    const auto found = EntryOf(slot);
    if (found == routineTable.end()) return;
    const auto entry = std::move(*found);
    routineTable.erase(found);
    if (entry.lockedPath) availablePositions.push_back(entry.lockedPath);
    if (entry.RoutineType) availableCoroutines.push_back(entry.RoutineType);
    if (stopCoroutine && BaseGridSystem::Instance) BaseGridSystem::Instance->Stop(entry.handle);
}

// --- Out for a moment

RoomRoutine::Seat RoomRoutine::Of(const Character& character) {
    const auto room = BaseRoom::Of(character.GetPlacedBuilding());
    if (!room) return {};
    const auto group = room->Group();
    const auto leader = std::ranges::find_if(group, [](auto& member) { return member->IsController(); });
    const auto slots = room->GetAllRoomSlots();
    const auto own = std::ranges::find(slots, &character, [](auto& slot) { return slot->assignedDynamic().get(); });
    if (leader == group.end() || own == slots.end()) return {};
    return {(*leader)->roomRoutine, *own};
}

bool RoomRoutine::MayLeave(const RoomSlot& slot) const {
    const auto* kind = KindOf(*object().Get<BaseRoom>());
    const auto entry = std::ranges::find_if(routineTable, [&](auto& busy) { return busy.slot == &slot; });
    const auto& character = slot.assignedDynamic();
    if (!kind || !character || !slot.canAnimate || entry == routineTable.end() || !entry->RoutineType) return false;
    const bool isKept = kind->keepsAlpacas && dynamic_cast<const Alpaca*>(character.get());
    return !isKept && !EmergingStoryManager::HasStory(*character);
}

void RoomRoutine::RunToCheer(const Ref<RoomSlot>& slot, std::vector<engine::Vec3> way, float seconds) {
    freeCoroutine(*slot, true);
    auto body = CheerThere(this, slot, std::move(way), seconds);
    routineTable.push_back({.slot = slot, .AssignedMoveable = slot->assignedDynamic(), .handle = body.Handle()});
    BaseGridSystem::Instance->Start(std::move(body));
}

engine::Wait RoomRoutine::WaitForSeconds(float time, Ref<RoomSlot> slot) {
    const auto character = slot ? slot->assignedDynamic() : nullptr;
    return engine::Until([slot, character, end = engine::clock::Now() + double(time)] {
        const bool isHere = slot && character && slot->assignedDynamic() == character && character->SpawnedMesh;
        return !isHere || engine::clock::Now() >= end;
    });
}

}  // namespace tundrel
