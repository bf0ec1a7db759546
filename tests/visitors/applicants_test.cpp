#include <gmock/gmock.h>

#include <map>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "engine/base/random.h"
#include "farm/dynamic_manager.h"
#include "game.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "trading/outcome/special_event_save.h"
#include "visitors/human_hire_special_event.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

using engine::Cast;
using testing::ElementsAre;
using enum InventoryOwner;

constexpr auto Hour = 3600 * DateTime::PerSecond;

TEST(Applicants, AreTheSameAfterASave) {
    Applicant maya{{.Gender = 1, .ShirtIndex = 3, .HairIndex = 2}, "Maya", 7, {4, -1, 2, -1}, 4};
    EXPECT_EQ(Applicant::FromText(maya.ToText()), maya);
    maya.name = "";
    EXPECT_EQ(Applicant::FromText(maya.ToText()), maya) << "an empty name moves nothing";
    const auto old = Applicant::FromText("|Raviz|12||1|-1|-1");
    EXPECT_EQ(old.tradeLevel, 12);
    EXPECT_THAT(old.production, ElementsAre(1, 1, -1, -1));
    EXPECT_EQ(old.profession, 0);
}

TEST(Applicants, ComeWhenTheClockHasRunOutOrMuchWasRepeated) {
    struct Case {
        std::int64_t hoursLeft;
        int replays;
        bool isDue;
    };
    for (const auto& [hoursLeft, replays, isDue] :
         {Case{3, 5, false}, Case{4, 0, false}, Case{-1, 0, true}, Case{3, 6, true}, Case{365 * 24, 0, true}}) {
        const SpecialEventSaveGame record{.HirehumanFallbackTimer = 1000 * Hour + hoursLeft * Hour, .DPM = replays};
        EXPECT_EQ(hiring::IsDue(record, 1000 * Hour, 5), isDue) << hoursLeft << " hours, " << replays << " replays";
    }
}

TEST(Applicants, KnowATradeTheSoonerTheLongerNobodyDid) {
    SpecialEventSaveGame record;
    std::vector<float> chances;
    for (int i = 0; i < 4; ++i) {
        engine::random::Script({i < 3 ? 0.99 : 0.5});
        EXPECT_EQ(hiring::RollProfession(record, 0, true, true) != 0, i == 3);
        chances.push_back(record.PC);
    }
    EXPECT_THAT(chances, ElementsAre(30, 60, 100, 0));

    EXPECT_THAT(hiring::Candidates(1, 0, false, false), ElementsAre(2, 3, 3));
    EXPECT_THAT(hiring::Candidates(3, 1, true, true), ElementsAre(1, 1, 2, 4, 5)) << "the kitchen is empty";
    std::map<int, int> rolls;
    for (int i = 0, last = 0; i < 1000; ++i) {
        record.PC = 100;
        const int next = hiring::RollProfession(record, 1, true, true);
        EXPECT_NE(next, last);
        ++rolls[last = next];
    }
    for (int profession = 1; profession <= 5; ++profession) {
        std::printf("profession %d comes %d times in 1000\n", profession, rolls[profession]);
        EXPECT_GT(rolls[profession], 100);
    }
}

TEST(Applicants, AreMissedMostWhereNobodyWorks) {
    EXPECT_EQ(hiring::GetWorstProfession({}), 0);
    EXPECT_EQ(hiring::GetWorstProfession({{1, {4, 3}}, {2, {3}}, {4, {2}}}), 4);
    EXPECT_EQ(hiring::GetWorstProfession({{1, {4, 0}}, {2, {-1}}}), 1) << "an empty place comes first";
}

TEST(Applicants, AreAsTheStoryNeedsThem) {
    struct Case {
        hiring::Story story;
        bool isNew;
        int tradeLevel;
        std::array<int, 4> production;
    };
    const std::array Own{6, 5, 4, 3};
    Game game;
    for (const auto& [story, isNew, tradeLevel, production] : {
             Case{{.everHired = 1}, true, 1, {1, 5, -1, -1}},
             Case{{.everHired = 1}, false, 7, Own},
             Case{{.everHired = 2, .officeLevel = 1}, true, 5, {2, 1, -1, -1}},
             Case{{.everHired = 4, .bestTrader = 9, .isInSecondArea = true}, false, 12, {1, 1, -1, -1}},
             Case{{.everHired = 4, .bestTrader = 10, .isInSecondArea = true}, false, 7, Own},
             Case{{.everHired = 4, .bestTrader = 9, .isInSecondArea = true, .isInThirdArea = true},
                  true,
                  21,
                  {1, 1, -1, -1}},
         }) {
        Applicant applicant{{}, "Maya", 7, Own, 4};
        hiring::FitIntoStory(applicant, story, isNew);
        EXPECT_EQ(applicant.tradeLevel, tradeLevel) << story.everHired << " " << story.bestTrader;
        EXPECT_EQ(applicant.production, production);
        EXPECT_EQ(applicant.name, story.everHired == 1 ? "Raviz" : "Maya");
    }
}

namespace {

/// The gate of a farm.
struct Visitors : testing::Test {
    Game game;

