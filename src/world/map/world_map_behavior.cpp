#include "world/map/world_map_behavior.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "core/lessons.h"
#include "core/report.h"
#include "economy/openings.h"
#include "engine/app/system.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "online/firebase_manager.h"
#include "scenes/play_sound.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/map/entry_checks.h"
#include "world/map/place_on_map.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<WorldMapButtonBehavior> knownButton;
static const KnownType<WorldMapBehavior> known;

namespace {

/// What a place is about is taught when it opens.
struct {
    const Opening& opening;
    std::optional<Lesson> lesson;
} constexpr Places[] = {{opens::AuctionHouse, {}},
                        {opens::Hikes, Lesson::Hike},
                        {opens::BusRush, Lesson::EndlessModeUI},
                        {opens::WorldShop, Lesson::Bonbon},
                        {opens::TalentShow, Lesson::TalentMode}};

bool HasOffer() {
    return MissionReplayManager::HasNewAuctionHouseOffer() || MissionReplayManager::HasAvailableHeroAlpaca();
}

}  // namespace

// --- All of them

void WorldMapBehavior::Dress(WorldMapPicture& picture) {
    m_picture = &picture;
    for (std::size_t i = 0; i < Bioms.size(); ++i) Bioms[i]->Look = picture.Lands.at(i);
    for (std::size_t i = 0; i < Utils.size(); ++i) Utils[i]->Look = picture.Places.at(i);
    constexpr std::size_t Show = std::size_t(MapPlace::TalentShow);
    const bool hasShip = opens::TheatreShip.IsReached();
    Utils.at(Show)->object().SetActive(hasShip);
    picture.Places[Show]->object().SetActive(hasShip);
}

void WorldMapBehavior::Shown() {
    for (const auto& button : Bioms) button->init();
    for (const auto& button : Utils) button->init();
    if (!m_picture) return;
    const auto isHidden = [](const auto& button) { return button->LockedState() == MapButtonState::Locked; };
    m_picture->ShowThread(int(std::ranges::find_if(Bioms, isHidden) - Bioms.begin()));
    InviteTheHerd();
}

/// The eldest has gone ahead to where the story goes on, the youngest sings.
void WorldMapBehavior::InviteTheHerd() {
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    if (herd.empty()) return;
    const auto next = std::ranges::find(Bioms, MapButtonState::Current, [](auto& land) { return land->LockedState(); });
    if (next != Bioms.end()) (*next)->Look->Welcome(herd.front());
    Utils[std::size_t(MapPlace::TalentShow)]->Look->Welcome(herd.back());
}

// --- One of them

void WorldMapButtonBehavior::Shown() {
    if (!m_isUtilsButton)
        Bus::StartListening(EventName::UpdatedDaily, this, &WorldMapButtonBehavior::updateBiomDailyIndicator);
}

void WorldMapButtonBehavior::Hidden() {
    if (!m_isUtilsButton)
        Bus::StopListening(EventName::UpdatedDaily, this, &WorldMapButtonBehavior::updateBiomDailyIndicator);
}

void WorldMapButtonBehavior::init() {
    m_isUtilsButton ? InitUtil() : InitBiom();
    const bool isFirstWay = !m_isUtilsButton && m_mapButtonState == MapButtonState::Current &&
                            !ProgressManager::Instance->AllreadyCompleted(0, 0) && !IsTaught();
    if (Look) Look->PointAt(m_isFlagged || isFirstWay);
}

void WorldMapButtonBehavior::InitBiom() {
    constexpr int Lands = 10;
    const bool isNotDrawnYet = m_biomIndex >= Lands && ProgressManager::Instance->GetNextBiom() == Lands;
    m_mapButtonState =
        isNotDrawnYet ? MapButtonState::ComingSoon : ProgressManager::Instance->GetBiomState(m_biomIndex);
    if (Look) Look->Show(m_biomIndex >= Lands ? MapButtonState::ComingSoon : m_mapButtonState);
    updateBiomDailyIndicator();
    const bool isOpen = m_mapButtonState == MapButtonState::Current || m_mapButtonState == MapButtonState::Completed;
    if (isOpen && FallbackState::Get().FirstBiomStartMission == m_biomIndex) {
        FallbackState::Change([](auto& hints) { ++hints.FirstBiomStartMission; });
        if (Look) Look->Cover(false);
        if (m_mapButtonState == MapButtonState::Current) Reveal();  // of several at once the newest
        if (m_biomIndex != 0) Report("biom_started", {{"biom_num", m_biomIndex}});
    } else if (Look) {
        Look->Cover(!isOpen);
    }
    if (isOpen && m_biomIndex == 1 && !HasLearned(Lesson::BiomReveal)) BeginLesson(Lesson::BiomReveal);
    if (m_mapButtonState != MapButtonState::Current) return;
    auto& focus = GameDataManager::Instance->CurrentSelectedBiomAndMission.first;
    focus = focus < 0 ? -focus : HasOffer() ? 0 : m_biomIndex + 1;
}

