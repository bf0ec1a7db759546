#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "game.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/building.h"
#include "items/kinds/character_model.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"

using namespace tundrel;
using testing::ElementsAre;

namespace {

constexpr auto Me = InventoryOwner::Me;

engine::Shared<Alpaca> NewAlpaca(uint level = 1) { return Alpaca::Create(0, level, "Alpaca", true, std::nullopt, Me); }
engine::Shared<Worker> NewWorker(uint level = 1) { return Worker::Create(0, level, "Worker", true, {}, Me, true); }

template <class Kind>
engine::Shared<Kind> Gear(const std::string& type, int power = 1, uint level = 1) {
    auto gear = std::make_shared<Kind>(level, type, Me);
    gear->ApplyToInventory();
    gear->SetCombatStats({{StatType::BaseAttraction, power}});
    return gear;
}
const auto Hat = Gear<AlpacaAccessoirieItem>;
const auto Ware = Gear<FarmProduct>;

void SetCombatLevel(Worker& worker, int level) {
    auto skill = worker.SkillLevel();
    skill.CombatLevel = level;
    worker.ChangeSkillLevel(skill);
    worker.ResizeEquipment(level);
}

}  // namespace

// --- Skills

TEST(Characters, ALevelIsSplitIntoTwoSkills) {
    Game game;
    for (int i = 0; i < 20; ++i) {
        for (const uint level : {1u, 5u}) {
            const auto alpaca = NewAlpaca(level);
            const auto worker = NewWorker(level);
            for (const auto& skill : {alpaca->SkillLevel(), worker->SkillLevel()}) {
                EXPECT_EQ(skill.ProduceLevel + skill.CombatLevel, int(level) + 1);
                EXPECT_GE(std::min(skill.ProduceLevel, skill.CombatLevel), 1);
                EXPECT_TRUE(skill.SubProductionStat);
            }
            EXPECT_THAT(worker->CombatStats(),
                        ElementsAre(CombatStat{StatType::BaseAttraction, worker->SkillLevel().CombatLevel}));
        }
    }
    EXPECT_EQ(game.progress().GetRawValue("Alpaca").currentValue(), 40);
}

TEST(Alpaca, StatsGrowByTheScoreOfTheNewLevel) {
    Game game;
    const auto alpaca = NewAlpaca();
    alpaca->SetRarity(Rarity::rare);
    alpaca->SetCombatStats({{StatType::Coolness, 3},
                            {StatType::AttractionSpeed, 2},
                            {StatType::BaseAttraction, 10},
                            {StatType::AttractionBonus, 4},
                            {StatType::PrestigeAttraction, 0}});
    auto skill = alpaca->SkillLevel();
    skill.CombatLevel = 20;
    alpaca->ChangeSkillLevel(skill);

    const int gained = GamedataHandler::GetGearScoreStatsAlpaca(20, Rarity::rare) -
                       GamedataHandler::GetGearScoreStatsAlpaca(1, Rarity::rare);
    const int primary = gained * GamedataHandler::GetGearScoreDistributionPercentage("Alpaca").first / 100;
    const auto& stats = alpaca->CombatStats();
    ASSERT_EQ(stats.size(), 5u);
    EXPECT_EQ(stats[0], (CombatStat{StatType::BaseAttraction, 10 + primary}));
    EXPECT_EQ(stats[1].Value + stats[2].Value, 2 + 4 + 2 * (gained - primary));
    EXPECT_GT(stats[3].Value, 0);
    EXPECT_EQ(stats[4], (CombatStat{StatType::Coolness, 3}));
    EXPECT_EQ(alpaca->SkillLevel().CombatLevel, 20);
}

// --- Growing up

