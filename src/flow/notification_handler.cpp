#include "flow/notification_handler.h"

#include <optional>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "tutorials/tutorial_manager.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/hike_save.h"

namespace tundrel {

using namespace engine;

static const KnownType<NotificationHandler> known;

namespace {

constexpr std::int64_t TicksPerSecond = 10'000'000;
constexpr int Minute = 60, Hour = 60 * Minute;

/// By NotificationType. The id is also the key of the texts.
constexpr struct {
    const char *id, *name;
} Channels[] = {{"RoomComplete", "Room Complete"},
                {"BreedingComplete", "Breeding Complete"},
                {"ComeBack", "Long Time"},
                {"LongTermComeBack", "Long Long Time"},
                {"TutorialSamNeedsYou", "Sam need you"},
                {"HikeIsCompleted", "Hike Complete"}};

/// The first of these jobs that ends later than that.
std::optional<std::int64_t> FirstEnd(const Jobs& jobs, int laterThan) {
    std::optional<std::int64_t> first;
    for (const auto& job : jobs)
        if (job.EndTicks() > Now() + laterThan * TicksPerSecond && (!first || job.EndTicks() < *first))
            first = job.EndTicks();
    return first;
}

}  // namespace

void NotificationHandler::Created() {
    if (Instance) return object().Destroy();
    Instance = this;
    Inventory::QueueAction(*this, [this] {
        clearNotifications();
        Start(AskAndRegister());
    });
}

Routine NotificationHandler::AskAndRegister() {
    auto& phone = *Services::Get().notifications;
    if (phone.NeedsPermission()) {
        const Answer<bool> answer = co_await phone.AskPermission();
        if (!answer.IsDone() || !answer.value) co_return;
    }
    RegisterNotification();
}

void NotificationHandler::RegisterNotification() {
    for (const auto& channel : Channels)
        Services::Get().notifications->Register({channel.id, channel.name, "Generic notifications"});
}

void NotificationHandler::Resumed() {
    Inventory::QueueAction(*this, [this] { clearNotifications(); });
}

void NotificationHandler::clearNotifications() { Services::Get().notifications->CancelAll(); }

void NotificationHandler::Paused() {
    constexpr int HasPlayed = 10;
    if (GoogleMobileAdsManager::IsOnRealAddPause()) return;
    if (clock::SinceStart() >= HasPlayed && FirebaseManager::Instance && FirebaseManager::Instance->fireBaseInit)
        FetchNotificationEvents();
}

void NotificationHandler::FetchNotificationEvents() {
    constexpr int LongEnough = 10;  // for a reminder
    const auto remind = [](NotificationType type, std::optional<std::int64_t> end) {
        const int seconds = end ? int((*end - Now()) / TicksPerSecond) : 0;
        if (seconds > LongEnough) Instance->sheduleNotification(type, 0, 0, seconds);
    };
    if (const auto jobs = ProcessManager::Instance) {
        Jobs building = jobs->GetRoomProccessByType(RoomProcess::Building);
        std::ranges::copy(jobs->GetRoomProccessByType(RoomProcess::Upgrade), std::back_inserter(building));
        remind(NotificationType::RoomComplete, FirstEnd(building, 15));
        remind(NotificationType::BreedingComplete, FirstEnd(jobs->GetRoomProccessByType(RoomProcess::Breeding), Hour));
    }
    sheduleNotification(NotificationType::Comeback, Inventory::Instance().GetHQLevel() < 3 ? 24 : 48, 0, 0);
    sheduleNotification(NotificationType::LongTermComeback, 7 * 24, 0, 0);
    if (TutorialManager::Instance && !HasLearned(Lesson::Breeding))
        sheduleNotification(NotificationType::Tutorial, 0, 10, 0);
    for (const auto& hike : FileBasedPrefs::LoadOrNew<HikeSave>(HikeMapBehavior::HIKE_SAVE_KEY).hikeSaveElements) {
        if (hike.HET <= Now() + 5 * Minute * TicksPerSecond) continue;
        remind(NotificationType::HikeComplete, hike.HET);
        break;
    }
}

void NotificationHandler::sheduleNotification(NotificationType type, int hours, int minutes, int seconds,
                                              int repeatedHours) {
    const std::string channel = Channels[int(type)].id;
    Services::Get().notifications->Schedule(
        {.channel = channel,
         .title = LocaHelper::GetFeedbackMessageHeader(channel),
         .text = LocaHelper::GetFeedbackMessageText(channel),
         .at = clock::LocalTicks() + (hours * Hour + minutes * Minute + seconds) * TicksPerSecond,
         .repeat = repeatedHours * Hour * TicksPerSecond,
         .smallIcon = "smallicon_01",
         .largeIcon = "largeicon_01"});
}

}  // namespace tundrel