    static SpecialEventManager& manager() { return *SpecialEventManager::Instance; }
    static SpecialEventSaveGame Record() {
        return SpecialEventSaveGame::Change([](auto&) {});
    }
    void OpenFarm() {
        BaseGridSystem::Instance->ReadyWithLoading();
        DynamicManager::Instance->ReadyWithLoading();
        for (int i = 0; i < 600 && !DynamicManager::Instance->InitIsReady; ++i) PlayFrame();
        PlayFrames(30);
    }
    void ComeBack(std::int64_t hoursLater) {
        game.inventory().SaveInventory(true);
        engine::clock::MoveWallClock(hoursLater * Hour);
        game.Restart();
        OpenFarm();
    }
    void Improve(const char* room, uint level) {
        Cast<Building>(game.inventory().GetFirstItem(room))->ChangeLevel(level);
    }
    static void Answer(bool yes) {
        Bus::TriggerEventGeneric(EventName::SpecialEntranceEventHumanHire, {EventArg{.valueBool = yes}});
        PlayFrames(2);
    }
};

}  // namespace

TEST_F(Visitors, ComeEveryFourHoursOnceTheOfficeHasGrown) {
    OpenFarm();
    EXPECT_EQ(Record().HirehumanFallbackTimer, 0);
    Improve("Office", 2);
    ComeBack(10);
    EXPECT_EQ(manager().GetHumanHireName(), "") << "the first time only the clock is set";
    ComeBack(5);
    const auto name = manager().GetHumanHireName();
    const auto saved = Record().specialEventDatas;
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_FALSE(name.empty());
    ComeBack(1);
    EXPECT_EQ(Record().specialEventDatas[0].Information, saved[0].Information) << "he waits";
    ComeBack(4);
    EXPECT_EQ(Record().specialEventDatas.size(), 1u);
    EXPECT_NE(Record().specialEventDatas[0].Information, saved[0].Information);
    EXPECT_EQ(Record().HireHumanCounter, 1) << "the first one left without an answer";
}

TEST_F(Visitors, PromisedByAMarketAreNotForgotten) {
    OpenFarm();
    Improve("Office", 2);  // the clock is set at this start, too
    SpecialEventSaveGame::Change([](auto& record) { record.SNHH = true; });
    ComeBack(1);
    EXPECT_NE(manager().GetHumanHireName(), "");
    EXPECT_FALSE(Record().SNHH);
}

TEST_F(Visitors, BecomeWorkersWithAllTheyCanDo) {
    OpenFarm();
    Improve("LivingQuarter", 5);
    manager().AddEvent(SpecialEventManager::HumanHireSpecialEventKey);
    manager().AddEvent(SpecialEventManager::HumanHireSpecialEventKey);
    PlayFrames(30);
    ASSERT_EQ(Record().specialEventDatas.size(), 1u);
    const auto offer = Applicant::FromText(Record().specialEventDatas[0].Information);
    const auto before = game.inventory().GetWorker(Me).size();
    ASSERT_LT(int(before), game.inventory().GetWorkerSize());
    Answer(true);
    Answer(true);  // a second finger
    const auto workers = game.inventory().GetWorker(Me);
    ASSERT_EQ(workers.size(), before + 1);
    EXPECT_EQ(workers.back()->Name, offer.name);
    EXPECT_EQ(workers.back()->GetSkinning(), offer.look);
    EXPECT_EQ(workers.back()->SkillLevel().CombatLevel, offer.tradeLevel);
    EXPECT_THAT(workers.back()->SkillLevel().SubProductionStat->SubStats, testing::ElementsAreArray(offer.production));
    EXPECT_TRUE(Record().specialEventDatas.empty());
    for (int i = 0; i < 600 && !workers.back()->SpawnedMesh; ++i) PlayFrame();
    EXPECT_TRUE(workers.back()->SpawnedMesh);
    ComeBack(0);
    EXPECT_EQ(game.inventory().GetWorker(Me).size(), before + 1);
    EXPECT_EQ(manager().GetHumanHireName(), "");
}

TEST_F(Visitors, WaitWhileThereIsNoBedAndGoWhenDeclined) {
    OpenFarm();
    while (int(game.inventory().GetWorker(Me).size()) < game.inventory().GetWorkerSize())
        game.inventory().GetRandomHuman(1, std::string(Worker::WORKER), true, Me, HumanType::Employee);
    const auto workers = game.inventory().GetWorker(Me).size();
    manager().AddEvent(SpecialEventManager::HumanHireSpecialEventKey);
    Answer(true);
    EXPECT_EQ(game.inventory().GetWorker(Me).size(), workers);
    EXPECT_NE(manager().GetHumanHireName(), "");
    Answer(false);
    EXPECT_EQ(manager().GetHumanHireName(), "");
    EXPECT_TRUE(Record().specialEventDatas.empty());
}

/// Another save has come in: who waits there must not go with those who waited here.
TEST_F(Visitors, OfAnotherSaveStayWithIt) {
    OpenFarm();
    manager().AddEvent(SpecialEventManager::HumanHireSpecialEventKey);
    const Applicant guest{{}, "Oda", 3, {1, 2, 3, 4}, 0};
    SpecialEventSaveGame::Change([&](auto& record) {
        record = {};
        record.specialEventDatas.push_back({SpecialEventManager::HumanHireSpecialEventKey, guest.ToText()});
    });
    manager().ResetSaveGame(false);
    PlayFrames(5);
    EXPECT_EQ(manager().GetHumanHireName(), "Oda");
    manager().ResetSaveGame(true);
    PlayFrames(5);
    EXPECT_EQ(manager().GetHumanHireName(), "");
}

}  // namespace tundrel
