#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "data/goods.h"
#include "economy/progress_manager.h"
#include "engine/ui/on_screen.h"
#include "farm/base_room.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// One helper at the booth, and one who has nothing to do.
struct Stories : NewFarm {
    Shared<Worker> seller, idler;

    void SetUp() override {
        const BiomLevel story{0, 6};
        ProgressManager::Instance->ResetProgress(&story, true);
        for (const auto lesson : {Lesson::Bonbon, Lesson::BiomReveal})  // he needs no help while he waits
            TutorialManager::Instance->tutorialSave.completedTutorials.push_back(int(lesson));
        SendTeamToBooth();
        seller = Booth::GetBoothWorker().at(0);
        idler = Inventory::Instance().GetRandomHuman(3, std::string(Worker::WORKER), true, Me, HumanType::Employee);
        idler->SetName("Nora");
        DynamicManager::Instance->SpawnDynamic(idler, true);
        game.Run(1);
        BaseRoom::Of(Cast<Building>(Inventory::Instance().GetFirstItem("Office")))
            ->SetDynamicToRoom(idler, true, Vec3(0), nullptr);
        seller->SkillLevel().CombatLevel = 2;
        idler->SkillLevel().CombatLevel = 5;
        game.Run(1);
    }
    static bool IsSomebodyWaiting(const char* wish) { return bool(ui::FindShown(std::string(wish) + "/Cloud")); }
    /// He would rather have a word about the weather, now and then.
    void WaitFor(const char* wish) {
        const auto isThere = [&] {
            BaseHappinessManager::Instance->RemoveMoveable(idler);
            return IsSomebodyWaiting(wish);
        };
        game.RunUntil(isThere, EmergingStoryManager::EventCheckupTime + 2);
    }
};

}  // namespace

TEST_F(Stories, WhoWouldSellBetterAsksForTheBoothAndGetsIt) {
    WaitFor("BetterAtTrading");
    Picture("wish");
    EmergingStoryManager::Instance->ActivateStory(idler->UniqueID);
    game.Run(1);
    Picture("wish-told");
    EXPECT_FALSE(IsSomebodyWaiting("BetterAtTrading"));
    game.Press("EmergingStory/GoAhead");
    game.Run(1);
    ASSERT_EQ(Booth::GetBoothWorker().size(), 1);
    EXPECT_EQ(Booth::GetBoothWorker().front(), idler);
    EXPECT_EQ(seller->GetPlacedBuilding()->ItemTypeName(), "Office") << "they have changed places";
}

/// However it ends, there is another one later.
TEST_F(Stories, NoneEndsAllOthers) {
    const std::function<void()> ends[] = {
        [this] { game.Press("EmergingStory/NotNow"); },
        [] { Bus::TriggerEvent(EventName::CloseAllPanels); },
    };
    for (const auto& end : ends) {
        WaitFor("BetterAtTrading");
        EmergingStoryManager::Instance->ActivateStory(idler->UniqueID);
        game.Run(1);
        end();
        game.Run(1);
    }
    WaitFor("BetterAtTrading");
    idler->Delete();
    game.Run(1);
    EXPECT_FALSE(IsSomebodyWaiting("BetterAtTrading")) << "he has taken it along";
}

TEST_F(Stories, WhoHasSomethingElseToDoForgetsHis) {
    const auto office = BaseRoom::Of(idler->GetPlacedBuilding());
    const auto showcase = BaseRoom::Of(seller->GetPlacedBuilding());
    const std::function<void()> distractions[] = {
        [&] { office->ExitRoom(idler); }, [&] { showcase->ExitRoom(seller); },  // his place may be free now
    };
    for (const auto& distract : distractions) {
        WaitFor("BetterAtTrading");
        distract();
        game.Run(0.1);
        EXPECT_FALSE(IsSomebodyWaiting("BetterAtTrading"));
    }
}

TEST_F(Stories, ABerryIsAskedForEveryHalfHour) {
    seller->SkillLevel().CombatLevel = 9;
    PremiumItem::Create(0, 1, goods::Berry, 5, true, Me);
    WaitFor("FeedAlpacaBerry");
    const auto alpaca = Booth::GetBoothAlpaca().at(0);
    EmergingStoryManager::Instance->ActivateStory(alpaca->UniqueID);
    game.Run(1);
    Picture("wish-berry");
    game.Press("EmergingStory/GoAhead");
    EXPECT_EQ(alpaca->PowerInfused, 1);
    EXPECT_EQ(Inventory::Instance().GetCountByType(goods::Berry), 4);
    EXPECT_FALSE(Wish::Of(EmergingStoryType::FeedAlpacaBerry).WhoHasIt());
    game.Pause();
    game.Resume(31 * 60);
    EXPECT_TRUE(Wish::Of(EmergingStoryType::FeedAlpacaBerry).WhoHasIt());
}

TEST_F(Stories, NobodyIsFedWhenAnotherOneHasEatenTheBerries) {
    seller->SkillLevel().CombatLevel = 9;
    const auto berries = PremiumItem::Create(0, 1, goods::Berry, 5, true, Me);
    WaitFor("FeedAlpacaBerry");
    const auto alpaca = Booth::GetBoothAlpaca().at(0);
    EmergingStoryManager::Instance->ActivateStory(alpaca->UniqueID);
    game.Run(1);
    Inventory::Instance().ReduceCount(berries);
    game.Press("EmergingStory/GoAhead");
    EXPECT_EQ(alpaca->PowerInfused, 0);
}

}  // namespace tundrel
