#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_activity_manager.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/bubbles/unhappy_symbol.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/capabilities.h"
#include "farm/rooms/selection_behaviour.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/character_model.h"
#include "items/kinds/worker.h"
#include "scenes/fx_collect_items.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"
#include "ui/farm/in_game_ui.h"
#include "ui/farm/purse_bar.h"

// What a tap on a bubble hands out.
namespace tundrel {

using engine::Shared, engine::Vec3;

namespace {

/// Everybody is a little happier after a tap.
void PickHappiness(EventArg arg = {}) { Bus::TriggerEventGeneric(EventName::PickHappiness, EventArgs(std::move(arg))); }

void ShowEffect(const char* tag, const Character& character) {
    if (ObjectPooler::instance && character.SpawnedMesh)
        ObjectPooler::instance->SpawnFromPool(tag, character.SpawnedMesh->WorldPosition());
}

void ShowTraining(const Character& character) {
    ShowEffect("FX_TrainingCollect", character);
    PlaySound(SoundType::Alpaca_Training_Collect);
}

void FloatText(Vec3 place, std::string text, EventArg looks) {
    looks.valueString = std::move(text);
    Bus::TriggerEventGeneric(EventName::DisplayFloatingText, {EventArgSpec(place, std::move(looks))});
}

void ClearReadyMarker(const Shared<Building>& building) {
    const auto room = BaseRoom::Of(building);
    if (room && room->selectionBehaviour) room->selectionBehaviour->SetReadyEventState(false, *room);
}

/// The guided steps may allow a single kind of bubble. Those who leave a room take only their fights with them.
bool Answers(const PressButtonUI& bubble, bool isTap) {
    using enum PressableType;
    const bool isCreature = bubble.DynamicID != 0;
    const auto room = RoomProcess(isCreature ? 0 : bubble.EventType);
    const auto creature = DynamicProcess(isCreature ? bubble.EventType : 0);
    switch (UIInputControllerBehaviour::PressableType) {
        case NoneLocked:
            return true;
        case UseBreeding:
            return room == RoomProcess::Breeding;
        case UseShearing:
            return creature == DynamicProcess::Shearing;
        case UseTraining:
            return creature == DynamicProcess::TrainingCombat || (isTap && creature == DynamicProcess::BaseEmote);
        case UseGrowUp:
            return creature == DynamicProcess::GrowingUp;
        case UseBuilding:
            return room == RoomProcess::Building || room == RoomProcess::Upgrade;
        case AllLocked:
            return false;
    }
    return false;
}

/// A lesson that asks for somebody's wool hears a tap on himself, too.
bool IsBodyUnder(const PressButtonUI& bubble, const engine::Ray& tap) {
    const auto somebody = engine::Cast<Character>(bubble.spawnable);
    const auto body =
        somebody && somebody->SpawnedMesh ? somebody->SpawnedMesh->GetInChildren<engine::BoxCollider>() : nullptr;
    return body && body->Hit(tap);
}

void CompleteCrafting(std::vector<uint> rooms) {
    Bus::TriggerEventGeneric(EventName::CompleteCraftItem, {EventArgSpec(std::move(rooms))});
}

/// Each job of a spindle gives yarn; its rooms are told once. Returns how much there is.
int CompleteYarn(std::vector<uint> rooms) {
    const auto crafting = CraftingBehavior::Instance;
    const int amount = rooms.empty() || !crafting ? 0 : crafting->GetCraftedAmountByID(rooms[0], int(rooms.size()));
    std::ranges::sort(rooms);
    rooms.erase(std::ranges::unique(rooms).begin(), rooms.end());
    CompleteCrafting(std::move(rooms));
    return amount;
}

void TellThatItSleeps() { TellInPanel("ExhaustedAlpaca"); }

void CheerUp(const PressButtonUI& bubble) {
    const auto symbol = bubble.object().Get<UnhappySymbol>();
    const auto buttons = engine::world::Find<InGameUI>();
    if (symbol) symbol->PickSymbol(buttons ? buttons->FarmIndicatorIconPosition() : Vec3(0));
}

void Rejoice(const Shared<Character>& character) {
    if (const auto worker = engine::Cast<Worker>(character))
        return PlaySound(worker->GetSkinning().Gender == 1 ? SoundType::Humans_FemaleCheer
                                                           : SoundType::Humans_MaleCheer);
    PlaySound(SoundType::Alpaca_Reaction_Sound);
    const auto model = character->SpawnedMesh ? character->SpawnedMesh->Get<CharacterModel>() : nullptr;
    if (model) model->Trigger("Happy");
}

/// What she has earned in her room is hers, whatever sign hangs over her and whatever a lesson allows.
void HandOutWork(UniqueId id) {
    const auto& jobs = *ProcessManager::Instance;
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(id));
    const auto room = character ? BaseRoom::Of(character->GetPlacedBuilding()) : nullptr;
    if (!room || !jobs.HasEarned(id)) return;
    const bool isWool = jobs.HasDynamicEvent(DynamicProcess::Shearing, id);
    room->UseSubmitButton(character);
    if (!isWool) ShowTraining(*character);
}

void GrowUp(Alpaca& alpaca) {
    ShowEffect("FX_PuffCloud", alpaca);
    alpaca.changeItemType(std::string(Alpaca::ADAULT_KEY),
                          alpaca.SpawnedMesh ? alpaca.SpawnedMesh->WorldPosition() : Vec3(0));
    PlaySound(SoundType::Alpaca_GrowUpSymbolClick);
}

}  // namespace

