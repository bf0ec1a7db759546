#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "items/better_piece.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "scenes/item_factory.h"
#include "tutorials/lessons/first_team.h"
#include "tutorials/obedient_player.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_sequnce.h"

/// Guests have likings: the lesson of the ninth market gives a stage that serves them.
namespace tundrel {

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr int Present = 2, WayToTheBooth = 3;
const std::string Pallet = "Stage Wooden Pallets";

std::vector<engine::Shared<Item>> Pallets() { return Inventory::Instance().GetItemByName(Pallet, Me); }

struct Trend : testing::Test {
    ObedientPlayer player;

    void SetUp() override {
        player.OpenFarm();
        player.Begin(*Tutorial::Find(Lesson::Trend));
    }
};

}  // namespace

TEST_F(Trend, TheNewStageMakesNoBoothWeaker) {
    constexpr int Draws = 60;
    const auto booth = Inventory::Instance().OwnBooth();
    for (int draw = 0; draw < Draws; ++draw) {
        engine::random::Seed(std::uint64_t(draw));
        const auto worn = ItemFactory::Instance->GetFixedDecoItem("Stage Puppet Theatre", true, uint(draw % 12 + 1),
                                                                  Rarity(draw % 5), Me);
        PutOnBooth(worn);
        TutorialManager::Instance->currentSequence->Begin(Present);
        player.game->Run(0.1);
        const auto piece = engine::Cast<DecorationItem>(Pallets().back());
        EXPECT_GE(BetterPiece{piece}.Rise(*booth), 0) << "instead of one of level " << worn->Level();
        EXPECT_LE(piece->Level(), GamedataHandler::GetMaxItemLevel()) << "he may not put it there";
        piece->Delete();
        Bus::TriggerEvent(EventName::CloseAllPanels);
    }
}

/// He is led to it, whatever else of that name lies in the bag.
TEST_F(Trend, TheBoothIsStrongerAfterwards) {
    const auto booth = Inventory::Instance().OwnBooth();
    for (const uint level : {1u, 2u}) ItemFactory::Instance->GetFixedDecoItem(Pallet, true, level, Rarity::common, Me);
    PutOnBooth(ItemFactory::Instance->GetFixedDecoItem("Stage Puppet Theatre", true, 6, Rarity::uncommon, Me));
    const int before = GetTradingPower(*booth);
    player.PlayToTheEnd();
    EXPECT_GE(GetTradingPower(*booth), before);
    EXPECT_TRUE(HasLearned(Lesson::Trend));
}

TEST_F(Trend, WhoIsLetGoKeepsTheStageAndGetsNoOther) {
    player.PlayToTheEnd([] { return ObedientPlayer::Row() == WayToTheBooth; });
    const auto owned = Pallets().size();
    TutorialManager::Instance->GiveUpTutorial();
    player.KillAndOpen();
    EXPECT_EQ(Pallets().size(), owned);
    EXPECT_TRUE(HasLearned(Lesson::Trend));
}

}  // namespace tundrel
