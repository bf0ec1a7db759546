#include "farm/rooms/types/breeding_room.h"

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "economy/process_manager.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

namespace {

/// The first two who live there; none where one is missing.
std::pair<engine::Shared<Alpaca>, engine::Shared<Alpaca>> Parents(GridId grid, RoomId room) {
    std::pair<engine::Shared<Alpaca>, engine::Shared<Alpaca>> parents;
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
    int adults = 0;
    for (const auto owner : {InventoryOwner::Me, InventoryOwner::Breeding})
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, owner)) {
            if (alpaca->GridID != grid || alpaca->GridCellIndex != room) continue;
            if (!alpaca->isAdult()) return false;
            if (++adults <= 2 && ProcessManager::Instance->CheckExhaustedState(alpaca->UniqueID)) return false;
        }
    return adults >= 2;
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
    Inventory::Instance().SaveInventory(false);
    KVREventManager::TriggerEvent(EventName::UpdateUI);
}

engine::Shared<Alpaca> BreedingRoom::Breed(const Alpaca& a, const Alpaca& b, uint itemLevel) const {
    const bool isTaught = TutorialManager::IsRunning();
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
