#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/scene/world.h"
#include "engine/ui/controls.h"
#include "farm/scene/farm_scene.h"
#include "framework/owned_amount.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "quests/example_quests.h"
#include "quests/hints/fallback_state_manager.h"
#include "quests/quest_view.h"
#include "quests/ui_quest_log.h"
#include "support/shorthands.h"
#include "trading/outcome/match_outcome.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

using namespace engine;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct Steps : Component {
    std::vector<Trigger> told;
    void Created() override { Bus::StartListeningGeneric(EventName::NextTutorialStep, this, &Steps::Note); }
    void Note(const EventArgs& args) { told.push_back(Trigger(args[0].ID)); }
};

struct QuestLog : testing::Test {
    Headless game;
    Ref<Steps> steps;

    void SetUp() override {
        game.Open("scenes/MainMenu");
        game.RunUntil([] { return FarmScene::Instance && FarmScene::Instance->IsOpen(); });
        game.Run(0.5);
        steps = &Object::Make("Steps").Add<Steps>();
    }
    static QuestManager& Manager() { return *world::Find<QuestManager>(); }
    static QuestProgress& Record() { return Manager().GetQuestProgress(); }
    static int Counted(const char* counter) {
        return ProgressManager::Instance->GetRawValue(counter).AllTimeCollectedAmount();
    }
    static TutorialSave& Lessons() { return TutorialManager::Instance->tutorialSave; }
    void Open(int wanted = 1) {
        Bus::TriggerEventWithID(EventName::OpenQuestLogUI, wanted);
        game.Run(0.5);
    }
    void Close() {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.2);
    }
};

}  // namespace

TEST_F(QuestLog, LeadsFromTaskToTaskToTheChest) {
    FillExampleQuests();
    Open();
    game.Expect("Sheet/Title", "Build the barbershop");
    const int before = Counted("TasksCompleted");
    const auto claim = game.Find("Sheet").Find("ClaimRewardButton")->Get<Button>();
    game.Press("ClaimRewardButton");
    claim->Click();
    EXPECT_EQ(Counted("TasksCompleted"), before + 1) << "however fast one taps";
    game.Run(1);
    EXPECT_THAT(steps->told, Contains(Trigger::TRIGGERCLAIMREWARDBUTTON).Times(1));
    game.Expect("Sheet/Title", "Upgrade the stable to level 2");
    EXPECT_TRUE(game.Find("GoToButton").IsActive());

    game.Press("GoToButton");
    game.Run(0.3);
    EXPECT_TRUE(Ui().CheckBaseState());
    EXPECT_TRUE(FallbackStateManager::Instance->IsHintRunning());
    FallbackStateManager::Instance->runningSequences->FinishSequence();

    while (Record().QUID.size() > 1) Record().RemoveQuest(Record().QUID.front());
    Open();
    game.Press("ClaimRewardButton");
    EXPECT_EQ(Record().HQTier, 4u);
    game.Run(0.5);
    Close();
}

TEST_F(QuestLog, SaysWhatMustBeWonBeforeARecipe) {
    const auto tasks = GamedataHandler::GetStoryQuests(1);
    const auto gloves = std::ranges::find(tasks, "UNLOCK-Gloves", &StoryQuest::ProgressionCheck);
    ASSERT_NE(gloves, tasks.end());
    const auto words = [&] { return ViewOf(Manager(), {.StoryQuest = *gloves}).words; };
    EXPECT_EQ(words(), "Opens after \"The Great Potato Race\"");
    CompleteMission(0, 8);
    EXPECT_EQ(words(), "The recipe is waiting in the knittery.");
}

TEST_F(QuestLog, OffersWhatElseIsDoneAfterAReward) {
    FillExampleQuests();
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "CollectWool", 5);
    Open();
    for (int done = Manager().GetCompletedStoryCount(); done > 0; --done) {
        EXPECT_TRUE(game.Find("Sheet").Find("ClaimRewardButton")->IsActive()) << done << " left";
        game.Press("Sheet/ClaimRewardButton");
        game.Run(1);
    }
    EXPECT_TRUE(game.Find("GoToButton").IsActive());
}

TEST_F(QuestLog, ThePurseCountsWhatNeverArrives) {
    Open();
    const auto purse = world::Find<UI_QuestLog>()->object().Find("Purse");
    purse->SetActive(true);
    const auto coins = purse->Find("Zadudo Vudar");
    const auto shown = [&] { return coins->GetInChildren<Text>()->GetText(); };
    const std::string all = shown();
    coins->Get<OwnedAmount>()->Expect(100);
    EXPECT_NE(shown(), all);
    game.Run(2);
    EXPECT_EQ(shown(), all);
}

/// The phone's back button is faster than any row.
TEST_F(QuestLog, ForgetsNothingWhenItIsClosedInBetween) {
    FillExampleQuests();
    Open();
    game.Press("ClaimRewardButton");
    Close();
    EXPECT_THAT(steps->told, Contains(Trigger::TRIGGERCLAIMREWARDBUTTON).Times(1));

    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "CollectWool", 5);
    Open();
    game.Expect("Sheet/Title", "Fetch baskets of wool: 5");  // nothing else is done
    game.Press("ClaimRewardButton");
    Close();
    EXPECT_EQ(Counted("DQUI"), 1);
    Open();
    EXPECT_TRUE(Ui().IsOnTop(Ui().QuestLogUIPanel));
    game.Press("Chapter");
    game.Run(0.3);
    game.Expect("Sheet/Title", "Win \"Snowball Truce\"");
}

