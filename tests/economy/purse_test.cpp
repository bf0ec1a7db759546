#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "economy/overflow.h"
#include "economy/resources.h"
#include "game.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"

using namespace tundrel;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct PurseTest : testing::Test {
    Game game;
    BaseRessourcesManager& manager = game.purse();
    BaseRessourcesManager::Purse& purse = manager.PlayerPurse();
};

}  // namespace

TEST_F(PurseTest, ANewGameBeginsWithCoinsAndFood) {
    EXPECT_EQ(purse.AlpacaCoins, 6000);
    EXPECT_EQ(purse.Food, 500);
    EXPECT_EQ(purse.PremiumCoins, 100);
    EXPECT_EQ(purse.GetAlpacaCoinLimit(), 6000);
    EXPECT_FALSE(manager.AddWood(1, false, false));  // locked until a storage room holds it
}

TEST_F(PurseTest, NothingIsAddedAboveTheLimit) {
    purse.AlpacaCoins = 5900;
    EXPECT_FALSE(manager.AddAlpacaCoins(200, false, false));
    EXPECT_EQ(purse.AlpacaCoins, 5900);
    EXPECT_TRUE(manager.AddAlpacaCoins(200, true, false));
    EXPECT_EQ(purse.AlpacaCoins, 6000);
    purse.AlpacaCoins = 5900;
    manager.AddResource(ResourceItem(200, "Zadudo Vudar", Me));
    EXPECT_EQ(purse.AlpacaCoins, 6000);
}

/// A panel that pays first and hands out then loses nothing on the way.
TEST_F(PurseTest, WhatIsBoughtComesWithThePaymentOrNothingIsTaken) {
    const auto storage = Building::Create(0, 3, "Storage", true, Me);
    const auto in = [](int coins, int wood) { return CostModul(coins, 0, wood, 0, 0, 0); };
    purse.AlpacaCoins = 700;
    purse.Wood = purse.GetWoodLimit() - 40;
    EXPECT_FALSE(manager.Pay(in(500, 0), in(0, 41))) << "one too many";
    EXPECT_FALSE(manager.Pay(in(701, 0), in(0, 40))) << "too dear";
    EXPECT_FALSE(manager.Purchase_WithPremium(10, in(0, 41)));
    EXPECT_EQ(purse.AlpacaCoins, 700);
    EXPECT_EQ(purse.PremiumCoins, 100);
    EXPECT_TRUE(manager.Pay(in(500, 0), in(0, 40)));
    EXPECT_EQ(purse.AlpacaCoins, 200);
    EXPECT_EQ(purse.Wood, purse.GetWoodLimit());
    EXPECT_TRUE(manager.Purchase_WithPremium(10, in(300, 0)));
    EXPECT_EQ(purse.AlpacaCoins, 500);
}

/// Whoever hands out is told what found no room.
TEST_F(PurseTest, AddingAnswersTheRestOfEachKind) {
    Building::Create(0, 3, "Storage", true, Me);
    for (const auto& kind : Resources) {
        purse.*kind.held = kind.Limit() - 30;
        EXPECT_EQ(manager.Add(kind.type, 100), 70) << kind.item;
        EXPECT_EQ(kind.Held(), kind.Limit()) << kind.item;
        EXPECT_EQ(manager.Add(kind.type, -5), 0) << "adding never takes";
        EXPECT_EQ(kind.Held(), kind.Limit()) << kind.item;
    }
    EXPECT_EQ(manager.Add(ResourceType::Wool, 3), 3) << "wool lies in the bag";
}

/// Somebody who is promised 300 coins and gets 86 wants to know why.
TEST_F(PurseTest, WhatFindsNoRoomIsToldOnce) {
    struct Ear : engine::Component {
        std::vector<std::string> heard;
        void Created() override { Bus::StartListeningGeneric(EventName::SpawnFloatingText, this, &Ear::Hear); }
        void Hear(const EventArgs& args) { heard.push_back(args[0].valueString); }
    };
    const auto& ear = engine::Object::Make("Ear").Add<Ear>();
    purse.AlpacaCoins = 5914;
    EXPECT_EQ(Overflow::WouldLose("Zadudo Vudar", 300), 214);
    EXPECT_EQ(Overflow::WouldLose("Wood", 120), 120) << "there is no shelf for it yet";
    EXPECT_EQ(Overflow::WouldLose("PremiumCoin", 300), 0);
    manager.AddResource(ResourceItem(200, "Zadudo Vudar", Me));
    manager.AddResource(ResourceItem(100, "Zadudo Vudar", Me));
    manager.AddResource(ResourceItem(1, "PremiumCoin", Me));
    PlayFrames(120);
    ASSERT_EQ(ear.heard.size(), 1u);
    EXPECT_NE(ear.heard[0].find(LocaHelper::GetItemName("Zadudo Vudar") + " 214"), std::string::npos) << ear.heard[0];
}

