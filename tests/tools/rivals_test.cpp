#include <gmock/gmock.h>

#include "economy/gamedata_handler.h"
#include "engine/base/strings.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "items/kinds/character.h"
#include "tools/line_up_rules.h"
#include "tools/tools.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/trading.h"

namespace tundrel {

using testing::HasSubstr;

struct RivalTool : Tools {
    std::string Area(int number) { return engine::ReadFile(markets / ("area-" + std::to_string(number) + ".json")); }
};

TEST_F(RivalTool, NextMatchAndNextBuildPlayWhatWasSaved) {
    Open();
    const std::string before = Area(1);
    game.Press("AddWorker");
    Write("WorkerAdd/InputViewName", "Frau Holle");
    Write("WorkerAdd/InputLevel", "12");
    game.Press("Confirm");
    game.Press("AddButton/Add");
    game.Press("Confirm");
    game.Press("Skill/PlusButton");
    EXPECT_EQ(game.TextOf("NotWorn"), "");
    EXPECT_EQ(TradingLoadingManager::Mission(0, 0)->EnemyTraidingSet.spawnElements.size(), 3u) << "not saved yet";
    EXPECT_EQ(Area(1), before);

    game.Press("SaveButton");
    EXPECT_THAT(game.TextOf("News"), HasSubstr("Market 1-1 is saved"));
    const std::string after = Area(1);
    const auto now = engine::Split(after, '\n'), old = engine::Split(before, '\n');
    ASSERT_EQ(now.size(), old.size());
    for (std::size_t line = 0; line < now.size(); ++line)
        EXPECT_EQ(now[line] == old[line], line != 1) << "line " << line << " of the area's file";

    const auto built = engine::json::Read<TradingBiom>(Area(1)).value().tradingLevel.at(0);
    EXPECT_TRUE(built.ByHand);
    const auto& holle = built.TradingSequence->EnemyTraidingSet.spawnElements.at(3);
    EXPECT_EQ(holle.Name, "Frau Holle");
    EXPECT_EQ(holle.ItemLevel, 12u);
    EXPECT_EQ(holle.skillLevel.CombatLevel, 2);
    EXPECT_EQ(holle.equipedSpawnElements.size(), 1u);
    EXPECT_EQ(holle.SpecialAbility, -1);

    game.Open("scenes/Trading");
    game.Run(1);
    EXPECT_TRUE(std::ranges::any_of(Trading::Instance->EnemyBooth.tradingElementContainers, [](const auto& entity) {
        const auto* somebody = dynamic_cast<const Character*>(entity->Entity().get());
        return somebody && somebody->Name == "Frau Holle";
    }));
}

TEST_F(RivalTool, WhoOnlyLooksChangesNothing) {
    Open();
    for (int area = 0; area < 10; ++area, Editor().SwitchToRight())
        for (const int mission : {0, 5, 99}) {
            Editor().ChangeMissionIndex(mission);
            for (std::size_t row = 0; row < Editor().LineUp().size(); ++row) Editor().ChooseRow(int(row));
            game.Press("SaveButton");
        }
    EXPECT_EQ(Editor().BiomIndex, 9);
    EXPECT_EQ(Editor().SelectedMissionIndex, 99);
    Editor().SwitchToLeft();
    EXPECT_EQ(Editor().SelectedMissionIndex, 49) << "that area has fifty";
    for (const auto& file : std::filesystem::directory_iterator(markets))
        EXPECT_EQ(engine::ReadFile(file.path()), engine::ReadFile(sources / file.path().filename())) << file.path();
}

TEST_F(RivalTool, WrongInputKeepsTheOldValueAndSaysWhy) {
    Open();
    const int customers = Editor().Mission().RequiredCustomer;
    game.Press("Settings");
    const struct {
        const char *field, *text, *stays, *why;
    } cases[] = {
        {"InputRequiredCustomer", "four", "3", "not \"four\""}, {"InputEnemyLevel", "0", "1", "from 1 to 150"},
        {"InputEnemyLevel", "151", "1", "from 1 to 150"},       {"InputHumanHealth", "-5", "47", "It stays 47"},
        {"InputHumanHealth", "12.5", "47", "whole number"},     {"InputEnemyLevel", "99999999999", "1", "It stays"}};
    for (const auto& [field, text, stays, why] : cases) {
        Write(field, text);
        game.Expect(field, stays);
        EXPECT_THAT(game.TextOf("News"), HasSubstr(why));
    }
    EXPECT_EQ(Editor().Mission().RequiredCustomer, customers);
    Write("InputHumanHealth", "");
    EXPECT_EQ(Editor().Mission().HumanHealth, 1) << "nothing is 1";
    game.Find("InputCustomerTrend").Get<engine::Dropdown>()->SetValue(4);
    EXPECT_THAT(game.TextOf("News"), HasSubstr("No boss comes to this market"));
    EXPECT_EQ(Editor().Mission().customerTrend, CustomerTrend::NoSpecial);
    game.Press("Confirm");

    game.Press("Row1");
    Write("ViewName", "Al");
    game.Expect("ViewName", "Mrs Quince");
    game.Press("AddButton/Add");
    game.Press("Confirm");
    game.Expect("NotWorn", "wears only 1");
    game.Press("AddButton/Add");
    Editor().RemoveElement(1);
    Editor().RemoveElement(1);
    game.Press("Confirm");
    EXPECT_THAT(game.TextOf("News"), HasSubstr("not in this team any more"));
}

TEST_F(RivalTool, NobodyLeavesHisChangesBehindUnwarned) {
    Open();
    game.Press("Row1");
    game.Press("LookDice");
    game.Press("ToFarm");
    EXPECT_THAT(game.TextOf("News"), HasSubstr("Not saved yet: 1-1"));
    game.Press("SaveButton");
    game.Press("ToFarm");
    game.RunUntil([] { return !ToolScene::Instance; });
}

TEST_F(RivalTool, MarketWithoutItsLineIsNotSaved) {
    Open();
    engine::ReplaceFile(markets / "area-1.json", "{\"tradingLevel\": [{\"TradingSequence\": {}}]}");
    game.Press("Row1");
    game.Press("NameDice");
    game.Press("SaveButton");
    EXPECT_THAT(game.TextOf("News"), HasSubstr("is not saved"));
    EXPECT_EQ(Area(1), "{\"tradingLevel\": [{\"TradingSequence\": {}}]}");
}

// --- Rules

struct LineUpRules : Tools {
    static SpawnElement Piece(TradingElementType type, const char* name, uint level, Rarity rarity) {
        SpawnElement piece;
        piece.TradingElementType = type;
        piece.TypeName = name;
        piece.ItemLevel = level;
        piece.Rarity = rarity;
        return piece;
    }
    LineUpRules() { Open(); }
};

TEST_F(LineUpRules, PlusAndMinusStayWithinThePoints) {
    const struct {
        const char* what;
        Adjustable stat;
        int direction, pick, after;
    } cases[] = {{"down to nothing", {.Value = 4, .MaxPoints = 6}, -1, 10, 0},
                 {"up to what is left", {.Value = 4, .MaxPoints = 6}, 1, 10, 10},
                 {"three too many go first", {.Value = 5, .MaxPoints = -3, .IsFull = true}, 1, 1, 2},
                 {"nothing is left", {.Value = 5, .MaxPoints = 0, .IsFull = true}, 1, 1, 5},
                 {"another trend is there", {.MaxPoints = 9, .MinValue = 3, .IsFull = true}, 1, 1, 0},
                 {"a trend below its least is gone", {.Value = 3, .MaxPoints = 9, .MinValue = 3}, -1, 1, 0},
                 {"its type fixes it", {.Value = 5, .MaxPoints = 9, .IsFree = false}, 1, 1, 5}};
    for (const auto& [what, stat, direction, pick, after] : cases)
        EXPECT_EQ(stat.After(direction, pick), after) << what;
    EXPECT_EQ(NextLevel(1, -1), 1u);
    EXPECT_EQ(NextLevel(150, 1), 150u);
}

TEST_F(LineUpRules, TrendsShareTheirPointsAndBeginAtTheirLeast) {
    auto stage = Piece(TradingElementType::Deco, "Stage Campfire", 40, Rarity::epic);
    const auto [least, limit] = CombatStatContainer::GetTrendValue(40, Rarity::epic);
    ASSERT_GT(least, 1);
    SetStat(stage, StatType::EntertainmentAttraction, 1);
    EXPECT_EQ(stage.combatStats, (std::vector<CombatStat>{{StatType::EntertainmentAttraction, least}}));
    const auto stats = PieceStats::Of(stage).Stats;
    EXPECT_FALSE(stats[1].IsFull);
    EXPECT_TRUE(stats[2].IsFull && stats[3].IsFull);
    EXPECT_EQ(stats[1].MaxPoints, limit - least);
}

TEST_F(LineUpRules, WaresAreAsTheWorkshopsMakeThem) {
    auto socks = Piece(TradingElementType::Wares, "Socks", 1, Rarity::legendary);
    socks.combatStats = {{StatType::Coolness, 999}};
    Settle(socks);
    EXPECT_EQ(socks.Rarity, Rarity::common);
    EXPECT_EQ(socks.combatStats, GamedataHandler::GetProductInfoDataStats("Socks", 1));
    EXPECT_TRUE(PieceStats::Of(socks).IsLocked());

    auto alpaca = Piece(TradingElementType::Alpaca, "Alpaca", 30, Rarity::rare);
    const int score = PieceStats::Of(alpaca).GearScore;
    EXPECT_FALSE(PieceStats::Of(alpaca).IsLocked());
    alpaca.SpecialAbility = 0;
    EXPECT_EQ(PieceStats::Of(alpaca).GearScore, int(float(score) * 0.8f));
}

TEST_F(LineUpRules, BoothHasOnePieceAPlaceAndWorkersTheirSkill) {
    std::vector<EquippableSpawnElement> team(1);
    team[0].TradingElementType = TradingElementType::Worker;
    team[0].skillLevel.CombatLevel = 7;
    team[0].combatStats = {{StatType::CriticalAttractionChance, 5}};
    Complete(team);
    ASSERT_EQ(team.size(), 2u);
    EXPECT_EQ(team[0].combatStats, (std::vector<CombatStat>{{StatType::BaseAttraction, 7}}));
    for (const char* type : {"Stage Campfire", "Booth Truck", "Stage Summit"})
        team[1].equipedSpawnElements.push_back(Piece(TradingElementType::Deco, type, 1, Rarity::common));
    Complete(team);
    ASSERT_EQ(team[1].equipedSpawnElements.size(), 2u);
    EXPECT_EQ(team[1].equipedSpawnElements[0].TypeName, "Booth Truck");
    EXPECT_EQ(team[1].equipedSpawnElements[1].TypeName, "Stage Campfire");
    for (const auto& type : FreeDecorations(team, 3)) {
        EXPECT_THAT(type, testing::StartsWith("Addon"));
        EXPECT_EQ(GamedataHandler::GetItemStatTemplateData(type).MinBiom, 3);
    }
    team[0].combatStats = {{StatType::BaseAttraction, 10}, {StatType::CriticalAttractionChance, 5}};
    EXPECT_EQ(TotalsOf({team}).GearScore, 12);
}

}  // namespace tundrel
