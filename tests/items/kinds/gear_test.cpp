#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "data/game_data.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "engine/base/log.h"
#include "farm/base_room.h"
#include "game.h"
#include "items/better_piece.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr const char *Addon = "Addon Table Sale", *Golden = "Booth Truck Premium", *Stage = "Stage Throne Iron",
                     *Stand = "Booth League Iron";

engine::Shared<DecorationItem> Piece(const char* type, int power = 1, uint level = 1) {
    const auto piece = DecorationItem::Create(0, level, type, true, Me);
    piece->SetCombatStats({{StatType::BaseAttraction, power}});
    return piece;
}

std::vector<StatType> Keys(const std::vector<CombatStat>& stats) {
    std::vector<StatType> keys;
    for (const auto& stat : stats) keys.push_back(stat.Key);
    return keys;
}

void BuildOffice(uint level) { Building::Create(0, level, "Office", true, Me); }

/// Hears what the reward panel would show.
struct RewardPanel : engine::Component {
    void Created() override { Bus::StartListeningGeneric(EventName::OpenRewardPanel, this, &RewardPanel::Open); }
    void Open(const EventArgs& args) { rewards = args.Value<std::vector<engine::Shared<Item>>>(0); }
    std::vector<engine::Shared<Item>> rewards;
};
RewardPanel& OpenRewardPanel() { return engine::Object::Make("Panel").Add<RewardPanel>(); }

}  // namespace

// --- The booth

TEST(Booth, HoldsOnePieceOfEachKind) {
    Game game;
    const auto booth = Booth::Create(0, 1, "Booth", true, Me);
    EXPECT_EQ(booth->TradingPowerLevel(), 1u);
    const auto first = Piece(Stage, 1, 3), second = Piece(Stage, 1, 8), addon = Piece(Addon, 1, 5);
    for (const auto& piece : {first, second, addon}) booth->EquipItem(piece);
    EXPECT_EQ(first->AssignedUniqueID, 0u);
    EXPECT_THAT(booth->GetEquippedItem(), ElementsAre(second, addon));
    EXPECT_EQ(booth->TradingPowerLevel(), 6u);
    EXPECT_EQ(booth->GetEquippedCombatStats(), (std::vector<CombatStat>{{StatType::BaseAttraction, 2}}));

    second->Delete();
    EXPECT_THAT(booth->GetEquippedItem(), ElementsAre(addon));
    booth->UnequipItem(addon);
    EXPECT_EQ(addon->AssignedUniqueID, 0u);
    EXPECT_TRUE(booth->GetEquippedItem().empty());
}

TEST(Booth, IsGoldenByItsStand) {
    Game game;
    const auto booth = Booth::Create(0, 1, "Booth", true, Me);
    booth->EquipItem(Piece(Stand, 1, 1));
    EXPECT_FALSE(booth->IsGolden());
    booth->EquipItem(Piece(Golden, 1, 1));
    EXPECT_TRUE(booth->IsGolden());
}

TEST(Booth, ItsTeamStandsInTheShowcase) {
    Game game;
    const auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, Me);
    const auto worker = Worker::Create(0, 1, "Worker", true, {}, Me, true);
    alpaca->GridID = worker->GridID = 1;
    alpaca->GridCellIndex = 40, worker->GridCellIndex = 48;
    EXPECT_TRUE(Booth::GetBoothAlpaca().empty());
    EXPECT_EQ(Booth::GetMaxAlpacaSlots(), 0);

    const auto showcase = Building::Create(0, 2, "BoothShowcase", true, Me);
    showcase->GridID = 1;
    *showcase->GridIndicies = {40, 48};
    auto& body = engine::Object::Make("Showcase");
    auto& room = body.Add<BaseRoom>();
    for (const unsigned level : {1u, 2u, 5u}) {
        room.AlpacaSlots.push_back(&body.Add<RoomSlot>());
        room.AlpacaSlots.back()->LevelDependency = level;
    }
    showcase->SetSpawnedMesh(&body);
    EXPECT_THAT(Booth::GetBoothAlpaca(), ElementsAre(alpaca));
    EXPECT_TRUE(Booth::GetBoothWorker().empty());  // a room is known by its first cell
    EXPECT_EQ(Booth::GetMaxAlpacaSlots(), 2);
    EXPECT_EQ(Booth::GetMaxWorkerSlots(), 0);
}

TEST(Booth, IsOfferedThePieceThatHelpsMost) {
    Game game;
    EXPECT_EQ(game.inventory().GetBetterItemToEquipForBooth(), nullptr);
    const auto booth = Booth::Create(0, 1, "Booth", true, Me);
    booth->EquipItem(Piece(Stage, 40));
    const auto addon = Piece(Addon, 30), stage = Piece(Stage, 60);
    EXPECT_EQ(game.inventory().GetBetterItemToEquipForBooth(), addon);
    booth->EquipItem(addon);
    EXPECT_EQ(game.inventory().GetBetterItemToEquipForBooth(), stage);
    booth->EquipItem(stage);
    EXPECT_EQ(game.inventory().GetBetterItemToEquipForBooth(), nullptr);
}

