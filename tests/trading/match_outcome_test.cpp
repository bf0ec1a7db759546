#include "trading/outcome/match_outcome.h"

#include <gtest/gtest.h>

#include "core/at_home.h"
#include "core/lessons.h"
#include "game.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "scenes/item_factory.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/outcome/loss_reason.h"
#include "trading/outcome/mission_reward.h"
#include "trading/outcome/special_event_save.h"

namespace tundrel {

TEST(MatchOutcome, ALessonCompletesAMissionAsAWonMatchDoes) {
    constexpr int WithWorker = 6;
    Game game;
    const auto visitors = [] { return SpecialEventSaveGame::LoadOrNew(); };
    game.purse().PlayerPurse().AlpacaCoins = 0;
    ASSERT_FALSE(visitors().SNHH);
    CompleteMission(0, WithWorker);
    EXPECT_TRUE(game.progress().AllreadyCompleted(0, WithWorker));
    EXPECT_TRUE(visitors().SNHH) << "a worker was promised";
    const int coins = game.purse().PlayerPurse().AlpacaCoins;
    EXPECT_EQ(coins, int(TradingLoadingManager::Mission(0, WithWorker)->Reward.at(0).itemLevel));
    CompleteMission(0, WithWorker);
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, coins) << "it pays once";
}

/// Promised rare, paid common: that was once.
TEST(MatchOutcome, APromisedPieceStaysTheSameUntilItIsWon) {
    Game game;
    const auto market = TradingLoadingManager::Mission(0, 1);
    const auto pieceIn = [](const std::vector<RewardLine>& lines) {
        for (const auto& line : lines)
            if (const auto piece = engine::Cast<DecorationItem>(line.Item)) {
                std::string text = piece->ItemTypeName() + std::to_string(piece->Level()) + NameOf(piece->ItemRarity());
                for (const auto& stat : piece->CombatStats()) text += " " + std::to_string(stat.Value);
                return text;
            }
        return std::string("none");
    };
    const std::string promised = pieceIn(MissionReward::Promised(*market));
    ASSERT_NE(promised, "none");
    for (int look = 0; look < 10; ++look) EXPECT_EQ(pieceIn(MissionReward::Promised(*market)), promised);
    game.Restart();
    EXPECT_EQ(pieceIn(MissionReward(*TradingLoadingManager::Mission(0, 1), false).lines), promised);
}

/// Some markets bring wood, also to whoever has no shelf for it yet.
TEST(MatchOutcome, WhatHasNoShelfYetIsPromisedAndPaidInCoins) {
    Game game;
    const auto storage = Building::Create(0, 2, "Storage", true, InventoryOwner::Me);
    int mission = 0;
    const auto amountOf = [&](const std::string& type) {
        uint amount = 0;
        for (const auto& line : MissionReward::Promised(*TradingLoadingManager::Mission(0, mission)))
            if (line.Item->ItemTypeName() == type) amount += line.Item->Level();
        return int(amount);
    };
    while (amountOf("Wood") == 0) ++mission;
    storage->ChangeLevel(1);
    const int coins = amountOf("Zadudo Vudar");
    EXPECT_EQ(amountOf("Wood"), 0);
    game.purse().PlayerPurse().AlpacaCoins = 0;
    CompleteMission(0, mission);
    EXPECT_EQ(game.purse().PlayerPurse().AlpacaCoins, coins);
    storage->ChangeLevel(2);
    EXPECT_GT(amountOf("Wood"), 0);
    EXPECT_LT(amountOf("Zadudo Vudar"), coins);
}

/// Who won such a market before anybody could come is owed somebody as well.
TEST(MatchOutcome, OldFarmsAreStillOwedTheirWorker) {
    Game game;
    const auto isOwed = [&](BiomLevel story) {
        game.progress().ResetProgress(&story, true);
        FileBasedPrefs::SetString(SpecialEventSaveGame::SaveKey, "{}", false);
        return SpecialEventSaveGame::LoadOrNew().SNHH;
    };
    EXPECT_FALSE(isOwed({0, 5}));
    EXPECT_TRUE(isOwed({0, 6}));
    EXPECT_TRUE(isOwed({3, 2}));
    FileBasedPrefs::Store(SpecialEventSaveGame::SaveKey, SpecialEventSaveGame(), false);
    EXPECT_FALSE(SpecialEventSaveGame::LoadOrNew().SNHH) << "he has come";
}

