#include "core/calls.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "engine/base/numbers.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/jobs/walks.h"
#include "farm/room_timer.h"
#include "farm/rooms/capabilities.h"
#include "farm/rooms/construction_building.h"
#include "farm/rooms/types/generator_room.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/play_sound.h"

/// Jobs that end at once, for diamonds or an advert, and what a finished construction brings.
namespace tundrel {

namespace {

int PriceOf(int seconds, bool isBuilding, bool isOffice) {
    const auto& purse = *BaseRessourcesManager::Instance;
    return isBuilding ? purse.PremiumBuildingTimeCost(seconds, isOffice) : purse.PremiumTimeCost(seconds);
}

int DiamondsLeft() { return BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins; }

int TrainingSeconds(int skill) { return engine::ToInt(GamedataHandler::GetTrainingTime(uint(skill)) * 60.0f); }

void ValidateInstantTrackEvent(const std::string& roomType, int neededDiamonds, int neededSecs, int processTime) {
    Report("room_action_speed_up", {{"room_type", roomType},
                                    {"diamonds_used", neededDiamonds},
                                    {"diamonds_final", DiamondsLeft()},
                                    {"action_time_left", neededSecs},
                                    {"action_time_total", processTime}});
}

void TrackBuildingSpeedUp(const Building& building, RoomProcess process, int price, int left) {
    const uint level = building.Level() + (process == RoomProcess::Upgrade ? 1 : 0);
    const auto& row = GamedataHandler::GetBuildingInfoData(building.ItemTypeName(), level);
    const float minutes = row.BuildingTime * float(building.combinedRooms->size());
    Report("build_room_speed_up", {{"room_type", building.ItemTypeName()},
                                   {"diamonds_used", price},
                                   {"diamonds_final", DiamondsLeft()},
                                   {"build_time_left", left},
                                   {"build_time_total", engine::ToInt(60 * minutes)}});
}

/// All rooms that work together with this one, and the one that leads them.
struct Group {
    engine::Shared<Building> controller;
    std::vector<engine::Shared<Building>> rooms;

