#include "farm/characters/routines/pastimes.h"

#include <algorithm>
#include <utility>

#include "core/lessons.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/animator.h"
#include "farm/base_room.h"
#include "farm/characters/gestures.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/characters/routines/room_kinds.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "items/kinds/character.h"

namespace tundrel {

using engine::Ref;
using engine::Routine;
using engine::Vec3;

namespace {

/// Who does it. Everybody can be taken away at any time.
struct Doer {
    Ref<RoomSlot> slot;
    engine::Shared<Character> character = slot->assignedDynamic();

    bool IsHere() const { return slot && slot->assignedDynamic() == character && character->SpawnedMesh; }
    void Look(bool isLeft) const { character->SetDir({isLeft ? -1.0f : 1.0f, 0, 0}); }
    void Pose(const std::string& pose, bool on) const {
        const auto animator = IsHere() ? character->SpawnedMesh->GetInChildren<engine::Animator>() : nullptr;
        if (animator && !pose.empty()) animator->SetBool(pose, on);
    }
};

Routine WalkTo(Doer who, std::vector<Vec3> way) {
    const auto walks = NavigationManager::Instance;
    if (!walks) co_return;
    for (const Vec3 point : way)
        while (who.IsHere() && who.character->SpawnedMesh->WorldPosition() != point) {
            walks->AnimateRoom(*who.character, point, NavigationManager::MovementType::Walking);
            co_await engine::NextFrame();
        }
    if (who.IsHere()) who.character->SetAnimationSpeed(0);
}

std::vector<Vec3> WayTo(const WorkPlace& place) {
    std::vector<Vec3> way;
    for (int i = 0; i < int(place.Elements.size()); ++i) way.push_back(place.WorldPoint(i));
    return way;
}

std::vector<Vec3> WayBack(const Ref<WorkPlace>& place, const RoomSlot& slot) {
    std::vector<Vec3> way = place ? WayTo(*place) : std::vector<Vec3>();
    std::ranges::reverse(way);
    way.push_back(slot.object().WorldPosition());
    return way;
}

/// Somebody may greet in between, or be told to stand still as he has only just come. Then he goes on.
Routine Hold(Doer who, std::string pose, float seconds) {
    const double end = engine::clock::Now() + double(seconds);
    while (who.IsHere() && engine::clock::Now() < end) {
        who.Pose(pose, true);
        const double rest = end - engine::clock::Now();
        co_await RoomRoutine::WaitForSeconds(float(std::min(rest, 1.0)), who.slot);
    }
    who.Pose(pose, false);
}

/// A herd on its meadow stands face to face.
bool LooksLeft(const RoomRoutine& room, float x) {
    const auto rooms = room.object().Get<BaseRoom>()->Group();
    const auto before =
        std::ranges::count_if(rooms, [&](auto& other) { return other->object().WorldPosition().x <= x; });
    if (before <= 1) return false;
    const engine::random::Aside luck;
    return before == std::ssize(rooms) || engine::random::Range(0, 2) == 0;
}

std::string PoseFor(const Pastime& pastime, const RoomAnimationEndpoint* end, const Character& character) {
    if (pastime.storyPoses && EmergingStoryManager::HasStory(character)) return "IsWaving";
    if (pastime.staysUpright && IsTaught()) return "";
    const engine::random::Aside luck;
    if (pastime.odds < 1 && engine::random::Range(0.0f, 1.0f) >= pastime.odds) return "";
    if (end && !end->EndAnimation.empty()) return end->EndAnimation;
    const auto* pose = engine::random::Pick(pastime.poses);
    return pose ? *pose : "";
}

void GoOn(const Ref<RoomRoutine>& room, const Doer& who) {
    if (!room || !who.slot) return;
    room->freeCoroutine(*who.slot, false);
    if (who.IsHere()) room->CheckCourtineState(who.slot);
}

}  // namespace

Routine Spend(Ref<RoomRoutine> room, Ref<RoomSlot> slot, Ref<WorkPlace> place, const Pastime& pastime) {
    const Doer who{slot};
    who.character->ResetAllAnimation();
    co_await RoomRoutine::WaitForSeconds(pastime.before.Draw(), slot);
    if (place) co_await WalkTo(who, WayTo(*place));

    if (room && who.IsHere()) {
        const auto& spot = place ? place->object() : slot->object();
        const auto end = spot.Get<RoomAnimationEndpoint>();
        if (end) who.Look(end->Isleft);
        if (pastime.facesHerd) who.Look(LooksLeft(*room, spot.WorldPosition().x));
        if (pastime.meets) gestures::Meet(*who.character);
        const float during = end && end->OverrideAnimationTime > 0 ? end->OverrideAnimationTime : pastime.during.Draw();
        co_await Hold(who, PoseFor(pastime, end.Get(), *who.character), during);
    }
    co_await RoomRoutine::WaitForSeconds(2, slot);
    if (place && who.IsHere()) {
        co_await WalkTo(who, WayBack(place, *slot));
        co_await RoomRoutine::WaitForSeconds(2, slot);
    }
    GoOn(room, who);
}

Routine CheerThere(Ref<RoomRoutine> room, Ref<RoomSlot> slot, std::vector<Vec3> way, float seconds) {
    const Doer who{slot};
    co_await gestures::RunToCheer(who.character, std::move(way), seconds, slot->object().WorldPosition(),
                                  [who] { return who.IsHere(); });
    GoOn(room, who);
}

Routine TourOfBooth(Ref<RoomRoutine> room, Ref<RoomSlot> slot, std::vector<Ref<WorkPlace>> stations) {
    const Doer who{slot};
    who.character->ResetAllAnimation();
    co_await engine::NextFrame();
    for (const auto& station : stations) {
        if (!station || !who.IsHere()) break;
        co_await WalkTo(who, WayTo(*station));
        const auto end = station ? station->object().Get<RoomAnimationEndpoint>() : nullptr;
        if (!end || !who.IsHere()) continue;
        who.Look(end->Isleft);
        co_await Hold(who, end->EndAnimation, end->OverrideAnimationTime);
    }
    if (who.IsHere()) co_await WalkTo(who, {slot->object().WorldPosition()});
    GoOn(room, who);
}

}  // namespace tundrel
