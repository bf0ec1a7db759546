#include <gmock/gmock.h>

#include "core/lessons.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "flow/new_game.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/worker.h"
#include "online/farm_name.h"
#include "quests/quest_claims.h"
#include "quests/quest_manager.h"

using namespace tundrel;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct Quests : testing::Test {
    Game game;

    QuestManager& manager() { return *engine::world::Find<QuestManager>(); }
    QuestProgress& record() { return manager().GetQuestProgress(); }
    static void Count(const char* counter, int change) {
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, counter, change);
    }
    static engine::Shared<Building> Build(const std::string& type, uint level) {
        const auto room = Building::Create(0, level, type, true, Me);
        room->IsBuilded = true;
        return room;
    }
    void Learn(Lesson lesson) { game.tutorials().tutorialSave.completedTutorials.push_back(int(lesson)); }

    std::string How(const std::string& task, int id = 99) {
        const auto [target, value] = manager().GetQuestProgressElement(
            StoryQuest{.QuestType = QuestType::Extra, .ProgressionCheck = task, .OverallProgressionId = id});
        return std::to_string(value) + "/" + std::to_string(target);
    }
    static const std::vector<StoryQuest>& FirstChapter() { return GamedataHandler::GetStoryQuests(1); }
    static QuestContainer Story(const std::string& task) {
        return {.StoryQuest = *std::ranges::find(FirstChapter(), task, &StoryQuest::ProgressionCheck)};
    }
    static QuestContainer Daily(const std::string& task) {
        for (const auto& quest : GamedataHandler::GetDailyQuests())
            if (quest.QuestProgression == task) return {.DailyQuest = quest};
        throw std::out_of_range(task);
    }
    int Coins() { return game.purse().PlayerPurse().AlpacaCoins; }
    void KeepOpen(std::vector<int> ids) {
        record().QUID = std::move(ids);
        record().QUV.assign(record().QUID.size(), -1);
    }
};

}  // namespace

TEST_F(Quests, AreMeasuredOnTheFarmAsItIs) {
    Build("Kitchen", 3);
    Build("Kitchen", 1)->IsBuilded = false;
    Building::CreateEditCopy(*Build("Office", 2), InventoryOwner::Editor);
    for (int i = 0; i < 3; ++i) Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, Me);
    FarmProduct::Create(0, 1, "Socks", true, std::nullopt, Me);
    FarmProduct::Create(0, 4, "Gloves", true, std::nullopt, InventoryOwner::AuctionHouse);
    Count("FHK", 2);
    Count("BKAC", 1);

    const std::pair<const char*, const char*> cases[] = {
        {"BUILD-Kitchen-2", "1/2"},           {"BUILD-Office-2", "1/2"},      {"UPGRADEBUILDING-Kitchen-2", "2/2"},
        {"UPGRADEBUILDING-Storage-2", "0/2"}, {"OWN-Alpaca-6", "3/6"},        {"OWN-Alpaca-2", "2/2"},
        {"RECYCLE-Socks-1", "0/1"},           {"RECYCLE-Gloves-4", "1/1"},    {"FINISH-Hike-5", "2/5"},
        {"COMPLETE-Tutorial-4", "1/1"},       {"COMPLETE-Tutorial-1", "0/1"}, {"COMPLETE-Tutorial-9", "0/1"},
        {"COMPLETE-Market-1", "0/1"},         {"UNLOCK-Coat", "0/1"},         {"SING-Alpaca-1", "0/0"}};
    for (const auto& [task, how] : cases) EXPECT_EQ(How(task), how) << task;

    GetFarmName();  // the name that every farm begins with
    EXPECT_EQ(How("COMPLETE-Tutorial-1"), "0/1");
    SetFarmName("Red Barn");
    EXPECT_EQ(How("COMPLETE-Tutorial-1"), "1/1");
}

/// Not only once a lesson has watched it.
TEST(Quest, ForACookIsDoneWhenSomebodyCooks) {
    FarmWithRooms farm;
    const auto task = [] {
        return engine::world::Find<QuestManager>()
            ->GetQuestProgressElement(
                StoryQuest{.QuestType = QuestType::Build, .ProgressionCheck = "COMPLETE-Tutorial-4"})
            .currentValue;
    };
    const auto kitchen = farm.Build("Kitchen", {0, 0});
    const auto mary = Worker::Create(0, 1, "Worker", true, {}, InventoryOwner::Me, true);
    EXPECT_EQ(task(), 0) << "an empty kitchen";
    mary->GridID = kitchen->GridID;
    mary->GridCellIndex = kitchen->GetRoomID();
    EXPECT_EQ(task(), 1);
}

TEST_F(Quests, CountFromWhenTheyWereFirstAskedFor) {
    Count("Wool", 120);
    KeepOpen({17});
    EXPECT_EQ(How("COLLECT-Wool-60", 17), "0/60");
    Count("Wool", 3);
    EXPECT_EQ(How("COLLECT-Wool-60", 17), "3/60");
    manager().SaveQuestState();
    game.Restart();
    Count("Wool", 1);
    EXPECT_EQ(How("COLLECT-Wool-60", 17), "4/60");
    EXPECT_EQ(How("COLLECT-Wool-60", 18), "0/60") << "it isn't open";
}

