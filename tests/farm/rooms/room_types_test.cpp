#include <gtest/gtest.h>

#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/rooms/types/generator_room.h"
#include "farm/rooms/types/service_rooms.h"
#include "farm/rooms/types/shearing_room.h"
#include "farm/rooms/types/training_room.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;
using engine::Vec3;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct RoomTypes : testing::Test, FarmWithRooms {
    template <class Room>
    Room& Build(const std::string& type, GridId grid, int x, uint level = 1) {
        return *FarmWithRooms::Build(type, {x, 0}, grid, level)->SpawnedMesh->Get<Room>();
    }
    Shared<Worker> Hire(int foodSkill) {
        const auto worker = Worker::Create(0, 1, "Worker", true, {}, Me, false);
        worker->SkillLevel().SubProductionStat->SubStats = {1, foodSkill, 1, 1};
        return worker;
    }
    Shared<Alpaca> Buy(int woolSkill) {
        const auto alpaca = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, Me);
        if (!alpaca->SkillLevel().SubProductionStat) alpaca->SkillLevel().SetProductionStat(1, 0);
        alpaca->SkillLevel().SubProductionStat->SubStats[0] = woolSkill;
        return alpaca;
    }
    static void Pass(double seconds) {
        engine::clock::Sleep(seconds);
        UnbiasedTime::GetNetworkTime(true);
    }
    static void Send(BaseRoom& room, const Shared<Character>& character) {
        character->SetRoomIndex(-1);
        room.SetDynamicToRoom(character, false, Vec3(0), nullptr);
    }
};

}  // namespace

TEST_F(RoomTypes, AKitchenCooksWithoutEndAndAGoodCookCooksMore) {
    auto& kitchen = Build<GeneratorRoom>("Kitchen", House, 3);
    const auto& row = GamedataHandler::GetResourceData("Kitchen", 1);
    const int perHalfMinute = row.BaseProductionPerHalfMin;
    Pass(60);
    EXPECT_NEAR(kitchen.GetGeneratedResource(), 2 * perHalfMinute, 1);
    Send(kitchen, Hire(40));
    Pass(60);
    EXPECT_NEAR(kitchen.GetGeneratedResource(), 4 * perHalfMinute + int(2 * 40 * row.DynamicMultiplier), 2);

    Pass(1000000);
    EXPECT_GT(kitchen.GetGeneratedResource(), row.FoodCapacity);
    EXPECT_EQ(kitchen.GetCombinedGeneratedResource(), row.FoodCapacity) << "its store is full";
}

TEST_F(RoomTypes, WhatDoesNotFitIntoThePurseStaysInTheKitchen) {
    auto& kitchen = Build<GeneratorRoom>("Kitchen", House, 3);
    auto& purse = game.purse().PlayerPurse();
    const int capacity = kitchen.StoreCapacity();
    Pass(1000000);
    purse.Food = purse.GetFoodLimit() - capacity / 2;
    kitchen.AddResources(true);
    EXPECT_EQ(purse.Food, purse.GetFoodLimit());
    EXPECT_NEAR(kitchen.GetCombinedGeneratedResource(), capacity - capacity / 2, 3);
    kitchen.AddResources(true);
    EXPECT_NEAR(kitchen.GetCombinedGeneratedResource(), capacity - capacity / 2, 3) << "a full purse takes nothing";
}

TEST_F(RoomTypes, TheBarbershopTeachesAsFarAsItCan) {
    auto& barbershop = Build<TrainingRoom>("Barbershop", Barn, 10);
    const auto alpaca = Buy(1);
    alpaca->SkillLevel().CombatLevel = 14;
    Send(barbershop, alpaca);
    EXPECT_TRUE(game.jobs().HasDynamicEvent(DynamicProcess::TrainingCombat, alpaca->UniqueID));
    barbershop.UseSubmitButton(alpaca);
    EXPECT_EQ(alpaca->SkillLevel().CombatLevel, 15);
    EXPECT_FALSE(game.jobs().HasDynamicEvent(DynamicProcess::TrainingCombat, alpaca->UniqueID));
}

TEST_F(RoomTypes, WhoGivesLeastWoolMakesRoom) {
    auto& shearing = Build<ShearingRoom>("ShearingRoom", Barn, 10);
    const auto good = Buy(30), poor = Buy(3), newcomer = Buy(9);
    Send(shearing, good);
    EXPECT_FALSE(shearing.GetDependentAlpaca(Vec3(0), newcomer)) << "there is a free place";
    Send(shearing, poor);
    EXPECT_TRUE(game.jobs().HasDynamicEvent(DynamicProcess::Shearing, poor->UniqueID));
    EXPECT_EQ(shearing.GetDependentAlpaca(Vec3(0), newcomer), poor);
    Send(shearing, newcomer);
    EXPECT_EQ(newcomer->GetPlacedBuilding(), shearing.m_buildingData);
    EXPECT_FALSE(game.jobs().HasDynamicEvent(DynamicProcess::Shearing, poor->UniqueID));
}

TEST_F(RoomTypes, TheLandGrowsWithTheOffice) {
    auto& office = Build<OfficeRoom>("Office", House, 0, 6);
    const auto columns = [&](GridId grid) { return game.grids().GetGridDim(grid).x; };
    const int field = columns(Barn), house = columns(House);
    office.Upgrade(true);
    EXPECT_EQ(office.m_buildingData->Level(), 7u);
    EXPECT_EQ(columns(Barn), field + 2);
    EXPECT_EQ(columns(House), house + 1);
}

}  // namespace tundrel
