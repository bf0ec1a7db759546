#include "farm/dynamic_manager.h"

#include <gtest/gtest.h>

#include <set>

#include "core/loading_progress.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/characters/pet_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/pet.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;
using enum InventoryOwner;

namespace {

struct People : testing::Test, FarmWithRooms {
    static DynamicManager& people() { return *DynamicManager::Instance; }

    void OpenFarm() {
        grids.ReadyWithLoading();
        people().ReadyWithLoading();
        for (int i = 0; i < 600 && !people().InitIsReady; ++i) PlayFrame();
    }
    static void Drop(const Shared<Character>& character, const Shared<Building>& room) {
        people().DraggingMoveable = character;
        people().MoveDynamic(room, true);
    }
    Shared<Building> Room(const char* type) { return engine::Cast<Building>(game.inventory().GetFirstItem(type)); }
    static bool SitsIn(const Shared<Character>& character, const Shared<Building>& room) {
        for (const auto& slot : room->SpawnedMesh->Get<BaseRoom>()->GetAllRoomSlots())
            if (slot->assignedDynamic() == character) return true;
        return false;
    }
};

}  // namespace

TEST_F(People, AndTheirRoomsFillTheLoadingBar) {
    const auto share = [] { return LoadingProgress::GetObjectBarElement().Percentage; };
    EXPECT_EQ(share(), 0);
    OpenFarm();
    EXPECT_EQ(share(), 1);
}

TEST_F(People, WaitAtTheGateOnTheFirstDayAndAreTheSameOnTheNext) {
    OpenFarm();
    ASSERT_TRUE(people().InitIsReady);
    const auto herd = game.inventory().GetAlpacas(false, Init);
    const auto workers = game.inventory().GetWorker(Init);
    ASSERT_EQ(herd.size(), 3u);
    ASSERT_EQ(workers.size(), 1u);
    EXPECT_EQ(workers[0]->GetName(), "Mary");
    EXPECT_TRUE(SitsIn(workers[0], Room("Entrance")));
    std::set<int> coats;
    for (const auto& alpaca : herd) {
        EXPECT_TRUE(alpaca->SpawnedMesh && SitsIn(alpaca, Room("Entrance")));
        EXPECT_FALSE(alpaca->GetName().empty());
        coats.insert(alpaca->GetCustomView()->GetFullLook().Color0Index);
    }
    EXPECT_EQ(coats, (std::set{0, 1, 7})) << "nobody mixes them up";

    game.inventory().SaveInventory(true);
    game.Restart();
    BaseGridSystem::Instance->ReadyWithLoading();
    people().ReadyWithLoading();
    EXPECT_EQ(game.inventory().GetAlpacas(false, All).size(), 3u);
    EXPECT_EQ(game.inventory().GetItemByName("Booth").size(), 1u);
}

TEST_F(People, HaveNamesOfTheirOwn) {
    std::set<std::string> names;
    for (int i = 0; i < 40; ++i) {
        const auto alpaca = Alpaca::Create(0, 1, std::string(Alpaca::ADAULT_KEY), true, Customview{}, Me);
        alpaca->SetName(DynamicManager::PickRandomNameForAlpaca());
        EXPECT_TRUE(names.insert(alpaca->Name).second) << "there are two called " << alpaca->Name;
    }
}

TEST_F(People, BelongToThePlayerOnceHeHasGivenThemARoom) {
    OpenFarm();
    const auto alpaca = game.inventory().GetAlpacas(false, Init).at(0);
    Drop(alpaca, Room("Stable"));
    EXPECT_EQ(alpaca->Owner(), Me);
    EXPECT_TRUE(SitsIn(alpaca, Room("Stable")));
    EXPECT_FALSE(people().IsDragging());
}

TEST_F(People, AreRefusedWhereNoBedIsLeftButMayAlwaysMove) {
    OpenFarm();
    const auto newcomer = game.inventory().GetAlpacas(false, Init).at(0);
    Shared<Alpaca> last;
    while (game.inventory().GetFarmAlpacaCount() < game.inventory().GetAlpacaSize())
        last = Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, Me);
    last->SetRoomIndex(-1);
    last->SetGridID(1);
    Drop(newcomer, Room("Stable"));
    EXPECT_EQ(newcomer->Owner(), Init);
    EXPECT_FALSE(SitsIn(newcomer, Room("Stable")));
    Drop(last, Room("Stable"));
    EXPECT_TRUE(SitsIn(last, Room("Stable")));
}

TEST_F(People, LeaveNothingBehind) {
    OpenFarm();
    const auto alpaca = game.inventory().GetAlpacas(false, Init).at(0);
    const auto view = alpaca->SpawnedMesh;
    people().RemoveDynamic(alpaca->UniqueID);
    EXPECT_FALSE(view);
    EXPECT_FALSE(SitsIn(alpaca, Room("Entrance")));
    EXPECT_FALSE(game.inventory().GetItemByID(alpaca->UniqueID));
}

