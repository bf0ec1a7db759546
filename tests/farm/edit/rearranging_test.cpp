#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "core/unbiased_time.h"
#include "engine/app/headless.h"
#include "engine/render/camera.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "support/new_farm.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr GridId House(2);

/// The first farm, and a player who moves its rooms about. What its panels raise, the play raises.
struct Rearranging {
    Headless game;
    BaseGridSystem* grids = nullptr;

    Rearranging() {
        OpenFarm(game);
        grids = BaseGridSystem::Instance.Get();
    }
    void Enter(BaseState state) {
        Bus::TriggerEventWithID(EventName::SetState, int(state));
        game.Run(0.1);
    }
    Shared<Building> At(GridPos cell) { return grids->getRoom(grids->GetCellID(cell.x, cell.y, House), House); }
    void TakeOut(GridPos cell) {
        Bus::TriggerEventGeneric(EventName::EditMode_RemoveRoom,
                                 {EventArg{.ID = House, .valueInt = At(cell)->controllerRoom()}});
    }
    void PutDown(const std::string& type, GridPos cell) {
        for (const auto& record : grids->editorDeleteCopies)
            if (record.NewGridID == 0 && record.building->ItemTypeName() == type) {
                grids->selectedDeletedCopie = record.building;
                record.building->combinedRooms = std::make_shared<std::vector<int>>(record.Combined);
            }
        Enter(BaseState::EditBuilding);
        const Vec3 middle = grids->GetRealPosByGridcoords(cell, House, 1) + Vec3(grids->cellSize / 2.0f, 0);
        const Vec2 pixel = Vec2(Camera::Main()->WorldToScreen(middle));
        game.Tap(pixel.x, pixel.y);
        game.Run(0.1);
    }
    /// Everything that is owned on the farm, with its place.
    static std::string Described() {
        std::string text;
        for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::All)) {
            if (room->ItemTypeName() == "Field") continue;
            text += room->ItemTypeName() + " " + std::to_string(room->UniqueID) + " at " +
                    std::to_string(room->GridID) + ":" + std::to_string(room->GetRoomID()) + " of " +
                    std::to_string(int(room->Owner())) + "\n";
        }
        return text;
    }
};

}  // namespace

TEST(Rearranging, NothingHasHappenedWhenThePlayerThinksBetterOfIt) {
    Rearranging farm;
    const auto before = farm.Described();
    farm.Enter(BaseState::Edit);
    EXPECT_TRUE(farm.grids->EditingIsValid());
    EXPECT_EQ(farm.grids->GetCellState(0, 3, GridId(1)), CellState::Locked) << "nothing comes over the gate";
    farm.TakeOut({0, 1});
    EXPECT_EQ(farm.grids->HasUnassignRooms(), 1);
    EXPECT_FALSE(farm.grids->EditingIsValid());
    farm.Enter(BaseState::BaseIdle);
    EXPECT_EQ(farm.Described(), before);
    EXPECT_TRUE(farm.At({0, 1})->SpawnedMesh);
}

TEST(Rearranging, TwoRoomsChangePlacesWithTheirJobsAndInhabitants) {
    Rearranging farm;
    const auto home = farm.At({0, 1}), store = farm.At({3, 0});
    ASSERT_EQ(home->ItemTypeName(), "LivingQuarter");
    ASSERT_EQ(store->ItemTypeName(), "Storage");
    const auto worker = Inventory::Instance().GetWorker(InventoryOwner::All).at(0);
    worker->ChangeOwner(InventoryOwner::Me, false);
    worker->SetGridID(House);
    worker->SetRoomIndex(home->GetRoomID());
    auto& jobs = ProcessManager::Instance->timeCallProcess.timeCallProcess;
    jobs.Set(IDRef::Room(House, home->GetRoomID()),
             {{.ST = UnbiasedTime::GetNetworkTime().Ticks, .MS = 5000, .ET = int(RoomProcess::Upgrade)}});

    farm.Enter(BaseState::Edit);
    farm.TakeOut({0, 1});
    farm.TakeOut({3, 0});
    farm.PutDown("LivingQuarter", {3, 0});
    farm.PutDown("Storage", {0, 1});
    EXPECT_EQ(farm.grids->baseState, BaseState::Edit);
    ASSERT_EQ(farm.grids->HasUnassignRooms(), 0);
    EXPECT_EQ(farm.grids->HasOverhangingRooms(), 0);
    EXPECT_TRUE(farm.grids->SwitchingIsValid());
    Bus::TriggerEvent(EventName::AssignEditing);
    farm.Enter(BaseState::BaseIdle);

    const auto newHome = farm.At({3, 0});
    ASSERT_TRUE(newHome && farm.At({0, 1}));
    EXPECT_EQ(newHome->ItemTypeName(), "LivingQuarter");
    EXPECT_EQ(farm.At({0, 1})->ItemTypeName(), "Storage");
    EXPECT_EQ(worker->GetPlacedBuilding(), newHome);
    EXPECT_TRUE(ProcessManager::Instance->HasRoomEvent(RoomProcess::Upgrade, newHome->GetRoomID(), House));
    EXPECT_FALSE(ProcessManager::Instance->HasRoomEvent(RoomProcess::Upgrade, farm.At({0, 1})->GetRoomID(), House));
    EXPECT_TRUE(Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor).empty());
    EXPECT_EQ(Inventory::Instance().GetItemByName("Storage").size(), 1u);
}

TEST(Rearranging, AMissingFloorIsNoticed) {
    Rearranging farm;
    farm.Enter(BaseState::Edit);
    farm.TakeOut({0, 0});
    EXPECT_EQ(farm.grids->HasOverhangingRooms(), 1) << "the living quarter hangs in the air";
}

}  // namespace tundrel
