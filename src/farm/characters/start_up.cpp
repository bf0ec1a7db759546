#include <algorithm>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "farm/base_grid_system.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "farm/new_farm.h"
#include "farm/scene/farm_scene.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/pet.h"
#include "items/kinds/slots.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

// The farm becomes ready: what was left over goes, what is missing comes, and everybody is shown.
namespace tundrel {

using enum InventoryOwner;

namespace {

void RemoveLeftovers() {
    auto& inventory = Inventory::Instance();
    for (const auto owner : {TradingObjects, TradingResultEnemy, TradingResultPlayer, DeleteOnInit})
        for (const auto& item : inventory.GetItemsByOwner(owner)) inventory.Remove(item);
    for (const auto& product : inventory.GetProducts(TradingMission, true)) product->Delete();
    for (const auto& item : inventory.GetItemsByOwner(AdUnlockable)) item->Delete();
}

/// Slots that point to nothing, or to what can't be worn there, become free.
template <class Wearable>
void Repair(EquippedItems& equipment) {
    for (auto& slot : equipment.EquipSlots)
        if (slot.DynID != 0 && !engine::Cast<Wearable>(Inventory::Instance().GetItemByID(slot.DynID))) slot.DynID = 0;
}

/// As many as the laboratory shows: it may have grown while it wasn't on the screen. Some once gave a third place,
/// which nobody sees.
void FitPlaces(UseablesLoadout& bag) {
    constexpr uint Seen = 2;
    const auto laboratory = Inventory::Instance().GetFirstItem("Research");
    const auto shown = laboratory ? uint(GamedataHandler::GetUseableRoomInfo(laboratory->Level()).SlotSize) : 0;
    if (bag.Level() > Seen) slots::Resize(bag.Equipment(), int(Seen), SlotPosition::Wares);
    const uint places = std::min(std::max(bag.Level(), shown), Seen);
    if (bag.Level() != places) bag.ChangeLevel(places);
}

void RepairEquipment() {
    auto& inventory = Inventory::Instance();
    for (const auto& worker : inventory.GetWorker(Me)) Repair<FarmProduct>(worker->Equipment());
    for (const auto& alpaca : inventory.GetAllFarmAlpacas(false)) Repair<AlpacaAccessoirieItem>(alpaca->Equipment());
    if (const auto booth = inventory.OwnBooth()) Repair<DecorationItem>(booth->Equipment());
    if (const auto loadout = inventory.OwnLoadout()) {
        Repair<UseableItem>(loadout->Equipment());
        FitPlaces(*loadout);
    }
}

void NameTheNameless() {
    auto& inventory = Inventory::Instance();
    const auto give = [&](Character& character, const std::string& name) {
        if (!character.GetName().empty()) return;
        character.SetName(name);
        inventory.SaveInventory(false);
    };
    for (const auto& alpaca : inventory.GetAlpacas(false, All))
        give(*alpaca, DynamicManager::PickRandomNameForAlpaca());
    for (const auto& worker : inventory.GetWorker(All))
        give(*worker, DynamicManager::PickRandomNameForWorker(worker->GetSkinning().Gender));
}

/// One line of the first day that is no creature.
void Give(const InitBaseSpawn::ItemSpawn& item, Booth& booth) {
    const auto look = [&] {
        return Customview{item.randomRolled ? ItemFactory::Instance->createLook({}, {}, Rarity(item.ItemRarity), 0)
                                            : Inventory::Instance().AddLookStat(item.lookStats)};
    };
    switch (ItemType(item.itemType)) {
        case ItemType::Useable:
            UseableItem::Create(0, item.ItemLevel, item.TypeName, true, Me);
            break;
        case ItemType::Resource:
            if (BaseRessourcesManager::Instance)
                BaseRessourcesManager::Instance->AddResource(ResourceItem(item.ItemLevel, item.TypeName, Me));
            else
                ResourceItem::Create(0, item.ItemLevel, item.TypeName, true, Me);
            break;
        case ItemType::Decoration: {
            const auto piece = ItemFactory::Instance->GetLootboxItem(item.TypeName, true, 0, -1, Me, true);
            if (item.Equiped && piece) booth.EquipItem(piece);
            break;
        }
        case ItemType::Product:
            FarmProduct::Create(0, item.ItemLevel, item.TypeName, true, look(), Me);
            break;
        case ItemType::RawMat:
            RawMaterial::Create(0, item.ItemLevel, item.TypeName, item.Count, true, look(), Me);
            break;
        case ItemType::Lootbox:
            for (int i = 0; i < item.Count; ++i) LootboxItem::Create(0, 1, item.TypeName, true, Me, 1);
            break;
        default:
            engine::log::Error("Nobody can begin a farm with " + item.TypeName);
    }
}

/// One whose room or grid isn't there any more would stand where nobody can reach him.
void LeadHome(Character& character, const DynamicManager& farm) {
    const auto& grids = *BaseGridSystem::Instance;
    const bool hasPlace = character.GridCellIndex == -1
                              ? grids.GetGridSystem(character.GridID) != nullptr
                              : grids.getRoom(RoomId(character.GridCellIndex), GridId(character.GridID)) != nullptr;
    if (hasPlace) return;
    character.SetGridID(farm.EnterenceGrid);
    character.SetRoomIndex(-1);
}

}  // namespace

void DynamicManager::GiveFirstItems() {
    const auto booth = Booth::Create(0, 1, std::string(Booth::BOOTH_KEY), true, Me);
    for (const auto& item : InitBaseSpawn::Load().StartItems) {
        const auto owner = InventoryOwner(item.inventoryOwner);
        if (ItemType(item.itemType) == ItemType::Alpaca)
            SpawnRandomAlpacaInEntrance(item.ItemLevel, Rarity(item.ItemRarity), owner);
        else if (ItemType(item.itemType) == ItemType::Worker)
            SpawnRandomWorkerInEntrance(item.ItemLevel, owner);
        else
            Give(item, *booth);
    }
    Inventory::Instance().SaveInventory(false);
    Bus::TriggerEventGeneric(EventName::SpawnBooth, {EventArgSpec(BoothTable::OfPlayer())});
    Bus::TriggerEvent(EventName::DisableDynamicObjectRenderCamera);
}

/// Who is on a hike comes later.
void DynamicManager::QueueInhabitants() {
    auto& inventory = Inventory::Instance();
    List<Character> everybody;
    const auto add = [&](const auto& characters) {
        everybody.insert(everybody.end(), characters.begin(), characters.end());
    };
    add(inventory.GetAllFarmAlpacas(false));
    add(inventory.GetWorker(All));
    add(inventory.GetPets(Me));
    for (const auto& character : everybody) {
        const bool livesHere = character->Owner() == Me || character->Owner() == Init;
        const bool isQueued = std::ranges::count(delayedSpawned, character, &DelayedDynamicSpawn::dynamicObj);
        if (!livesHere || isQueued || character->SpawnedMesh) continue;
        if (!engine::Cast<Pet>(character)) LeadHome(*character, *this);
        SpawnDynamic(character, true);
    }
}

void DynamicManager::ReadyWithLoading() {
    const auto grids = BaseGridSystem::Instance;
    if (StartUpManager || !Inventory::IsLoaded() || !grids || !grids->RoomBaseInit) return;
    StartUpManager = true;
    InitIsReady = false;
    ItemFactory::Instance->m_isInLoadingBurst = true;
    ProcessManager::Instance->SanityChecks();
    auto& inventory = Inventory::Instance();
    RemoveLeftovers();
    if (!inventory.OwnBooth()) GiveFirstItems();
    if (!inventory.OwnLoadout()) {
        UseablesLoadout::Create(0, 1, "UseablesLoadout", true, Me);
        inventory.SaveInventory(false);
    }
    RepairEquipment();
    NameTheNameless();
    QueueInhabitants();
    Bus::TriggerEvent(EventName::UpdateUI);
    isInInit = true;
}

/// One whose view can't be loaded, or who has left meanwhile, keeps nobody waiting.
bool DynamicManager::AllMeshedArePlaced() const {
    return StartUpManager && delayedSpawned.empty() &&
           std::ranges::none_of(*dynamicViews, [](auto& view) { return view && view->Name() == "Proxy"; });
}

void DynamicManager::WatchStart() {
    if (!InitIsReady && AllMeshedArePlaced()) {
        std::erase_if(*dynamicViews, [](auto& view) { return !view; });
        InitIsReady = true;
    }
    if (!isInInit || !InitIsReady || !FarmScene::Instance || !FarmScene::Instance->IsOpen()) return;
    isInInit = false;
    ItemFactory::Instance->m_isInLoadingBurst = false;
    TriggerAfterLoadingScreenComplete();
}

}  // namespace tundrel