/// A piece can be better in its place and still weaken the rest: all are weighed at the booth's level, which rises.
TEST(Booth, IsOfferedNothingThatWeakensIt) {
    Game game;
    const auto booth = Booth::Create(0, 1, "Booth", true, Me);
    booth->EquipItem(Piece(Stage, 40));
    const auto addon = Piece(Addon, 30);
    addon->SetCombatStats({{StatType::BaseAttraction, 300}, {StatType::CriticalAttractionChance, 300}});
    booth->EquipItem(addon);
    const auto heavy = Piece(Stage, 45, 60);
    ASSERT_LT(BetterPiece{heavy}.Rise(*booth), 0);
    EXPECT_EQ(game.inventory().GetBetterItemToEquipForBooth(), nullptr);
    const auto light = Piece(Stage, 44);
    EXPECT_EQ(game.inventory().GetBetterItemToEquipForBooth(), light);
}

/// The "+63" at a place is what the number above it does.
TEST(Booth, RisesByWhatWasPromised) {
    Game game;
    const auto booth = Booth::Create(0, 1, "Booth", true, Me);
    booth->EquipItem(Piece(Stage, 40));
    booth->EquipItem(Piece(Addon, 30));
    const auto stage = Piece(Stage, 90);
    stage->ChangeLevel(9);
    const BetterPiece offered{stage};
    const int before = GetTradingPower(*booth), rise = offered.Rise(*booth);
    booth->EquipItem(stage);
    EXPECT_EQ(GetTradingPower(*booth), before + rise);
    EXPECT_NE(rise, 0);
}

TEST(Decoration, ImprovesTheBoothOrNot) {
    Game game;
    const auto booth = Booth::Create(0, 1, "Booth", true, Me);
    booth->EquipItem(Piece(Stand, 50, 10));
    booth->EquipItem(Piece(Addon, 50, 10));
    const auto improves = [&](const char* type, int power) {
        return Piece(type, power, 10)->CheckItemImprovementOnSlot(booth->Equipment(), 1, 0);
    };
    EXPECT_FALSE(improves(Addon, 50));
    EXPECT_TRUE(improves(Addon, 52));
    EXPECT_TRUE(improves(Stage, 1));
    EXPECT_TRUE(improves(Golden, 50));  // gold is worth a tenth more
    EXPECT_FALSE(improves(Golden, 35));

    const auto addon = Piece(Addon, 10, 10);
    const int expected = CombatStatContainer::GetTradingPowerEstimateRounded({{StatType::BaseAttraction, 60}}, 7);
    EXPECT_EQ(addon->PowerInEquipment(booth->Equipment(), 7), float(expected));
}

TEST(Decoration, CommonPiecesHaveOnlyTheTrendsOfTheirType) {
    Game game;
    game.tutorials().tutorialSave.isRunning = true;  // trends are certain then
    for (int i = 0; i < 10; ++i) {
        for (const auto key : Keys(DecorationItem::GetCombatValues(Rarity::common, 10, Addon)))
            EXPECT_NE(CombatStatContainer::GetStatCategory(key), StatCategory::Trend);
        const auto rare = Keys(DecorationItem::GetCombatValues(Rarity::rare, 10, Addon));
        EXPECT_EQ(CombatStatContainer::GetStatCategory(rare.back()), StatCategory::Trend);
    }
}

TEST(Decoration, ChangesItsTypeAndStaysTheSame) {
    Game game;
    const auto piece = Piece(Addon, 1, 1);
    const uint id = piece->UniqueID;
    piece->ChangeType(Stage, true);
    EXPECT_EQ(game.inventory().GetItemByID(id), piece);
    EXPECT_THAT(game.inventory().GetItemByName(Stage), ElementsAre(piece));
    engine::log::Capture log;
    piece->ChangeType("Sofa", true);
    EXPECT_TRUE(log.Has("new type conv is not allowed to Sofa"));
    EXPECT_EQ(piece->ItemTypeName(), Stage);
}

// --- Recycling

