#include "farm/rooms/types/generator_room.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/base/clock.h"
#include "engine/base/numbers.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/characters/gestures.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/harvest.h"
#include "farm/rooms/selection_behaviour.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/play_sound.h"

namespace tundrel {

using engine::Shared;

namespace {

const engine::KnownType<GeneratorRoom> known;

/// How the rooms that make something differ, in the order of Resources.
struct Product {
    const char* counter;
    float tickPhase;  // they don't all look at the same moment
    float leastFill;  // of its store, before it asks to be collected
    bool isForBeginners;
};
constexpr Product products[] = {{"CGIR", 0.1f, 0.015f, true},
                                {"CFIR", 0.2f, 0.015f, true},
                                {"CWIR", 0.3f, 0.02f, false},
                                {"CMIR", 0.4f, 0.02f, false}};

const Resource& MadeIn(const BaseRoom& room) {
    const auto* made = Resource::MadeIn(room.m_buildingData->ItemTypeName());
    return made ? *made : Resources[0];
}
const Product& ProductOf(const BaseRoom& room) { return products[int(MadeIn(room).type)]; }

const RessourceInfoData& Row(const Building& building) { return GamedataHandler::GetResourceData(building); }

int Saturated(double amount) {
    constexpr double most = std::numeric_limits<int>::max(), least = std::numeric_limits<int>::lowest();
    return std::isnan(amount) ? 0 : int(std::clamp(amount, least, most));
}

int SkillOf(const Worker& worker, const BaseRoom& room) { return worker.SkillLevel().Making(MadeIn(room).type); }

std::vector<Shared<Worker>> WorkersIn(const BaseRoom& room) {
    std::vector<Shared<Worker>> workers;
    for (const auto& slot : room.workerSlots)
        if (const auto worker = engine::Cast<Worker>(slot->assignedDynamic())) workers.push_back(worker);
    return workers;
}

int PointsOf(const BaseRoom& room) {
    int points = 0;
    for (const auto& worker : WorkersIn(room)) {
        if (auto& stats = worker->SkillLevel().SubProductionStat) stats->UpdateState();
        points += SkillOf(*worker, room);
    }
    return points;
}

}  // namespace

// --- How much

int GeneratorRoom::GetGeneratedResourceData(const Building& building) {
    const auto& row = Row(building);
    const auto& entries = building.roomInformation->enterLists;
    double amount = 0;
    for (std::size_t i = 0; i < entries.size(); ++i) {
        const auto end = i + 1 < entries.size() ? entries[i + 1].EnterTime : Now();
        const auto seconds = (end - entries[i].EnterTime) / DateTime::PerSecond;
        amount += row.PerSecond(float(entries[i].DynamicProductionPoints)) * float(seconds);
    }
    return Saturated(amount);
}

int GeneratorRoom::StoreCapacity() const {
    return int(Group().size()) * (Row(*m_buildingData).*MadeIn(*this).capacity);
}

int GeneratorRoom::GetCombinedGeneratedResource() const {
    if (!IsController()) return 0;
    double amount = 0;
    for (const auto& room : Group()) amount += GetGeneratedResourceData(*room->m_buildingData);
    return std::min(Saturated(amount), StoreCapacity());
}

float GeneratorRoom::GetDynamicMultiplier() const { return Row(*m_buildingData).DynamicMultiplier; }

float GeneratorRoom::GetCurrentPer30Sec() const {
    const auto& entries = m_buildingData->roomInformation->enterLists;
    const float base = float(Row(*m_buildingData).BaseProductionPerHalfMin);
    return entries.empty() ? base : GetDynamicMultiplier() * float(entries.back().DynamicProductionPoints) + base;
}

int GeneratorRoom::GetCurrentRessourcePerHour() const {
    if (!IsController()) return 0;
    int amount = 0;
    for (const auto& room : Group())
        if (const auto generator = room->object().Get<IGenerateable>())
            amount += engine::ToInt(engine::RoundEven(generator->GetCurrentPer30Sec() * 2 * 60));
    return amount;
}

std::string GeneratorRoom::GetGeneratedType() const { return MadeIn(*this).item; }

// --- Is it worth a visit?

void GeneratorRoom::Frame() {
    updateTime += engine::clock::Delta();
    if (updateTime <= 1) return;
    updateTime = 0;
    const auto grids = BaseGridSystem::Instance;
    if (grids && grids->baseState == BaseState::BaseIdle) UpdateMinPopup();
}

void GeneratorRoom::UpdateMinPopup() {
    constexpr int BeginnersAmount = 99;
    if (!m_buildingData) return;
    const auto& product = ProductOf(*this);
    const int amount = GetCombinedGeneratedResource();
    const bool isBeginning = product.isForBeginners && Inventory::Instance().GetHQLevel() < 3;
    const bool isEnough =
        isBeginning ? amount > BeginnersAmount : float(StoreCapacity()) * product.leastFill <= float(amount);
    m_minPopupState = amount < 0 || isEnough;
    const bool isTaughtLater = !HasLearned(Lesson::Building);
    if (MadeIn(*this).type == ResourceType::Food && isTaughtLater) m_minPopupState = false;
}

// --- Collecting

void GeneratorRoom::AddResources(bool wasPicked) {
    const auto& resource = MadeIn(*this);
    int amount = GetCombinedGeneratedResource();
    if (amount < 0) amount = 1;  // the clock was set back
    const int held = resource.Held(), space = resource.Limit() - held;
    const int fitting = std::min(amount, space);
    if (fitting <= 0) return;
    const int bonus = Harvest::Of(amount).bonus;
    const int paid = amount + bonus - BaseRessourcesManager::Instance->Add(resource.type, amount + bonus, false);

    if (wasPicked) {
        const auto workers = WorkersIn(*this);
        int skill = 0;
        for (const auto& worker : workers) skill += SkillOf(*worker, *this);
        const int mean = workers.empty() ? 0 : skill / int(workers.size());
        Report("resources_collect", {{"resource_type", resource.item},
                                     {"room_occupency", workers.size()},
                                     {"production_skill", mean},
                                     {"resources_current", held},
                                     {"resources_added", paid}});
    }
    if (ProgressManager::Instance)
        ProgressManager::Instance->ChangeValue(FilterCategory::Amount, ProductOf(*this).counter, paid);
    if (selectionBehaviour) Harvest{fitting, bonus}.Show(selectionBehaviour->CenterOfBorder(*this), int(resource.type));
    PlayCollected(resource.type);
    gestures::Rejoice(*this, Harvest::FlyingUp);

    Spread(amount - fitting, Group(), true);  // what found no place stays
    UpdateMinPopup();
}

/// Each gets an equal share, to the last piece.
void GeneratorRoom::Spread(int kept, const std::vector<engine::Ref<BaseRoom>>& rooms, bool notesNothing) const {
    int left = int(rooms.size());
    for (const auto& room : rooms) {
        const int share = kept / left--;
        Rebase(*room, share, notesNothing);
        kept -= share;
    }
}

/// Its record begins anew, as if the base production alone had made what is kept. Whole seconds count: rounded down,
/// each new record would lose some.
void GeneratorRoom::Rebase(BaseRoom& room, int kept, bool notesNothing) const {
    const int perHalfMinute = Row(*room.m_buildingData).BaseProductionPerHalfMin;
    const std::int64_t seconds = perHalfMinute == 0 ? 0 : (std::int64_t(kept) * 30 + perHalfMinute - 1) / perHalfMinute;
    auto& entries = room.m_buildingData->roomInformation->enterLists;
    entries.clear();
    if (seconds != 0 || notesNothing) entries.push_back({.EnterTime = Now() - seconds * DateTime::PerSecond});
    entries.push_back({.EnterTime = Now(), .DynamicProductionPoints = PointsOf(room)});
}

void GeneratorRoom::ResetSingleResourceCap(BaseRoom& room) {
    const auto& building = *room.m_buildingData;
    Rebase(room, std::min(GetGeneratedResourceData(building), Row(building).*MadeIn(*this).capacity), true);
}

void GeneratorRoom::ResetProducedRessources() {
    if (IsController()) Spread(GetCombinedGeneratedResource(), Group(), false);
}

/// What waits is as much as before: at the new pace the same time would have made more, and a full room filled the new
/// shelves, too.
void GeneratorRoom::Upgrade(bool InstantUpgrade) {
    const bool isGrown = InstantUpgrade && IsController();
    const auto group = Group();
    const int waiting = GetCombinedGeneratedResource();
    WorkingRoom::Upgrade(InstantUpgrade);
    if (isGrown) Spread(waiting, group, true);
}

void GeneratorRoom::SettleAll() {
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me))
        if (const auto generator = room->SpawnedMesh ? room->SpawnedMesh->Get<GeneratorRoom>() : nullptr)
            generator->ResetProducedRessources();
}

