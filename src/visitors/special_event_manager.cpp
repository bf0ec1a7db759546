#include "visitors/special_event_manager.h"

#include <algorithm>
#include <utility>

#include "core/report.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_lookups.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/dynamic_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "visitors/human_hire_special_event.h"

namespace tundrel {

using namespace engine;

static const KnownType<SpecialEventManager> known("SpecialEventManager");
Ref<SpecialEventManager> SpecialEventManager::Instance;

void SpecialEventManager::Created() {
    Instance = this;
    SaveOwners::Register(SpecialEventSaveGame::SaveKey, this, [this](bool resetData) { ResetSaveGame(resetData); });
}

// --- Does somebody come?

hiring::Story SpecialEventManager::StorySoFar() {
    const auto& inventory = Inventory::Instance();
    const auto progress = ProgressManager::Instance;
    const auto office = inventory.GetFirstItem("Office");
    hiring::Story story{.everHired = progress->GetRawValue(std::string(Worker::WORKER)).AllTimeCollectedAmount(),
                        .officeLevel = office ? office->Level() : 0,
                        .isInSecondArea = progress->AllreadyCompleted(1, 1),
                        .isInThirdArea = progress->AllreadyCompleted(2, 0)};
    for (const auto& worker : inventory.GetWorker(InventoryOwner::Me))
        story.bestTrader = std::max(story.bestTrader, worker->SkillLevel().CombatLevel);
    return story;
}

int SpecialEventManager::GetWorstProfession() {
    std::vector<hiring::Crew> crews;
    for (const int profession : {1, 2, 4, 5}) {
        const auto made = ResourceType(hiring::MasterOf[profession]);
        hiring::Crew crew{profession, {}};
        for (const auto& item : Inventory::Instance().GetItemByName(Resource::Of(made)->room, InventoryOwner::Me)) {
            const auto building = Cast<Building>(item);
            const auto room = BaseRoom::Of(building);
            if (!room) continue;
            for (const auto& slot : room->workerSlots) {
                if (building->Level() < slot->LevelDependency) continue;
                const auto worker = Cast<Worker>(slot->assignedDynamic());
                crew.skills.push_back(worker ? worker->SkillLevel().Making(made) : 0);
            }
        }
        crews.push_back(std::move(crew));
    }
    return hiring::GetWorstProfession(crews);
}

void SpecialEventManager::GetProfessionSpawnChance(Applicant& applicant, SpecialEventSaveGame& record) {
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    const int profession =
        hiring::RollProfession(record, GetWorstProfession(), purse.GetWoodLimit() > 0, purse.GetMetalLimit() > 0);
    if (profession != 0) hiring::Teach(applicant, profession, ProgressLookups::GetPlayerLevel().Level);
}

/// Somebody new, or whoever was waiting already.
Routine SpecialEventManager::ReadyWithLoading() {
    co_await NextFrame();  // a save that takes the place of another one is whole by then
    co_await Until([] { return Inventory::IsLoaded(); });
    const auto record = SpecialEventSaveGame::Change([](auto&) {});
    const bool isDue = StorySoFar().officeLevel >= hiring::FallbackOfficeLevel &&
                       hiring::IsDue(record, UnbiasedTime::GetNetworkTime().Ticks, HireHumanDailyMissionResetCount);
    if (isDue || record.SNHH) {
        // Who is needed most is seen in the rooms
        co_await Until([] { return BaseGridSystem::Instance && BaseGridSystem::Instance->AllMeshedArePlaced(); });
        resetHireHuman(!isDue);
    }
    Restore();
}

/// The first time only the clock is set.
void SpecialEventManager::resetHireHuman(bool setByMission) {
    const auto story = StorySoFar();
    const auto mission = ProgressManager::Instance->GetLastTriedLevel();
    const auto roll = [&](SpecialEventSaveGame& record) {
        const bool isSecond = story.everHired == 2;
        Applicant applicant;
        applicant.look = ItemFactory::GetRandomHumanLook(HumanType::Employee, isSecond ? 1 : -1, isSecond ? 3 : -1);
        applicant.name = DynamicManager::PickRandomNameForWorker(applicant.look.Gender);
        hiring::RollSkills(applicant, ProgressLookups::GetPlayerLevel().Level);
        if (mission == std::pair(1, 1) || mission == std::pair(2, 0)) {
            applicant.tradeLevel = mission.first == 1 ? 12 : 21;
            applicant.production = {1, 1, -1, -1};
        } else if (!isSecond) {
            GetProfessionSpawnChance(applicant, record);
        }
        return applicant;
    };

    bool wasReplaced = false;
    const auto after = SpecialEventSaveGame::Change([&](SpecialEventSaveGame& record) {
        const bool isFirst = record.HirehumanFallbackTimer == 0;
        if (!setByMission)
            record.HirehumanFallbackTimer = UnbiasedTime::GetNetworkTime().AddSeconds(hiring::ResetMinutes * 60).Ticks;
        if (!setByMission && isFirst && !record.SNHH) return;
        record.SNHH = false;
        record.DPM = 0;
        const auto applicant = roll(record);
        wasReplaced = std::erase_if(record.specialEventDatas, [](const SpecialEventData& event) {
            return event.Type == HumanHireSpecialEventKey;
        });
        record.HireHumanCounter += wasReplaced;
        record.specialEventDatas.push_back({HumanHireSpecialEventKey, applicant.ToText()});
    });
    if (wasReplaced) Report("employee_declined", {{"employee_num", after.HireHumanCounter}, {"timed_out", 1}});
}

// --- Who is here

SpecialBaseEvent* SpecialEventManager::Make(const std::string& eventType) {
    if (eventType != HumanHireSpecialEventKey) return nullptr;
    return &Object::Make(eventType, &object()).Add<HumanHireSpecialEvent>();
}

void SpecialEventManager::Restore() {
    Clear();
    for (const auto& saved : SpecialEventSaveGame::Change([](auto&) {}).specialEventDatas)
        if (auto* event = Make(saved.Type)) {
            specialBaseEvents.push_back(event);
            event->SetEventDeSerializedInformation(saved.Information);
        }
    m_isRestored = true;
    for (const auto& type : std::exchange(m_announced, {})) AddEvent(type);
}

void SpecialEventManager::AddEvent(const std::string& eventType) {
    if (!m_isRestored) return m_announced.push_back(eventType);
    const auto isThere = [&](const auto& event) { return event->GetSerializedType() == eventType; };
    if (std::ranges::any_of(specialBaseEvents, isThere)) return;
    if (auto* event = Make(eventType)) {
        event->InitSpecialEvent(true);
        specialBaseEvents.push_back(event);
        SpecialEventSaveGame::Change([&](SpecialEventSaveGame& record) {
            if (!std::ranges::count(record.allCreatedTyes, eventType)) record.allCreatedTyes.push_back(eventType);
            ++record.HireHumanCounter;
        });
    }
    saveChanges();
}

void SpecialEventManager::RemoveEvent(SpecialBaseEvent& specialBaseEvent) {
    std::erase(specialBaseEvents, &specialBaseEvent);
    specialBaseEvent.object().Destroy();
    saveChanges();
}

void SpecialEventManager::Clear() {
    for (const auto& event : std::exchange(specialBaseEvents, {}))
        if (event) event->object().Destroy();
}

void SpecialEventManager::saveChanges() const {
    if (!m_isRestored) return;
    SpecialEventSaveGame::Change([&](SpecialEventSaveGame& record) {
        record.specialEventDatas.clear();
        for (const auto& event : specialBaseEvents)
            record.specialEventDatas.push_back({event->GetSerializedType(), event->GetSerializedInformation()});
    });
}

void SpecialEventManager::ResetSaveGame(bool resetData) {
    StopAll();
    Clear();
    m_isRestored = false;
    m_announced.clear();
    SpecialEventSaveGame::Change([&](SpecialEventSaveGame& record) {
        if (resetData) record = {};
        record.allCreatedTyes.clear();
    });
    Start(ReadyWithLoading());
}

bool SpecialEventManager::CheckEventCreation(const std::string& checkedType) {
    const auto record = FileBasedPrefs::Load<SpecialEventSaveGame>(SpecialEventSaveGame::SaveKey);
    return record && std::ranges::count(record->allCreatedTyes, checkedType) > 0;
}

// --- What the farm asks

bool SpecialEventManager::CheckClick(const Camera& mainCamera) const {
    if (UIInputControllerBehaviour::DisableSpecialEvent) return false;
    return std::ranges::any_of(std::vector(specialBaseEvents),
                               [&](const auto& event) { return event && event->CheckEventClick(mainCamera); });
}

void SpecialEventManager::ShowEvents(bool on) const {
    for (const auto& event : specialBaseEvents) event->Show(on);
}

std::string SpecialEventManager::GetHumanHireName() const {
    for (auto event = specialBaseEvents.rbegin(); event != specialBaseEvents.rend(); ++event)
        if (const auto applicant = (*event)->object().Get<HumanHireSpecialEvent>()) return applicant->Offer().name;
    return "";
}

}  // namespace tundrel
