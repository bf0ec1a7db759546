#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>

#include "core/texts.h"
#include "data/game_data.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/scene/values.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/pebble.h"

namespace tundrel {

/// A game on tables of the test's own.
class Lookups : public testing::Test {
protected:
    Game game;
    std::shared_ptr<GameData> data = std::make_shared<GameData>();
    void SetUp() override { GamedataHandler::SetGameData(data); }

    void HQ(uint level) { Pebble::Create("Office", level); }
};

TEST(Kinds, LayoutsWriteThemAsWords) {
    Rarity rarity{};
    EXPECT_TRUE(engine::FromText("rare", rarity) && rarity == Rarity::rare);
    RewardTag reward{};
    EXPECT_TRUE(engine::FromText("EpicDiamonds", reward) && reward == RewardTag::EpicDiamonds);
    EXPECT_FALSE(engine::FromText("EpicSocks", reward));
    ResourceType resource{};
    EXPECT_TRUE(engine::FromText("Wood", resource) && resource == ResourceType::Wood);
}

TEST(ConvertAmount, IsShortAndNeverRoundsUp) {
    const std::pair<int, const char*> cases[] = {
        {-5, "-5"},          {999, "999"},        {1000, "1k"},        {1099, "1k"},    {1100, "1.1k"},
        {99999, "99.9k"},    {100000, "100k"},    {999999, "999k"},    {1000000, "1M"}, {1050000, "1M"},
        {99999999, "99.9M"}, {100000000, "100M"}, {1000000000, "1TR+"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(GamedataHandler::ConvertAmount(amount), text) << amount;
}

TEST_F(Lookups, HeadquartersDecideHowHighAndHowMany) {
    auto& kitchen = data->buildingInfoTable.BuildingInfos;
    kitchen.Add("Kitchen",
                {4, {{1, {0, 0, 0, 0, 1}}, {2, {0, 0, 0, 0, 1}}, {3, {0, 0, 0, 0, 2}}, {4, {0, 0, 0, 0, 4}}}});
    kitchen.Add("Office", {5, {}});
    auto& caps = data->hqInfoTable.BuildingSettingInfoData;
    for (uint hq = 1; hq <= 5; ++hq) caps.Add(hq, {{{"Kitchen", hq < 4 ? 1 : 2}, {"Stable", hq < 5 ? 1 : 2}}});
    HQ(3);
    EXPECT_EQ(GamedataHandler::GetMaxBuildingLevelByHQ("Kitchen"), 3u);
    EXPECT_EQ(GamedataHandler::GetMaxBuildingLevelByHQ("Tower"), 1u);
    EXPECT_EQ(GamedataHandler::GetNextRoomUpgradeHQLVL("Kitchen"), 4u);
    EXPECT_EQ(GamedataHandler::GetNextRoomUpgradeHQLVL("Stable"), 3u) << "the last level opens no room by itself";
    EXPECT_EQ(GamedataHandler::MaxRoomLimit("Stable"), 2);
    EXPECT_EQ(GamedataHandler::CurrentMaxRoomLimit("Tower"), 0);
}

TEST_F(Lookups, PlayerLevelComesFromRoomsOfThisTierAndTheOnesBefore) {
    auto& table = data->playerLevelTable;
    for (uint tier = 1; tier <= 10; ++tier) table.PlayerLevelInfo.Add(tier, {10, 4, 5, 14});
    table.playerLevelInfos = {{1, 0}, {2, 40}, {3, 70}, {4, 1000}};
    data->buildingInfoTable.BuildingInfos.Add("Kitchen",
                                              {3, {{1, {0, 0, 0, 0, 1}}, {2, {0, 0, 0, 0, 2}}, {3, {0, 0, 0, 0, 2}}}});
    data->hqInfoTable.BuildingSettingInfoData = {{1, {{{"Kitchen", 1}}}}, {2, {{{"Kitchen", 2}}}}};
    HQ(2);
    Pebble::Create("Kitchen", 3);  // stood before: earns for the two levels that this tier opened
    Pebble::Create("Kitchen", 1);  // new: earns for each of its levels
    GamedataHandler::UpdatePlayerLevel();
    const auto& level = GamedataHandler::GetPlayerLevel();
    EXPECT_EQ(level.currentXP, 4 * 10 + 2 * 10 + 1 * 10);
    EXPECT_EQ(level.Level, 3) << "just enough is enough";
    EXPECT_EQ(level.NextLVLXP, 1000);
}

TEST_F(Lookups, HeadquartersAskForWhatIsMissing) {
    data->HQUpgradeModulTable.HQUpgradeInfo.Add(2, {1, 3, 1, 0, 2});
    data->biomMissionInfoTable.BiomMissionInfo.Add(1, {{{3, {}}}});
    game.progress();
    HQ(1);
    const auto missing = GamedataHandler::GetHQUpgradeRequirement();
    ASSERT_EQ(missing.size(), 3u);
    EXPECT_TRUE(dynamic_cast<MissionRequirement*>(missing[0].get()));
    EXPECT_TRUE(dynamic_cast<AlpacaAmountRequirement*>(missing[2].get()));
    EXPECT_FALSE(GamedataHandler::CanUpgradeHQ());

    // Those that still wait at the entrance count, too
    Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, InventoryOwner::Me);
    Alpaca::Create(0, 1, "Alpaca Child", true, std::nullopt, InventoryOwner::Init);
    EXPECT_EQ(GamedataHandler::GetHQUpgradeRequirement().size(), 2u);
    data->HQUpgradeModulTable.HQUpgradeInfo.Clear();
    EXPECT_TRUE(GamedataHandler::CanUpgradeHQ());
}

TEST_F(Lookups, FromTheSecondLevelOnHeadquartersAskForEveryRoom) {
    auto& rooms = data->buildingInfoTable.BuildingInfos;
    rooms.Add("Kitchen", {3, {{1, {0, 0, 0, 0, 1}}, {2, {0, 0, 0, 0, 2}}, {3, {0, 0, 0, 0, 3}}}});
    rooms.Add("Stable", {1, {{1, {0, 0, 0, 0, 1}}}});
    data->hqInfoTable.BuildingSettingInfoData = {{2, {{{"Kitchen", 2}, {"Stable", 1}, {"Stairs", 9}}}}};
    HQ(2);
    const auto build = [](const char* type) {
        auto room = Building::Create(0, 1, type, true, InventoryOwner::Me);
        room->IsBuilded = true;
        return room;
    };
    const auto kitchen = build("Kitchen");
    build("Stable");
    using Builds = std::vector<std::pair<std::string, int>>;
    EXPECT_EQ(GamedataHandler::GetPossibleBuilds(), (Builds{{"Kitchen", 2}}));
    const auto upgrades = GamedataHandler::GetPossibleUpgrades();
    ASSERT_EQ(upgrades.size(), 1u);
    EXPECT_EQ(upgrades[0].type, "Kitchen");
    EXPECT_EQ(upgrades[0].level, 2);

    kitchen->ChangeLevel(2);
    kitchen->IsBuilded = false;  // the builders are still in it
    EXPECT_EQ(GamedataHandler::GetPossibleUpgrades().size(), 1u);
    kitchen->IsBuilded = true;
    EXPECT_TRUE(GamedataHandler::GetPossibleUpgrades().empty());
}

TEST_F(Lookups, RecipesRiseWithExperience) {
    for (uint level = 1; level <= 100; ++level)
        data->recipeUpgradesInfo.RecipeUpgradesInfoData.Add(level, {int(level - 1) * 10});
    using Steps = std::vector<CraftingLookups::RecipeStep>;
    EXPECT_EQ(GamedataHandler::GetRecipieLevel(25), (Steps{{3, 20}, {4, 30}}));
    EXPECT_EQ(GamedataHandler::GetRecipieLevel(1 << 30), (Steps{{99, 980}, {100, 990}}));
    EXPECT_EQ(GamedataHandler::GetRecipieLevel(5, 25), (Steps{{1, 0}, {2, 10}, {3, 20}, {4, 30}}));
}

TEST_F(Lookups, CostsAreReadFromTheirTexts) {
    data->ItemProductCraftingTable.ItemProductCraftingInfoData.Add("Socks", {{{1, {}}, {2, {}}}});
    auto& socks = data->ItemProductCraftingTable.ItemProductCraftingInfoData["Socks"].ItemProductCraftingInfo;
    socks[1].RessourceCost = "12W:3Y";
    socks[1].DiamondCost = 7;
    socks[2].RessourceCost = "12W";
    socks[2].DiamondCost = 7;
    EXPECT_EQ(GamedataHandler::GetItemRessouceCost("Socks", 1, "Wool"), 12);
    EXPECT_EQ(GamedataHandler::GetItemRessouceCost("Socks", 1, "Yarn"), 3);
    EXPECT_EQ(GamedataHandler::GetItemRessouceCost("Socks", 1, "PremiumCoin"), 7);
    EXPECT_EQ(GamedataHandler::GetItemRessouceCost("Socks", 2, "PremiumCoin"), 0) << "half a cost is none";

    HQ(1);
    data->UseableRecipeInfo.UseableRecipeCostInfoData.Add(1, {"G5:WO3:W2:M1", "x", "", "", ""});
    data->UseableRecipeInfo.UseableRecipeTimeInfoData.MegaphoneTime = 1.5f;
    EXPECT_EQ(GamedataHandler::GetUseableCostModul("Megaphone"), CostModul(5, 0, 2, 1, 3, 1.5f));
    EXPECT_ANY_THROW(GamedataHandler::GetUseableCostModul("SleepingPowder"));
}

TEST_F(Lookups, YoungOnesFallIntoTheRangeOfTheirParentsSkill) {
    data->breedingLevelInfoDataTable.BreedingLevelInfoData.Add(1, {{0, 1, 2}, {5, 3, 4}, {10, 5, 6}});
    const std::pair<int, int> cases[] = {{0, 1}, {4, 1}, {5, 3}, {10, 5}, {99, 5}};
    for (const auto& [skill, least] : cases)
        EXPECT_EQ(GamedataHandler::BreedingLevelRange(1, skill).first, least) << skill;
    EXPECT_EQ(GamedataHandler::GetMaxBreedingLevelByRoomLevel(1), 6);
    EXPECT_EQ(GamedataHandler::BreedingLevelRange(2, 0), std::pair(0, 0));
}

TEST_F(Lookups, BabiesAreOfARarityThatTheirParentsCanHave) {
    data->breedingProbabilityInfoTable.BreedingProbabilityInfoData.Add(3, {{Rarity::common, Rarity::rare, 50, 50}});
    const auto room = Building::Create(0, 3, "LoveShack", true, InventoryOwner::Me);
    const auto baby = [&](double draw, Rarity mother) {
        engine::random::Script({draw});
        return GamedataHandler::GetBreedingProbabilityInfoData(mother, Rarity::common, *room);
    };
    EXPECT_EQ(baby(0.5, Rarity::rare), Rarity::common) << "an edge belongs to the lower one";
    EXPECT_EQ(baby(0.501, Rarity::rare), Rarity::uncommon);
    EXPECT_EQ(baby(1, Rarity::rare), Rarity::uncommon) << "what has no chance never comes";
    EXPECT_EQ(baby(1, Rarity::epic), Rarity::common) << "nothing is said of this pair";
    EXPECT_EQ(GamedataHandler::GetPossibleAlpacaRaritiesOnBreedingRoomLevel(3),
              (std::vector{Rarity::common, Rarity::uncommon}));
}

TEST_F(Lookups, HikersOfSomeSkillGetTheNextRow) {
    data->HikingLevelInfoDataTable.HikingLevelInfoData.Add(1, {{0, 1, 0, 0, 0}, {5, 2, 0, 0, 0}, {10, 3, 0, 0, 0}});
    const std::pair<int, int> cases[] = {{0, 1}, {1, 2}, {4, 2}, {5, 3}, {50, 3}};
    for (const auto& [skill, gold] : cases)
        EXPECT_EQ(GamedataHandler::GetHikingLevelInfoData(1, skill).GoldReward, gold) << skill;
}

TEST(Requirements, CountTheMarketsOfAllAreasOnTheWay) {
    Game game;
    auto& progress = game.progress();
    texts::SetLanguage("en");
    EXPECT_EQ(MissionRequirement(0, 2).ToString(), "Markets still to win: 3");
    progress.SetLastTriedLevel(0, 7);
    progress.CompleteLevel();
    const int left = progress.MissionCountByBiom(0) - 8 + progress.MissionCountByBiom(1) + 1;
    EXPECT_EQ(MissionRequirement(2, 0).ToString(), "Markets still to win: " + std::to_string(left));
}

TEST(Hikes, BringWhatTheyPromise) {
    Game game;
    game.purse().PlayerPurse().AlpacaCoins = 0;
    game.factory();
    auto data = std::make_shared<GameData>(GamedataHandler::gameData());
    data->HikingLevelInfoDataTable.HikingLevelInfoData.Set(1, {{0, 100, 0, 0, 0}, {20, 300, 0, 0, 0}});
    for (auto& piece : data->itemDecorationTable.ItemDecorationData.list) {
        piece.Value.MinLevel = 30;
        piece.Value.MaxLevel = -1;  // always of that level
    }
    GamedataHandler::SetGameData(data);
    const HikingInformationData hike{.MissionID = 2, .FixedEpic = 1, .StagePossible = 1, .GoldMultiplier = 0.5f};

    const auto preview = GamedataHandler::GetPossibleHikingRewards(hike);
    ASSERT_EQ(preview.size(), 2u);
    EXPECT_EQ(preview[0]->overwritingInfo, "50-150");
    EXPECT_EQ(preview[1]->ItemTypeName(), "GenericStage");

    const auto hiker = Alpaca::Create(0, 9, "Alpaca", true, std::nullopt, InventoryOwner::Hikeing);
    const auto rewards = GamedataHandler::GetRolledHikingRewards(hike, hiker->SkillLevel().Average());
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0]->Level(), 150u);
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, 150);
    const auto piece = rewards[1]->As<DecorationItem>();
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->m_slotPosition, SlotPosition::Stage);
    EXPECT_EQ(piece->ItemRarity(), Rarity::epic);
    EXPECT_EQ(piece->Level(), 30u);
}

