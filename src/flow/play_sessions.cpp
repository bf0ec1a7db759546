#include <cstdlib>
#include <utility>

#include "core/report.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "shop/special_offer_manager.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

namespace {

constexpr int StepSeconds = 10;
constexpr std::int64_t NEW_SESSION_RESET_TIME = 1800, NEW_SESSION_Rollout_RESET_TIME = 7200,
                       ACTIVE_TIME_CHECK_INSEC = 10;

void Track(const char* event, std::vector<ParameterElement> parameters = {}) {
    Inventory::QueueAction([=] { Report(event, parameters); });
}

/// The first ten minutes are told step by step.
void TrackFirstMinutes(int playedSeconds) {
    const int step = playedSeconds <= 180 ? 30 : 60;
    if (playedSeconds <= 600 && playedSeconds % step == 0)
        Report("player_active", {{"playtime_threshhold_sec", playedSeconds}});
}

/// Counts how long the player plays, and notes when he leaves and when he begins anew.
class PlaySessions : public engine::Component {
    void Created() override;
    void Frame() override;
    void Paused() override;
    void Resumed() override;
    void CountPlayedTime();

    float m_activeCounter = 0;           // seconds since played time was counted last
    bool m_hasInput = false;             // the player touched the screen since then
    bool m_isFirstStep = true;           // of this run
    bool m_isInSession = false;          // half an hour away ends it
    std::int64_t m_lastUpdatedTime = 0;  // when the player left

    BOOST_DESCRIBE_CLASS(PlaySessions, (engine::Component), (), (), ())
};

const engine::KnownType<PlaySessions> known("PlaySessions");

void PlaySessions::Created() {
    m_isInSession = std::abs(ToSeconds(Now() - ProgressManager::Instance->SessionBegan())) < NEW_SESSION_RESET_TIME;
    if (m_isInSession) SpecialOfferManager::GoOn();
}

void PlaySessions::Frame() {
    m_activeCounter += engine::clock::UnscaledDelta();
    if (m_activeCounter > float(StepSeconds)) {
        m_activeCounter = 0;
        CountPlayedTime();
        m_hasInput = false;
    }
    const auto& pointer = engine::input::GetPointer();
    m_hasInput |= pointer.isDown || pointer.isHeld;
}

void PlaySessions::CountPlayedTime() {
    auto& progress = *ProgressManager::Instance;
    if (m_isFirstStep) Track("app_active", {{"source", "init"}});
    m_isFirstStep = false;
    progress.ChangeValue(FilterCategory::Time, "PlayedTime", StepSeconds);
    if (m_hasInput) progress.ChangeValue(FilterCategory::Time, "PlayedTimeWithInput", StepSeconds);
    progress.SetLastSeen(Now());
    if (!m_isInSession) {
        m_isInSession = true;
        progress.BeginSession(Now());
        Track("app_new_session");
        FirebaseManager::sendAppsflyEvent("app_new_session");
        SpecialOfferManager::CheckSession();
    }
    progress.SaveProgress();
    TrackFirstMinutes(progress.GetRawValue("PlayedTime").AllTimeCollectedAmount());
}

void PlaySessions::Paused() {
    if (engine::clock::SinceStart() < ACTIVE_TIME_CHECK_INSEC) return;
    if (FirebaseManager::Instance) FirebaseManager::Instance->ShareFarm();
    const int step = TutorialManager::Instance ? TutorialManager::Instance->tutorialSave.EventID : 0;
    FirebaseManager::sendEngineAnalyticsEvents("session_end", {{"tutorial_step", step}});
    if (!GoogleMobileAdsManager::IsOnRealAddPause()) m_lastUpdatedTime = Now();
}

void PlaySessions::Resumed() {
    if (GoogleMobileAdsManager::IsOnRealAddPause()) return;
    const auto left = std::exchange(m_lastUpdatedTime, Now());
    if (left == 0) return;  // the game has just begun
    Track("app_active", {{"source", "background"}});
    const auto seconds = ToSeconds(Now() - left);
    ProgressManager::Instance->SetLastSeen(Now());
    if (ProcessManager::Instance) ProcessManager::Instance->OfflineEvaluation(seconds, left);
    if (seconds > NEW_SESSION_RESET_TIME) m_isInSession = false;
    if (seconds > NEW_SESSION_Rollout_RESET_TIME && FirebaseManager::Instance)
        FirebaseManager::Instance->triggerNextTimeStartup = true;
}

}  // namespace
}  // namespace tundrel
