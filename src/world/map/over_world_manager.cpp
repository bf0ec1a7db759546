#include "world/map/over_world_manager.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "core/event_bus.h"
#include "core/game_data_manager.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/ui_input_controller.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/booth.h"
#include "scenes/audio_manager.h"
#include "trading/data/trading_loading_manager.h"
#include "tutorials/tutorial_manager.h"
#include "ui/framework/ui_message_panel.h"
#include "world/areas/area_map_behavior.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/map/entry_checks.h"
#include "world/map/map_camera.h"
#include "world/map/map_steps.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

using namespace engine;
using namespace map_steps;
using Bus = KVREventManager;

static const KnownType<OverWorldManager> known("OverWorldManager");

namespace {

constexpr const char* WorldMapItem = "WorldMap";
constexpr float HalfALand = 1.9f;  // in units of the world

void SwitchState(int state) { Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, state); }

enum Clouds : int { Gone, Closing, Opening };
void SwitchClouds(Clouds state) { Bus::TriggerEventWithID(EventName::SwitchBlendPanel, state); }

void Say(const char* message) {
    Bus::TriggerEventGeneric(EventName::SpawnFloatingText,
                             {EventArg{.valueString = LocaHelper::GetFeedbackMessageText(message)}});
}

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

void Refuse(const WorldMapButtonBehavior& button) {
    if (IsOpen(button.LockedState())) return;
    Explain(button.LockedState());
    if (button.Look) button.Look->Refuse();
}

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
        AudioManager::Instance->PlayOneShot(SoundType::Enter_Area_Map_Clouds);
        SwitchClouds(Gone);
        SwitchClouds(Closing);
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

// --- The world map

void OverWorldManager::Destroyed() {
    if (spawnedWorldMap) spawnedWorldMap->Destroy();
}

void OverWorldManager::BlendToOverworld(std::function<void()> blendAction, std::function<void()> blendComplete) {
    if (m_isBlending) return;
    if (!spawnedWorldMap)
        ItemFactory::Instance->LoadBundle(WorldMapItem, this, [this](Object& map) { GetLoadedOverworld(map); });
    Blend({.isReady = [this] { return bool(spawnedWorldMap); },
           .swap = std::move(blendAction),
           .giveUp =
               [] {
                   UI_MessagePanel::Show("GoOnlineToDownload");
                   SwitchState(0);
               },
           .arrived = std::move(blendComplete)});
}

void OverWorldManager::GetLoadedOverworld(Object& original) {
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
    constexpr int ReplayLesson = 14;
    co_await Seconds(0.1);
    if (MissionReplayManager::Instance) MissionReplayManager::Instance->InitReplay();
    if (!TutorialManager::IsRunning() && !TutorialManager::HasCompleted(ReplayLesson) &&
        MissionReplayManager::CheckCondition())
        Bus::TriggerEventWithID(EventName::StartTutorial, ReplayLesson);
}

float OverWorldManager::WorldMapPlaceFor(int focus) {
    constexpr float First = -11;
    return focus >= 9 ? 5 : focus >= 7 ? -2 : focus >= 5 ? -7 : First;
}

void OverWorldManager::DeInitOverWorld() {
    m_isCalledOff = true;
    m_overWorldCam->object().SetActive(false);
    m_worldMapCamera->object().SetActive(false);
    m_worldMap->object().SetActive(false);
    for (const auto& area : m_areaMap) area->object().SetActive(false);
    ReleaseAndDeleteOverworld();
}

void OverWorldManager::ReleaseAndDeleteOverworld() {
    if (spawnedWorldMap) spawnedWorldMap->Destroy();
    spawnedWorldMap = nullptr;
    ItemFactory::Instance->UnloadBundles({Inventory::Instance().GetAssetBundle(WorldMapItem)});
}

