#include <gtest/gtest.h>

#include "data/building_tables.h"
#include "data/costs.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "game.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "tutorials/tutorial.h"

using namespace tundrel;

namespace {

struct Prices : testing::Test {
    Game game;
    BaseRessourcesManager& manager = game.purse();
    BaseRessourcesManager::Purse& purse = manager.PlayerPurse();
};

}  // namespace

TEST_F(Prices, ArePaidInFullOrNotAtAll) {
    CostModul cost(6001, 0, 0, 0, 0, 0);
    EXPECT_FALSE(manager.Pay(cost)) << "6000 coins are not 6001";
    EXPECT_EQ(purse.AlpacaCoins, 6000);
    cost = CostModul(1000, 501, 0, 0, 0, 0);
    EXPECT_FALSE(manager.Pay(cost));
    EXPECT_EQ(purse.AlpacaCoins, 6000) << "no coins went while there was too little food";

    cost.FoodCost = 500;
    cost.GemCost = 1000000;
    EXPECT_TRUE(manager.CanPay(cost)) << "diamonds are the other price";
    EXPECT_TRUE(manager.Pay(cost));
    EXPECT_EQ(purse.AlpacaCoins, 5000);
    EXPECT_EQ(purse.Food, 0);
    EXPECT_EQ(purse.PremiumCoins, 100);
}

TEST_F(Prices, InWoolTakeThePlainestFirst) {
    RawMaterial::Create(0, 5, "Wool", 10, true, std::nullopt, InventoryOwner::Me);
    RawMaterial::Create(0, 1, "Wool", 4, true, std::nullopt, InventoryOwner::Me);
    EXPECT_FALSE(manager.Pay(CostModul(0, 0, 0, 0, 15, 0)));
    EXPECT_TRUE(manager.Pay(CostModul(0, 0, 0, 0, 6, 0)));
    const auto left = game.inventory().GetItemByName("Wool");
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0]->Level(), 5u);
    EXPECT_EQ(game.inventory().GetCountByType("Wool"), 8);
}

TEST_F(Prices, InDiamondsCoverWhatIsMissingAndTheTime) {
    const auto& rates = GamedataHandler::GetPremiumTransferData(false, false);
    const int coinsForNine = engine::ToInt(rates.GoldDiamond * 10) - 1;
    EXPECT_EQ(manager.GetPremiumCost(ResourceType::AlpacaCoin, coinsForNine), 9) << "cut off, not rounded up";
    EXPECT_EQ(manager.GetPremiumCostForFillUpDifference(ResourceType::AlpacaCoin, 6000, false), 0);
    EXPECT_EQ(manager.GetPremiumCostForFillUpDifference(ResourceType::AlpacaCoin, 6000 + coinsForNine, false), 9);
    EXPECT_EQ(manager.GetPremiumCostForFillUpDifference(ResourceType::AlpacaCoin, coinsForNine, true), 9);
    EXPECT_EQ(manager.GetPremiumCostForFillUpDifference(ResourceType::AlpacaCoin, 0, true), 0);

    BuildingInfoData row;
    row.AlpacaCoinCost = 2000;
    row.WoodCost = 10;
    row.BuildingTime = 30;
    const CostModul three = manager.GetCost(row, 3, false, false);
    EXPECT_EQ(three.AlpacaCoinCost, 6000);
    EXPECT_EQ(three.WoodCost, 30);
    EXPECT_EQ(three.BuildingTime, 90);
    EXPECT_EQ(three.GemCost,
              manager.GetPremiumCost(ResourceType::Wood, 30) + manager.PremiumBuildingTimeCost(90 * 60, false));
    EXPECT_EQ(manager.PremiumTimeCost(-5), 0);
    EXPECT_FALSE(manager.Purchase_WithPremium(101));
    EXPECT_TRUE(manager.Purchase_WithPremium(40));
    EXPECT_EQ(purse.PremiumCoins, 60);
}

TEST_F(Prices, LeaveOutTimeWhileTheFirstStepsAreTaught) {
    auto& now = game.tutorials().tutorialSave;
    const auto isFree = [&](int tutorial, int step) {
        now.isRunning = true;
        now.TutorialIndex = tutorial;
        now.SequnceIndex = step;
        return manager.IsTutorialFree();
    };
    EXPECT_FALSE(manager.IsTutorialFree());
    EXPECT_TRUE(isFree(1, 0));
    EXPECT_EQ(manager.PremiumTimeCost(100000), 0);
    EXPECT_FALSE(isFree(7, 0));
    const auto [training, explained] = Tutorial::Find(LessonRow::TimeHasAPrice);
    EXPECT_TRUE(isFree(int(training), explained - 1));
    EXPECT_FALSE(isFree(int(training), explained));
}