// --- Beginning

void GeneratorRoom::SetGridAndID(::tundrel::GridId grid, RoomId room, const Shared<Building>& buildingData) {
    WorkingRoom::SetGridAndID(grid, room, buildingData);
    updateTime = ProductOf(*this).tickPhase;
    if (IsController() && buildingData->Owner() == InventoryOwner::Me) {
        if (Group().size() == buildingData->combinedRooms->size())
            ResetRessourcesStorageCapacity();
        else
            Bus::StartListening(EventName::IsCompletedLoadedAndStyled, this,
                                &GeneratorRoom::ResetRessourcesStorageCapacity);
    }
    for (const auto& slots : {AlpacaSlots, workerSlots})
        for (const auto& slot : slots) slot->OnSlotChangeAction = [this] { UpdateSlots(); };
}

void GeneratorRoom::ResetRessourcesStorageCapacity() {
    if (!IsController()) return;
    for (const auto& room : Group())
        if (room->m_buildingData->IsBuilded) GiveJob(*this);
    ResetProducedRessources();  // the faster of two may hold what the other has room for
}

void GeneratorRoom::StartGenerating() {
    ResetProducedRessources();
    GiveJob(*this);
}

/// It shows the bubble as soon as there is enough.
void GeneratorRoom::GiveJob(const BaseRoom& room) const {
    const auto jobs = ProcessManager::Instance;
    if (jobs && !jobs->HasRoomEvent(RoomProcess::GenerateResources, room.RoomID, room.GridID))
        jobs->AddRoomEvent(RoomProcess::GenerateResources, room.GridID, room.RoomID, room.m_buildingData);
}

