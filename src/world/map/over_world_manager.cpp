#include "world/map/over_world_manager.h"

#include <algorithm>
#include <cstdlib>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/input/base_handler.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "trading/data/trading_loading_manager.h"
#include "world/areas/area_map_behavior.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/map/map_camera.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<OverWorldManager> known;

namespace {

constexpr const char* WorldMapItem = "WorldMap";
constexpr float HalfALand = 1.9f;  // in units of the world

using enum BaseHandler::BaseUpdateState;
void SwitchState(BaseHandler::BaseUpdateState state) {
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, int(state));
}

enum Clouds : int { Gone, Closing, Opening, ClosingOnTheWayHome };
void SwitchClouds(Clouds state) { Bus::TriggerEventWithID(EventName::SwitchBlendPanel, state); }

}  // namespace

// --- Through the clouds

/// However a way ends, the next one may begin.
struct OverWorldManager::OnTheWay {
    explicit OnTheWay(OverWorldManager& manager) : manager(&manager) {
        manager.m_isBlending = true;
        manager.m_isCalledOff = false;
    }
    ~OnTheWay() {
        if (!manager || world::IsTearingDown()) return;
        manager->m_isBlending = false;
        SwitchClouds(Gone);
    }
    OnTheWay(const OnTheWay&) = delete;
    Ref<OverWorldManager> manager;
};

void OverWorldManager::Blend(Way way) {
    if (!m_isBlending) Start(ThroughClouds(std::move(way)));
}

Routine OverWorldManager::ThroughClouds(Way way) {
    constexpr double LongestWait = 10;
    {
        const OnTheWay onTheWay(*this);
        PlaySound(SoundType::Enter_Area_Map_Clouds);
        SwitchClouds(Gone);
        SwitchClouds(way.leadsHome ? ClosingOnTheWayHome : Closing);
        co_await Seconds(m_blendOutTime);
        const double limit = clock::UnscaledNow() + LongestWait;
        while (!m_isCalledOff && !way.isReady() && clock::UnscaledNow() < limit) co_await NextFrame();
        const bool hasCome = way.isReady();
        if (!m_isCalledOff) hasCome ? way.swap() : way.giveUp();
        SwitchClouds(Opening);
        co_await Seconds(m_blendInTime);
        if (m_isCalledOff || !hasCome) co_return;
    }
    if (way.arrived) way.arrived();
}

bool OverWorldManager::IsMapShown() const {
    return m_worldMapCamera->object().IsActive() || m_overWorldCam->object().IsActive();
}

// --- The world map

void OverWorldManager::Destroyed() {
    if (spawnedWorldMap) spawnedWorldMap->Destroy();
}

void OverWorldManager::BlendToOverworld(std::function<void()> blendAction, std::function<void()> blendComplete) {
    if (m_isBlending) return;
    Blend({.isReady = [this] { return bool(spawnedWorldMap); },
           .swap = std::move(blendAction),
           .giveUp =
               [] {
                   TellInPanel("GoOnlineToDownload");
                   SwitchState(BaseSimulationUpdate);
               },
           .arrived = std::move(blendComplete)});
    if (!spawnedWorldMap)
        ItemFactory::Instance->LoadBundle(WorldMapItem, this, [this](Object& map) { GetLoadedOverworld(map); });
}

void OverWorldManager::GetLoadedOverworld(Object& original) {
    if (m_isCalledOff) return ReleaseAndDeleteOverworld();  // the player has not waited for it
    if (spawnedWorldMap) return;
    spawnedWorldMap = &original.Copy(m_worldmapSpawn.Get());
    spawnedWorldMap->SetActive(false);
    m_worldMap->Dress(*spawnedWorldMap->Get<WorldMapPicture>());
}

void OverWorldManager::initOverWorld() {
    m_overWorldCam->object().SetActive(false);
    m_worldMapCamera->object().SetActive(true);
    spawnedWorldMap->SetActive(true);
    m_worldMap->object().SetActive(true);
    auto& focus = GameDataManager::Instance->CurrentSelectedBiomAndMission.first;
    focus = std::abs(focus);
    m_worldMapCamera->SetX(WorldMapPlaceFor(focus));
    if (focus > 0 && focus <= int(m_areaMap.size()))
        m_worldMapCamera->Include(GetWorldMapButton(focus - 1).object().WorldPosition().x, HalfALand);
    spawnedWorldMap->Get<WorldMapPicture>()->StandUp(m_worldMapCamera->Eye());
    for (const auto& area : m_areaMap) area->object().SetActive(false);
    Start(SetUpWorldMap());
}

Routine OverWorldManager::SetUpWorldMap() {
    co_await Seconds(0.1);
    if (MissionReplayManager::Instance) MissionReplayManager::Instance->InitReplay();
    if (!IsTaught() && !HasLearned(Lesson::ReplayMission) && MissionReplayManager::CheckCondition())
        BeginLesson(Lesson::ReplayMission);
}

float OverWorldManager::WorldMapPlaceFor(int focus) {
    constexpr float First = -12.6f;  // the left end, on every screen
    return focus >= 9 ? 5 : focus >= 7 ? -2 : focus >= 5 ? -7 : First;
}

void OverWorldManager::DeInitOverWorld() {
    m_isCalledOff = true;
    m_overWorldCam->object().SetActive(false);
    m_worldMapCamera->object().SetActive(false);
    m_worldMap->object().SetActive(false);
    for (const auto& area : m_areaMap) {
        area->object().SetActive(false);
        area->UnloadOldMap();  // also one that was on its way
    }
    ReleaseAndDeleteOverworld();
}

