#include "items/kinds/lootbox.h"

#include <gmock/gmock.h>

#include "data/game_data.h"
#include "economy/gamedata_handler.h"
#include "game.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"

using namespace tundrel;
using testing::Pair;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// A game whose boxes hold what the test says.
struct BoxGame : Game {
    BoxGame() {
        purse();
        factory();
        tutorials();
        progress();
    }
    engine::Shared<LootboxItem> Box(const char* type, const DropChanceTable& table, uint level = 1) {
        auto data = std::make_shared<GameData>(GamedataHandler::gameData());
        std::string name = type;
        if (name == "LeagueChest") name += "_" + std::to_string(level);
        data->dropChanceTable.DropChanceTable.Set(name, table);
        for (auto& row : data->RessourceDropTable.RessTable.list)
            row.Value = {.CoinValueMin = 100, .CoinValueMax = 200, .WoodValueMin = 5, .WoodValueMax = 5};
        data->RessourceDropTable.RessTable.OnAfterDeserialize();
        GamedataHandler::SetGameData(data);
        return LootboxItem::Create(0, level, type, true, Me, 1);
    }
};

template <class Kind>
std::vector<Rarity> Rarities(const std::vector<engine::Shared<Item>>& items) {
    std::vector<Rarity> rarities;
    for (const auto& item : items)
        if (const auto found = engine::Cast<Kind>(item)) rarities.push_back(found->ItemRarity());
    return rarities;
}

}  // namespace

TEST(Lootbox, TellsWhatItMayHold) {
    BoxGame game;
    const auto box = game.Box("Mystery Box", {.fixItems = {Rarity::rare, Rarity::rare, Rarity::epic},
                                              .rolledItemCount = 2,
                                              .percentageToCommon = 60,
                                              .percentageToRare = 40,
                                              .CoinUnits = 1.5f,
                                              .WoodUnits = 3,  // there is no place for wood yet
                                              .TicketCount = 4});
    const auto line = [](const char* type, Rarity rarity, int min, int max) {
        return std::pair(LootboxElement{type, rarity}, std::pair(min, max));
    };
    EXPECT_THAT(box->GetLootboxResult(),
                testing::ElementsAre(line("Deco", Rarity::rare, 2, 2), line("Deco", Rarity::epic, 1, 1),
                                     line("Deco", Rarity::common, 0, 2), line("Deco", Rarity::rare, 0, 2),
                                     line("Zadudo Vudar", Rarity::common, 150, 300),
                                     line("Auction Tickets", Rarity::common, 4, 4)));
}

TEST(Lootbox, FillsThePurseToTheBrimAndShowsTheRest) {
    BoxGame game;
    auto& purse = game.purse().PlayerPurse();
    const int limit = purse.GetAlpacaCoinLimit();
    for (const auto& [coins, after] : {std::pair(limit - 50, limit), {limit + 500, limit + 500}}) {
        purse.AlpacaCoins = coins;
        const auto rewards = game.Box("Mystery Box", {.CoinUnits = 1})->OpenObject(false);
        ASSERT_EQ(rewards.size(), 1u);
        EXPECT_GE(rewards[0]->Level(), 100u);
        EXPECT_EQ(purse.AlpacaCoins, after);
    }
}

TEST(Lootbox, EachPieceHalvesTheChanceOfTheNext) {
    BoxGame game;
    const auto box =
        game.Box("Mystery Box", {.rolledItemCount = 3, .rollStartPercentage = 100, .percentageToCommon = 100});
    int pieces = 0, lonely = 0;
    constexpr int Boxes = 400;
    for (int i = 0; i < Boxes; ++i) {
        const int found = int(Rarities<DecorationItem>(box->OpenObject(false)).size());
        EXPECT_GE(found, 1);
        pieces += found;
        lonely += found == 1;
    }
    EXPECT_NEAR(double(pieces) / Boxes, 1 + 51 / 101. + 51 / 101. * 26 / 101. + 50 / 101. * 51 / 101., 0.1);
    EXPECT_NEAR(double(lonely) / Boxes, 50 / 101. * 50 / 101., 0.07);
    EXPECT_EQ(game.progress().GetRawValue("OPCH").currentValue(), Boxes);
}

TEST(Lootbox, GivesThePiecesThatItsTableNames) {
    BoxGame game;
    const DropChanceTable table{
        .fixItems = {Rarity::legendary}, .rolledItemCount = 1, .rollStartPercentage = 100, .percentageToEpic = 100};
    EXPECT_THAT(Rarities<DecorationItem>(game.Box("Splendid Box", table)->OpenObject(false)),
                testing::ElementsAre(Rarity::legendary, Rarity::epic));
    // Weights that do not reach 100 leave blanks.
    EXPECT_TRUE(game.Box("Present", {.rolledItemCount = 3, .rollStartPercentage = 100})->OpenObject(false).empty());
}

TEST(Lootbox, HoldsAccessoriesOnceThePlayerKnowsThem) {
    BoxGame game;
    const DropChanceTable table{.AlpacaAccRolls = 1, .AlpacaAccChance = 100, .AlpacaAccToRare = 50};
    const auto box = game.Box("Effort Box", table);
    EXPECT_TRUE(box->OpenObject(false).empty());
    game.tutorials().tutorialSave.completedTutorials = {17};
    for (int i = 0; i < 5; ++i)
        EXPECT_THAT(Rarities<AlpacaAccessoirieItem>(box->OpenObject(false)), testing::ElementsAre(Rarity::rare));
}

TEST(Lootbox, GivesOneTableWhileTheTutorialRuns) {
    BoxGame game;
    game.tutorials().tutorialSave.isRunning = true;
    const auto rewards =
        game.Box("Mystery Box", {.fixItems = {Rarity::epic, Rarity::epic}, .DiamondCount = 5})->OpenObject(false);
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[1]->ItemTypeName(), "Addon Table Sale");
    EXPECT_EQ(game.purse().PlayerPurse().PremiumCoins, BaseRessourcesManager::startPremiumAmount + 5);
}

TEST(Lootbox, LeagueChestsAreOfTheirRank) {
    BoxGame game;
    const auto rewards = game.Box("LeagueChest", {.rolledItemCount = 1, .percentageToEpic = 100}, 2)->OpenObject(false);
    ASSERT_EQ(rewards.size(), 1u);
    EXPECT_THAT(rewards[0]->ItemTypeName(), testing::HasSubstr("Silver"));
    EXPECT_EQ(rewards[0]->As<DecorationItem>()->ItemRarity(), Rarity::epic);
}

TEST(Lootbox, LeagueChestsOfEachRankHaveTheirStack) {
    Game game;
    for (const uint rank : {1, 3, 3}) LootboxItem::Create(0, rank, "LeagueChest", true, Me, 1);
    EXPECT_EQ(game.inventory().GetItemByName("LeagueChest").size(), 2u);
}

TEST(Lootbox, LeavesTheInventoryWhenItWasOpened) {
    BoxGame game;
    const auto box = game.Box("Mystery Box", {.TicketCount = 1});
    game.inventory().Add(std::make_shared<LootboxItem>(1, "Mystery Box", Me, 1), true);
    EXPECT_EQ(game.inventory().GetLootboxesCount(Me, ""), 2);
    box->OpenObject(true);
    EXPECT_EQ(game.inventory().GetLootboxesCount(Me, ""), 1);
    box->OpenObject(true);
    EXPECT_EQ(game.inventory().GetLootboxesCount(Me, ""), 0);
    EXPECT_EQ(game.inventory().GetFirstItem("Auction Tickets")->Level(), 2u);
}