// --- Whom does it meet?

bool PressableButtonSubmitManager::ClickOnButton() {
    const auto camera = engine::Camera::Main();
    if (!camera) return false;
    const auto tap = camera->ScreenRay(engine::input::GetPointer().position);
    if (!IsTaught() && (ClickOnStory(tap) || ClickOnActivity(tap))) return true;
    if (UIInputControllerBehaviour::PressableType == PressableType::AllLocked) return false;

    engine::Ref<PressButtonUI> met;
    for (const auto& bubble : pressButtonUIs)
        if ((!met || bubble->Priority < met->Priority) && Answers(*bubble, true) && bubble->IsUnder(tap)) met = bubble;
    if (!met && UIInputControllerBehaviour::PressableType != PressableType::NoneLocked)
        for (const auto& bubble : pressButtonUIs)
            if (Answers(*bubble, true) && IsBodyUnder(*bubble, tap)) met = bubble;
    if (!met) return false;
    if (met->DynamicID != 0)
        CollectFromCreature(*met);
    else if (!CollectFromRoom(*met, true))
        return false;
    Tell(HintStep::PRESSANYPRESSABLE);
    return true;
}

bool PressableButtonSubmitManager::ClickOnFinished(const Building& room) {
    const auto found = std::ranges::find_if(pressButtonUIs, [&](const auto& bubble) {
        const auto process = RoomProcess(bubble->EventType);
        return bubble->DynamicID == 0 && bubble->GridID == room.GetGridID() && bubble->RoomID == room.GetRoomID() &&
               (process == RoomProcess::Building || process == RoomProcess::Upgrade) && Answers(*bubble, true);
    });
    if (found == pressButtonUIs.end()) return false;
    const auto bubble = *found;
    if (!CollectFromRoom(*bubble, true)) return false;
    Tell(HintStep::PRESSANYPRESSABLE);
    return true;
}

bool PressableButtonSubmitManager::ClickOnStory(const engine::Ray& tap) {
    const auto bubble = std::ranges::find_if(pressButtonStory, [&](auto& bubble) { return bubble->IsUnder(tap); });
    if (bubble == pressButtonStory.end()) return false;
    if ((*bubble)->DynamicID == 0) {
        (*bubble)->object().Destroy();
        pressButtonStory.erase(bubble);
        return true;
    }
    EmergingStoryManager::Instance->ActivateStory((*bubble)->DynamicID);
    Tell(HintStep::PRESSANYSTORY);
    return true;
}

bool PressableButtonSubmitManager::ClickOnActivity(const engine::Ray& tap) {
    const auto found = std::ranges::find_if(pressButtonAcitvity, [&](auto& bubble) { return bubble->IsUnder(tap); });
    if (found == pressButtonAcitvity.end()) return false;
    const auto bubble = *found;
    const int event = bubble->EventType;
    const auto where = bubble->spawnable;
    const bool isCreature = bubble->DynamicID != 0;
    if (!isCreature) LastRemovedTick = UnbiasedTime::GetNetworkTime().Ticks;
    const bool isOfLaboratory = event == int(RoomProcess::CraftingUseable) || event == int(RoomProcess::UpgradeUseable);
    if (isCreature || !isOfLaboratory) {
        pressButtonAcitvity.erase(found);
        bubble->object().Destroy();
        if (event == (isCreature ? FarmActivityManager::Shearing : FarmActivityManager::Producing))
            FarmActivityManager::Instance->TriggerFarmActivity(where, event);
    }
    Tell(HintStep::PRESSANYACTIVITY);
    return true;
}

/// From now on there is none; it can still be read until the frame ends.
void PressableButtonSubmitManager::TakeOut(PressButtonUI& bubble) {
    std::erase_if(pressButtonUIs, [&](auto& other) { return other == &bubble; });
}

// --- Characters

