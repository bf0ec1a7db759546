#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "core/file_based_prefs.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "flow/game_start.h"
#include "trading/trading.h"
#include "trading/trading_tutorial_manager.h"
#include "tutorials/tutorial.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

using namespace engine;

namespace {

/// A match between two equal teams.
struct AtTheMarket : testing::Test {
    Headless game;

    ~AtTheMarket() override { unsetenv("RUSH"); }
    void Open(int land, int market, TutorialSave record = {}) {
        StartServices();
        ProgressManager::Instance->SetLastTriedLevel(land - 1, market - 1);
        FileBasedPrefs::Store(TutorialSave::Key, record, true);
        TutorialManager::MayBegin = true;
        game.Open("scenes/Trading");
        game.RunUntil([] { return Trading::Instance && Trading::Instance->IsRunning(); }, 20);
    }
    static bool IsTalking() { return bool(ui::FindShown("Dialog")); }
    void WaitForTalk(const std::string& words) {
        game.RunUntil(IsTalking, 120);
        game.Run(3);
        std::string said = game.Find("Dialog").Find("Words")->Get<Text>()->GetText();
        std::ranges::replace(said, '\n', ' ');  // where rows end is up to the paper
        EXPECT_EQ(said, words);
    }
    void Listen() {
        while (IsTalking()) game.Tap(640, 100);
        game.Run(0.2);
    }
    static void Bring(const std::vector<TradingUseableElement>& tricks) {
        Trading::Instance->tradingSequence->PlayerTradingUsableElements.tradingUsableElements = tricks;
        Trading::Instance->triggerTutorial = TradingTutorialManager::ChooseFor(TradingType::Mission, tricks);
        Bus::TriggerEventGeneric(EventName::initTradingActionBarUI, {EventArgSpec(tricks)});
    }
    /// To the rival, but for one shout.
    void NearlyLoseAGuest() {
        auto& match = *Trading::Instance;
        game.RunUntil([&] { return !match.attractionCustomers.empty(); }, 60);
        const auto guest = match.attractionCustomers.front();
        for (const auto& [side, percent] :
             {std::pair(CustomerBehaviour::DecidedSide::Enemy, 60), {CustomerBehaviour::DecidedSide::Player, 35}})
            guest->DoDamage(guest->MaxHealth() * percent / 100, side, false, 0, {}, false, false);
    }
    static bool HasEnded(Lesson lesson) { return !IsLearning(lesson); }
};

}  // namespace

TEST_F(AtTheMarket, EverybodyStandsStillForTheFirstGuest) {
    Open(1, 1);
    EXPECT_FALSE(game.Find("Speed").Get<Button>()->IsInteractable());
    WaitForTalk("A guest! Nobody move. Just be lovelier than the booth next door.");
    const int seconds = Trading::Instance->passedSeconds;
    game.Run(3);
    EXPECT_EQ(Trading::Instance->passedSeconds, seconds);
    Listen();
    game.RunUntil([] { return HasEnded(Lesson::FirstMatch); });
    EXPECT_TRUE(HasLearned(Lesson::FirstMatch));
    game.Run(3);
    EXPECT_GT(Trading::Instance->passedSeconds, seconds);
    EXPECT_TRUE(game.Find("Speed").Get<Button>()->IsInteractable());
    TradingTutorialManager::Instance->TriggerTradingTutorial(1);
    EXPECT_FALSE(IsLearning(Lesson::PremiumUseable)) << "one is enough for a match";
}

TEST_F(AtTheMarket, TheGoldenMegaphoneIsGivenAndUsed) {
    Open(2, 3);
    auto& match = *Trading::Instance;
    match.PlayerBooth.WonCustomer = match.tradingSequence->RequiredCustomer - 3;
    WaitForTalk("Three guests to go, and I've lost my voice. Has anybody seen it?");
    Listen();
    WaitForTalk("Granny's golden megaphone! She used to call us in for lunch with it.");
    Listen();
    game.RunUntil([] { return bool(ui::FindShown("Guide/Arrow0")); }, 20);
    EXPECT_TRUE(match.StoppedSimulation);
    game.Press("Premium");
    game.RunUntil([] { return HasLearned(Lesson::PremiumUseable); });
    game.RunUntil([&] { return match.IsResultReady(); }, 60);
    EXPECT_EQ(match.endingCondition, TradingMatch::EndingCondition::Won) << "the crowd has brought all three points";
}

