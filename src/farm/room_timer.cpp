#include "farm/room_timer.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "core/kvr_utils.h"
#include "core/unbiased_time.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

namespace tundrel {

using engine::Ref;

static const engine::KnownType<RoomTimer> knownTimer;
static const engine::KnownType<TimerDrawer> known;

// --- One clock

void RoomTimer::Created() {
    if (BarSprite) BarSprite->Look = engine::Material::Make("Progress");
}

void RoomTimer::Frame() {
    constexpr float Nearest = 6;
    const auto camera = engine::Camera::Main();
    if (!TimerText || !camera) return;
    const float scale = PressableButtonSubmitManager::NearScale(camera->object().WorldPosition().z, Nearest);
    object().SetScale({scale, scale, 1});
}

void RoomTimer::SetTimer(const std::string& text, float share) {
    if (TimerText) TimerText->SetText(text);
    if (BarSprite) BarSprite->Look->Set("_Percentage", share);
    if (UITimerText) UITimerText->SetText(text);
    if (fillImg) fillImg->SetFillAmount(share);
}

void RoomTimer::StartBuilderSequence() {
    using engine::Ease, engine::Tween;
    constexpr float Duration = 4.01f;
    auto& builders = engine::Template("farm/Builders").Copy(&object());
    builders.SetIndex(0);
    if (const auto hammer = builders.Find("Hammer"))
        Tween::Turn(*hammer, -70, 0.25f).Ease(Ease::InQuad).LoopForthAndBack();
    builders.Destroy(Duration);
}

// --- All of them

namespace {

int SecondsLeft(const TimeCallLockProcess& job) {
    return int((job.EndTicks() - UnbiasedTime::GetNetworkTime().Ticks) / DateTime::PerSecond);
}

int FullTime(const TimeCallLockProcess& job) { return job.MS - job.TI; }

/// The first one that still runs, or else the first.
const TimeCallLockProcess& Current(const Jobs& jobs) {
    const auto running = std::ranges::find_if_not(jobs, &TimeCallLockProcess::IsReady);
    return running == jobs.end() ? jobs.front() : *running;
}

/// True for a clock that has nothing to tell any more; it is taken down.
bool IsOver(auto& timer, bool hasJob) {
    if (!timer.SpawnedTimer) return true;
    const int left = timer.TimeTillReadyInSec;
    if (!hasJob || left == 0) {
        timer.SpawnedTimer->object().Destroy();
        return true;
    }
    auto text = KVRUtils::ConvertSecToFormat(left, 2);
    text.erase(text.find_last_not_of(' ') + 1);
    const float gone = timer.MaxTime > 0 ? 1 - float(left) / float(timer.MaxTime) : 0;
    timer.SpawnedTimer->SetTimer(text, std::clamp(gone, 0.0f, 1.0f));
    return false;
}

/// They lie on the wood of their floor. Two never meet: neighbours make room for each other.
void KeepApart(std::vector<Ref<FollowObject>>& clocks) {
    constexpr float Width = 1.86f, Between = 0.12f, Floor = 3, Aside = 0.5f;
    constexpr int Rounds = 8;
    const auto place = [](const Ref<FollowObject>& clock) {
        const engine::Vec3 at = clock->target->WorldPosition();
        return std::pair(std::lround(at.y / Floor), at.x);
    };
    std::ranges::sort(clocks, {}, place);
    for (const auto& clock : clocks) {
        const float wood = float(place(clock).first) * Floor - clock->target->WorldPosition().y;
        clock->Offset = {0, std::abs(wood) < Aside ? wood : 0, 0};
    }
    for (int round = 0; round < Rounds; ++round)
        for (std::size_t i = 1; i < clocks.size(); ++i) {
            const auto left = place(clocks[i - 1]), right = place(clocks[i]);
            const float apart = right.second + clocks[i]->Offset.x - left.second - clocks[i - 1]->Offset.x;
            if (left.first != right.first || apart >= Width + Between) continue;
            clocks[i - 1]->Offset.x -= (Width + Between - apart) / 2;
            clocks[i]->Offset.x += (Width + Between - apart) / 2;
        }
}

}  // namespace

Ref<RoomTimer> TimerDrawer::GetDrawerByIDRef(const IDRef& key) const {
    const auto found = std::ranges::find_if(
        RoomtimerCombis, [&](auto& timer) { return timer.RoomID == key.RID && timer.GridID == key.GID; });
    return found == RoomtimerCombis.end() ? nullptr : found->SpawnedTimer;
}

void TimerDrawer::UpdateTimer() {
    const auto grids = BaseGridSystem::Instance;
    const auto manager = ProcessManager::Instance;
    if (!grids || !manager || grids->IsEditing()) return;
    for (const auto& [key, jobs] : manager->timeCallProcess.timeCallProcess.list) {
        if (jobs.empty() || key.IsFeature()) continue;
        if (key.IsCreature())
            FollowCreature(key, jobs);
        else if (FollowRoom(key, jobs))
            break;
    }
    std::erase_if(timerCombis, [&](auto& timer) {
        return IsOver(timer, manager->HasDynamicEvent(UniqueId(timer.ReferenceObject->UniqueID)));
    });
    ShowNextOnes();
    std::vector<Ref<FollowObject>> belowSomebody;
    for (const auto& timer : timerCombis) {
        const auto clock = timer.SpawnedTimer->object().Get<FollowObject>();
        if (clock && clock->target && clock->object().IsActiveSelf()) belowSomebody.push_back(clock);
    }
    KeepApart(belowSomebody);
    std::erase_if(RoomtimerCombis,
                  [&](auto& timer) { return IsOver(timer, manager->RoomHasEventRunning(timer.GridID, timer.RoomID)); });
}

/// Where three or more work in one room, only that of whoever is ready next hangs there, until the room is chosen.
void TimerDrawer::ShowNextOnes() {
    constexpr std::size_t Many = 3;
    std::map<const Building*, std::vector<const DynamicTimerCombi*>> rooms;
    for (const auto& timer : timerCombis) rooms[timer.ReferenceObject->GetPlacedBuilding().get()].push_back(&timer);
    for (const auto& [building, clocks] : rooms) {
        const auto room = building ? BaseRoom::Of(*building) : nullptr;
        const bool showsAll =
            clocks.size() < Many || !room ||
            std::ranges::any_of(
                room->Group(), [](auto& one) { return one->selectionBehaviour && one->selectionBehaviour->IsShown(); });
        const auto next = std::ranges::min_element(clocks, {}, &DynamicTimerCombi::TimeTillReadyInSec);
        for (const auto* clock : clocks)
            clock->SpawnedTimer->object().SetActive(m_isShown && !m_isBehindPaper && (showsAll || clock == *next));
    }
}

/// True when a new clock was hung up: there is one in a frame, the others follow.
bool TimerDrawer::FollowRoom(const IDRef& key, const Jobs& jobs) {
    const GridId grid(key.GID);
    const RoomId id(key.RID);
    const auto building = BaseGridSystem::Instance->getRoom(id, grid);
    if (!building || building->GetRoomID() != building->controllerRoom()) return false;
    const auto timer =
        std::ranges::find_if(RoomtimerCombis, [&](auto& timer) { return timer.GridID == grid && timer.RoomID == id; });
    if (timer != RoomtimerCombis.end()) {
        timer->TimeTillReadyInSec = std::max(SecondsLeft(Current(jobs)), 0);
        timer->MaxTime = FullTime(Current(jobs));
        return false;
    }
    const int left = SecondsLeft(jobs.back());
    const auto room = BaseRoom::Of(building);
    if (!room || left < 1 || !ProcessManager::RoomHasTimer(RoomProcess(jobs.back().ET))) return false;
    if (jobs.front().Is(RoomProcess::GenerateResources)) return false;

    auto& clock = HangUp();
    clock.StayOver(*room, {0, -1.3f, -0.1f});
    RoomtimerCombis.push_back({grid, id, clock.object().Get<RoomTimer>(), left});
    return true;
}

void TimerDrawer::FollowCreature(const IDRef& key, const Jobs& jobs) {
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(key.DID));
    if (!character) return;
    const auto timer = std::ranges::find(timerCombis, character, &DynamicTimerCombi::ReferenceObject);
    const int left = SecondsLeft(jobs.back());
    if (timer != timerCombis.end()) {
        const auto follower = timer->SpawnedTimer ? timer->SpawnedTimer->object().Get<FollowObject>() : nullptr;
        if (follower && character->SpawnedMesh) follower->target = character->SpawnedMesh;
        timer->TimeTillReadyInSec = std::max(left, 0);
        timer->MaxTime = FullTime(Current(jobs));
        return;
    }
    if (left < 1 || !character->SpawnedMesh || !ProcessManager::DynamicHasTimer(DynamicProcess(jobs.back().ET))) return;
    auto& clock = HangUp();
    clock.target = character->SpawnedMesh;
    clock.ForceZOffsetPos = true;
    clock.UpdatePos();
    timerCombis.push_back({character, clock.object().Get<RoomTimer>(), left});
}

