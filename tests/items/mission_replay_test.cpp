#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "game.h"
#include "items/todays_replays.h"

namespace tundrel {
namespace {

std::filesystem::path ReplayFile() { return engine::app::HomeFolder() / "Replay.config"; }
std::filesystem::path Aside() { return engine::app::HomeFolder() / "Replay.config.damaged"; }

MissionReplaySave Sample() {
    ReplayElement replay{.BiomIndex = 1, .MissionIndex = 4, .bundlesToLoad = {"tradeenv"}, .HumanHealth = 50};
    replay.EnemyLevel = 12;
    replay.CustomerTrend = CustomerTrend::Prestige;
    replay.CustomerCount = 6;
    EquippableSpawnElement worker;
    worker.TradingElementType = TradingElementType::Worker;
    worker.TypeName = "Worker";
    worker.ItemLevel = 3;
    worker.combatStats = {{StatType::BaseAttraction, 9}};
    worker.skillLevel.SubProductionStat = SubProductionStat();
    worker.skillLevel.SubProductionStat->SubStats = {1, 2, -1, -1};
    worker.equipedSpawnElements.resize(1);
    worker.equipedSpawnElements[0].TypeName = "Socks";
    worker.equipedSpawnElements[0].ItemLevel = 2;
    replay.TradingSet.spawnElements = {worker};
    return {.replayElements = {replay, replay}, .GeneratedMission = 3};
}

TEST(MissionReplayFile, ComesBackAsItWas) {
    Game game;
    Inventory::SaveReplay(Sample());
    game.Restart();
    EXPECT_EQ(engine::json::Write(Inventory::LoadReplay()), engine::json::Write(Sample()));
    EXPECT_EQ(&TodaysReplays(), &TodaysReplays());
}

TEST(MissionReplayFile, ADamagedOneIsKeptAsideAndTheDayGoesOn) {
    Game game;
    engine::StoreFile(ReplayFile(), "no replay at all");
    EXPECT_TRUE(Inventory::LoadReplay().replayElements.empty());
    EXPECT_EQ(engine::LoadFile(Aside()), "no replay at all");
    Inventory::SaveReplay(Sample());
    game.Restart();
    EXPECT_EQ(TodaysReplays().replayElements.size(), 2u);
}

TEST(MissionReplayFile, ThereIsNoRoomForIt) {
    Game game;
    std::filesystem::create_directories(ReplayFile() / "in the way");
    EXPECT_NO_THROW(Inventory::SaveReplay(Sample())) << "a match that was won must still pay";
    EXPECT_EQ(TodaysReplays().GeneratedMission, 3);
}

/// Cut off anywhere, or with any byte turned round, it is read or it is not.
TEST(MissionReplayFile, NoBytesBringTheGameDown) {
    Game game;
    const std::string whole = engine::nrbf::Write(Sample());
    const auto look = [&](const std::string& bytes) {
        game.Restart();
        std::filesystem::remove(Aside());
        engine::StoreFile(ReplayFile(), bytes);
        EXPECT_LE(TodaysReplays().replayElements.size(), 2u);
    };
    for (std::size_t i = 1; i < whole.size(); i += whole.size() / 4) {
        look(whole.substr(0, i));
        std::string flipped = whole;
        flipped[i] = char(~flipped[i]);
        look(flipped);
    }
    look(std::string(3 << 20, 'x'));
}

struct Stranger {
    const char* name;
    std::function<void(ReplayElement&)> change;
};

TEST(MissionReplayFile, WhatThisGameDoesNotKnowIsLeftOut) {
    const Stranger strangers[] = {
        {"a type of a newer game", [](auto& one) { one.TradingSet.spawnElements[0].TypeName = "Submarine"; }},
        {"a rarity beyond the last", [](auto& one) { one.TradingSet.spawnElements[0].Rarity = Rarity(9); }},
        {"a trend that never comes", [](auto& one) { one.CustomerTrend = CustomerTrend(-4); }},
        {"a rival without a level", [](auto& one) { one.EnemyLevel = 0; }},
        {"an army", [](auto& one) { one.TradingSet.spawnElements.resize(400); }},
        {"food that is given", [](auto& one) { one.FoodCost = -5000; }},
    };
    Game game;
    for (const auto& [name, change] : strangers) {
        auto save = Sample();
        change(save.replayElements[0]);
        Inventory::SaveReplay(save);
        game.Restart();
        EXPECT_EQ(TodaysReplays().replayElements.size(), 1u) << name;
    }
}

}  // namespace
}  // namespace tundrel