TEST(LossReason, IsWhatIsMendedSoonest) {
    constexpr int WithTrend = 11;
    Game game;
    auto mission = *TradingLoadingManager::Mission(6, WithTrend);
    ASSERT_EQ(mission.customerTrend, CustomerTrend::Prestige);
    const auto change = [&](float factor, StatType which) {
        mission.PlayerTraidingSet = mission.EnemyTraidingSet;
        for (auto& member : mission.PlayerTraidingSet.spawnElements) {
            const auto weaken = [&](std::vector<CombatStat>& stats) {
                for (auto& stat : stats)
                    if (stat.Key == which) stat.Value = int(float(stat.Value) * factor);
            };
            weaken(member.combatStats);
            for (auto& thing : member.equipedSpawnElements) weaken(thing.combatStats);
        }
    };
    change(0, StatType::PrestigeAttraction);
    EXPECT_NE(LossReason::Of(mission).kind, LossReason::Liking) << "there is nothing that they would like better";
    change(0.85f, StatType::BaseAttraction);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Behind) << "no help reaches him here";
    EXPECT_EQ(LossReason::Of(mission).help, "Socks");
    const auto box = LootboxItem::Create(0, 1, "Mystery Box", true, InventoryOwner::Me, 1);
    EXPECT_EQ(LossReason::Of(mission).help, "Mystery Box") << "there is no wool for socks";
    box->Delete();
    change(0.95f, StatType::BaseAttraction);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Power);
    change(1, StatType::BaseAttraction);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Luck);
    const auto another = LootboxItem::Create(0, 1, "Mystery Box", true, InventoryOwner::Me, 1);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Box) << "it isn't luck alone";
    another->Delete();
    SetLearned(Lesson::Bonbon);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Luck) << "there are no berries";
    for (auto& member : mission.PlayerTraidingSet.spawnElements) {
        const bool isAlpaca = member.TradingElementType == TradingElementType::Alpaca;
        const auto change = [&](std::vector<CombatStat>& stats) {
            for (auto& stat : stats)
                if (stat.Key == StatType::BaseAttraction) stat.Value = isAlpaca ? stat.Value / 2 : stat.Value * 3 / 2;
        };
        change(member.combatStats);
        for (auto& thing : member.equipedSpawnElements) change(thing.combatStats);
    }
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Luck) << "there is nowhere to learn";
    Building::Create(0, 1, "Barbershop", true, InventoryOwner::Me)->IsBuilded = true;
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::WeakAlpacas) << "whatever the sum is";
    change(1, StatType::BaseAttraction);
    Building::Create(0, 1, "Research", true, InventoryOwner::Me)->IsBuilded = true;
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::NoTrick) << "the wool for one can be shorn";
    const auto after = [&](int missing, int crowns) {
        return LossReason::Of(
            mission, {.hasUsedTrick = true, .missing = missing, .theirFans = {{StatType::PrestigeAttraction, crowns}}});
    };
    EXPECT_EQ(after(1, 5).kind, LossReason::Close);
    EXPECT_EQ(after(3, 5).kind, LossReason::Luck) << "we wear as much of it";
    for (auto& member : mission.PlayerTraidingSet.spawnElements) {
        const auto swap = [](std::vector<CombatStat>& stats) {
            for (auto& stat : stats)
                if (stat.Key == StatType::PrestigeAttraction) stat.Key = StatType::EntertainmentAttraction;
        };
        swap(member.combatStats);
        for (auto& thing : member.equipedSpawnElements) swap(thing.combatStats);
    }
    EXPECT_EQ(after(3, 2).kind, LossReason::Luck) << "they would not have been enough";
    EXPECT_EQ(after(3, 3).kind, LossReason::Fans);
    EXPECT_EQ(after(3, 3).taste, CustomerTrend::Prestige);
    mission.PlayerTradingUsableElements.tradingUsableElements = {{"Confetti", 1}};
    EXPECT_EQ(LossReason::Of(mission).trick, "Confetti");

    const auto booth = Booth::Create(0, 1, "Booth", true, InventoryOwner::Me);
    const auto makePiece = [](int charm, int glamour) {
        const auto piece =
            ItemFactory::Instance->GetFixedDecoItem("Stage Campfire", true, 5, Rarity::rare, InventoryOwner::Me);
        piece->SetCombatStats({{StatType::BaseAttraction, charm}, {StatType::PrestigeAttraction, glamour}});
        return piece;
    };
    const auto piece = makePiece(200, 0);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::BetterPiece);
    EXPECT_EQ(LossReason::Of(mission).piece, piece);
    booth->EquipItem(piece);
    const auto glamorous = makePiece(180, 10);
    change(0, StatType::PrestigeAttraction);
    EXPECT_EQ(LossReason::Of(mission).kind, LossReason::Liking);
    EXPECT_EQ(LossReason::Of(mission).piece, glamorous);
}

TEST(AtHome, OpensOnceAndOnlyForWhoIsShownNothingElse) {
    Game game;
    const LossReason reason{LossReason::WeakAlpacas};
    EXPECT_FALSE(AtHome::Begin(true)) << "nobody has asked";
    reason.LeadThere();
    EXPECT_TRUE(AtHome::Begin(true));
    EXPECT_FALSE(AtHome::Begin(true));
    reason.LeadThere();
    EXPECT_FALSE(AtHome::Begin(false));
    EXPECT_FALSE(AtHome::Begin(true)) << "it would come days later";
}

}  // namespace tundrel