TEST(Alpaca, GrowsUpAndStaysTheSame) {
    Game game;
    game.progress();
    game.jobs();
    const auto baby = Alpaca::Create(0, 3, "Alpaca Baby", true, std::nullopt, Me);
    const uint id = baby->UniqueID;
    bool hasLeft = false;
    game.inventory().OnRemoved(&game.progress(), [&](uint) { hasLeft = true; });
    const auto isGrowing = [&] { return game.jobs().HasDynamicEvent(ProcessManager::DynamicProcess::GrowingUp, id); };

    baby->changeItemType("Alpaca Child", {});
    EXPECT_TRUE(isGrowing());
    baby->changeItemType("Alpaca", {});
    EXPECT_FALSE(isGrowing());
    EXPECT_TRUE(baby->isAdult());
    EXPECT_EQ(game.inventory().GetItemByID(id), baby);
    EXPECT_THAT(game.inventory().GetItemByName("Alpaca"), ElementsAre(baby));
    EXPECT_TRUE(game.inventory().GetItemByName("Alpaca Baby").empty());
    EXPECT_FALSE(hasLeft);
    EXPECT_EQ(game.progress().GetRawValue("Alpaca Baby").currentValue(), 0);

    engine::log::Capture log;
    baby->changeItemType("Dragon", {});
    EXPECT_TRUE(log.Has("new type conv is not allowed to Dragon"));
    EXPECT_TRUE(baby->isAdult());
}

// --- What they wear

TEST(Alpaca, WearsOneOfEachType) {
    Game game;
    const auto alpaca = NewAlpaca();
    alpaca->ResizeEquipment(2);
    const auto first = Hat("SunHat", 1, 1), second = Hat("SunHat", 1, 1), bandana = Hat("Bandana", 1, 1),
               glasses = Hat("YellowGlasses", 1, 1);
    alpaca->EquipItem(first);
    alpaca->EquipItem(second);
    EXPECT_EQ(first->AssignedUniqueID, 0u);
    EXPECT_EQ(second->AssignedUniqueID, alpaca->UniqueID);
    EXPECT_EQ(alpaca->GetBadestSlot(1, ""), -1);  // there is room

    alpaca->EquipItem(bandana);
    alpaca->EquipItem(glasses);  // no room left
    alpaca->EquipItem(Ware("Scarf", 1, 1));
    EXPECT_THAT(alpaca->GetEquippedItem(), ElementsAre(second, bandana));
    EXPECT_EQ(glasses->AssignedUniqueID, 0u);
    EXPECT_EQ(alpaca->GetBadestSlot(1, "Bandana"), 1);

    alpaca->ResizeEquipment(1);
    EXPECT_EQ(bandana->AssignedUniqueID, 0u);
    EXPECT_THAT(alpaca->GetEquippedItem(), ElementsAre(second));
}

TEST(Worker, GetsASlotEveryTenLevels) {
    Game game;
    const auto worker = NewWorker();
    for (const auto& [level, slots] : {std::pair(9, 1), {10, 2}, {25, 3}, {90, 3}}) {
        SetCombatLevel(*worker, level);
        EXPECT_EQ(int(worker->Equipment().EquipSlots.size()), slots) << level;
    }
    const auto socks = Ware("Socks", 1, 1), gloves = Ware("Gloves", 1, 1);
    worker->EquipItem(socks);
    worker->EquipItem(gloves);
    SetCombatLevel(*worker, 5);
    EXPECT_THAT(worker->GetEquippedItem(), ElementsAre(socks));
    EXPECT_EQ(gloves->AssignedUniqueID, 0u);
}

TEST(Worker, KnowsWhatToGiveUpForSomethingBetter) {
    Game game;
    const auto worker = NewWorker();
    EXPECT_EQ(worker->TradingPowerLevel(), 1u);
    SetCombatLevel(*worker, 10);
    const auto socks = Ware("Socks", 50, 3), gloves = Ware("Gloves", 5, 4);
    worker->EquipItem(socks);
    EXPECT_EQ(worker->GetBadestSlot(""), -1);
    worker->EquipItem(gloves);
    EXPECT_EQ(worker->TradingPowerLevel(), 3u);
    EXPECT_EQ(worker->GetBadestSlot(""), 1);
    EXPECT_EQ(worker->GetBadestSlot("Socks"), 0);
    EXPECT_EQ(worker->GetBestSlotForSwap(*Ware("Scarf", 20, 1)), 1);
    EXPECT_EQ(worker->GetBestSlotForSwap(*Ware("Scarf", 2, 1)), -1);
}

