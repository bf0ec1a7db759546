#include "ui/rooms/example_rooms.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/animator.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/dynamic_manager.h"
#include "farm/rooms/room_slot.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "online/farm_name.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/farm/beside_sheet.h"

namespace tundrel {

static constexpr auto Me = InventoryOwner::Me;

engine::Shared<Building> ExampleRoom(const std::string& type, uint level) {
    if (const auto room = engine::Cast<Building>(Inventory::Instance().GetFirstItem(type))) return room;
    const auto office = Inventory::Instance().GetFirstItem("Office");
    while (GamedataHandler::GetMaxBuildingLevelByHQ(type) < level && office->Level() < GamedataHandler::MAX_HQ_LEVEL)
        office->ChangeLevel(office->Level() + 1);
    auto& grids = *BaseGridSystem::Instance;
    const auto room = Building::Create(0, level, type, true, Me);
    room->IsBuilded = true;
    const auto before = std::exchange(grids.RoomType, type);
    for (const auto& grid : grids.gridSystems) {
        const auto spaces = grids.GetSlotSpaces(GridId(grid->GridID));
        if (spaces.empty()) continue;
        auto cells = spaces.front().cellsIDs;
        std::ranges::sort(cells);
        room->GridID = grid->GridID;
        room->GridIndicies->assign(cells.begin(), cells.end());
        grids.addRoom(room);
        grids.SetCells(room, CellState::Occupied);
        grids.SetMeshToGridPos(room, {});
        break;
    }
    grids.RoomType = before;
    Bus::TriggerEvent(EventName::UpdateStyle);  // the roof makes room for it
    return room;
}

void ExampleFarm() {
    auto& dynamics = *engine::world::Find<DynamicManager>();
    auto& inventory = Inventory::Instance();
    SetFarmName("Woolly Corner");
    ExampleRoom("Storage", 1)->ChangeLevel(2);  // has a place for wood
    BaseRessourcesManager::Instance->PlayerPurse().Wood = 240;
    const auto seat = [](const engine::Shared<Character>& who, const char* room) {
        if (const auto place = BaseRoom::Of(ExampleRoom(room, 1))) place->SetDynamicToRoom(who, true, {}, {});
    };
    for (const char* room : {"BoothShowcase", "Kitchen", "OnlineShop", "Spindle", "Knittery", "Tailor", "Office",
                             "Storage", "DecorationWorkshop"}) {
        dynamics.SpawnRandomWorkerInEntrance(3, Me);
        seat(inventory.GetWorker(Me).back(), room);
    }
    for (const char* room : {"BoothShowcase", "Stable", "ShearingRoom", "FitnessRoom", "Barbershop", "", ""}) {
        const auto rarity = Rarity(inventory.GetFarmAlpacaCount() % 4 + 1);
        const auto alpaca =
            dynamics.SpawnAlpacaInEntrance(4, rarity, Customview{inventory.GetRandomLookByRarity(rarity)}, Me);
        if (*room) seat(alpaca, room);
    }
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    purse.PremiumCoins = 640;
    purse.AlpacaCoins = 5600;
    purse.Food = 380;
    ChangeCounter(goods::Tickets, 58);
    PremiumItem::Create(0, 1, goods::Berry, 12, true, Me);
}

void GreetFromRoom(const Building& room) {
    const auto view = BaseRoom::Of(room);
    if (!view) return;
    if (const auto routine = view->object().Get<RoomRoutine>()) routine->ReleaseCourtines();
    for (const auto& slot : view->GetAllRoomSlots()) {
        const auto& who = slot->assignedDynamic();
        if (!who || !who->GetSpawnedMesh()) continue;
        if (const auto feelings = BaseHappinessManager::Instance) feelings->RemoveMoveable(who);
        if (const auto animator = who->GetSpawnedMesh()->GetInChildren<engine::Animator>())
            animator->SetBool("IsWaving", true);
    }
}

void ShowHouseFromNear(float left) {
    constexpr engine::Vec2 House(10, 8.5f);  // with its roof
    constexpr float Grass = 90;
    const auto stable = BaseRoom::Of(ExampleRoom("Stable", 1));
    if (!stable) return;
    ShowBetweenPapers(stable->object().WorldPosition() + engine::Vec3(House / 2.0f, 0), House, 0, Grass, left);
}

}  // namespace tundrel
