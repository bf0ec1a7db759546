#include "farm/rooms/types/breeding_room.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/item_factory.h"

namespace tundrel {

using engine::Shared;

namespace {

const engine::KnownType<BreedingRoom> known;

/// The first two who live there; none where one is missing.
std::pair<Shared<Alpaca>, Shared<Alpaca>> Parents(GridId grid, RoomId room) {
    std::pair<Shared<Alpaca>, Shared<Alpaca>> parents;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me)) {
        if (alpaca->GridID != grid || alpaca->GridCellIndex != room) continue;
        if (parents.first) {
            parents.second = alpaca;
            break;
        }
        parents.first = alpaca;
    }
    return parents;
}

}  // namespace

std::pair<uint, uint> BreedingRoom::GetParentIDs(::tundrel::GridId grid, RoomId room) {
    const auto [first, second] = Parents(grid, room);
    return {first ? first->UniqueID : 0, second ? second->UniqueID : 0};
}

uint BreedingRoom::GetCalculatedBabyLevel(::tundrel::GridId grid, RoomId room, uint breedingRoomLVL) {
    const auto [first, second] = Parents(grid, room);
    if (!second) return 0;
    const auto& a = first->SkillLevel();
    const auto& b = second->SkillLevel();
    const int skill = (a.CombatLevel + a.ProduceLevel + b.CombatLevel + b.ProduceLevel) / 2;
    const auto [lowest, end] = GamedataHandler::BreedingLevelRange(breedingRoomLVL, skill);
    return uint(engine::random::Range(lowest, end));
}

bool BreedingRoom::CanBreedingProcess(::tundrel::GridId grid, RoomId room) {
    const auto ways = NavigationManager::Instance;
    int adults = 0;
    for (const auto owner : {InventoryOwner::Me, InventoryOwner::Breeding})
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, owner)) {
            if (alpaca->GridID != grid || alpaca->GridCellIndex != room) continue;
            if (!alpaca->isAdult()) return false;
            const bool isTired = ProcessManager::Instance->CheckExhaustedState(alpaca->UniqueID);
            const bool isAway = ways && ways->IsWalking(alpaca->UniqueID);
            if (++adults <= 2 && (isTired || isAway)) return false;
        }
    return adults >= 2;
}

bool BreedingRoom::CheckBreeding(::tundrel::GridId grid, RoomId room) {
    const auto building = BaseGridSystem::Instance ? BaseGridSystem::Instance->getRoom(room, grid) : nullptr;
    return building && building->IsBuilded && !ProcessManager::Instance->RoomIslocked(grid, room) &&
           CanBreedingProcess(grid, room);
}

// --- Parents come and go

void BreedingRoom::Begin(::tundrel::GridId grid, RoomId room, const Shared<Building>& building) {
    ProcessManager::Instance->RemoveRoomEvent(RoomProcess::Breeding, grid, room);
    ProcessManager::Instance->AddRoomEvent(RoomProcess::Breeding, grid, room, building);
}

void BreedingRoom::EnterRoom(const Shared<Character>& character) {
    WorkingRoom::EnterRoom(character);
    if (BaseHappinessManager::Instance) BaseHappinessManager::Instance->RemoveMoveable(character);
    ReassignEvents();
    Bus::TriggerEvent(EventName::UpdateUI);
}

void BreedingRoom::ReassignEvents() {
    if (!IsBuilt() || !CheckBreeding(GridID, RoomID)) return;
    Begin(GridID, RoomID, m_buildingData);
    Bus::TriggerEvent(EventName::StartBreeding);
}

void BreedingRoom::StartProduce() {
    if (CheckBreeding(GridID, RoomID)) Begin(GridID, RoomID, m_buildingData);
}

/// One alone can't go on. A baby that is there already stays.
void BreedingRoom::ExitRoom(const Shared<Character>& character) {
    WorkingRoom::ExitRoom(character);
    const bool isReady = ProcessManager::Instance->IsReady(IDRef::Room(GridID, RoomID));
    if (engine::Cast<Alpaca>(character) && !isReady) {
        ProcessManager::Instance->RemoveRoomEvent(RoomProcess::Breeding, GridID, RoomID);
        if (const auto bubbles = PressableButtonSubmitManager::Instance)
            bubbles->RemoveRoomSubmitButton(GridID, RoomID);
    }
    Bus::TriggerEvent(EventName::UpdateUI);
}

void BreedingRoom::UpdateExhaustedState(const Shared<Character>&) { Bus::TriggerEvent(EventName::UpdateUI); }