void PressableButtonSubmitManager::CollectFromCreature(PressButtonUI& bubble) {
    using enum DynamicProcess;
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(bubble.DynamicID));
    if (!character) return RemoveDynamicSubmitButton(bubble.DynamicID);
    const auto alpaca = engine::Cast<Alpaca>(character);
    const auto room = BaseRoom::Of(character->GetPlacedBuilding());
    const auto handOut = [&] {
        TakeOut(bubble);
        if (room) room->UseSubmitButton(character);
        bubble.object().Destroy();
    };
    switch (DynamicProcess(bubble.EventType)) {
        case GrowingUp:
            TakeOut(bubble);
            if (alpaca) GrowUp(*alpaca);
            bubble.object().Destroy();
            PickHappiness();
            Tell(Trigger::USEGROWUP);
            break;
        case Exhausted:
            TellThatItSleeps();
            break;
        case Shearing:
            handOut();
            Tell(Trigger::USESHEARING);
            PickHappiness({.valueBool = true});
            FarmActivityManager::Instance->CheckEvent(character, FarmActivityManager::Shearing);
            break;
        case TrainingCombat: {
            const int before = alpaca ? alpaca->GetTradingPower() : 0;
            const Vec3 overHead = bubble.object().WorldPosition() + Vec3(1, 2, 0);
            handOut();
            const int gained = alpaca ? alpaca->GetTradingPower() - before : 0;
            FloatText(overHead, "+" + std::to_string(gained), {.ID = 1});
            PlaySound(SoundType::ItemCollect_Gold);
            ShowTraining(*character);
            PickHappiness();
            Tell(Trigger::USETRAINING);
            break;
        }
        case TrainingBreeding:
            handOut();
            PickHappiness();
            break;
        case TrainingProduce:
            handOut();
            ShowTraining(*character);
            PickHappiness();
            break;
        case BaseEmote: {
            TakeOut(bubble);
            ProcessManager::Instance->RemoveDynamicEvent(BaseEmote, character->UniqueID);
            CheerUp(bubble);
            PickHappiness({.ID = int(character->UniqueID)});
            Rejoice(character);
            ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "COLEM", 1);
            bubble.object().Destroy();
            break;
        }
    }
}

// --- Rooms

/// Those that are ready leave the queue; it gives what they worked for, once each.
std::vector<uint> PressableButtonSubmitManager::TakeReadyJobs(const Building& room, RoomProcess process) {
    auto& processes = *ProcessManager::Instance;
    const auto key = IDRef::Room(room.GetGridID(), room.GetRoomID());
    std::vector<uint> data;
    for (const auto& job : processes.GetTimeCallLockQueueElements(key, int(process))) {
        if (!job.IsReady()) continue;
        processes.RemoveRoomEvent(process, room.GetGridID(), room.GetRoomID());
        data.push_back(job.ED);
    }
    return data;
}

/// False when the tap goes on to the room itself.
bool PressableButtonSubmitManager::CollectFromRoom(PressButtonUI& bubble, bool isTap) {
    using enum RoomProcess;
    auto& processes = *ProcessManager::Instance;
    const auto building = BaseGridSystem::Instance->getRoom(bubble.RoomID, bubble.GridID);
    const auto room = BaseRoom::Of(building);
    if (!room) return true;
    const auto process = RoomProcess(bubble.EventType);
    const auto key = IDRef::Room(bubble.GridID, bubble.RoomID);
    const Vec3 place = bubble.object().WorldPosition();
    const auto finish = [&] {
        ClearReadyMarker(building);
        TakeOut(bubble);
        bubble.object().Destroy();
    };
    LastRemovedTick = UnbiasedTime::GetNetworkTime().Ticks;

    switch (process) {
        case Breeding:
            if (!room->CheckForSubmit()) break;
            processes.RemoveRoomEvent(Breeding, bubble.GridID, bubble.RoomID);
            finish();
            room->RoomFunktionReady(bubble.GridID, bubble.RoomID, bubble.EventData);
            if (!isTap) break;
            Tell(Trigger::USEBREEDING);
            PickHappiness();
            break;
        case RoomProcess::Building:
        case Upgrade:
            finish();
            processes.RemoveRoomEvent(process, bubble.GridID, bubble.RoomID);
            processes.CompleteWithoutSubmit(key, process);
            if (process == RoomProcess::Building && building->ItemTypeName() != "OnlineShop")
                Tell(Trigger::USEBUILDING);
            if (isTap) PickHappiness();
            break;
        case Produce:
            CompleteCrafting(TakeReadyJobs(*building, Produce));
            finish();
            if (!isTap) break;
            Tell(Trigger::USEPRODUCT);
            PickHappiness({.valueBool = true});
            break;
        case GenerateResources: {
            if (bubble.IsFull) {
                FloatText(place, LocaHelper::GetFeedbackMessageHeader("MaxStorageCapacityReached"),
                          {.valueFloat = 0.5f});
                return false;
            }
            const auto generator = room->object().Get<IGenerateable>();
            if (!generator) break;
            generator->AddResources(true);
            processes.ResetStartTime(GenerateResources, bubble.GridID, bubble.RoomID);
            finish();
            SpawnResourceItemParticle(generator->GetGeneratedType(), 1);
            Inventory::Instance().SaveInventory(false);
            PickHappiness({.valueBool = true});
            FarmActivityManager::Instance->CheckEvent(building, FarmActivityManager::Producing);
            break;
        }
        case CraftingDeco:
            CompleteCrafting(TakeReadyJobs(*building, CraftingDeco));
            finish();
            break;
        case CraftingSpindle: {
            const int amount = CompleteYarn(TakeReadyJobs(*building, CraftingSpindle));
            SpawnResourceItemParticle("Yarn", amount);
            FloatText(place, std::to_string(amount), {.valueInt = 4});
            finish();
            break;
        }
        default:
            break;
    }
    return true;
}