FollowObject& TimerDrawer::HangUp() {
    auto& clock = engine::Template("farm/Timer").Copy(&object());
    clock.SetActive(m_isShown && !m_isBehindPaper);
    return *clock.Get<FollowObject>();
}

void TimerDrawer::SetShown(bool on) {
    m_isShown = on;
    const auto show = [isSeen = on && !m_isBehindPaper](auto& timer) {
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().SetActive(isSeen);
    };
    std::ranges::for_each(RoomtimerCombis, show);
    std::ranges::for_each(timerCombis, show);
}

void TimerDrawer::HideBehindPaper(bool on) {
    m_isBehindPaper = on;
    SetShown(m_isShown);
}

// --- Down again

void TimerDrawer::RemoveRoomTimer(GridId grid, RoomId room) {
    std::erase_if(RoomtimerCombis, [&](auto& timer) {
        if (timer.GridID != grid || timer.RoomID != room) return false;
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().Destroy();
        return true;
    });
}

void TimerDrawer::ResetTimer() {
    const auto takeDown = [](auto& timer) {
        if (timer.SpawnedTimer) timer.SpawnedTimer->object().Destroy();
    };
    std::ranges::for_each(RoomtimerCombis, takeDown);
    std::ranges::for_each(timerCombis, takeDown);
    RoomtimerCombis.clear();
    timerCombis.clear();
}

}  // namespace tundrel