TEST(Recycling, TakesOnlyWhatThePlayerCanSpare) {
    Game game;
    const auto piece = Piece(Addon, 1, 1), golden = Piece(Golden, 1, 1);
    EXPECT_FALSE(piece->CanSalvage());  // not before the second level of the headquarters
    BuildOffice(opens::Recycling.office);
    EXPECT_TRUE(piece->CanSalvage());
    EXPECT_FALSE(golden->CanSalvage());
    piece->ChangeOwner(InventoryOwner::Offers, false);
    EXPECT_FALSE(piece->CanSalvage());
    piece->ChangeOwner(Me, false);
    Booth::Create(0, 1, "Booth", true, Me)->EquipItem(piece);
    EXPECT_FALSE(piece->CanSalvage());

    const auto hat = AlpacaAccessoirieItem::Create(0, 1, "SunHat", true, Me);
    EXPECT_FALSE(hat->CanSalvage());
    game.tutorials().tutorialSave.completedTutorials = {19};
    EXPECT_TRUE(hat->CanSalvage());
}

TEST(Recycling, GivesMaterials) {
    Game game;
    game.progress();
    auto& panel = OpenRewardPanel();
    const auto shown = [&](const char* type) {
        EXPECT_EQ(panel.rewards.size(), 1u);
        EXPECT_EQ(panel.rewards.at(0)->ItemTypeName(), type);
        return panel.rewards[0];
    };

    const auto piece = Piece(Addon, 1, 1);
    piece->SetRarity(Rarity::rare);
    const int parts = GamedataHandler::GetDecoScraps(Rarity::rare);
    piece->SalvageObject();
    EXPECT_EQ(shown("OddParts")->As<RawMaterial>()->GetStackSize(), parts);
    EXPECT_EQ(game.inventory().GetCountByType("OddParts"), parts);
    EXPECT_FALSE(game.inventory().GetItemByID(piece->UniqueID));

    auto data = std::make_shared<GameData>(GamedataHandler::gameData());
    data->ItemProductCraftingTable = {};  // products give one wool at least
    GamedataHandler::SetGameData(data);
    FarmProduct::Create(0, 3, "Socks", true, std::nullopt, Me)->SalvageObject();
    EXPECT_EQ(shown("Wool")->As<RawMaterial>()->GetStackSize(), 1);
    EXPECT_EQ(game.inventory().GetCountByType("Wool"), 1);

    const int fabric = GamedataHandler::GetAlpacaAccessoireRecyle(10, 1);
    for (int i = 1; i <= 2; ++i) {
        AlpacaAccessoirieItem::Create(0, 10, "SunHat", true, Me)->SalvageObject();
        EXPECT_EQ(int(shown("Magic Fabric")->Level()), fabric);
        ASSERT_EQ(game.inventory().GetItemByName("Magic Fabric").size(), 1u);
        EXPECT_EQ(int(game.inventory().GetFirstItem("Magic Fabric")->Level()), i * fabric);
    }
    EXPECT_EQ(game.progress().GetRawValue("RecycleProduct").currentValue(), 4);
}

// --- Accessories

TEST(Accessory, RollsItsCoolnessAndPerhapsATrend) {
    Game game;
    const auto [min, max] = GamedataHandler::GetAlpacaAccessoireMinMax(12, true);
    for (int i = 0; i < 50; ++i) {
        const auto certain = AlpacaAccessoirieItem::GetCombatValues(Rarity::unique, 12, "SunHat");  // its chance is 100
        ASSERT_EQ(certain.size(), 2u);
        EXPECT_EQ(CombatStatContainer::GetStatCategory(certain[1].Key), StatCategory::Trend);
        EXPECT_EQ(certain[0].Key, StatType::Coolness);
        EXPECT_GE(certain[0].Value, min);
        EXPECT_LT(certain[0].Value, std::max(max, min + 1));
    }
}

TEST(Accessory, GrowsTheTrendItHas) {
    Game game;
    const auto hat = AlpacaAccessoirieItem::Create(0, 12, "SunHat", true, Me);
    hat->SetRarity(Rarity::unique);
    hat->SetCombatStats({{StatType::Coolness, 5}, {StatType::PrestigeAttraction, 1}});
    const auto gains = hat->UpgradeStats();
    EXPECT_THAT(Keys(gains), ElementsAre(StatType::Coolness, StatType::PrestigeAttraction));
    EXPECT_EQ(hat->CombatStats(), (std::vector<CombatStat>{{StatType::Coolness, 5 + gains[0].Value},
                                                           {StatType::PrestigeAttraction, 1 + gains[1].Value}}));
}

TEST(Accessory, TheCoolerOneComesFirst) {
    Game game;
    AlpacaAccessoirieItem plain(3, "SunHat", Me), cool(3, "SunHat", Me);
    cool.SetCombatStats({{StatType::Coolness, 100'000}});
    EXPECT_EQ(plain.GetCompareValue(), GamedataHandler::GetGearScoreStats(3, Rarity::common) + 1);
    EXPECT_EQ(cool.CompareTo(&plain), -1);
    EXPECT_EQ(plain.CompareTo(&cool), 1);
    EXPECT_EQ(plain.CompareTo(&plain), 0);
    EXPECT_EQ(plain.CompareTo(nullptr), 1);
}
