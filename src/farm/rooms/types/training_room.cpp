#include "farm/rooms/types/training_room.h"

#include <algorithm>

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

using engine::Cast;
using engine::Shared;

namespace {

const engine::KnownType<TrainingRoom> known;

struct Lesson {
    const char* room;
    DynamicProcess job;
    int* (*skill)(SkillLevel& skills);  // none: nobody gets any better there
    int capPerLevel, cap;
};
const Lesson lessons[] = {
    {"Barbershop", DynamicProcess::TrainingCombat, [](SkillLevel& skills) { return &skills.CombatLevel; }, 10, 5},
    {"FitnessRoom", DynamicProcess::TrainingProduce,
     [](SkillLevel& skills) -> int* {
         auto& stats = skills.SubProductionStat;
         return stats && !stats->SubStats.empty() ? &stats->SubStats[0] : nullptr;
     },
     10, 40},
    {"ParentingClass", DynamicProcess::TrainingBreeding, [](SkillLevel&) -> int* { return nullptr; }, 10, 10},
};

const Lesson& LessonOf(const Building& building) {
    const auto found = std::ranges::find(lessons, building.ItemTypeName(), &Lesson::room);
    return found == std::end(lessons) ? lessons[2] : *found;
}

bool CanLearnMore(const Building& building, const Alpaca& alpaca) {
    auto skills = alpaca.SkillLevel();
    const int* skill = LessonOf(building).skill(skills);
    return !skill || *skill < TrainingRoom::TrainedLevelCap(building, building.Level());
}

}  // namespace

int TrainingRoom::TrainedLevelCap(const Building& building, uint level) {
    const auto& lesson = LessonOf(building);
    return lesson.capPerLevel * int(level) + lesson.cap;
}

void TrainingRoom::EnterRoom(const Shared<Character>& character) {
    WorkingRoom::EnterRoom(character);
    if (BaseHappinessManager::Instance) BaseHappinessManager::Instance->RemoveMoveable(character);
    const auto alpaca = Cast<Alpaca>(character);
    if (!alpaca || !IsBuilt() || !CanLearnMore(*m_buildingData, *alpaca) || !IsFree(*alpaca)) return;
    ProcessManager::Instance->AddDynamicEvent(IDRef::Creature(alpaca->UniqueID, GridID, RoomID),
                                              LessonOf(*m_buildingData).job);
    Bus::TriggerEvent(EventName::UpdateUI);
}

/// What is learnt already is not lost.
void TrainingRoom::ExitRoom(const Shared<Character>& character) {
    if (const auto bubbles = PressableButtonSubmitManager::Instance)
        bubbles->TriggerCompleteButtonDynamic(character->UniqueID, GridID, RoomID);
    WorkingRoom::ExitRoom(character);
    ProcessManager::Instance->RemoveDynamicEvent(LessonOf(*m_buildingData).job, character->UniqueID);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void TrainingRoom::UpdateExhaustedState(const Shared<Character>& character) {
    ExitRoom(character);
    EnterRoom(character);
}

void TrainingRoom::ReassignEvents() {
    if (!IsBuilt()) return;
    const auto job = LessonOf(*m_buildingData).job;
    for (const auto& slot : AlpacaSlots) {
        const auto alpaca = Cast<Alpaca>(slot->assignedDynamic());
        if (!alpaca || !CanLearnMore(*m_buildingData, *alpaca) || !IsFree(*alpaca)) continue;
        if (BaseHappinessManager::Instance) BaseHappinessManager::Instance->RemoveMoveable(alpaca);
        const auto key = IDRef::Creature(alpaca->UniqueID, GridID, RoomID);
        ProcessManager::Instance->AddDynamicEvent(key, job);
        ProcessManager::Instance->ValidateDynamicEvent(key, job, 1);
    }
}

void TrainingRoom::UseSubmitButton(const Shared<Character>& character) {
    const auto alpaca = Cast<Alpaca>(character);
    if (!alpaca) return;
    const auto& lesson = LessonOf(*m_buildingData);
    auto skills = alpaca->SkillLevel();
    if (int* skill = lesson.skill(skills)) {
        *skill = std::min(*skill + 1, TrainedLevelCap(*m_buildingData, m_buildingData->Level()));
        alpaca->ChangeSkillLevel(skills);
    }
    ProcessManager::Instance->RemoveDynamicEvent(lesson.job, alpaca->UniqueID);
    if (const auto bubbles = PressableButtonSubmitManager::Instance)
        bubbles->RemoveDynamicSubmitButton(alpaca->UniqueID);
    if (CanLearnMore(*m_buildingData, *alpaca))
        ProcessManager::Instance->AddDynamicEvent(IDRef::Creature(alpaca->UniqueID, GridID, RoomID), lesson.job);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void TrainingRoom::EnterRoomOnDestroy(const Shared<Character>& character, ::tundrel::GridId grid, RoomId room) {
    const auto alpaca = Cast<Alpaca>(character);
    const auto building = alpaca ? alpaca->GetPlacedBuilding() : nullptr;
    if (!building || !building->IsBuilded || !CanLearnMore(*building, *alpaca) || !IsFree(*alpaca)) return;
    ProcessManager::Instance->AddDynamicEvent(IDRef::Creature(alpaca->UniqueID, grid, room), LessonOf(*building).job);
}

}  // namespace tundrel