void OverWorldManager::touchOnWorldMap() {
    if (m_isBlending || m_worldMapCamera->IsPanning() || !m_worldMapCamera->object().IsActive()) return;
    const Ray ray = UnderFinger(m_worldMapCamera->Eye());
    const auto answers = [&ray](const WorldMapButtonBehavior& button) { return bool(button.Collider()->Hit(ray)); };
    for (std::size_t i = 0; i < m_worldMap->Bioms.size(); ++i) {
        const auto& button = m_worldMap->Bioms[i];
        if (!answers(*button)) continue;
        if (IsOpen(button->LockedState()) && IsAllowed(button->object())) return TapBiom(int(i));
        Refuse(*button);
    }
    for (std::size_t i = 0; i < m_worldMap->Utils.size(); ++i) {
        const auto& button = m_worldMap->Utils[i];
        if (!button->object().IsActive() || !answers(*button)) continue;
        TellHint(Places[i].hint);
        if (!IsOpen(button->LockedState()))
            Refuse(*button);
        else if (IsAllowed(button->object()) && !TapUtil(int(i)))
            return;
    }
}

// --- A land

void OverWorldManager::TapBiom(int biom) {
    // Who has never been to a market puts a team together on the way to the first one
    const bool knowsMarkets = ProgressManager::Instance->AllreadyCompleted(0, 0);
    if (knowsMarkets && (Booth::GetBoothAlpaca().empty() || Booth::GetBoothWorker().empty())) {
        UI_MessagePanel::Show("InvalidBoothSetup");
        TellLesson(Land.lesson);
        return TellHint(0);
    }
    if (biom > 0 && !HasAllAssetsLoaded(biom)) {
        FetchLand();
        return;
    }
    m_currentBiomIdx = biom;
    initArenaMap(biom);
    TellLesson(Land.lesson);
    TellHintIf(biom == m_hintBiom, Land.hint);
}

void OverWorldManager::initArenaMap(int biom) {
    if (m_lastSelectedBiom >= 0) m_areaMap[std::size_t(m_lastSelectedBiom)]->UnloadOldMap();
    m_lastSelectedBiom = biom;
    if (auto& focus = GameDataManager::Instance->CurrentSelectedBiomAndMission.first; focus > 0) focus = ~biom;
    SwitchState(3);
    SetUpMarkets(biom);
    auto& area = *m_areaMap[std::size_t(biom)];
    area.LoadMap();
    Blend({.isReady = [&area] { return area.IsLoaded(); },
           .swap = [this, biom] { CompletedLoadAndBlend(biom); },
           .giveUp =
               [] {
                   UI_MessagePanel::Show("GoOnlineToDownload");
                   SwitchState(1);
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
    SwitchState(2);
}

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
    constexpr int TrendLesson = 6;
    constexpr std::pair FirstTrend(0, 8);
    const TradingLevel level{TradingLoadingManager::Mission(m_currentBiomIdx, mission)};
    if (!level.TradingSequence) return;
    if (std::pair(m_currentBiomIdx, mission) == FirstTrend && !TutorialManager::HasCompleted(TrendLesson))
        Bus::TriggerEventWithID(EventName::StartTutorial, TrendLesson);
    TellHintIf(mission == m_hintMission, Market.hint);
    Bus::TriggerEventGeneric(EventName::OpenTradingMissionInfoUI,
                             {EventArgSpec(level, {.ID = m_currentBiomIdx, .valueInt = mission})});
    TellLesson(Market.lesson);
}

/// All but the next market.
void OverWorldManager::TapOther(int mission, MapButtonState state) {
    if (state != MapButtonState::Completed)
        TellHintIf(mission == m_hintMission && state != MapButtonState::ComingSoon, Market.hint);
    if (state == MapButtonState::ReplayFlagged) {
        MissionReplayManager::Instance->TouchOnReplay(m_currentBiomIdx, mission);
        return TellLesson(Market.lesson);
    }
    Explain(state);
    m_areaMap[std::size_t(m_currentBiomIdx)]->Button(mission).Refuse();
}

// --- The five places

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
    TellLesson(Places[place].lesson);
    return true;
}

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
                   UI_MessagePanel::Show("GoOnlineToDownload");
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