/// He is paid off already: whoever ends the game meanwhile does not find him at home again.
TEST_F(People, WalkOutOfTheGateForGood) {
    OpenFarm();
    const auto worker = game.inventory().GetWorker(Init).at(0);
    Drop(worker, Room("LivingQuarter"));
    NavigationManager::Instance->SetInstantToTarget(int(worker->UniqueID));
    NavigationManager::Instance->SendMoveableToGateAndDelete(worker);
    EXPECT_FALSE(SitsIn(worker, Room("LivingQuarter")));
    EXPECT_EQ(worker->Owner(), DeleteOnInit);
    for (int i = 0; i < 60 * 60 && game.inventory().GetItemByID(worker->UniqueID); ++i) PlayFrame();
    EXPECT_FALSE(game.inventory().GetItemByID(worker->UniqueID));
    EXPECT_FALSE(worker->SpawnedMesh);
}

TEST_F(People, WearOnlyWhatCanBeWorn) {
    OpenFarm();
    const auto worker = game.inventory().GetRandomHuman(1, "Worker", true, Me, HumanType::Employee);
    const auto stranger = game.inventory().GetAlpacas(false, Init).at(0);
    worker->Equipment().EquipSlots = {{SlotPosition::Wares, stranger->UniqueID}, {SlotPosition::Wares, 999999}};
    people().StartUpManager = false;  // another save was taken over
    people().ReadyWithLoading();
    for (const auto& slot : worker->Equipment().EquipSlots) EXPECT_EQ(slot.DynID, 0u);
}

/// Laboratories gave the bag a third place, which nobody sees.
TEST_F(People, HaveABagWithNoMorePlacesThanOneSees) {
    OpenFarm();
    const auto bag = game.inventory().OwnLoadout();
    bag->ChangeLevel(3);
    std::vector<Shared<UseableItem>> tricks;
    for (const char* type : {"Megaphone", "Treats", "RainCloud"}) {
        tricks.push_back(UseableItem::Create(0, 1, type, true, Me));
        bag->EquipItem(tricks.back());
    }
    people().StartUpManager = false;
    people().ReadyWithLoading();
    EXPECT_EQ(bag->GetEquippedItem().size(), 2u);
    EXPECT_EQ(tricks[2]->AssignedUniqueID, 0u);
    EXPECT_TRUE(game.inventory().GetItemByID(tricks[2]->UniqueID)) << "it lies in the store again";

    bag->ChangeLevel(3);  // with nothing in it
    people().StartUpManager = false;
    people().ReadyWithLoading();
    bag->EquipItem(tricks[2]);
    EXPECT_EQ(bag->GetEquippedItem().size(), 2u);
}

/// A laboratory that grew while its room wasn't on the screen.
TEST_F(People, HaveABagWithAsManyPlacesAsTheLaboratoryShows) {
    OpenFarm();
    Building::Create(0, 4, "Research", true, Me);
    people().StartUpManager = false;
    people().ReadyWithLoading();
    const auto bag = engine::Cast<UseablesLoadout>(game.inventory().GetFirstItem("UseablesLoadout"));
    for (const char* type : {"Megaphone", "Treats"}) bag->EquipItem(UseableItem::Create(0, 1, type, true, Me));
    EXPECT_EQ(bag->GetEquippedItem().size(), 2u);
}

TEST_F(People, BringPetsThatRoamAndGiveTheirPlacesBack) {
    OpenFarm();
    PetManager::Instance->lastAddedPet = "Cat";
    people().SpawnPetInFarm("Cat");
    const auto cat = game.inventory().GetPets(Me).at(0);
    const auto places = [&] {
        int held = 0;
        for (const auto& building : game.inventory().GetItemByIPlaceable(All))
            if (const auto room = building->SpawnedMesh ? building->SpawnedMesh->Get<BaseRoom>() : nullptr)
                for (const auto* slots : {&room->AlpacaSlots, &room->workerSlots, &room->specificSlots})
                    for (const auto& slot : *slots) held += slot->InvisBlockassignedDynamic == cat;
        return held;
    };
    for (int i = 0; i < 600 && places() == 0; ++i) PlayFrame();
    ASSERT_TRUE(cat->SpawnedMesh);
    const auto begin = cat->SpawnedMesh->WorldPosition();
    bool hasMoved = false;
    for (int i = 0; i < 60 * 60; ++i) {
        PlayFrame();
        ASSERT_LE(places(), 1);
        hasMoved |= glm::distance(cat->SpawnedMesh->WorldPosition(), begin) > 2;
    }
    EXPECT_TRUE(hasMoved);
    people().RemoveDynamic(cat->UniqueID);
    EXPECT_EQ(places(), 0);
}

}  // namespace tundrel
