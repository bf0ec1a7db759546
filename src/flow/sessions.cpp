#include <cstdlib>

#include "core/report.h"
#include "core/stored_settings.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "shop/special_offer_manager.h"
#include "tutorials/tutorial_manager.h"

/// How long the player plays, when he was here last, and when he begins anew.
namespace tundrel {

namespace {

constexpr int StepSeconds = 10;
constexpr std::int64_t NEW_SESSION_RESET_TIME = 1800, NEW_SESSION_Rollout_RESET_TIME = 7200,
                       ACTIVE_TIME_CHECK_INSEC = 10;
constexpr const char* FirstStartupKey = "FirstStartupDate";

std::int64_t Now() { return UnbiasedTime::GetNetworkTime().Ticks; }

void Track(const char* event, std::vector<ParameterElement> parameters = {}) {
    Inventory::QueueAction([=] { Report(event, parameters); });
}

/// The first ten minutes are told step by step.
void TrackFirstMinutes(int playedSeconds) {
    const int step = playedSeconds <= 180 ? 30 : 60;
    if (playedSeconds <= 600 && playedSeconds % step == 0)
        Report("player_active", {{"playtime_threshhold_sec", playedSeconds}});
}

}  // namespace

std::string ProgressManager::GetInstallDate() {
    if (const auto date = StoredSettings::GetString(FirstStartupKey)) return *date;
    const auto today = UnbiasedTime::GetNetworkTime().ToText();
    StoredSettings::SetString(FirstStartupKey, today);
    return today;
}

void ProgressManager::Frame() {
    m_activeCounter += engine::clock::UnscaledDelta();
    if (m_activeCounter > float(StepSeconds)) {
        m_activeCounter = 0;
        CountPlayedTime();
        m_hasInput = false;
    }
    const auto& pointer = engine::input::GetPointer();
    m_hasInput |= pointer.isDown || pointer.isHeld;
}

void ProgressManager::CountPlayedTime() {
    if (m_isFirstStep) Track("app_active", {{"source", "init"}});
    m_isFirstStep = false;
    ChangeValue(FilterCategory::Time, "PlayedTime", StepSeconds);
    if (m_hasInput) ChangeValue(FilterCategory::Time, "PlayedTimeWithInput", StepSeconds);
    m_progress.Lot = Now();
    if (!m_isInSession) {
        m_isInSession = true;
        m_playedStoryMissions = 0;
        ChangeValue(FilterCategory::Amount, "SessionCount", 1);
        Track("app_new_session");
        FirebaseManager::sendAppsflyEvent("app_new_session");
        m_progress.lss = Now();
        SpecialOfferManager::CheckSession();
    }
    SaveProgress();
    TrackFirstMinutes(GetRawValue("PlayedTime").AllTimeCollectedAmount());
}

bool ProgressManager::IsStillInSession() const {
    return std::abs(ToSeconds(Now() - m_progress.lss)) < NEW_SESSION_RESET_TIME;
}

void ProgressManager::Paused() {
    if (engine::clock::SinceStart() < ACTIVE_TIME_CHECK_INSEC) return;
    if (FirebaseManager::Instance) FirebaseManager::Instance->ShareFarm();
    const int step = TutorialManager::Instance ? TutorialManager::Instance->tutorialSave.EventID : 0;
    FirebaseManager::sendEngineAnalyticsEvents("session_end", {{"tutorial_step", step}});
    if (!GoogleMobileAdsManager::IsOnRealAddPause()) m_lastUpdatedTime = Now();
}

void ProgressManager::Resumed() {
    if (GoogleMobileAdsManager::IsOnRealAddPause()) return;
    const auto left = std::exchange(m_lastUpdatedTime, Now());
    if (left == 0) return;  // the game has just begun
    Track("app_active", {{"source", "background"}});
    const auto seconds = ToSeconds(Now() - left);
    m_progress.Lot = Now();
    if (ProcessManager::Instance) ProcessManager::Instance->OfflineEvaluation(seconds, left);
    if (seconds > NEW_SESSION_RESET_TIME) m_isInSession = false;
    if (seconds > NEW_SESSION_Rollout_RESET_TIME && FirebaseManager::Instance)
        FirebaseManager::Instance->triggerNextTimeStartup = true;
}

void ProgressManager::EvaluateAbsence() {
    if (m_progress.Lot == 0) return;
    const auto now = UnbiasedTime::GetNetworkTime(true).Ticks;
    if (ProcessManager::Instance)
        ProcessManager::Instance->OfflineEvaluation(ToSeconds(now - m_progress.Lot), m_progress.Lot);
    m_progress.Lot = now;
}

}  // namespace tundrel
