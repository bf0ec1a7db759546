#include "online/google_mobile_ads_manager.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "scenes/audio_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<GoogleMobileAdsManager> known;

namespace {

constexpr float MaxCooldownTimer = 30, ShortLockTime = 10;
constexpr int DailyTalentTickets = 2, DailySpins = 3;

RewardedAds& Films() { return *Services::Get().ads; }

/// The reward comes without the noise that it usually makes.
struct Silence {
    Silence() { Set(true); }
    ~Silence() { Set(false); }
    static void Set(bool isSilent) {
        if (AudioManager::Instance) AudioManager::Instance->LockedSound = isSilent;
    }
};

}  // namespace

void GoogleMobileAdsManager::Created() {
    Instance = this;
    Films().OnRewarded.Add(*this, [this](const std::string& placement) {
        if (!placement.empty()) m_activateReward = true;
        Films().IsReady();  // fetches the next one
    });
    Inventory::QueueAction([this] {
        m_save = FileBasedPrefs::LoadOrNew<AdDataSave>(AD_VALUE_SAVEKEY);
        m_isLoaded = true;
    });
}

void GoogleMobileAdsManager::Save() const { FileBasedPrefs::Store(AD_VALUE_SAVEKEY, m_save, true); }

void GoogleMobileAdsManager::InitAds() {
    constexpr float TillLoading = 0.5f;
    if (m_init) return;
    Inventory::QueueAction([this] {
        if (!GameDataManager::Use_Adds) {
            m_init = true;
            return;
        }
        After(TillLoading, [this] {
            if (!Films().IsReady()) Films().Load();
            m_init = true;
        });
    });
}

// --- What may be offered

bool GoogleMobileAdsManager::Offers(AdType type) {
    return GameDataManager::Use_Adds && Instance && Instance->CheckAdsState(type);
}

bool GoogleMobileAdsManager::CheckAdsState(AdType type) const {
    if (ProgressManager::Instance && !opens::Films.IsReached()) return false;
    const auto& limits = GamedataHandler::GetAdValueInfoData(Inventory::Instance().GetHQLevel());
    switch (type) {
        case AdType::BreedingTimeSpeedup:
            return m_save.tAB < limits.dailyBreedingLimit;
        case AdType::FillBusRushTicket:
            return m_save.tAT < limits.dailyBusLimit;
        case AdType::FillTalentTicket:
            return m_save.tATT < DailyTalentTickets;
        case AdType::SpinningWheel:
            return m_isLoaded && m_save.tASW < DailySpins;
        default:
            return true;
    }
}

float GoogleMobileAdsManager::CoolDownState() const { return m_init ? 1 - m_coolDownTimer / MaxCooldownTimer : 0; }

bool GoogleMobileAdsManager::IsTooSoon() const {
    const bool isNextOneAway = GameDataManager::Use_Adds && m_shortLock != ShortLockTime;
    return m_init && (CoolDownState() != 1 || isNextOneAway);
}

void GoogleMobileAdsManager::ClaimColorPigment() {
    m_save.CCP = true;
    Save();
}

// --- A film

void GoogleMobileAdsManager::ShowRewardedAd(std::function<void()> reward, AdType type) {
    if (!app::IsOnline()) return TellInPanel("GoOnlineToWatchAd");
    if (!m_init) {
        Films().IsReady();
        m_init = true;
        return;
    }
    if (IsTooSoon()) return TellPlayer(LocaHelper::GetPhrase("AdIsOnCooldown"));
    m_rewardAction = std::move(reward);
    m_adType = type;
    m_shortLock = 0;
    m_activateReward = false;
    m_wasLocalAd = !GameDataManager::Use_Adds || !Films().IsReady();
    if (m_wasLocalAd)
        ShowLocalVideo();
    else
        ShowFilm(type);
}

/// It covers the app at once, or never.
void GoogleMobileAdsManager::ShowFilm(AdType type) {
    constexpr float TillItCovers = 5;
    m_isFilmOn = true;
    After(TillItCovers, [this] { m_isFilmOn = false; });
    Films().Show(NameOf(type));
}

/// Everybody has come back by then.
void GoogleMobileAdsManager::Resumed() {
    After(0.1f, [this] { m_isFilmOn = false; });
}

void GoogleMobileAdsManager::ShowLocalVideo() {
    Bus::TriggerEventGeneric(EventName::SetupAdLocalVideo, {EventArgSpec(std::function<void()>([this] {
                                                                             if (GameDataManager::Use_Adds)
                                                                                 Films().IsReady();
                                                                             m_activateReward = true;
                                                                         }),
                                                                         EventArg{.ID = 1})});
}

void GoogleMobileAdsManager::Frame() {
    if (!m_init) return;
    m_shortLock = std::min(ShortLockTime, m_shortLock + clock::Delta());
    BeginDay();
    GiveReward();
    m_coolDownTimer = std::max(0.0f, m_coolDownTimer - clock::Delta());
    if (GameDataManager::Use_Adds && !Films().IsReady()) return;
    m_coolDownTimer = 0;
    m_shortLock = ShortLockTime;
}

/// Also when the clock was set back so far that the next day would not come for long.
void GoogleMobileAdsManager::BeginDay() {
    constexpr std::uint64_t Farthest = 1'296'009'999'999;
    if (!m_isLoaded || std::uint64_t(m_save.rTT - UnbiasedTime::GetNetworkTime().Ticks) <= Farthest) return;
    m_save = {.rTT = UnbiasedTime::GetLocalResetTime(true).Ticks, .OASW = m_save.OASW, .CCP = m_save.CCP};
    Save();
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

void GoogleMobileAdsManager::GiveReward() {
    if (!std::exchange(m_activateReward, false)) return;
    const auto reward = std::exchange(m_rewardAction, nullptr);  // a second call finds none
    if (!reward) return;
    {
        const Silence silence;
        reward();
    }
    if (m_adType == AdType::BreedingTimeSpeedup) ++m_save.tAB;
    if (m_adType == AdType::FillBusRushTicket) ++m_save.tAT;
    if (m_adType == AdType::FillTalentTicket) ++m_save.tATT;
    if (m_adType == AdType::SpinningWheel) ++m_save.tASW, ++m_save.OASW;
    Save();
    Report("ad_completed", {{"ad_type", NameOf(m_adType)}, {"was_local", m_wasLocalAd ? "true" : "false"}});
}

}  // namespace tundrel
