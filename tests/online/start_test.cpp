#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "farm/dynamic_manager.h"
#include "online/phones.h"

using namespace tundrel;
using engine::Value;
using testing::ElementsAre;

namespace {

struct Waiting : engine::Component {
    bool isOver = false;
    engine::Routine Wait() {
        co_await FirebaseManager::Instance->CheckUpdates();
        isOver = true;
    }
};

struct Prompts : engine::Component {
    std::vector<std::string> told;
    Prompts() = default;
    void Listen() {
        Bus::StartIDListening(EventName::OpenVersionPanel, this, &Prompts::Version);
        Bus::StartListening(EventName::OpenReviewPanel, this, &Prompts::Review);
        Bus::StartListeningGeneric(EventName::AddRolloutEvent, this, &Prompts::News);
    }
    void Version(int state) { told.push_back("version " + std::to_string(state)); }
    void Review() { told.emplace_back("review"); }
    void News(const EventArgs& args) { told.push_back(args[0].valueString); }
};

}  // namespace

struct OnlineStart : testing::Test {
    Phones phones;
};

TEST_F(OnlineStart, NobodyWaitsForTheFarSide) {
    struct Case {
        const char* name;
        bool isOnline;
        double delay;
        int failures;
        double longest;
    };
    const Case cases[] = {{"all is well", true, 0, 0, 0.5},
                          {"no network", false, 0, 0, 0.5},
                          {"the services are broken", true, 0, 1, 0.5},
                          {"no sign-in", true, 0, 9, 0.5},
                          {"no answer", true, 1000, 0, 3.1}};
    for (const auto& [name, isOnline, delay, failures, longest] : cases) {
        phones.Take(name, isOnline);
        // The game has just begun here: this is the line as the next start finds it.
        phones.line->SetDelay(delay);
        phones.line->FailNext(failures);
        FirebaseManager::Instance->object().DestroyNow();
        engine::Object::Make("Client").Add<FirebaseManager>();
        auto& waiting = engine::Object::Make("Splash").Add<Waiting>();
        waiting.Start(waiting.Wait());
        PlayFrames(int(longest * 60));
        EXPECT_TRUE(waiting.isOver) << name;
    }
}

TEST_F(OnlineStart, WithoutANetworkNothingIsAskedAgainAndAgain) {
    phones.Take("tent", false);
    engine::app::Pretend().online = true;  // there is one, but nothing comes through
    const int before = phones.line->Asked();
    for (int minute = 0; minute < 60; ++minute) phones.Wait(60);
    EXPECT_LT(phones.line->Asked() - before, 60);
    EXPECT_GT(phones.line->Asked() - before, 5);
    EXPECT_EQ(FirebaseManager::GetFirebaseID(), "no ID");
    EXPECT_TRUE(phones.server->users.empty());
    phones.line->CutOff(false);
    phones.Wait(601);
    EXPECT_NE(FirebaseManager::GetFirebaseID(), "no ID") << "and then all of it comes back";
}

TEST_F(OnlineStart, ACredentialBringsBackItsAccount) {
    const engine::Credential apple{"apple.com", "anna"};
    phones.Take("old phone").CheckSignIn(apple);
    PlayFrames(5);
    const std::string id = FirebaseManager::GetFirebaseID();
    auto& client = phones.Take("new phone");
    EXPECT_NE(FirebaseManager::GetFirebaseID(), id);
    phones.line->CancelNext();
    client.CheckSignIn(apple);
    PlayFrames(5);
    EXPECT_NE(FirebaseManager::GetFirebaseID(), id);
    client.CheckSignIn(apple);
    PlayFrames(5);
    EXPECT_EQ(FirebaseManager::GetFirebaseID(), id);
    EXPECT_EQ(FileBasedPrefs::Load<FirebaseSaveFile>("FBSKEX")->TokenID, id);
}

TEST_F(OnlineStart, ALateAnswerTakesNobodysAccount) {
    const engine::Credential apple{"apple.com", "anna"};
    phones.Take("old phone").CheckSignIn(apple);
    PlayFrames(5);
    const std::string id = FirebaseManager::GetFirebaseID();
    auto& client = phones.Take("new phone", false);
    phones.line->SetDelay(2);
    phones.GoOnline();
    phones.Wait(2.1);  // the far side is there, and the anonymous sign-in on its way
    client.CheckSignIn(apple);
    for (int i = 0; i < 10; ++i) phones.Wait(2.1);
    EXPECT_EQ(FirebaseManager::GetFirebaseID(), id);
}

TEST_F(OnlineStart, TheClockIsThatOfTheFarSide) {
    phones.server->clockOffset = 1500;
    phones.Take("phone");
    EXPECT_TRUE(UnbiasedTime::HasServerTime());
    EXPECT_EQ(UnbiasedTime::GetServerTime().Ticks - engine::clock::UtcTicks(), 15'000'000);
}

TEST_F(OnlineStart, OneSlipInTheSettingsCostsOnlyItself) {
    phones.server->config = {{"AndroidPremiumEvents", "{broken"},
                             {"disable_video_ads", true},
                             {"GatherOnlineData", false},
                             {"BalancingSetup", 3},
                             {"AndroidGameVersionCurrent", R"({"VersionNumber":"99.0.1"})"},
                             {"AndroidGameVersionForced", R"({"VersionNumber":"one"})"}};
    auto& client = phones.Take("phone");
    EXPECT_FALSE(GameDataManager::Use_Adds);
    EXPECT_FALSE(GameDataManager::Gather_Online_Data);
    EXPECT_TRUE(GameDataManager::FARMERS_LEAGUE);
    EXPECT_EQ(GameDataManager::Instance->BalancingID, 3);
    EXPECT_EQ(client.m_checkedVersion, FirebaseManager::AvailableUpdate);
    GameDataManager::Use_Adds = GameDataManager::Gather_Online_Data = true;
}

TEST_F(OnlineStart, ThePlayerIsToldWhenHeIsNotBusy) {
    phones.server->config = {{"AndroidGameVersionCurrent", R"({"VersionNumber":"99.0"})"},
                             {"AndroidGameVersionForced", R"({"VersionNumber":"98.0"})"}};
    auto& client = phones.Take("phone");
    auto& prompts = engine::Object::Make("Prompts").Add<Prompts>();
    prompts.Listen();
    auto& tutorial = TutorialManager::Instance->tutorialSave.isRunning;
    tutorial = true;
    DynamicManager::Instance->InitIsReady = true;
    PlayFrames(120);
    EXPECT_TRUE(prompts.told.empty());
    tutorial = false;
    PlayFrames(120);
    EXPECT_THAT(prompts.told, ElementsAre("version 2"));
    client.checkForVersionAndRedeem();
    PlayFrames(120);
    EXPECT_EQ(prompts.told.size(), 1u);

    client.m_checkedVersion = FirebaseManager::NoChanges;
    GameDataManager::Instance->TriggerReviewNextTime = true;
    PlayFrames(30);
    EXPECT_EQ(prompts.told.size(), 1u) << "a moment of peace";
    PlayFrames(60);
    EXPECT_EQ(prompts.told.back(), "review");
}