TEST(FarmProduct, ImprovesItsWearerOrNot) {
    Game game;
    const auto worker = NewWorker();
    SetCombatLevel(*worker, 10);
    const auto improves = [&](const char* type, int power) {
        return Ware(type, power, 1)->CheckItemImprovementOnSlot(worker->Equipment(), 1, 10);
    };
    worker->EquipItem(Ware("Socks", 50, 1));
    EXPECT_TRUE(improves("Scarf", 1));  // there is room
    EXPECT_FALSE(improves("Socks", 40));
    EXPECT_TRUE(improves("Socks", 60));
    worker->EquipItem(Ware("Gloves", 20, 1));
    EXPECT_FALSE(improves("Scarf", 20));
    EXPECT_TRUE(improves("Scarf", 30));
}

// --- Where they are

TEST(Characters, AreBusyByTheirRoom) {
    Game game;
    const auto worker = NewWorker();
    const auto alpaca = NewAlpaca();
    worker->GridCellIndex = alpaca->GridCellIndex = -1;
    EXPECT_FALSE(worker->GetPlacedBuilding());
    EXPECT_FALSE(worker->IsBusy(true, false));

    int cell = 10;
    for (const auto& [type, isWorkerBusy, isBusyWithBooth] :
         {std::tuple("Kitchen", true, false), {"BoothShowcase", false, true}, {"Stable", false, false}}) {
        const auto room = Building::Create(0, 1, type, true, Me);
        room->GridID = 1;
        *room->GridIndicies = {cell, cell + 1};
        worker->GridID = alpaca->GridID = 1;
        worker->GridCellIndex = alpaca->GridCellIndex = cell;
        cell += 2;
        EXPECT_EQ(worker->GetPlacedBuilding(), room);
        EXPECT_EQ(worker->IsBusy(false, false), isWorkerBusy) << type;
        EXPECT_EQ(alpaca->IsBusy(false, false), false) << type;
        EXPECT_EQ(alpaca->IsBusy(true, false), isBusyWithBooth) << type;
    }
    game.jobs().AddDynamicEvent({.DID = alpaca->UniqueID}, ProcessManager::DynamicProcess::BaseEmote);
    EXPECT_TRUE(alpaca->IsBusy(false, false));
    EXPECT_FALSE(alpaca->IsBusy(false, true));
}

TEST(Pet, RunsAsFastAsItsModel) {
    struct Model : CharacterModel {
        void SetAnimationMoveSpeed(float) override {}
        void SetViewDir(engine::Vec3) override {}
        void SetDrawOrder(int&) override {}
        void ResetAllAnimation() override {}
        void Trigger(const char*) override {}
    };
    Game game;
    const auto cat = Pet::Create(0, 1, "Cat", true, Me);
    EXPECT_EQ(cat->RunSpeedMultiplier(), 1);
    auto& body = engine::Object::Make("Cat");
    body.Add<Model>().RunSpeedMultiplier = 1.5f;
    cat->SetSpawnedMesh(&body);
    EXPECT_EQ(cat->RunSpeedMultiplier(), 1.5f);
    int order = 100;
    cat->SetDrawOrder(order);
    EXPECT_EQ(order, 50);
    cat->Delete();
    EXPECT_FALSE(body.IsAlive());
}

// --- Special effects

TEST(AlpacaEffects, FillTheirDescriptions) {
    Game game;
    const auto at = GamedataHandler::GetEffectValue(30);
    for (int id = 0; id < 24; ++id) {
        EffectData row = GamedataHandler::GetEffectData(id);
        const std::string title = row.Name + ":";
        Alpaca::SetEffectData(30, row);
        EXPECT_EQ(row.Description.find('#'), std::string::npos) << row.Description;
        EXPECT_EQ(row.Description.find(title), 0u) << row.Description;
        EXPECT_EQ(row.Description.find(title, 1), std::string::npos) << row.Description;  // told once
    }
    EffectData rapid{.ID = 1, .Name = "Rapid", .Description = "x:#3 % #1 #2 %", .value5 = 9};
    Alpaca::SetEffectData(30, rapid);
    EXPECT_EQ(rapid.Description,
              "Rapid:25 % " + std::to_string(at.RapidHits) + " " + std::to_string(at.RapidPerc) + " %");
    EXPECT_FLOAT_EQ(rapid.value3, float(at.RapidPerc) / 100);
    EXPECT_EQ(rapid.value5, 5);

    EffectData unknown{.ID = 24, .Name = "New", .Description = "#1"};
    Alpaca::SetEffectData(30, unknown);
    EXPECT_EQ(unknown.Description, "#1");
}
