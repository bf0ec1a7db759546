#include <gtest/gtest.h>

#include "engine/render/sprite_renderer.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/characters/navigation/nav_room_modul.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;
using engine::Vec3;

namespace {

constexpr auto Me = InventoryOwner::Me;

struct Seating : testing::Test, FarmWithRooms {
    BaseRoom& Build(const std::string& type, GridId grid, int x, int y = 0, uint level = 1) {
        return *BaseRoom::Of(FarmWithRooms::Build(type, {x, y}, grid, level));
    }
    Shared<Worker> Hire() {
        const auto worker = Worker::Create(0, 1, "Worker", true, {}, Me, false);
        worker->SetRoomIndex(-1);
        return worker;
    }
    Shared<Alpaca> Buy(const char* age = "Alpaca") {
        const auto alpaca = Alpaca::Create(0, 1, age, true, std::nullopt, Me);
        alpaca->SetRoomIndex(-1);
        return alpaca;
    }
    static void Send(BaseRoom& room, const Shared<Character>& character, bool isInstant = false) {
        room.SetDynamicToRoom(character, isInstant, Vec3(0), nullptr);
    }
    static bool Holds(const BaseRoom& room, const Shared<Character>& character) {
        for (const auto& slot : room.GetAllRoomSlots())
            if (slot->assignedDynamic() == character) return character->GetPlacedBuilding() == room.m_buildingData;
        return false;
    }
    static std::string PictureOf(const BaseRoom& room) {
        const auto picture = room.object().Find("Walls")->Get<engine::SpriteRenderer>();
        return picture->IsEnabled() && picture->GetSprite() ? picture->GetSprite()->name : "";
    }
};

}  // namespace

TEST_F(Seating, PlacesOpenWithTheLevelOfTheRoom) {
    auto& kitchen = Build("Kitchen", House, 3);
    const auto first = Hire(), second = Hire();
    Send(kitchen, first);
    EXPECT_TRUE(Holds(kitchen, first));
    EXPECT_FALSE(kitchen.AssigningIsAllowed(second, true)) << "the other place opens later";
    EXPECT_TRUE(kitchen.AssigningIsAllowed(second, false)) << "but they can change places";
    Send(kitchen, second, true);
    EXPECT_TRUE(Holds(kitchen, first) && Holds(kitchen, second)) << "who was there before the game ended, stays";
}

TEST_F(Seating, WhoIsDroppedOnATakenPlaceChangesPlaces) {
    auto& kitchen = Build("Kitchen", House, 3);
    auto& sawmill = Build("LumberMill", House, 5);
    const auto cook = Hire(), sawyer = Hire(), newcomer = Hire();
    Send(kitchen, cook);
    Send(sawmill, sawyer);
    Send(kitchen, sawyer);
    EXPECT_TRUE(Holds(kitchen, sawyer));
    EXPECT_TRUE(Holds(sawmill, cook));

    Send(sawmill, newcomer);
    EXPECT_TRUE(Holds(sawmill, newcomer));
    EXPECT_EQ(cook->GridCellIndex, -1) << "he came from nowhere, so the other one has no place now";
    EXPECT_FALSE(Holds(sawmill, cook));
}

TEST_F(Seating, ChildrenStayOutOfTheLoveShack) {
    auto& shack = Build("LoveShack", Barn, 10);
    auto& stable = Build("Stable", Barn, 13);
    const auto child = Buy("Alpaca Child");
    EXPECT_FALSE(shack.AssigningIsAllowed(child, false));
    EXPECT_TRUE(stable.AssigningIsAllowed(child, false));
    Send(shack, child, true);
    EXPECT_FALSE(Holds(shack, child));
    Send(stable, child);
    EXPECT_TRUE(Holds(stable, child));
}

TEST_F(Seating, ANewcomerNeverCostsThePlayerAnAlpaca) {
    auto& stable = Build("Stable", Barn, 10);
    const auto first = Buy(), second = Buy(), third = Buy();
    for (const auto& alpaca : {first, second, third}) {
        Send(stable, alpaca);
        PlayFrame(1);
    }
    stable.MakeSpaceInRoomForAlpaca(true);
    EXPECT_TRUE(game.inventory().GetItemByID(first->UniqueID));
    EXPECT_TRUE(Holds(stable, third));
}

TEST_F(Seating, RoomsSideBySideAreOnePictureAndOneTeam) {
    auto& right = Build("Kitchen", House, 3);
    EXPECT_EQ(PictureOf(right), "room-Kitchen");
    auto& left = Build("Kitchen", House, 5);
    EXPECT_EQ(PictureOf(left), "room-Kitchen-2") << "columns run to the left there";
    EXPECT_EQ(PictureOf(right), "");
    const auto a = Hire(), b = Hire();
    Send(right, a);
    Send(right, b);
    EXPECT_EQ(left.GetAllRoomSlots().size(), 4u);
    EXPECT_TRUE(a->GetPlacedBuilding() != b->GetPlacedBuilding()) << "each has a place of his own";
}

TEST_F(Seating, StairsEndWhereNoneFollow) {
    auto& stairs = Build("Stairs", House, 2);
    EXPECT_EQ(PictureOf(stairs), "room-Stairs-top");
    Build("Stairs", House, 2, 1);
    EXPECT_EQ(PictureOf(stairs), "room-Stairs");
}

TEST_F(Seating, AnUpgradeIsPaidOnce) {
    Build("Office", House, 0, 0, 5);
    auto& kitchen = Build("Kitchen", House, 3);
    auto& purse = game.purse().PlayerPurse();
    purse = BaseRessourcesManager::Purse(0, 1000000, 0, 1000000, 1000000);
    kitchen.PreUpgrade(false);
    EXPECT_FALSE(kitchen.m_buildingData->IsBuilded);
    const int left = purse.AlpacaCoins;
    EXPECT_LT(left, 1000000);
    kitchen.PreUpgrade(false);
    EXPECT_EQ(purse.AlpacaCoins, left);
    kitchen.PreUpgrade(true);
    EXPECT_TRUE(kitchen.m_buildingData->IsBuilded);
    EXPECT_EQ(kitchen.m_buildingData->Level(), 2u);

    purse.AlpacaCoins = purse.Wood = purse.Metal = 0;
    kitchen.PreUpgrade(false);
    EXPECT_TRUE(kitchen.m_buildingData->IsBuilded) << "without money nobody comes to build";
}

/// What was being built when its job got lost is finished, one level higher.
TEST_F(Seating, AForgottenBuildingSiteIsReady) {
    Build("Office", House, 0, 0, 5);
    const auto room = Building::Create(0, 1, "Kitchen", true, Me);
    room->GridID = House;
    *room->GridIndicies = {game.grids().GetCellID(3, 0, House), game.grids().GetCellID(4, 0, House)};
    game.grids().addRoom(room);
    game.grids().SetMeshToGridPos(room, {});
    EXPECT_TRUE(room->IsBuilded);
    EXPECT_EQ(room->Level(), 2u);
}

}  // namespace tundrel
