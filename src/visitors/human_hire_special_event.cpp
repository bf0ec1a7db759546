#include "visitors/human_hire_special_event.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "economy/progress_lookups.h"
#include "engine/input/pointer.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/characters/human_model.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/rooms/types/service_rooms.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "trading/outcome/special_event_save.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<HireHumanObject> knownStand;

namespace {

Ref<EntranceRoom> Entrance() {
    const auto yard = Cast<Building>(Inventory::Instance().GetFirstItem("Entrance"));
    return yard && yard->SpawnedMesh ? yard->SpawnedMesh->Get<EntranceRoom>() : nullptr;
}

void TellMakers(const char* what, std::vector<ParameterElement> more = {}) {
    more.insert(more.begin(), {"employee_num", SpecialEventSaveGame::LoadOrNew().HireHumanCounter});
    Report(what, std::move(more));
}

}  // namespace

// --- At the gate

void HireHumanObject::InitHuman(std::function<void(HumanModel&)> afterLoad) {
    ItemFactory::Instance->LoadBundle(std::string(Worker::WORKER), this,
                                      [this, afterLoad = std::move(afterLoad)](Object& original) {
                                          Object& figure = original.Copy(SpawnTransform.Get());
                                          figure.SetPosition(Vec3(0));
                                          m_humanModel = figure.GetInChildren<HumanModel>(true);
                                          m_humanModel->ClickCollider = OverrideCollider;
                                          afterLoad(*m_humanModel);
                                      });
}

void HireHumanObject::SetMark(bool professional) {
    renderer->SetSprite(professional ? ProfessionalImage : NormalImage);
    renderer->object().SetActive(true);
}

/// He waves whenever he thinks that somebody is looking.
Routine HireHumanObject::Wave() {
    constexpr double Waving = 1.8, Waiting = 4;
    for (bool isWaving = true;; isWaving = !isWaving) {
        if (const auto animator = m_humanModel ? m_humanModel->Animator() : nullptr)
            animator->SetBool("IsWaving", isWaving);
        co_await Seconds(isWaving ? Waving : Waiting);
    }
}

void HumanHireSpecialEvent::Created() {
    Bus::StartListeningGeneric(EventName::SpecialEntranceEventHumanHire, this,
                               &HumanHireSpecialEvent::TriggerEventState);
}

std::string HumanHireSpecialEvent::GetSerializedType() const { return SpecialEventManager::HumanHireSpecialEventKey; }

void HumanHireSpecialEvent::SetEventDeSerializedInformation(const std::string& information) {
    m_offer = Applicant::FromText(information);
    InitSpecialEvent(false);
}

/// What he offers is settled at once, so that it can be saved; he himself is seen as soon as the yard is.
void HumanHireSpecialEvent::InitSpecialEvent(bool Created) {
    const int playerLevel = ProgressLookups::GetPlayerLevel().Level;
    if (Created) {
        m_offer.look = ItemFactory::GetRandomHumanLook(HumanType::Employee);
        m_offer.name = DynamicManager::PickRandomNameForWorker(m_offer.look.Gender);
        hiring::RollSkills(m_offer, playerLevel);
    }
    if (!hiring::FitIntoStory(m_offer, SpecialEventManager::StorySoFar(), Created) && Created)
        SpecialEventSaveGame::Change(
            [this](auto& record) { SpecialEventManager::GetProfessionSpawnChance(m_offer, record); });

    m_worker = std::make_shared<Worker>(uint(playerLevel), std::string(Worker::WORKER), m_offer.look,
                                        InventoryOwner::Me, true);
    m_worker->SetName(m_offer.name);
    m_worker->ProfessionID = m_offer.profession;
    m_worker->SkillLevel().CombatLevel = m_offer.tradeLevel;
    m_worker->SkillLevel().SubProductionStat->SubStats.assign(m_offer.production.begin(), m_offer.production.end());
    if (const auto yard = Cast<Building>(Inventory::Instance().GetFirstItem("Entrance")))
        yard->SetLoadedAction(*this, [this] { InitEvent(); });
}

void HumanHireSpecialEvent::InitEvent() {
    if (spawnedObject) spawnedObject->object().Destroy();
    const auto entrance = Entrance();
    if (!entrance) return;
    auto& stand = Template("farm/Applicant").Copy(&object(), entrance->SpecialEventSlotHuman->WorldPosition());
    spawnedObject = stand.Get<HireHumanObject>();
    spawnedObject->InitHuman([this](HumanModel& model) {
        m_worker->SetSpawnedMesh(&model.object());
        model.SkinHuman(m_worker, HumanType::Employee);
        spawnedObject->SetMark(m_worker->ProfessionID != 0);
    });
}