TEST_F(AtTheMarket, TheFirstTrickIsExplainedWhenItHelps) {
    Open(1, 12);
    auto& match = *Trading::Instance;
    NearlyLoseAGuest();
    const auto guest = match.attractionCustomers.front();
    WaitForTalk("Next door is winning! One good shout, and this guest is half ours.");
    Listen();
    game.RunUntil([] { return bool(ui::FindShown("Guide/Arrow0")); }, 20);
    game.Run(1);
    if (std::getenv("PICTURES")) game.Picture(std::string(std::getenv("PICTURES")) + "/trick.png");
    EXPECT_TRUE(match.StoppedSimulation);
    EXPECT_GT(guest->EnemyHealth(), 0) << "everybody waits for the shout";
    game.Press("Action1");
    game.RunUntil([] { return HasLearned(Lesson::FirstMegaphone); });
    EXPECT_FALSE(match.StoppedSimulation);

    const std::vector<TradingUseableElement> tricks{{"Treats", 1}, {"Megaphone", 1}};
    const auto choose = [&] { return TradingTutorialManager::ChooseFor(TradingType::Mission, tricks); };
    EXPECT_EQ(choose(), TradingTutorialManager::FirstTreats) << "the second one has a lesson of its own";
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "UTRE", 1);
    EXPECT_EQ(choose(), TradingTutorialManager::None) << "whoever has used it needs none";
}

TEST_F(AtTheMarket, ATrickThatWasUsedBeforeMovesNoLight) {
    Open(1, 12);
    auto& match = *Trading::Instance;
    Bring({{"Confetti", 1}, {"Megaphone", 1}});
    game.RunUntil([&] { return !match.attractionCustomers.empty(); }, 60);
    game.Run(0.5);
    game.Press("Action1");
    NearlyLoseAGuest();
    game.RunUntil(IsTalking, 60);
    Listen();
    game.RunUntil([] { return bool(ui::FindShown("Guide/Arrow0")); }, 20);
    game.Run(1);
    game.Press("Action2");
    game.RunUntil([] { return HasLearned(Lesson::FirstMegaphone); });
    EXPECT_FALSE(match.StoppedSimulation);
}

TEST_F(AtTheMarket, WhoUsesATrickBeforeItsLessonNeedsNone) {
    Open(1, 12);
    Bring({{"Megaphone", 1}});
    const auto& waiting = Trading::Instance->triggerTutorial;
    EXPECT_EQ(waiting, TradingTutorialManager::FirstMegaphone);
    game.RunUntil([] { return !Trading::Instance->attractionCustomers.empty(); }, 60);
    game.Run(0.5);
    game.Press("Action1");
    EXPECT_EQ(waiting, TradingTutorialManager::None);
}

/// The golden megaphone helps neither side at its last guest, be it that he comes while Sam still talks.
TEST_F(AtTheMarket, TheLastGuestNeedsNoGoldenMegaphone) {
    for (const bool isLateAtOnce : {true, false}) {
        Open(2, 3);
        auto& match = *Trading::Instance;
        const auto playToTheLast = [&] {
            match.PlayerBooth.WonCustomer = match.EnemyBooth.WonCustomer = match.tradingSequence->RequiredCustomer - 1;
            match.CheckUseableEndstate(CustomerBehaviour::DecidedSide::Enemy);
        };
        match.PlayerBooth.WonCustomer = match.tradingSequence->RequiredCustomer - 3;
        if (isLateAtOnce) playToTheLast();
        game.Run(3);
        EXPECT_EQ(IsLearning(Lesson::PremiumUseable), !isLateAtOnce);
        playToTheLast();
        for (int i = 0; i < 10; ++i) Listen(), game.Run(1);
        EXPECT_FALSE(IsLearning(Lesson::PremiumUseable));
        EXPECT_FALSE(match.StoppedSimulation) << isLateAtOnce;
    }
}

TEST_F(AtTheMarket, AMatchThatEndsTakesItsLessonAlong) {
    Open(2, 3);
    auto& match = *Trading::Instance;
    match.PlayerBooth.WonCustomer = match.tradingSequence->RequiredCustomer - 3;
    game.RunUntil([] { return IsLearning(Lesson::PremiumUseable); }, 60);
    match.EnemyBooth.WonCustomer = match.tradingSequence->RequiredCustomer;
    game.RunUntil([&] { return match.IsResultReady(); }, 20);
    EXPECT_FALSE(IsLearning(Lesson::PremiumUseable));
    EXPECT_FALSE(HasLearned(Lesson::PremiumUseable)) << "the next match has time for it";
}