// --- Somebody leaves before it was collected

void PressableButtonSubmitManager::TriggerCompleteButtonDynamic(UniqueId id, GridId grid, RoomId roomID) {
    if (UIInputControllerBehaviour::PressableType != PressableType::AllLocked) AnswerWhoeverLeaves(id, grid, roomID);
    HandOutWork(id);
}

/// Her own sign, or else that of the room.
void PressableButtonSubmitManager::AnswerWhoeverLeaves(UniqueId id, GridId grid, RoomId roomID) {
    const auto find = [&](auto fits) {
        const auto found = std::ranges::find_if(pressButtonUIs,
                                                [&](auto& bubble) { return Answers(*bubble, false) && fits(*bubble); });
        return found == pressButtonUIs.end() ? engine::Ref<PressButtonUI>() : *found;
    };
    if (const auto own = find([&](auto& bubble) { return id != 0 && bubble.DynamicID == id; }))
        CompleteForCreature(*own);
    else if (const auto rooms = find([&](auto& bubble) {
                 return bubble.DynamicID == 0 && bubble.GridID == grid && bubble.RoomID == roomID;
             }))
        CompleteForRoom(*rooms);
    if (id != 0) RemoveDynamicSubmitButton(id);
}

/// What she wishes; what she has worked for she gets without a sign.
void PressableButtonSubmitManager::CompleteForCreature(PressButtonUI& bubble) {
    using enum DynamicProcess;
    const auto character = engine::Cast<Character>(Inventory::Instance().GetItemByID(bubble.DynamicID));
    if (!character) return;
    const auto process = DynamicProcess(bubble.EventType);
    if (process == Exhausted) return TellThatItSleeps();
    if (process != GrowingUp && process != BaseEmote) return;
    TakeOut(bubble);
    if (process == BaseEmote) CheerUp(bubble);
    bubble.object().Destroy();
    if (process == GrowingUp) {
        if (const auto alpaca = engine::Cast<Alpaca>(character)) GrowUp(*alpaca);
        return;
    }
    ProcessManager::Instance->RemoveDynamicEvent(BaseEmote, character->UniqueID);
    PickHappiness();
}

/// Endless work and crafting go on without him.
void PressableButtonSubmitManager::CompleteForRoom(PressButtonUI& bubble) {
    using enum RoomProcess;
    const auto process = RoomProcess(bubble.EventType);
    if (process != Breeding && process != RoomProcess::Building && process != Upgrade && process != Produce) return;
    engine::log::Error("NOT ALLOWED");
    CollectFromRoom(bubble, false);
}

// --- It flies to its counter

void PressableButtonSubmitManager::SpawnResourceItemParticle(const std::string& itemType, int level) {
    const auto finger = FX_CollectItems::PlaceOf(engine::input::GetPointer().position);
    if (!finger) return;
    const auto purse = engine::world::Find<PurseBar>();
    const auto buttons = engine::world::Find<InGameUI>();
    const auto counter = purse ? purse->IconPosition(itemType) : std::nullopt;
    const Vec3 target = counter ? *counter : buttons ? buttons->InventoryIconPosition() : Vec3(0);
    const int amount = counter ? 10 : std::min(level, 10);

    FX_CollectItems::Fly(*finger, target, itemType, amount, [isCounted = bool(counter)] {
        if (isCounted) Bus::TriggerEvent(EventName::UpdateResourceUI);
    });
    FX_CollectItems::Splash(*finger);
}

void UnhappySymbol::PickSymbol(Vec3 target) {
    const auto camera = engine::Camera::Main();
    if (!camera) return;
    const engine::Vec2 pixel(camera->WorldToScreen(object().Child(0).WorldPosition()));
    const auto origin = FX_CollectItems::PlaceOf(pixel);
    if (!origin) return;
    FX_CollectItems::Fly(*origin, target, "HappyEmote", 5);
    FX_CollectItems::Splash(*origin);
}

}  // namespace tundrel