TEST_F(QuestLog, TasksOfTheDayWaitForTheirLesson) {
    Lessons().completedTutorials = {0, 1, 2, 3, 4, 5, 6, 7};
    Open();
    game.Press("Today");
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsOnTop(Ui().MessageUIPanel));
    Close();
    EXPECT_EQ(Record().SelectedQuestCategory, 0);

    Lessons().completedTutorials.push_back(int(Lesson::ReplayMission));
    Open();
    game.Press("Today");
    game.Run(0.5);
    EXPECT_EQ(Record().SelectedQuestCategory, 1);
    EXPECT_TRUE(HasLearned(Lesson::DailyQuest)) << "who finds them himself needs no lesson";
}

/// Morning comes while the list is open, or while the app is away.
TEST_F(QuestLog, WhatIsDoneOfYesterdayIsPaidWhileOneSeesIt) {
    FillExampleQuests();
    const auto open = [&](int tab) {
        for (auto& value : Record().DAYQUV) value -= 100;  // all are done
        Record().SelectedQuestCategory = tab;
        Record().DailyTimeStamp = UnbiasedTime::GetNetworkTime().AddSeconds(1).Ticks;
        Open(0);
    };
    open(UI_QuestLog::Daily);
    const auto dealt = Record().DAYQUID;
    game.Run(3);
    const int paid = Counted("DQUI");
    game.Press("ClaimRewardButton");
    EXPECT_EQ(Counted("DQUI"), paid + 1);
    EXPECT_EQ(Record().DAYQUID.size(), dealt.size() - 1);
    Close();
    EXPECT_GE(Record().DAYQUID.size(), dealt.size()) << "today's";
    EXPECT_EQ(Manager().GetCompletedDailyCount(), 0);

    for (const int tab : {int(UI_QuestLog::Daily), int(UI_QuestLog::Story)}) {
        open(tab);
        EXPECT_GT(Manager().GetCompletedDailyCount(), 0);
        game.Pause();
        game.Resume(8 * 3600);
        game.Run(0.5);
        EXPECT_TRUE(Ui().IsOnTop(Ui().QuestLogUIPanel));
        EXPECT_EQ(Manager().GetCompletedDailyCount(), 0);
        EXPECT_FALSE(world::FindByName("TodayBadge")->IsActive()) << "nothing of today is done";
        Close();
    }
}

TEST_F(QuestLog, InALessonTheFirstTaskIsTheChosenOne) {
    Record().SelectedQuest = 3;
    Lessons() = {.isRunning = true, .TutorialIndex = int(Lesson::Crafting), .completedTutorials = {0}};
    Open();
    game.Expect("Sheet/Title", "Collect your first wool");
    EXPECT_THAT(steps->told, Contains(Trigger::TRIGGERCOMPLETEWOOLQUESTTUTORIALBUTTON));
    steps->told.clear();
    game.Press("GoToButton");
    EXPECT_THAT(steps->told,
                ElementsAre(Trigger::ClOSEQUESTUI, Trigger::TRIGGERGOTOQUESTBUTTON, Trigger::TRIGGERSHOWQUESTBUTTON));
}

TEST_F(QuestLog, TheFarmShowsTheTaskThatOneWorksOn) {
    FillExampleQuests();
    Record().SelectedQuest = 3;
    Open(0);
    const auto name = Manager().GetCurrentQuestContainer().Key();
    ASSERT_EQ(name, "COLLECT-Wool-800");
    Close();
    game.Run(2);
    game.Expect("NameText", "Shear wool: 380/800");
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Wool", 420);
    game.Run(1.5);
    game.Expect("NameText", "Sam thanks you");
    EXPECT_TRUE(game.Find("Tracked/Gift").IsActive()) << "and shows what he gives";
    game.Press("Tracked");
    game.Run(0.5);
    EXPECT_TRUE(Ui().IsOnTop(Ui().QuestLogUIPanel));
    EXPECT_THAT(steps->told, Contains(Trigger::TRIGGERTRACKINGQUESTBUTTON));
}

TEST_F(QuestLog, ALevelIsNoCount) {
    FillExampleQuests();
    for (const auto& task : GamedataHandler::GetStoryQuests(uint(Record().HQTier))) {
        const auto view = ViewOf(Manager(), {.StoryQuest = task});
        const bool isCount = task.ProgressionCheck.starts_with("COLLECT-");
        if (isCount || task.ProgressionCheck.starts_with("UPGRADE")) EXPECT_EQ(view.hasSteps, isCount) << view.name;
    }
    for (int i = 0; i < 10 && Manager().GetCurrentQuestContainer().Key() != "UPGRADEBUILDING-Stable-2"; ++i)
        Record().SelectedQuest = i;
    game.Run(2);
    game.Expect("NameText", "Upgrade the stable to level 2");
}

}  // namespace tundrel