void BreedingRoom::EnterRoomOnDestroy(const Shared<Character>& character, ::tundrel::GridId grid, RoomId room,
                                      const Shared<Building>& building) {
    if (engine::Cast<Alpaca>(character) && CheckBreeding(grid, room)) Begin(grid, room, building);
}

const RoomActionsData* BreedingRoom::GetProduceData() const {
    static const RoomActionsData action{"BreedBaby", "sign-heart"};
    return IsBuilt() ? &action : nullptr;
}

// --- The baby

Shared<Alpaca> BreedingRoom::Baby() const {
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Breeding))
        if (alpaca->GridID == GridID && alpaca->GridCellIndex == RoomID) return alpaca;
    return nullptr;
}

bool BreedingRoom::CheckForSubmit() {
    if (!HasBaby()) BreedByRoom();  // a parent was away when it was time
    const auto& inventory = Inventory::Instance();
    if (inventory.GetFarmAlpacaCount() < inventory.GetAlpacaSize()) return true;
    TellInPanel("AlpacaLimitReached", MessageKind::GOTOSTABLEMESSAGE);
    return false;
}

void BreedingRoom::RoomFunktionReady(::tundrel::GridId, RoomId, uint) {
    const auto baby = Baby();
    if (!baby) return ReassignEvents();
    const auto& parents = *m_buildingData->roomInformation;
    Bus::TriggerEventGeneric(EventName::PopupBreeding,
                             {EventArg{.ID = int(baby->UniqueID)},
                              EventArg{.ID = int(parents.DataValue1), .valueString = parents.StringValue1},
                              EventArg{.ID = int(parents.DataValue2), .valueString = parents.StringValue2}});
}

void BreedingRoom::BreedByRoom() {
    const auto [first, second] = Parents(GridID, RoomID);
    if (!second || !CanBreedingProcess(GridID, RoomID)) return;
    const auto baby = Breed(*first, *second, GetCalculatedBabyLevel(GridID, RoomID, m_buildingData->Level()));
    auto& remembered = *m_buildingData->roomInformation;
    remembered.DataValue1 = uint(first->GetStatID());
    remembered.StringValue1 = first->GetName();
    remembered.DataValue2 = uint(second->GetStatID());
    remembered.StringValue2 = second->GetName();
    baby->SetGridID(GridID);
    baby->SetRoomIndex(RoomID);
    baby->SetName(DynamicManager::PickRandomNameForAlpaca());
    if (std::exchange(NextBreedInstant, false)) baby->SetInstantGrowUp(true);
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEvent(EventName::UpdateUI);
}

Shared<Alpaca> BreedingRoom::Breed(const Alpaca& a, const Alpaca& b, uint itemLevel) const {
    const bool isTaught = IsTaught();
    const auto baby =
        Alpaca::Create(0, itemLevel, std::string(Alpaca::BABY_KEY), true, std::nullopt, InventoryOwner::Breeding);
    const auto asParent = [](Rarity rarity) { return rarity == Rarity::unique ? Rarity::legendary : rarity; };
    baby->SetRarity(GamedataHandler::GetBreedingProbabilityInfoData(asParent(a.ItemRarity()), asParent(b.ItemRarity()),
                                                                    *m_buildingData));
    if (isTaught) {  // everybody's first baby is as good
        if (auto& products = baby->SkillLevel().SubProductionStat; products && !products->SubStats.empty())
            products->SubStats[0] = 1;
        baby->SkillLevel().CombatLevel = 5;
        baby->SetRarity(Rarity::uncommon);
    }
    const bool isUnique = a.ItemRarity() == Rarity::unique || b.ItemRarity() == Rarity::unique;
    const float inherited = isUnique ? 0 : isTaught ? 1.0f : 0.8f;
    const auto lookOf = [](const Alpaca& parent) {
        return parent.GetCustomView() ? parent.GetCustomView()->GetFullLook() : FullLook{};
    };
    if (ItemFactory::Instance)
        baby->SetStats({ItemFactory::Instance->createLook(lookOf(a), lookOf(b), baby->ItemRarity(), inherited)});
    baby->SetEffect(Alpaca::GetRandomEffect(baby->ItemRarity(), int(itemLevel)));
    baby->SetCombatStats(Alpaca::GetCombatValues(baby->alpacaEffect.has_value(), baby->ItemRarity(),
                                                 uint(baby->SkillLevel().CombatLevel),
                                                 GamedataHandler::GetAlpacaStatTemplateData(int(itemLevel)), false));
    return baby;
}

}  // namespace tundrel
