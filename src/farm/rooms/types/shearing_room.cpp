#include "farm/rooms/types/shearing_room.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/report.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/characters/gestures.h"
#include "farm/edit/drag_preview.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/harvest.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"

namespace tundrel {

using engine::Cast;
using engine::Shared;

namespace {

const engine::KnownType<ShearingRoom> known;

int WoolSkill(const Alpaca& alpaca) { return std::max(alpaca.SkillLevel().Making(ResourceType::Wool), 0); }

/// The wool of so many portions. An alpaca with an effect may give something else with each, or grow.
int Shear(Alpaca& alpaca, uint portions) {
    const auto give = [](ResourceType kind, float amount) {
        Overflow::Note(kind, BaseRessourcesManager::Instance->Add(kind, engine::ToInt(amount), false));
    };
    const auto effect = alpaca.GetEffect();
    int amount = GamedataHandler::GetShearingInfoData(uint(WoolSkill(alpaca))).WoolAmount, sum = 0;
    for (uint i = 0; i < portions; ++i, sum += amount) {
        if (!effect || engine::random::Range(0.0f, 1.0f) > effect->value1) continue;
        if (effect->ID == 12) amount += 3;  // from now on
        if (effect->ID == 14) give(ResourceType::Food, effect->value2);
        if (effect->ID == 15) give(ResourceType::AlpacaCoin, effect->value2);
        if (effect->ID == 16) {
            give(ResourceType::Food, effect->value3);
            give(ResourceType::AlpacaCoin, effect->value2);
        }
        if (effect->ID == 17) alpaca.ChangeLevel(alpaca.Level() + 1);
    }
    return sum;
}

void ReportWool(const std::vector<engine::Ref<RoomSlot>>& slots, int before, int wool) {
    int occupied = 0, skill = 0;
    for (const auto& slot : slots)
        if (const auto alpaca = Cast<Alpaca>(slot->assignedDynamic())) {
            ++occupied;
            skill += alpaca->SkillLevel().ProduceLevel;
        }
    Report("resources_collect", {{"resource_type", "Wool"},
                                 {"room_occupency", occupied},
                                 {"production_skill", occupied ? float(skill) / float(occupied) : 0},
                                 {"resources_current", before},
                                 {"resources_added", wool}});
}

engine::Vec3 WhereSheIsSeen(const Alpaca& alpaca, const BaseRoom& room) {
    const auto body = alpaca.SpawnedMesh;
    const auto carried = body ? DragPreview::PictureOf(*body) : nullptr;
    return (carried ? *carried : body ? *body : room.object()).WorldPosition();
}

/// The unicorn's wool comes with colour, the longer one waits the surer.
int PigmentsAfter(const Alpaca& alpaca, int seconds) {
    constexpr int Half = 1800, Most = 3;
    if (alpaca.HeroIndex != ItemFactory::UNIQUEHORN_HERO_INDEX) return 0;
    const float chance = ItemFactory::Instance->GetHeroSet(alpaca.HeroIndex).AbilityChance;
    const float share = std::clamp(float(seconds % Half) / Half, 0.0f, 1.0f);
    const bool isLucky = engine::random::Range(0.0f, 100.0f) < chance + share * (100 - chance);
    return std::min(seconds / Half + isLucky, Most);
}

}  // namespace

// --- Growing

void ShearingRoom::EnterRoom(const Shared<Character>& character) {
    WorkingRoom::EnterRoom(character);
    if (BaseHappinessManager::Instance) BaseHappinessManager::Instance->RemoveMoveable(character);
    const auto alpaca = Cast<Alpaca>(character);
    if (!alpaca || !IsBuilt() || !IsFree(*alpaca)) return;
    ProcessManager::Instance->AddDynamicEvent(IDRef::Creature(alpaca->UniqueID, GridID, RoomID),
                                              DynamicProcess::Shearing);
    Bus::TriggerEvent(EventName::UpdateUI);
}

/// Who goes is shorn first.
void ShearingRoom::ExitRoom(const Shared<Character>& character) {
    const auto bubbles = PressableButtonSubmitManager::Instance;
    if (bubbles) {
        bubbles->TriggerCompleteButtonDynamic(character->UniqueID, GridID, RoomID);
        bubbles->RemoveDynamicAcitvityButton(character->UniqueID, true);
    }
    WorkingRoom::ExitRoom(character);
    ProcessManager::Instance->RemoveDynamicEvent(DynamicProcess::Shearing, character->UniqueID);
    if (bubbles) bubbles->RemoveDynamicSubmitButton(character->UniqueID);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void ShearingRoom::UpdateExhaustedState(const Shared<Character>& character) {
    ExitRoom(character);
    EnterRoom(character);
}

void ShearingRoom::ReassignEvents() {
    if (!IsBuilt()) return;
    for (const auto& slot : AlpacaSlots) {
        const auto alpaca = Cast<Alpaca>(slot->assignedDynamic());
        if (!alpaca || !IsFree(*alpaca)) continue;
        if (BaseHappinessManager::Instance) BaseHappinessManager::Instance->RemoveMoveable(alpaca);
        const auto key = IDRef::Creature(alpaca->UniqueID, GridID, RoomID);
        ProcessManager::Instance->AddDynamicEvent(key, DynamicProcess::Shearing);
        ProcessManager::Instance->ValidateDynamicEvent(key, DynamicProcess::Shearing, 1);
    }
}

void ShearingRoom::EnterRoomOnDestroy(const Shared<Character>& character, ::tundrel::GridId grid, RoomId room) {
    const auto alpaca = Cast<Alpaca>(character);
    const auto building = alpaca ? alpaca->GetPlacedBuilding() : nullptr;
    if (!alpaca || (building && !building->IsBuilded) || !IsFree(*alpaca)) return;
    ProcessManager::Instance->AddDynamicEvent(IDRef::Creature(alpaca->UniqueID, grid, room), DynamicProcess::Shearing);
}

// --- Shearing

void ShearingRoom::UseSubmitButton(const Shared<Character>& character) {
    const auto alpaca = Cast<Alpaca>(character);
    if (!alpaca) return;
    auto& jobs = *ProcessManager::Instance;
    auto& inventory = Inventory::Instance();
    const int seconds = jobs.GetTimeTillLastReset(alpaca->UniqueID, DynamicProcess::Shearing);
    int wool = Shear(*alpaca, jobs.ResetStack(alpaca->UniqueID, DynamicProcess::Shearing));
    if (IsTaught()) wool = std::max(wool, 2);
    const auto bubbles = PressableButtonSubmitManager::Instance;

    if (const int pigments = PigmentsAfter(*alpaca, seconds); pigments > 0) {
        const ResourceItem colour(uint(pigments), goods::Pigment, InventoryOwner::Me);
        BaseRessourcesManager::Instance->AddResource(colour);
        if (bubbles) bubbles->SpawnResourceItemParticle(goods::Pigment, pigments);
        PlaySound(SoundType::ItemCollect_Product);
    }
    if (wool > 0) {
        const int before = inventory.GetCountByType("Wool");
        const auto harvest = Harvest::Of(wool);
        harvest.Show(WhereSheIsSeen(*alpaca, *this), 4);
        gestures::Rejoice(*this, Harvest::FlyingUp);
        CraftingBehavior::SpawnRawmaterial(1, "Wool", wool + harvest.bonus,
                                           alpaca->GetCustomView().value_or(Customview{}));
        if (bubbles) bubbles->SpawnResourceItemParticle("Wool", wool);
        if (const auto progress = ProgressManager::Instance) {
            progress->ChangeValue(FilterCategory::Amount, COLLECTWOOL, 1);
            progress->ChangeValue(FilterCategory::Amount, "CWOIR", wool);
        }
        ReportWool(GetAllRoomSlots(), before, wool);
    }
    PlaySound(SoundType::ItemCollect_Wool);
    Bus::TriggerEvent(EventName::UpdateUI);
}

// --- Who gives way

Shared<Alpaca> ShearingRoom::GetSwitchingAlpaca() const {
    Shared<Alpaca> least;
    for (const auto& slot : AlpacaSlots) {
        const auto alpaca = Cast<Alpaca>(slot->assignedDynamic());
        if (!alpaca && m_buildingData->Level() >= slot->LevelDependency) return nullptr;
        if (!alpaca) continue;
        if (!least || WoolSkill(*alpaca) < WoolSkill(*least)) least = alpaca;
    }
    return least;
}

Shared<Alpaca> ShearingRoom::GetDependentAlpaca(engine::Vec3, const Shared<Alpaca>&) const {
    Shared<Alpaca> least;
    for (const auto& room : Group()) {
        const auto candidate = room->GetSwitchingAlpaca();
        if (!candidate) return nullptr;
        if (!least || WoolSkill(*candidate) < WoolSkill(*least)) least = candidate;
    }
    return least;
}

}  // namespace tundrel
