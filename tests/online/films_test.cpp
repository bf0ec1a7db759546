#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "engine/services/services.h"
#include "flow/notification_handler.h"
#include "game.h"
#include "online/google_mobile_ads_manager.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/hike_save.h"

namespace tundrel {

using namespace engine;

namespace {

struct Films : testing::Test {
    Game game;
    int rewards = 0;

    void SetUp() override {
        const BiomLevel story{1, 0};
        game.progress().ResetProgress(&story, true);
        films().InitAds();
        PlayFrames(60);
    }
    static GoogleMobileAdsManager& films() { return *GoogleMobileAdsManager::Instance; }
    static LocalAds& service() { return dynamic_cast<LocalAds&>(*Services::Get().ads); }
    void Watch(AdType type) {
        service().SetFilms(1);
        PlayFrame();
        films().ShowRewardedAd([this] { ++rewards; }, type);
        PlayFrames(5);
    }
};

}  // namespace

TEST_F(Films, HaveLimitsThatTheNextMorningLifts) {
    for (int i = 1; i <= 3; ++i) {
        EXPECT_TRUE(films().CheckAdsState(AdType::SpinningWheel));
        Watch(AdType::SpinningWheel);
        EXPECT_EQ(rewards, i);
    }
    EXPECT_FALSE(films().CheckAdsState(AdType::SpinningWheel));
    game.Restart();
    films().InitAds();
    PlayFrames(60);
    EXPECT_FALSE(films().CheckAdsState(AdType::SpinningWheel)) << "whoever closes the game gains nothing";
    clock::Sleep(27 * 3600);
    PlayFrames(2);
    EXPECT_TRUE(films().CheckAdsState(AdType::SpinningWheel));
    EXPECT_EQ(films().GetSpinningWheelCount(false), 3);
}

/// Nothing is ready, and the last one was asked for a moment ago.
TEST_F(Films, SayWhenTheyNeedAMoment) {
    struct Sky : Component {
        int words = 0;
        void Hear(const EventArgs&) { ++words; }
    };
    auto& sky = Object::Make("Sky").Add<Sky>();
    Bus::StartListeningGeneric(EventName::SpawnFloatingText, &sky, &Sky::Hear);
    PlayFrames(11, 1);
    EXPECT_FALSE(films().IsTooSoon());
    for (int taps = 0; taps < 2; ++taps) films().ShowRewardedAd([] {}, AdType::DoubledSellAlpaca);
    EXPECT_TRUE(films().IsTooSoon()) << "so the wheel's button says it before";
    EXPECT_EQ(sky.words, 1);
}

TEST_F(Films, AreNotOfferedBeforeTheFirstLandIsWellKnown) {
    const BiomLevel story{0, 5};
    game.progress().ResetProgress(&story, true);
    EXPECT_FALSE(GoogleMobileAdsManager::Offers(AdType::DoubledMissionReward));
}

/// Nothing can be had, so he waits: the end of the waiting is told twice, the reward comes once.
TEST_F(Films, GiveWayToAWaitingTime) {
    std::function<void()> hasWaited;
    struct Panel : Component {
        std::function<void()>* ended;
        void Open(const EventArgs& args) { *ended = args.Value<std::function<void()>>(0); }
    };
    auto& panel = Object::Make("Panel").Add<Panel>();
    panel.ended = &hasWaited;
    Bus::StartListeningGeneric(EventName::SetupAdLocalVideo, &panel, &Panel::Open);
    PlayFrames(11, 1);  // the last request is long ago
    films().ShowRewardedAd([this] { ++rewards; }, AdType::DoubledSellAlpaca);
    ASSERT_TRUE(hasWaited);
    EXPECT_EQ(rewards, 0);
    hasWaited();
    hasWaited();
    PlayFrames(3);
    hasWaited();
    PlayFrames(3);
    EXPECT_EQ(rewards, 1);
}

/// Of the hikes, the first that takes long enough. The phone is on a journey, and rings by its own clock.
TEST(Reminders, ComeAsLateAsTheyShould) {
    Game game;
    constexpr std::int64_t Minute = 600'000'000;
    const std::int64_t now = UnbiasedTime::GetNetworkTime().Ticks;
    HikeSave hikes;
    for (const int minutes : {3, 120, 60})
        hikes.hikeSaveElements.push_back({.HID = int(hikes.hikeSaveElements.size()), .HET = now + minutes * Minute});
    FileBasedPrefs::Store(HikeMapBehavior::HIKE_SAVE_KEY, hikes, true);
    auto& phone = dynamic_cast<LocalNotifications&>(*Services::Get().notifications);
    PlayFrames(5);
    EXPECT_EQ(phone.Channels().size(), 6u);
    phone.CancelAll();
    clock::Drive(clock::UtcTicks(), 9 * 60 * Minute);
    PlayFrame();
    NotificationHandler::Instance->FetchNotificationEvents();
    std::map<std::string, std::int64_t> minutes;
    for (const auto& reminder : phone.Reminders())
        minutes[reminder.channel] = (reminder.at - clock::LocalTicks() + Minute / 2) / Minute;
    EXPECT_EQ(minutes, (std::map<std::string, std::int64_t>{{"ComeBack", 24 * 60},
                                                            {"LongTermComeBack", 7 * 24 * 60},
                                                            {"TutorialSamNeedsYou", 10},
                                                            {"HikeIsCompleted", 120}}));
}

}  // namespace tundrel