    explicit Group(const engine::Shared<Building>& member) : controller(member) {
        const auto grids = BaseGridSystem::Instance;
        const GridId grid = member->GetGridID();
        if (const auto leader = grids->getRoom(RoomId(member->controllerRoom()), grid)) controller = leader;
        for (const int id : *controller->combinedRooms)
            if (auto room = grids->getRoom(RoomId(id), grid)) rooms.push_back(std::move(room));
    }
};

/// A room raises its group itself; one that isn't on the screen can't.
void Raise(const Group& group) {
    const auto leader = BaseRoom::Of(*group.controller);
    if (const auto room = leader ? leader->object().Get<IUpgradeable>() : nullptr) return room->Upgrade(true);
    for (const auto& member : group.rooms) {
        member->IsBuilded = true;
        member->roomInformation->wasCombinedOnUpgrade = false;
        member->ChangeLevel(member->Level() + 1);
        ProcessManager::Instance->RemoveAllEventsFromRoom(member->GetGridID(), member->GetRoomID());
    }
    for (const auto& member : group.rooms) member->CheckCombine(true);
}

/// A new room begins to produce now; the others hold more together with it. What waits in a room that grows stays
/// there.
void RestartProduction(const Group& group, const Building* built) {
    for (const auto& room : group.rooms) {
        if (!MayHold(room->ItemTypeName(), RoomProcess::GenerateResources)) return;
        const auto body = BaseRoom::Of(*room);
        if (room.get() == built)
            room->roomInformation->enterLists = {{.EnterTime = Now()}};
        else if (const auto generator = body ? body->object().Get<IGenerateable>() : nullptr)
            generator->ResetSingleResourceCap(*body);
    }
}

void Refresh(const Group& group) {
    for (const auto& room : group.rooms) {
        const auto body = BaseRoom::Of(*room);
        if (body) {
            body->SetMesh(true);
            body->UpdateBuildingState();
        }
        if (const auto bubbles = PressableButtonSubmitManager::Instance)
            bubbles->RemoveRoomSubmitButton(room->GetGridID(), room->GetRoomID());
        if (const auto generator = body ? body->object().Get<IGenerateable>() : nullptr) generator->StartGenerating();
    }
    GamedataHandler::UpdatePlayerLevel();
    Inventory::Instance().SaveInventory(false);
}

void Celebrate(const Building& building) {
    if (const auto room = BaseRoom::Of(building)) ConstructionBuilding::Of(*room).Celebrate(building);
    Bus::TriggerEvent(EventName::UpdateNewBuildingIndicator);
}

}  // namespace

// --- Pay

int ProcessManager::CompleteQueueTime(const IDRef& key) const {
    const auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    if (!jobs || jobs->empty()) return 0;
    if (key.IsCreature() && Holds(*jobs, DynamicProcess::Shearing)) {
        if (IsReady(key)) return 0;
        const auto& rates = GamedataHandler::GetPremiumTransferData(true, false);
        return engine::ToInt(rates.MinDiamond * float(rates.ShearingFullFill) * 60.0f);
    }
    return engine::ToInt(std::max(0.0, double(ToSeconds(jobs->back().EndTicks() - Now()))));
}

bool ProcessManager::CheckIDCost(const IDRef& key, bool isBuilding, bool isOffice) {
    return CheckCost(CompleteQueueTime(key), isBuilding, isOffice);
}

bool ProcessManager::CheckCost(int neededSecs, bool isBuilding, bool isOffice) {
    return CheckCostByCoin(PriceOf(neededSecs, isBuilding, isOffice));
}

bool ProcessManager::CheckCostByCoin(int neededCoins) {
    if (neededCoins < 0) return false;
    if (neededCoins <= DiamondsLeft())
        return neededCoins == 0 || BaseRessourcesManager::Instance->AddPremiumCoins(-neededCoins, true);
    OpenPremiumShop({ShopLayer::Diamonds}, "Resource Redirect");
    return false;
}

// --- Finish

void ProcessManager::FinishRoomEvent(const IDRef& key, bool payDiamonds) {
    if (!timeCallProcess.timeCallProcess.ContainsKey(key)) return;
    const GridId grid(key.GID);
    const RoomId id(key.RID);
    const auto room = BaseGridSystem::Instance ? BaseGridSystem::Instance->getRoom(id, grid) : nullptr;
    const bool isOffice = room && room->ItemTypeName() == "Office";
    const bool isConstruction =
        HasRoomEvent(RoomProcess::Building, id, grid) || HasRoomEvent(RoomProcess::Upgrade, id, grid);
    const int left = CompleteQueueTime(key);
    const int price = PriceOf(left, isConstruction, isOffice);
    if (payDiamonds && !CheckCostByCoin(price)) return;
    PlaySound(SoundType::SpeedUp);
    if (key.DID != 0)
        FinishCreature(key, price, left);
    else
        FinishRoom(key, price, left);
}

void ProcessManager::FinishCreature(const IDRef& key, int price, int left) {
    const auto alpaca = engine::Cast<Alpaca>(Inventory::Instance().GetItemByID(key.DID));
    const auto room = alpaca ? alpaca->GetPlacedBuilding() : nullptr;
    const std::string roomType = room ? room->ItemTypeName() : "";
    auto& jobs = timeCallProcess.timeCallProcess[key];
    for (auto& job : jobs) {
        if (job.Is(DynamicProcess::Shearing)) {  // its container is full, and the wool grows on from there
            const uint capacity = room ? GamedataHandler::GetShearingContainerCapacity(*room, 0) : job.ED2;
            job.ED = job.ED2 = capacity;
            job.ST = Now() - (std::int64_t(job.MS) - job.TI) * DateTime::PerSecond;
            Save();
            return ValidateInstantTrackEvent(roomType, price, left, int(capacity) * 30);
        }
        if (alpaca && job.Is(DynamicProcess::TrainingCombat))
            ValidateInstantTrackEvent(roomType, price, left, TrainingSeconds(alpaca->SkillLevel().CombatLevel));
        if (alpaca && job.Is(DynamicProcess::TrainingProduce))
            ValidateInstantTrackEvent(roomType, price, left, TrainingSeconds(alpaca->SkillLevel().ProduceLevel));
    }
    for (auto& job : jobs) job.Finish();
    Save();
}

void ProcessManager::FinishRoom(const IDRef& key, int price, int left) {
    using enum RoomProcess;
    auto& table = timeCallProcess.timeCallProcess;
    const int total = table[key].empty() ? 0 : table[key].back().MS;
    for (auto& job : table[key]) job.Finish();

    // A completed construction changes the table, and may take the key out of it
    std::size_t at = 0;
    while (const auto* jobs = table.Find(key)) {
        if (at >= jobs->size()) break;
        const auto process = RoomProcess((*jobs)[at].ET);
        if (process == RoomProcess::Building || process == Upgrade) {
            table[key].erase(table[key].begin() + std::ptrdiff_t(at));
            if (const auto timers = TimerDrawer::Instance) timers->RemoveRoomTimer(GridId(key.GID), RoomId(key.RID));
            if (const auto building = RoomAt(key)) TrackBuildingSpeedUp(*building, process, price, left);
            CompleteWithoutSubmit(key, process);
            continue;
        }
        if (process == Breeding || process == Produce || process == CraftingDeco || process == CraftingSpindle) {
            const auto building = RoomAt(key);
            ValidateInstantTrackEvent(building ? building->ItemTypeName() : "", price, left, total);
        }
        ++at;
    }
    Save();
}

void ProcessManager::FinishElementsInQueue(const IDRef& key, int count) {
    auto* jobs = timeCallProcess.timeCallProcess.Find(key);
    if (!jobs) return;
    int finished = 0;
    const TimeCallLockProcess* before = nullptr;
    for (auto& job : *jobs) {
        if (!before || finished < count) {
            finished += job.MS != 0;
            if (job.MS != 0) job.Finish();
        } else {
            job.Follow(*before);
        }
        before = &job;
    }
}

// --- The room stands, or has grown

void ProcessManager::BuildingRoomEvent(const engine::Shared<Building>& building) {
    RemoveRoomEvent(RoomProcess::Building, building->GetGridID(), building->GetRoomID());
    PutIntoUse(building);
    Celebrate(*building);
}

void ProcessManager::PutIntoUse(const engine::Shared<Building>& building) {
    GeneratorRoom::SettleAll();
    building->IsBuilded = true;
    building->CheckCombine(true);
    const Group group(building);
    RestartProduction(group, building.get());
    Refresh(group);
}

void ProcessManager::UpgradeRoomEvent(const engine::Shared<Building>& building) {
    GeneratorRoom::SettleAll();
    const Group before(building);
    Raise(before);
    for (const auto& room : before.rooms)
        if (const auto body = BaseRoom::Of(*room)) body->ReassignEvents();
    const Group group(building);  // others of that level may have joined
    RestartProduction(group, nullptr);
    Refresh(group);
    if (group.controller->ItemTypeName() == "Storage") Bus::TriggerEvent(EventName::UpdateResourceUI);
    Celebrate(*building);
}

void ProcessManager::CompleteWithoutSubmit(const IDRef& key, RoomProcess process) {
    const auto building = RoomAt(key);
    if (!building || (process != RoomProcess::Building && process != RoomProcess::Upgrade)) return Save();
    const std::string type = building->ItemTypeName();
    if (process == RoomProcess::Upgrade)
        UpgradeRoomEvent(building);
    else
        BuildingRoomEvent(building);

    const auto grids = BaseGridSystem::Instance;
    if (grids && grids->preCombineSelectedRoom) {  // the panel shows the changed room
        const auto selected = Group(grids->preCombineSelectedRoom).controller;
        SelectNoRoom();
        SelectRoom(*selected);
    }
    Bus::TriggerEvent(EventName::UpdateStyle);
    if (process == RoomProcess::Building && type == "Barbershop" && !HasLearned(Lesson::Training))
        BeginLesson(Lesson::Training);
    Report("build_room_finished", {{"room_type", type}, {"room_level", building->Level()}});
    Save();
}

}  // namespace tundrel