std::vector<IDRef> GeneratorRoom::GetProcesses() const {
    return ProcessManager::Instance->GetProcessesByRoom(GridID, RoomID, true);
}

// --- Workers

void GeneratorRoom::UpdateSlots() {
    m_buildingData->roomInformation->enterLists.push_back(
        {.EnterTime = Now(), .DynamicProductionPoints = PointsOf(*this)});
    if (!IsBuilt() || !BaseGridSystem::Instance || !BaseGridSystem::Instance->InitIsReady) return;
    Report("room_action_changed", {{"room_type", m_buildingData->ItemTypeName()},
                                   {"room_occupency", WorkersIn(*this).size()},
                                   {"room_productivity_rate", GetCurrentRessourcePerHour()}});
}

Shared<Worker> GeneratorRoom::GetSwitchingWorker() const {
    const auto workers = WorkersIn(*this);
    const uint level = m_buildingData->Level();
    const auto isFree = [&](auto& slot) { return level >= slot->LevelDependency && !slot->assignedDynamic(); };
    if (workers.empty() || std::ranges::any_of(workerSlots, isFree)) return nullptr;
    return *std::ranges::min_element(workers, {}, [this](auto& worker) { return SkillOf(*worker, *this); });
}

/// The weakest of the group gives way, as long as nobody's place is free.
Shared<Worker> GeneratorRoom::GetDependentWorker(engine::Vec3, const Shared<Worker>&) const {
    Shared<Worker> weakest;
    for (const auto& room : Group()) {
        const auto candidate = room->GetSwitchingWorker();
        if (!candidate) return nullptr;
        if (!weakest || SkillOf(*candidate, *this) < SkillOf(*weakest, *this)) weakest = candidate;
    }
    return weakest;
}

int BaseRessourcesManager::GetOverallResourceProductionPerHour(const std::string& key) const {
    int amount = 0;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me)) {
        const auto room = building->SpawnedMesh ? building->SpawnedMesh->Get<GeneratorRoom>() : nullptr;
        if (room && room->GetGeneratedType() == key) amount += room->GetCurrentRessourcePerHour();
    }
    return amount;
}

}  // namespace tundrel
