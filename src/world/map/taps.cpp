#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/progress_manager.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "framework/ui_input_controller.h"
#include "trading/data/trading_loading_manager.h"
#include "world/areas/area_map_behavior.h"
#include "world/map/entry_checks.h"
#include "world/map/map_camera.h"
#include "world/map/over_world_manager.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"
#include "world/replays/mission_replay_manager.h"

// What a finger on the maps means.
namespace tundrel {

using namespace engine;

namespace {

/// What lessons and hints wait for, place by place.
struct PlaceTap {
    Trigger lesson;
    HintStep hint;
};
constexpr PlaceTap Places[] = {{Trigger::TRIGGERAUCTIONBUTTON, HintStep::TRIGGERAUCTIONBUTTON},
                               {Trigger::TRIGGERHIKEBUTTON, HintStep::TRIGGERHIKEBUTTON},
                               {Trigger::TRIGGERENDLESSBUTTON, HintStep::TRIGGERENDLESSBUTTON},
                               {Trigger::TRIGGERWORLDSHOPBUTTON, HintStep::TRIGGERWORLDSHOPBUTTON},
                               {Trigger::TRIGGERTALENTSHOWBUTTON, HintStep::TRIGGERTALENTSHOWBUTTON}};

void Say(const char* message) { TellPlayer(LocaHelper::GetFeedbackMessageText(message)); }

/// Why a button does not open.
void Explain(MapButtonState state) {
    if (state == MapButtonState::Locked) Say("LockedWorldMapButton");
    if (state == MapButtonState::ComingSoon) Say("ComingSoonWorldMapButton");
    if (state == MapButtonState::Completed) Say("AllreadyCompletedMapButton");
}

bool IsOpen(MapButtonState state) { return state == MapButtonState::Current || state == MapButtonState::Completed; }

/// Lessons allow only what they are about.
bool IsAllowed(Object& button) {
    const auto& allowed = UIInputControllerBehaviour::LockedAllowed3DUIElement;
    return allowed.empty() || std::ranges::any_of(allowed, [&](const auto& one) { return one.Get() == &button; });
}

Ray UnderFinger(const Camera& camera) { return camera.ScreenRay(input::GetPointer().position); }

/// The next land shines over the edge of those beside it.
bool IsInLight(const WorldMapButtonBehavior& land, const Ray& ray) {
    constexpr float Shines = 0.7f;
    const Vec2 away =
        glm::abs(Vec2(OnPlane(ray, land.object().WorldPosition().z).point - land.object().WorldPosition()));
    const Vec2 reach = Vec2(land.Collider()->Size) / 2.f + Shines;
    return away.x < reach.x && away.y < reach.y;
}

void Refuse(const WorldMapButtonBehavior& button) {
    if (IsOpen(button.LockedState())) return;
    Explain(button.LockedState());
    if (button.Look) button.Look->Refuse();
}

}  // namespace

// --- The world map

void OverWorldManager::touchOnWorldMap() {
    if (m_isBlending || m_worldMapCamera->IsPanning() || !m_worldMapCamera->object().IsActive()) return;
    const Ray ray = UnderFinger(m_worldMapCamera->Eye());
    const auto answers = [&ray](const WorldMapButtonBehavior& button) { return bool(button.Collider()->Hit(ray)); };
    const auto isFree = [&](const auto& button) {
        return button->object().IsActive() && IsOpen(button->LockedState()) && IsAllowed(button->object());
    };
    const auto isMeant = [&](const auto& button) { return isFree(button) && answers(*button); };
    if (std::ranges::none_of(m_worldMap->Bioms, isMeant) && std::ranges::none_of(m_worldMap->Utils, isMeant))
        for (std::size_t i = 0; i < m_worldMap->Bioms.size(); ++i)
            if (const auto& next = *m_worldMap->Bioms[i];
                next.LockedState() == MapButtonState::Current && IsAllowed(next.object()) && IsInLight(next, ray))
                return TapBiom(int(i));
    for (std::size_t i = 0; i < m_worldMap->Bioms.size(); ++i) {
        const auto& button = m_worldMap->Bioms[i];
        if (!answers(*button)) continue;
        if (IsOpen(button->LockedState()) && IsAllowed(button->object())) return TapBiom(int(i));
        Refuse(*button);
    }
    for (std::size_t i = 0; i < m_worldMap->Utils.size(); ++i) {
        const auto& button = m_worldMap->Utils[i];
        if (!button->object().IsActive() || !answers(*button)) continue;
        Tell(Places[i].hint);
        if (!IsOpen(button->LockedState()))
            Refuse(*button);
        else if (IsAllowed(button->object()) && !TapUtil(int(i)))
            return;
    }
}

void OverWorldManager::TapBiom(int biom) {
    if (!HasTeam()) {
        TellInPanel("InvalidBoothSetup");
        Tell(Trigger::BIOMMAPBUTTON);
        return Tell(HintStep::CLOSEPANEL);
    }
    if (biom > 0 && !HasAllAssetsLoaded(biom)) {
        FetchLand();
        return;
    }
    m_currentBiomIdx = biom;
    initArenaMap(biom);
    Tell(Trigger::BIOMMAPBUTTON);
    Tell(biom == m_hintBiom ? HintStep::BIOMMAPBUTTON : HintStep::CLOSEPANEL);
}

/// False when no other place is to be asked.
bool OverWorldManager::TapUtil(int place) {
    if (ValidateOldHike(place)) return false;
    if (!HasAllAssetsLoadedUtils(place)) {
        constexpr const char* Tags[] = {"", "HikeModeAssets", "EndlessModeAssets", "", "TalentModeAssets"};
        return !FetchPlaces(Tags[place]);
    }
    switch (MapPlace(place)) {
        case MapPlace::AuctionHouse:
            Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, EventArgs(EventArg{}));
            break;
        case MapPlace::Hikes:
            blendToHike();
            break;
        case MapPlace::BusRush:
            Bus::TriggerEvent(EventName::OpenEndlessMode);
            break;
        case MapPlace::WorldShop:
            Bus::TriggerEvent(EventName::OpenWorldShopPanel);
            break;
        case MapPlace::TalentShow:
            Bus::TriggerEvent(EventName::OpenTalentShowPanel);
            break;
    }
    Tell(Places[place].lesson);
    return true;
}