void HumanHireSpecialEvent::Show(bool on) {
    if (spawnedObject) spawnedObject->object().SetActive(on);
}

bool HumanHireSpecialEvent::CheckEventClick(const Camera& mainCamera) {
    if (!spawnedObject || !spawnedObject->IsUnder(mainCamera.ScreenRay(input::GetPointer().position))) return false;
    Bus::TriggerEventGeneric(
        EventName::OpenHireHumanUI,
        {EventArgSpec(m_worker, {.ID = int(m_worker->UniqueID), .valueString = m_worker->ItemTypeName()})});
    Tell(Trigger::TRIGGEROPENHIRE);
    return true;
}

// --- The answer

void HumanHireSpecialEvent::TriggerEventState(const EventArgs& answer) {
    if (answer[0].valueBool) return EventAction();
    TellMakers("employee_declined", {{"timed_out", 0}});
    ReleaseEvent();
}

void HumanHireSpecialEvent::EventAction() {
    auto& inventory = Inventory::Instance();
    const auto people = DynamicManager::Instance;
    if (!people) return;
    if (int(inventory.GetWorker(InventoryOwner::Me).size()) >= inventory.GetWorkerSize()) {
        SetFarmState(BaseState::BaseIdle);
        return TellInPanel("EmployeeLimitReached", MessageKind::GOTOLIVINGQUATER);
    }
    TellMakers("employee_hired");
    if (EmergingStoryManager::Instance) EmergingStoryManager::Instance->LockedAllHumanEvents();

    const auto worker =
        Worker::Create(0, m_worker->Level(), m_worker->ItemTypeName(), true, m_offer.look, InventoryOwner::Me, true);
    worker->SkillLevel().CombatLevel = worker->SkillLevel().ProduceLevel = 0;
    worker->ChangeSkillLevel({.CombatLevel = m_offer.tradeLevel});
    worker->SkillLevel().SubProductionStat->SubStats.assign(m_offer.production.begin(), m_offer.production.end());
    worker->ProfessionID = m_offer.profession;
    worker->SetName(m_offer.name);
    worker->ResizeEquipment(m_offer.tradeLevel);
    worker->SetGridID(people->EnterenceGrid);
    worker->SetRoomIndex(people->EntranceCell);
    worker->SetLoadedAction(*people, [worker = worker.get()] { MoveSpawnedHuman(worker->As<Worker>()); });
    const auto gate = Entrance();
    people->SpawnDynamic(worker, true,
                         spawnedObject ? spawnedObject->FeetPosition()
                         : gate        ? gate->object().WorldPosition()
                                       : Vec3(0));
    inventory.SaveInventory(false);

    ReleaseEvent();
    PlaySound(m_offer.look.Gender == 0 ? SoundType::Human_Hire_male_reaction : SoundType::Human_Hire_female_reaction);
    Bus::TriggerEvent(EventName::ScreenCancel);
}

/// He walks in: to the house while a lesson speaks of him, else wherever he likes.
void HumanHireSpecialEvent::MoveSpawnedHuman(const Shared<Worker>& worker) {
    if (!DynamicManager::Instance->GetPrioritySortedWorkerBuilding(*worker).empty()) {
        const auto entrance = Entrance();
        if (IsTaught() && entrance) {
            entrance->SetHumanSlotToHouse();
            const auto arrived = [entrance] {
                if (entrance) entrance->ResetHumanSlot();
                Tell(Trigger::HIREHUMANARRIVE);
            };
            entrance->SetDynamicToRoom(worker, false, Vec3(0), arrived, true);
        } else if (auto* house = BaseGridSystem::Instance->GetGridSystem(2)) {
            house->ApplyMoveableToInvisableRoom(worker, false);
        }
        Inventory::Instance().SaveInventory(false);
    }
    if (const auto model = worker->SpawnedMesh ? worker->SpawnedMesh->GetInChildren<HumanModel>(true) : nullptr)
        model->Trigger("Happy");
}

void HumanHireSpecialEvent::ReleaseEvent() {
    if (SpecialEventManager::Instance) SpecialEventManager::Instance->RemoveEvent(*this);
}

}  // namespace tundrel