TEST_F(Quests, OfANewFarmAreThoseThatItHasNotDone) {
    EXPECT_THAT(record().QUID, SizeIs(FirstChapter().size()));
    EXPECT_EQ(record().TutorialSaveState, 1);
    EXPECT_EQ(manager().GetCompletedChapterQuestCount(), 0);
    EXPECT_THAT(record().DAYQUID, IsEmpty()) << "the day's tasks come with their lesson";

    // An older record knows nothing of what was done: the last five still bring something.
    for (int market = 0; market < 14; ++market) {
        game.progress().SetLastTriedLevel(0, market);
        game.progress().CompleteLevel();
    }
    Build("Office", 2);
    Build("OnlineShop", 1);
    FileBasedPrefs::Store("QPSK", QuestProgress{}, false);
    manager().ResetValues(false);
    std::vector<int> open, done;
    for (const auto& quest : FirstChapter())
        (manager().GetQuestProgressElement(quest).IsCompleted() ? done : open).push_back(quest.OverallProgressionId);
    ASSERT_GE(done.size(), 9u) << "six markets, an online shop, the office and the chest";
    EXPECT_EQ(manager().GetCompletedChapterQuestCount(), int(done.size()) - 5);
    open.insert(open.end(), done.end() - 5, done.end());
    EXPECT_EQ(record().QUID, open);
}

TEST_F(Quests, OfTheDayComeAtThreeAndWhenTheClockWentWrong) {
    Learn(Lesson::ReplayMission);
    const auto dealt = record().DAYQUID;
    ASSERT_THAT(dealt, SizeIs(GamedataHandler::GetDailyQuests().size() - 1)) << "all but the chest";
    const auto isDealtAnew = [&](double seconds) {
        record().DAYQUID.clear();
        record().DailyTimeStamp = UnbiasedTime::GetNetworkTime().AddSeconds(seconds).Ticks;
        return record().DAYQUID == dealt;
    };
    EXPECT_FALSE(isDealtAnew(0));
    EXPECT_FALSE(isDealtAnew(-0.9));
    EXPECT_TRUE(isDealtAnew(-1));
    EXPECT_FALSE(isDealtAnew(36 * 3600 + 0.9));
    EXPECT_TRUE(isDealtAnew(36 * 3600 + 1));
    EXPECT_TRUE(isDealtAnew(365 * 24 * 3600));
}

TEST_F(Quests, OfTheDayAreOfferedAsFarAsThePlayerHasCome) {
    Learn(Lesson::ReplayMission);
    const auto offers = [&](const char* task) {
        return std::ranges::count(manager().GetRelevantDailyQuest(), task, &DailyQuest::QuestProgression) > 0;
    };
    EXPECT_TRUE(offers("COLLECT-Wool-5"));
    for (const char* later : {"FINISH-Hike-1", "FINISH-BusRush-1", "FINISH-TalentShow-1", "RECYLE-Stuff-X", ""})
        EXPECT_FALSE(offers(later)) << later;
    Learn(Lesson::EndlessModeUI);
    EXPECT_TRUE(offers("FINISH-BusRush-1"));
    Count("RecycleProduct", 1);
    EXPECT_TRUE(offers("RECYLE-Stuff-X"));

    Count("CollectWool", 7);
    EXPECT_TRUE(manager().GetQuestProgressElement(Daily("COLLECT-Wool-5")).IsCompleted());
    EXPECT_EQ(manager().GetCompletedDailyCount(), 1);
    record().RemoveDailyQuest(Daily("COLLECT-Wool-5").DailyQuest->OverallId);
    EXPECT_FALSE(manager().GetQuestProgressElement(Daily("COLLECT-Wool-5")).IsCompleted());
}

TEST_F(Quests, OfTheStoryShowOneOfAKind) {
    const auto shown = [&] {
        std::vector<std::string> tasks;
        for (const auto& quest : manager().GetShownStoryQuests()) tasks.push_back(quest.ProgressionCheck);
        return tasks;
    };
    std::vector<std::string> first{"COLLECT-Wool",        "UPGRADEITEM-Socks-1", "1-1",
                                   "COMPLETE-Tutorial-4", "BUY-Alpaca-1",        "COMPLETE-Tutorial-2"};
    EXPECT_EQ(shown(), first) << "the first office waits for its lesson";
    Learn(Lesson::UpgradeRoom);
    first.push_back("UPGRADEBUILDING-Office-2");
    EXPECT_EQ(shown(), first);

    record().SelectedQuest = 70;
    EXPECT_EQ(manager().GetCurrentQuestContainer().Key(), "UPGRADEBUILDING-Office-2");
    EXPECT_EQ(record().SelectedQuest, 6);
    record().HQTier = 11;
    EXPECT_FALSE(manager().GetCurrentQuestContainer());
    EXPECT_EQ(manager().GetCompletedStoryCount(), 0);
}