// --- The markets of a land

void OverWorldManager::touchOnAreaMap() {
    if (m_isBlending || m_overWorldCam->IsPanning()) return;
    const Ray ray = UnderFinger(m_overWorldCam->Eye());
    auto& area = *m_areaMap[std::size_t(m_currentBiomIdx)];
    if (area.CollectBerry(ray)) return;
    for (int mission = 0; mission < area.ButtonCount(); ++mission) {
        auto& button = area.Button(mission);
        if (button.PreviousIsCommingSoon() || !button.Collider()->Hit(ray)) continue;
        if (button.ButtonState() != MapButtonState::Current)
            TapOther(mission, button.ButtonState());
        else if (IsAllowed(button.object()))
            return TapMission(mission);
    }
}

void OverWorldManager::TapMission(int mission) {
    constexpr std::pair FirstTrend(0, 8);
    const TradingLevel level{TradingLoadingManager::Mission(m_currentBiomIdx, mission)};
    if (!level.TradingSequence) return;
    if (std::pair(m_currentBiomIdx, mission) == FirstTrend && !HasLearned(Lesson::Trend)) BeginLesson(Lesson::Trend);
    Tell(mission == m_hintMission ? HintStep::AREAMAPBUTTON : HintStep::CLOSEPANEL);
    Bus::TriggerEventGeneric(EventName::OpenTradingMissionInfoUI,
                             {EventArgSpec(level, {.ID = m_currentBiomIdx, .valueInt = mission})});
    Tell(Trigger::AREAMAPBUTTON);
}

/// All but the next market.
void OverWorldManager::TapOther(int mission, MapButtonState state) {
    const bool isHinted = mission == m_hintMission && state != MapButtonState::ComingSoon;
    if (state != MapButtonState::Completed) Tell(isHinted ? HintStep::AREAMAPBUTTON : HintStep::CLOSEPANEL);
    if (state == MapButtonState::ReplayFlagged) {
        MissionReplayManager::Instance->TouchOnReplay(m_currentBiomIdx, mission);
        return Tell(Trigger::AREAMAPBUTTON);
    }
    Explain(state);
    m_areaMap[std::size_t(m_currentBiomIdx)]->Button(mission).Refuse();
}

}  // namespace tundrel