void OverWorldManager::ReleaseAndDeleteOverworld() {
    if (spawnedWorldMap) spawnedWorldMap->Destroy();
    spawnedWorldMap = nullptr;
    ItemFactory::Instance->UnloadBundles({Inventory::Instance().GetAssetBundle(WorldMapItem)});
}

// --- A land

void OverWorldManager::initArenaMap(int biom) {
    if (m_lastSelectedBiom >= 0) m_areaMap[std::size_t(m_lastSelectedBiom)]->UnloadOldMap();
    m_lastSelectedBiom = biom;
    if (auto& focus = GameDataManager::Instance->CurrentSelectedBiomAndMission.first; focus > 0) focus = ~biom;
    SwitchState(InitAndLoading);
    SetUpMarkets(biom);
    auto& area = *m_areaMap[std::size_t(biom)];
    area.LoadMap();
    Blend({.isReady = [&area] { return area.IsLoaded(); },
           .swap = [this, biom] { CompletedLoadAndBlend(biom); },
           .giveUp =
               [] {
                   TellInPanel("GoOnlineToDownload");
                   SwitchState(OverWorldMapUpdate);
               }});
}

MapButtonState OverWorldManager::MarketState(int biom, int mission) {
    const auto replays = MissionReplayManager::Instance;
    if (std::pair(biom, mission) == GamedataHandler::BARRIER_MISSION) return MapButtonState::ComingSoon;
    if (replays && replays->IsReplay(biom, mission)) return MapButtonState::ReplayFlagged;
    if (ProgressManager::Instance->GetNextLevel() == std::pair(biom, mission)) return MapButtonState::Current;
    return ProgressManager::Instance->AllreadyCompleted(biom, mission) ? MapButtonState::Completed
                                                                       : MapButtonState::Locked;
}

void OverWorldManager::SetUpMarkets(int biom) {
    auto& area = *m_areaMap[std::size_t(biom)];
    bool isPastBarrier = false;
    for (int mission = 0; mission < area.ButtonCount(); ++mission) {
        const auto state = MarketState(biom, mission);
        const auto sequence = TradingLoadingManager::Mission(biom, mission);
        area.Button(mission).init(state, sequence && sequence->IsBossMission(), isPastBarrier);
        isPastBarrier |= state == MapButtonState::ComingSoon;
    }
}

void OverWorldManager::CompletedLoadAndBlend(int biom) {
    auto& area = *m_areaMap[std::size_t(biom)];
    auto& shown = GameDataManager::Instance->CurrentSelectedBiomAndMission.second;
    shown = shown < 0 ? ~shown : ProgressManager::Instance->GetNextLevel().second;
    m_worldMapCamera->object().SetActive(false);
    m_worldMap->object().SetActive(false);
    ReleaseAndDeleteOverworld();
    m_overWorldCam->object().SetActive(true);
    const int last = area.ButtonCount() - 1;
    m_overWorldCam->SetBiomIdx(area.Button(std::clamp(shown, 0, last)).object().Position().x, area.LastScreen());
    area.object().SetActive(true);
    SwitchState(AreaMapUpdate);
}

// --- Hikes

void OverWorldManager::blendToHike() {
    const auto hikes = HikeMapBehavior::Instance;
    if (!hikes || m_isBlending) return;
    hikes->LoadMaps();
    Blend({.isReady = [hikes] { return hikes->AreMapsLoaded(); },
           .swap =
               [this] {
                   m_worldMapCamera->object().SetActive(false);
                   m_worldMap->object().SetActive(false);
                   ReleaseAndDeleteOverworld();
                   Bus::TriggerEvent(EventName::OpenAlpacaHikeUI_V2);
               },
           .giveUp =
               [hikes] {
                   hikes->ReleaseAndDeleteMaps();
                   TellInPanel("GoOnlineToDownload");
               }});
}

// --- Arrows

WorldMapButtonBehavior& OverWorldManager::GetWorldMapButton(int BiomIndex) const {
    if (BiomIndex >= 0) return *m_worldMap->Bioms.at(std::size_t(BiomIndex));
    const int place = -BiomIndex - 1;
    return *m_worldMap->Utils.at(place < int(m_worldMap->Utils.size()) ? std::size_t(place) : 0);
}

AreaMapButton& OverWorldManager::GetAreaMapButton(int BiomIndex, int Mission) const {
    return m_areaMap.at(std::size_t(std::max(BiomIndex, 0)))->Button(Mission);
}

void OverWorldManager::FlagBiomForHint(int BiomIndex) {
    m_hintBiom = BiomIndex;
    GetWorldMapButton(BiomIndex).SelectForHint();
}

void OverWorldManager::FlagMissionForHint(int Mission) {
    m_hintBiom = std::max(m_hintBiom, 0);
    GetWorldMapButton(m_hintBiom).DeselectForHint();
    m_hintMission = Mission;
    GetAreaMapButton(m_hintBiom, Mission).SelectForHint();
}

void OverWorldManager::UnselectFlag() {
    GetWorldMapButton(m_hintBiom).DeselectForHint();
    if (m_hintBiom >= 0) GetAreaMapButton(m_hintBiom, m_hintMission).DeselectForHint();
}

}  // namespace tundrel