TEST_F(Quests, ArePaidOnce) {
    Build("Storage", 1);
    const auto socks = Story("BUILD-OnlineShop-1");  // pays coins and a box
    const int paid = Coins() + socks.StoryQuest->Gold;
    EXPECT_FALSE(quest_claims::Claim(manager(), socks)) << "not done";
    Build("OnlineShop", 1);
    ASSERT_THAT(*quest_claims::Claim(manager(), socks), SizeIs(2));
    EXPECT_FALSE(quest_claims::Claim(manager(), socks)) << "a second tap";
    EXPECT_EQ(Coins(), paid);
    EXPECT_EQ(game.inventory().GetLootboxesCount(Me, "Mystery Box"), 1);
    EXPECT_EQ(manager().GetCompletedChapterQuestCount(), 1);
    game.Restart();
    EXPECT_FALSE(quest_claims::Claim(manager(), socks)) << "the game was killed";
    EXPECT_EQ(Coins(), paid);

    Learn(Lesson::ReplayMission);
    const auto baskets = Daily("COLLECT-Wool-5");
    manager().GetQuestProgressElement(baskets);
    Count("CollectWool", 5);
    EXPECT_TRUE(quest_claims::Claim(manager(), baskets));
    EXPECT_FALSE(quest_claims::Claim(manager(), baskets));
    EXPECT_EQ(game.inventory().GetFirstItem("Auction Tickets")->Level(), 1u);
    EXPECT_EQ(quest_claims::GetScrollChest().scrolls, 5u);
    EXPECT_EQ(game.progress().GetRawValue("DQUI").currentValue(), 1);
    EXPECT_EQ(game.progress().GetRawValue("COLEFM").currentValue(), 5);
}

TEST_F(Quests, LeadThroughTenChapters) {
    KeepOpen({19, 20});
    EXPECT_FALSE(quest_claims::OpenChapterChest(manager()));
    for (int chapter = 1; chapter <= 10; ++chapter) {
        KeepOpen({int(GamedataHandler::GetStoryQuests(uint(chapter)).size())});
        EXPECT_EQ(manager().GetCompletedStoryCount(), 1) << "the chest";
        EXPECT_EQ(manager().GetCurrentQuestContainer().StoryQuest->QuestType, QuestType::ChapterEnd);
        ASSERT_TRUE(quest_claims::OpenChapterChest(manager())) << chapter;
        EXPECT_FALSE(quest_claims::OpenChapterChest(manager())) << "a second tap";
        EXPECT_THAT(record().QUID, SizeIs(GamedataHandler::GetStoryQuests(uint(chapter + 1)).size()));
    }
    EXPECT_EQ(game.progress().GetRawValue("OPCH").currentValue(), 10);
    EXPECT_EQ(game.inventory().GetLootboxesCount(Me, ""), 0);
}

TEST_F(Quests, ScrollsBuyAChest) {
    const auto scrolls = ResourceItem::Create(0, 0xFFFFFFF0, "Quest Scrolls", true, Me);
    EXPECT_EQ(quest_claims::GetScrollChest().scrolls, 0u) << "went below zero";
    const uint price = quest_claims::GetScrollChest().price;
    scrolls->ChangeLevel(price - 1);
    EXPECT_FALSE(quest_claims::OpenScrollChest());
    scrolls->ChangeLevel(price + 2);
    EXPECT_TRUE(quest_claims::OpenScrollChest());
    EXPECT_EQ(scrolls->Level(), 2u);
}

TEST_F(Quests, OutliveADamagedRecord) {
    FileBasedPrefs::SetString("QPSK", "{\"QUID\":[1,", false);
    manager().ResetValues(false);
    const int chest = int(FirstChapter().size());
    EXPECT_THAT(record().QUID, SizeIs(chest));
    EXPECT_EQ(FileBasedPrefs::GetString("QPSK.damaged"), "{\"QUID\":[1,");

    FileBasedPrefs::SetString(
        "QPSK", R"({"QUID":[3,77,)" + std::to_string(chest) + R"(],"QUV":[5],"TutorialSaveState":1})", false);
    manager().ResetValues(false);
    EXPECT_THAT(manager().GetActiveStoryQuests(), SizeIs(1));
    EXPECT_EQ(manager().GetCompletedChapterQuestCount(), chest - 2);

    FileBasedPrefs::SetString("QPSK", R"({"HQTier":3,"QUID":[2],"QUV":[5],"TutorialSaveState":1})", false);
    manager().ResetValues(false);
    manager().GetQuestProgress().RemoveQuest(2);
    const auto left = manager().GetActiveStoryQuests(-1, true);
    ASSERT_THAT(left, SizeIs(1)) << "a chapter that has grown since still ends";
    EXPECT_EQ(left.front().QuestType, QuestType::ChapterEnd);
}