TEST_F(Lookups, TheBoxRarityFollowsItsBands) {
    const std::pair<int, Rarity> cases[] = {{40, Rarity::common}, {41, Rarity::uncommon},  {87, Rarity::rare},
                                            {96, Rarity::epic},   {97, Rarity::legendary}, {100, Rarity::legendary}};
    for (const auto& [draw, rarity] : cases) {
        engine::random::Script({(draw + 0.5) / 101});
        EXPECT_EQ(GamedataHandler::GetLootboxRarity(), rarity) << draw;
    }
}

TEST_F(Lookups, DailyQuestsEndWithTheRecyclingOne) {
    EXPECT_EQ(GamedataHandler::GetDailyQuests().back().OverallId, 1);
    data->dailyInfoDataTable.DailyInfoData = {{1, 12, QuestType::Daily}, {1, 5, QuestType::Daily}};
    const auto quests = GamedataHandler::GetDailyQuests();
    EXPECT_EQ(quests.size(), 3u);
    EXPECT_EQ(quests.back().OverallId, 13);
    EXPECT_EQ(quests.back().QuestProgression, "RECYLE-Stuff-X");
}

TEST_F(Lookups, PremiumRatesStopAtTheLastRowOfTheRun) {
    for (uint level : {1, 2, 3, 5}) data->premiumInfoTable.PremiumTransferData.Add(level, {float(level)});
    HQ(7);
    EXPECT_EQ(GamedataHandler::GetPremiumTransferData(true, false).MinDiamond, 3);
    EXPECT_EQ(GamedataHandler::GetPremiumTransferData(false, false).MinDiamond, 1) << "without a storage room";
}

#if __has_feature(address_sanitizer)
/// Screens ask in every frame.
TEST(ShippedTables, AreAskedWithoutTakingMemory) {
    static int allocations = 0;
    Game game;
    Pebble::Create("Office", 4);
    const std::string kitchen = "Kitchen", socks = "Socks";
    const auto ask = [&] {
        return GamedataHandler::GetBuildingInfoData(kitchen, 3).AlpacaCoinCost +
               GamedataHandler::CurrentMaxRoomLimit(kitchen) +
               GamedataHandler::GetProductInfoData(socks, 40).RareValue +
               GamedataHandler::GetTradingMissionInfoData(9, 40).FoodCost +
               GamedataHandler::GetGearScoreStats(90, Rarity::epic);
    };
    ask();  // reads the tables
    static const int hooks = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
    ASSERT_GT(hooks, 0);
    allocations = 0;
    const int sum = ask();
    EXPECT_EQ(allocations, 0);
    EXPECT_GT(sum, 0);
    auto proof = std::make_unique<int>(1);
    EXPECT_GT(allocations, 0) << "the counter is deaf";
}
#endif

}  // namespace tundrel