TEST_F(PurseTest, APurseAboveItsLimitKeepsWhatItHasAndPays) {
    purse.AlpacaCoins = 7000;
    EXPECT_TRUE(manager.AddAlpacaCoins(100, true, false));
    manager.AddResource(ResourceItem(100, "Zadudo Vudar", Me));
    EXPECT_EQ(purse.AlpacaCoins, 7000);
    EXPECT_TRUE(manager.AddAlpacaCoins(-500, false, false));
    EXPECT_EQ(purse.AlpacaCoins, 6500);
}

TEST_F(PurseTest, NobodySpendsWhatIsNotThere) {
    purse.AlpacaCoins = 50;
    EXPECT_TRUE(manager.AddAlpacaCoins(-80, false, false));
    EXPECT_EQ(purse.AlpacaCoins, 50);
    manager.RemoveResource(ResourceItem(80, "Zadudo Vudar", Me));
    EXPECT_EQ(purse.AlpacaCoins, 0);
    EXPECT_FALSE(manager.AddPremiumCoins(-101, false));
    EXPECT_EQ(purse.PremiumCoins, 100);
}

TEST_F(PurseTest, TheStorageRoomSetsTheLimits) {
    const auto storage = Building::Create(0, 1, "Storage", true, Me);
    const int first = purse.GetAlpacaCoinLimit();
    storage->ChangeLevel(2);
    EXPECT_GT(purse.GetAlpacaCoinLimit(), first);
}

TEST_F(PurseTest, AnImprovedSlotNeverLowersTheLimits) {
    const auto storage = Building::Create(0, 2, "Storage", true, Me);
    const int limit = purse.GetAlpacaCoinLimit();
    storage->roomInformation->SubUpgrades = {2, 1, 1, 1, 1, 1, 1, 1};
    purse.ForceUpdate();
    EXPECT_EQ(purse.GetAlpacaCoinLimit(), limit);
}

TEST_F(PurseTest, DiamondsStopAtTheLargestNumber) {
    purse.PremiumCoins = 2147483000;
    manager.AddResource(ResourceItem(1000, "PremiumCoin", Me));
    EXPECT_EQ(purse.PremiumCoins, 2147483647);
}

TEST_F(PurseTest, ComesBackFromTheSaveWithoutDebts) {
    purse.Food = -5;
    purse.AlpacaCoins = 1234;
    manager.AddPremiumCoins(1, false);
    game.Restart();
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, 1234);
    EXPECT_EQ(game.purse().PlayerPurse().Food, 0);
    EXPECT_EQ(game.purse().PlayerPurse().PremiumCoins, 101);
}

TEST(Amounts, AreReadInGroupsOfThree) {
    EXPECT_EQ(BaseRessourcesManager::RessourceFormating(999), "999");
    EXPECT_EQ(BaseRessourcesManager::RessourceFormating(1234567), "1 234 567");
    EXPECT_EQ(BaseRessourcesManager::RessourceFormating(-1234), "-1 234");
}

TEST(Progress, KnowsWhichMissionComesNext) {
    Game game;
    auto& progress = game.progress();
    EXPECT_FALSE(progress.AllreadyCompleted(0, 0));
    EXPECT_EQ(progress.GetNextLevel(), std::pair(0, 0));

    progress.SetLastTriedLevel(0, 13);  // the boss of the first biome
    progress.CompleteLevel();
    EXPECT_TRUE(progress.AllreadyCompleted(0, 5));
    EXPECT_FALSE(progress.AllreadyCompleted(1, 0));
    EXPECT_EQ(progress.GetNextLevel(), std::pair(1, 0));
    EXPECT_EQ(progress.GetCurrentBiom(), 1);
    game.Restart();
    EXPECT_EQ(game.progress().GetHighestCompletedLevel(false), std::pair(0, 13));
}

TEST(Progress, CountsWhatComesAndGoes) {
    Game game;
    for (const int change : {5, -8, 2}) game.progress().ChangeValue(FilterCategory::Amount, "Socks", change);
    game.Restart();
    EXPECT_EQ(game.progress().GetRawValue("Socks").v, (std::array{-1, 5, -3, 7, 8}));
    game.progress().ResetLockValue("Socks", ValueToReset::ForAdd);
    EXPECT_EQ(game.progress().GetRawValue("Socks").v, (std::array{-1, 5, -3, 0, 8}));
}

TEST(TimedJobs, BuildersShortenOnlyWhatRemains) {
    Game game;
    auto& jobs = game.jobs();
    const IDRef room{0, 5, 1, 0};
    const auto now = Now();
    jobs.timeCallProcess.timeCallProcess.Add(room,
                                             {{.ST = now, .MS = 100, .ET = int(ProcessManager::RoomProcess::Upgrade)}});
    EXPECT_EQ(jobs.CompleteQueueTime(room), 100);
    jobs.ReduceRelativPercentage(room, 50);
    EXPECT_EQ(jobs.CompleteQueueTime(room), 50);
    EXPECT_EQ(jobs.CompleteQueueTime({0, 6, 1, 0}), 0);
}