bool WorldMapButtonBehavior::IsUtilLocked() const {
    const auto& [opening, lesson] = Places[m_biomIndex];
    if (!opening.IsReached()) return true;
    if (!HasAllAssetsLoadedUtils(m_biomIndex)) return true;
    const bool isTaught = lesson && HasLearned(*lesson);
    const bool isAnotherTaught = IsTaught() && !(lesson && IsLearning(*lesson));
    switch (MapPlace(m_biomIndex)) {
        case MapPlace::BusRush:
            return !HasLearned(Lesson::AlpacaAccessory) || (!isTaught && isAnotherTaught);
        case MapPlace::WorldShop:
            return !isTaught && (Booth::GetBoothAlpaca().empty() || isAnotherTaught);
        case MapPlace::TalentShow:
            return !isTaught && isAnotherTaught;
        default:
            return false;
    }
}

/// The bundles of a place that the player knows already come by themselves.
static void FetchWhatIsMissing(MapPlace place) {
    const auto& game = *GameDataManager::Instance;
    if (HasAllAssetsLoadedUtils(int(place)) || !app::IsOnline()) return;
    if (place == MapPlace::Hikes && HasLearned(Lesson::Hike))
        FirebaseManager::CheckOnDemandBundles(game.GetRequiredAssetsHike(), "HikeModeAssets");
    if (place == MapPlace::BusRush && HasLearned(Lesson::AlpacaAccessory))
        FirebaseManager::CheckOnDemandBundles(game.GetRequiredAssetsEndlessMode(), "EndlessModeAssets");
}

void WorldMapButtonBehavior::InitUtil() {
    const bool isLocked = IsUtilLocked();
    m_mapButtonState = isLocked ? MapButtonState::Locked : MapButtonState::Current;
    if (Look) Look->Show(m_mapButtonState);
    if (Look) Look->Cover(isLocked);
    FetchWhatIsMissing(MapPlace(m_biomIndex));
    if (isLocked) return;
    if (MapPlace(m_biomIndex) == MapPlace::Hikes && Look && HikeMapBehavior::Instance)
        Look->SetCount(HikeMapBehavior::Instance->GetAllHikeClaimable());
    const auto lesson = Places[m_biomIndex].lesson;
    if (MapPlace(m_biomIndex) == MapPlace::AuctionHouse) {
        const bool isNew = opens::AuctionHouse.WasReachedLast();
        if (isNew && IsTaught()) Reveal();
        AuctionHouseUpdate();
    } else if (!HasLearned(*lesson)) {
        Reveal();
        BeginLesson(*lesson);
    }
}

/// The clouds part before the player's eyes, once in each visit of the farm.
void WorldMapButtonBehavior::Reveal() {
    if (std::exchange(SessionRevealed, true) || !Look) return;
    Look->Dissolve();
    PlaySound(SoundType::New_Area_Reveal);
}

void WorldMapButtonBehavior::Point(bool on) {
    m_isFlagged = on;
    if (Look) Look->PointAt(on);
}

void WorldMapButtonBehavior::AuctionHouseUpdate() {
    if (Look && m_mapButtonState != MapButtonState::Locked)
        Look->SetOffer(MissionReplayManager::HasNewAuctionHouseOffer(), MissionReplayManager::HasAvailableHeroAlpaca());
}

/// Who draws new ones tells so before he has written them down.
void WorldMapButtonBehavior::updateBiomDailyIndicator() {
    After(0, [this] {
        if (Look && MissionReplayManager::Instance)
            Look->SetCount(MissionReplayManager::Instance->BiomCount(m_biomIndex));
    });
}

}  // namespace tundrel
