#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/ui/on_screen.h"
#include "farm/characters/base_happiness_manager.h"
#include "online/firebase_manager.h"
#include "online/redeem_modul.h"
#include "quests/hints/fallback_state_manager.h"
#include "support/new_farm.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

using namespace engine;

namespace {

/// A present waits there, once the player has learnt everything and come so far.
struct WelcomeBackTest : NewFarm {
    WelcomeBackTest() {
        LearnEverything();
        ProgressManager::Instance->ResetProgress(&opens::DailyPresent.market, true);
    }
    void Leave(double hours) {
        game.Run(11);
        game.Pause();
        game.Resume(hours * 3600);
        game.Run(1);
    }
    static bool IsShown(const char* panel) { return bool(ui::FindShown(panel)); }
    static void OfferFarm() {
        FirebaseManager::Instance->offeredSave = FileBasedPrefs::GetFileToString();
        FirebaseManager::Instance->hasReceviedRedeem = true;
    }
    void StayHere() {
        game.RunUntil([] { return IsShown("RedeemPopup"); });
        EXPECT_FALSE(IsShown("DailyLogin"));
        game.Run(1);
        game.Press("Stay");
        game.Run(2);
        EXPECT_TRUE(IsShown("DailyLogin"));
    }
};

}  // namespace

TEST_F(WelcomeBackTest, ThePresentOfTheDayComesAlsoToWhoNeverClosesTheGame) {
    Leave(1);
    EXPECT_FALSE(IsShown("DailyLogin"));
    Leave(2.1);
    EXPECT_TRUE(IsShown("DailyLogin"));
    EXPECT_FALSE(FirebaseManager::Instance->triggerNextTimeStartup) << "parcels and updates are asked for again";
    Bus::TriggerEvent(EventName::CloseAllPanels);

    auto& hints = *FallbackStateManager::Instance;
    hints.StartGoToBuild("Kitchen");
    Leave(2.1);
    EXPECT_FALSE(IsShown("DailyLogin")) << "nobody is interrupted";
    hints.runningSequences->FinishSequence();
    game.Run(1);
    EXPECT_TRUE(IsShown("DailyLogin"));
}

TEST_F(WelcomeBackTest, TheSunSaysForAMomentThatHeWasMissed) {
    const auto says = [] { return IsShown("TundrelIndicator/Says"); };
    game.Run(1);
    BaseHappinessManager::Instance->SetBaseHappiness(0);
    game.Run(2);
    EXPECT_TRUE(says());
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    game.Run(9);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(1);
    EXPECT_TRUE(says()) << "behind a panel nobody has read it";
    game.Run(7);
    EXPECT_FALSE(says());
}

TEST_F(WelcomeBackTest, ThePresentWaitsForWhoWasFaster) {
    game.Run(11);
    game.Pause();
    game.Resume(3 * 3600);
    game.Run(0.1);
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    game.Run(2);
    EXPECT_TRUE(IsShown("Settings"));
    EXPECT_FALSE(IsShown("DailyLogin"));
    Bus::TriggerEvent(EventName::CloseAllPanels);
    game.Run(2);
    EXPECT_TRUE(IsShown("DailyLogin"));
}

/// One that nobody takes, or that can't be told of without a line, kept it back for days.
TEST_F(WelcomeBackTest, AParcelKeepsNoPresentBack) {
    RedeemParcel::Waiting() = RedeemModul{50, "0#5", "today", RedeemModul::Empty};
    Leave(2.1);
    EXPECT_TRUE(IsShown("DailyLogin"));
}

TEST_F(WelcomeBackTest, WhoChoosesBetweenTwoFarmsGetsThePresentAfterwards) {
    FileBasedPrefs::ManualySave();
    game.Open("scenes/MainMenu");
    game.RunUntil([] { return FirebaseManager::Instance && TutorialManager::Instance; });
    LearnEverything();
    OfferFarm();
    StayHere();
}

/// He had begun without a line, and left with a panel open: neither was he greeted nor asked.
TEST_F(WelcomeBackTest, TheQuestionForHisFarmWaitsForNoGreeting) {
    auto& farSide = *FirebaseManager::Instance;
    Bus::TriggerEvent(EventName::OpenSettingsUI);
    Leave(2.1);
    farSide.m_checkedVersion = FirebaseManager::NonInit;
    farSide.SetForcedVersionUpdate();
    OfferFarm();
    Bus::TriggerEvent(EventName::CloseAllPanels);
    StayHere();
}

}  // namespace tundrel