TEST_F(AtTheMarket, TheFirstBalloonIsPopped) {
    setenv("RUSH", "1", 1);
    StartServices();
    GameDataManager::Instance->TradingType = TradingType::Endless;
    Open(3, 2);
    WaitForTalk("Those balloons carry presents. The driver says whoever pops one keeps it.");
    Listen();
    game.RunUntil([] { return bool(ui::FindShown("Guide/Dark")); }, 120);
    EXPECT_TRUE(Trading::Instance->StoppedSimulation);
    if (std::getenv("PICTURES")) game.Picture(std::string(std::getenv("PICTURES")) + "/balloon.png");
    const auto balloon = ui::AreaOf(*ui::FindShown("Prizes/balloon-white"))->center();
    game.Tap(balloon.x, balloon.y);
    game.RunUntil([] { return HasLearned(Lesson::BusRush); });
    EXPECT_FALSE(Trading::Instance->StoppedSimulation);
}

/// Aunt Odette meets the player for the first time at his first try, and wins it.
TEST_F(AtTheMarket, AuntOdetteKnowsWhetherSheHasMetThePlayer) {
    using enum TradingBalanceManager::DramaMode;
    const auto [lesson, lost] = Tutorial::Find(LessonRow::LostAtThePond);
    for (const auto& [row, words, isLearnt, end] :
         {std::tuple(lost - 1, "Watch closely, dear: this is how it's done.", false, FixMission04Loose),
          std::tuple(lost + 7, "You again! And wasn't that one a baby this morning?", true, FixMission04Win)}) {
        const TutorialSave before{
            .isRunning = true, .TutorialIndex = int(lesson), .SequnceIndex = row, .TutorialSaveState = 2};
        TradingBalanceManager balance;
        balance.SetDramaMode(before);
        EXPECT_EQ(balance.CurrentDramaMode, end);
        Open(1, 4, before);
        WaitForTalk(words);
        Listen();
        game.RunUntil([] { return HasEnded(Lesson::DuckPond); });
        EXPECT_EQ(HasLearned(Lesson::DuckPond), isLearnt) << row;
        const auto record = FileBasedPrefs::LoadOrNew<TutorialSave>(TutorialSave::Key);
        EXPECT_EQ(record.SequnceIndex, row) << "the lesson on the farm goes on where it was";
        EXPECT_TRUE(record.isRunning);
    }
}

/// A room that is finished meanwhile, for one, would begin its lesson.
TEST_F(AtTheMarket, NoLessonOfTheFarmInterruptsAMatch) {
    Open(1, 2);
    for (const auto* lesson : Tutorial::All()) {
        if (lesson->lesson >= Lesson::FirstMatch) continue;
        BeginLesson(lesson->lesson);
        EXPECT_FALSE(IsLearning(lesson->lesson)) << lesson->name;
    }
}

TEST_F(AtTheMarket, EachLessonHasItsMarket) {
    Open(1, 1);
    using Manager = TradingTutorialManager;
    const auto choose = [](int land, int market) {
        ProgressManager::Instance->SetLastTriedLevel(land - 1, market - 1);
        return Manager::ChooseFor(TradingType::Mission);
    };
    EXPECT_EQ(choose(1, 1), 0);
    EXPECT_EQ(choose(1, 2), -1);
    EXPECT_EQ(choose(1, 4), 3);
    EXPECT_EQ(choose(2, 2), -1);
    EXPECT_EQ(choose(2, 3), 1);
    EXPECT_EQ(choose(5, 1), 1) << "whoever missed it there";
    EXPECT_EQ(Manager::ChooseFor(TradingType::Replay), -1);
    EXPECT_EQ(Manager::ChooseFor(TradingType::Endless), 2);
    TutorialManager::Instance->tutorialSave.completedTutorials = {200, 201, 202, 204};
    EXPECT_EQ(choose(1, 1), -1);
    EXPECT_EQ(choose(2, 3), -1);
    EXPECT_EQ(Manager::ChooseFor(TradingType::Endless), -1);
}

}  // namespace tundrel
