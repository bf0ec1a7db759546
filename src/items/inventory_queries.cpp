/*
 * Answers what the inventory holds, as lists, single items or numbers. The store keeps one list of
 * items per type name; a category is first turned into its type names, and the lists found are
 * then filtered by owner, assignment and kind. The lists handed out are new ones that share the
 * items, so reordering such a list leaves the store as it is. SwitchAlpacaArrayPos is the
 * exception that changes the stored order, and therefore notes the change for saving.
 */
#include <algorithm>

#include "data/building_lookups.h"
#include "economy/progress_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/pet.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"
#include "items/most_alpacas.h"
#include "items/room_lookups.h"

// Who and what is there.
namespace tundrel {

namespace {

// Upper limit for GetWorkerSize, however many living quarters there are.
constexpr int MostWorkers = 30;

// All is a wildcard for the question; any other value has to match exactly.
bool Belongs(const Item& item, InventoryOwner owner) { return owner == InventoryOwner::All || item.Owner() == owner; }

// An item has to pass the owner test, be unassigned if addAssigned is false, and really be of the
// wanted kind. What fails the cast is dropped silently, so a list never holds null. The order of
// the source is kept.
template <class Kind, class From>
void AppendKind(List<Kind>& found, const List<From>& from, InventoryOwner owner, bool addAssigned = true) {
    for (const auto& item : from)
        if (Belongs(*item, owner) && (addAssigned || item->AssignedUniqueID == 0))
            if (auto match = engine::Cast<Kind>(item)) found.push_back(std::move(match));
}

// Takes everything over without a filter; it also turns a list of one kind into a list of its
// base, as GetDynamics needs.
template <class To, class From>
void Append(List<To>& to, const List<From>& from) {
    to.insert(to.end(), from.begin(), from.end());
}

// Whatever can't be stacked counts as one.
int CountOf(const Item& item) {
    const auto* stack = dynamic_cast<const IStackable*>(&item);
    return stack ? stack->GetStackSize() : 1;
}

}  // namespace

List<Item> Inventory::GetItemByName(const std::string& typeName) const { return ItemsOf(typeName); }

// Unlike the form without an owner, this one leaves out items of other owners, unless All is asked
// for.
List<Item> Inventory::GetItemByName(const std::string& typeName, InventoryOwner owner) const {
    List<Item> found;
    AppendKind(found, ItemsOf(typeName), owner);
    return found;
}

// The owner is not looked at, so this suits types of which one item is expected. Null if there is
// none.
engine::Shared<Item> Inventory::GetFirstItem(const std::string& typeName) const {
    const auto& list = ItemsOf(typeName);
    return list.empty() ? nullptr : list.front();
}

List<Item> Inventory::GetItemsByOwner(InventoryOwner owner) const {
    List<Item> found;
    for (const auto& [name, list] : items) AppendKind(found, list, owner);
    return found;
}

// Goes through every type and owner, as the interface of an item can't be told from its type name.
List<Item> Inventory::GetItemByISpawnable() const {
    List<Item> found;
    for (const auto& [name, list] : items)
        for (const auto& item : list)
            if (dynamic_cast<const ISpawnable*>(item.get())) found.push_back(item);
    return found;
}

List<Item> Inventory::GetItemByStoreable() const {
    List<Item> found;
    for (const auto& [name, list] : items)
        for (const auto& item : list)
            if (dynamic_cast<const IStoreable*>(item.get())) found.push_back(item);
    return found;
}

// An unknown category gives an empty list. The items come grouped by type, in the order in which
// the category names its types.
template <class Kind>
List<Kind> Inventory::OfCategory(const std::string& category, InventoryOwner owner, bool addAssigned) const {
    List<Kind> found;
    if (const auto* types = itemKeyList.Find(category))
        for (const auto& type : *types) AppendKind(found, ItemsOf(type), owner, addAssigned);
    return found;
}

// Items of all owners, including those that exist only for a match or for editing.
List<Item> Inventory::GetItemsByCategory(const std::string& category) const {
    return OfCategory<Item>(category, InventoryOwner::All);
}
List<Building> Inventory::GetItemByIPlaceable(InventoryOwner owner) const {
    return OfCategory<Building>("buildings", owner);
}
List<FarmProduct> Inventory::GetProducts(InventoryOwner owner, bool addAssigned) const {
    return OfCategory<FarmProduct>("products", owner, addAssigned);
}
List<DecorationItem> Inventory::GetDecoration(InventoryOwner owner, bool addAssigned) const {
    return OfCategory<DecorationItem>("boothdecoration", owner, addAssigned);
}
List<AlpacaAccessoirieItem> Inventory::GetAlpacaAccessoirie(InventoryOwner owner, bool addAssigned) const {
    return OfCategory<AlpacaAccessoirieItem>("alpacaaccessory", owner, addAssigned);
}
List<UseableItem> Inventory::GetAllUseables(InventoryOwner owner, bool addAssigned) const {
    return OfCategory<UseableItem>("useables", owner, addAssigned);
}
List<RawMaterial> Inventory::GetRawmaterials(InventoryOwner owner) const {
    return OfCategory<RawMaterial>("material", owner);
}
List<PremiumItem> Inventory::GetPremiumItems(InventoryOwner owner) const {
    return OfCategory<PremiumItem>("premium", owner);
}
List<Pet> Inventory::GetPets(InventoryOwner owner) const { return OfCategory<Pet>("pets", owner); }
List<LootboxItem> Inventory::GetLootboxes(InventoryOwner owner) const {
    return OfCategory<LootboxItem>("lootbox", owner);
}

engine::Shared<DecorationItem> Inventory::GetDecoItem(uint uniqueID) const {
    return engine::Cast<DecorationItem>(GetItemByID(uniqueID));
}

// Adults come first, then children, then babies. The three ages are stored under separate names,
// so an alpaca's age follows from the list it is in.
List<Alpaca> Inventory::GetAlpacas(bool justAdault, InventoryOwner owner) const {
    List<Alpaca> found;
    AppendKind(found, ItemsOf(std::string(Alpaca::ADAULT_KEY)), owner);
    if (justAdault) return found;
    AppendKind(found, ItemsOf(std::string(Alpaca::CHILD_KEY)), owner);
    AppendKind(found, ItemsOf(std::string(Alpaca::BABY_KEY)), owner);
    return found;
}

// Those at home, those with the owner Init and those on a hike, in this order. An alpaca has one
// owner, so none appears twice.
List<Alpaca> Inventory::GetAllFarmAlpacas(bool justAdault) const {
    List<Alpaca> found;
    for (const auto owner : {InventoryOwner::Me, InventoryOwner::Init, InventoryOwner::Hikeing})
        Append(found, GetAlpacas(justAdault, owner));
    return found;
}

// Counts all ages and includes those on a hike, but not the owner Init, so it can be lower than
// the size of GetAllFarmAlpacas.
int Inventory::GetFarmAlpacaCount() const {
    return int(GetAlpacas(false, InventoryOwner::Me).size() + GetAlpacas(false, InventoryOwner::Hikeing).size());
}

// Hikers belong to another owner while they are away and are not counted.
int Inventory::GetAdultAlpacasCurrentlyOnFarm() const { return int(GetAlpacas(true, InventoryOwner::Me).size()); }

List<Worker> Inventory::GetWorker(InventoryOwner owner) const {
    List<Worker> found;
    AppendKind(found, ItemsOf(std::string(Worker::WORKER)), owner);
    return found;
}

List<IMoveable> Inventory::GetDynamics(InventoryOwner owner) const {
    List<IMoveable> found;
    Append(found, GetAlpacas(false, owner));
    Append(found, GetWorker(owner));
    Append(found, GetPets(owner));
    return found;
}

// Sums the stack sizes, not the items: two stacks of 3 and 4 give 7. An empty overrideType counts
// every kind of box.
int Inventory::GetLootboxesCount(InventoryOwner owner, const std::string& overrideType) const {
    int count = 0;
    for (const auto& box : GetLootboxes(owner))
        if (overrideType.empty() || box->ItemTypeName() == overrideType) count += box->GetStackSize();
    return count;
}

// The result is grouped by fleece in the order of this list.
List<RawMaterial> Inventory::GetAllUpgradeMaterials(InventoryOwner owner) const {
    List<RawMaterial> found;
    for (const char* type : {"OddFleece", "CuriousFleece", "NoteworthyFleece", "OutstandingFleece", "UniqueFleece"})
        AppendKind(found, ItemsOf(type), owner);
    return found;
}

// Only types that RoomLookups names as available are searched, so an owned product of another type
// is missing here.
List<FarmProduct> Inventory::GetAllAvailableProducts(InventoryOwner owner) const {
    List<FarmProduct> found;
    for (const auto& type : RoomLookups::GetAllAvailableProducts()) AppendKind(found, ItemsOf(type), owner);
    return found;
}

// --- Numbers

int Inventory::GetCountByType(const std::string& typeName) const {
    // Counts for all owners together. A stack of 7 and two single items give 9, where
    // AllElementSize gives 7.
    int count = 0;
    for (const auto& item : ItemsOf(typeName)) count += CountOf(*item);
    return count;
}

// Only stacks count; items that can't be stacked add nothing.
int Inventory::AllElementSize(const std::string& typeName) const {
    int size = 0;
    for (const auto& item : ItemsOf(typeName))
        if (dynamic_cast<const IStackable*>(item.get())) size += CountOf(*item);
    return size;
}

// Adds up the items of the owner RecipeLevel, not the products that the player has in stock.
int Inventory::GetAllProductLevel() const {
    int sum = 0;
    for (const auto& product : GetAllAvailableProducts(InventoryOwner::RecipeLevel)) sum += int(product->Level());
    return sum;
}

// Looks at the player's own products only; 0 if there are none.
int Inventory::GetBestProductLevel() const {
    int best = 0;
    for (const auto& product : GetAllAvailableProducts(InventoryOwner::Me))
        best = std::max(best, int(product->Level()));
    return best;
}

// Young ones and hikers take part too. Without alpacas the result is 0.
int Inventory::GetBestAlpacaTradeskill() const {
    int best = 0;
    for (const auto& alpaca : GetAllFarmAlpacas(false)) best = std::max(best, alpaca->SkillLevel().CombatLevel);
    return best;
}

// The level counts only if the player has exactly one office; with none or several the answer is
// 1, the lowest level that callers get for lack of a clear one.
uint Inventory::GetHQLevel() const {
    const Item* office = nullptr;  // nearly every look-up asks, so no list is made
    for (const auto& item : ItemsOf("Office")) {
        if (item->Owner() != InventoryOwner::Me) continue;
        if (office) return 1;
        office = item.get();
    }
    return office ? office->Level() : 1;
}

engine::Shared<Booth> Inventory::OwnBooth() const {
    return engine::Cast<Booth>(GetFirstItem(std::string(Booth::BOOTH_KEY)));
}
engine::Shared<UseablesLoadout> Inventory::OwnLoadout() const {
    return engine::Cast<UseablesLoadout>(GetFirstItem("UseablesLoadout"));
}

engine::Shared<Building> Inventory::GetStorage() const {
    const engine::Shared<Item>* storage = nullptr;
    for (const auto& item : ItemsOf("Storage")) {
        if (item->Owner() == InventoryOwner::Editor) continue;  // a stand-in while the farm is edited
        // A second storage makes the answer ambiguous, so there is none. Callers have to be ready
        // for null.
        if (storage) return nullptr;
        storage = &item;
    }
    return storage ? engine::Cast<Building>(*storage) : nullptr;
}

bool Inventory::HasEnoughToRecyle() const {
    // The limit has to be exceeded within one group: 21 free decorations are enough, while 20 of
    // each of the three groups are not.
    constexpr std::size_t Enough = 20;
    return GetDecoration(InventoryOwner::Me, false).size() > Enough ||
           GetProducts(InventoryOwner::Me, false).size() > Enough ||
           GetAlpacaAccessoirie(InventoryOwner::Me, false).size() > Enough;
}

namespace {

/// Rooms under construction have no places yet; those that are upgraded keep theirs. Stand-ins of the edit mode have
/// none.
int PlacesIn(const List<Item>& rooms, int (*placesOfLevel)(uint)) {
    // The function passed in gives the places for one room's level, so stables and living quarters
    // share the same rules on which rooms count.
    int places = 0;
    for (const auto& item : rooms) {
        const auto room = engine::Cast<Building>(item);
        if (room && room->Owner() != InventoryOwner::Editor && (room->IsBuilded || room->HasUpgradeRunning()))
            places += placesOfLevel(room->Level());
    }
    return places;
}

}  // namespace

int Inventory::GetAlpacaSize() const {
    // Each certificate adds one place on top of the stables. The limit applies to the sum, so
    // certificates can't lift it above MostAlpacas.
    const int certificates = ProgressManager::Instance->GetRawValue("ACTK").AllTimeCollectedAmount();
    return std::min(MostAlpacas, PlacesIn(ItemsOf("Stable"), &BuildingLookups::GetStableSize) + certificates);
}

// Living quarters with 34 places in all still give 30.
int Inventory::GetWorkerSize() const {
    return std::min(MostWorkers, PlacesIn(ItemsOf("LivingQuarter"), &BuildingLookups::GetLivingSize));
}

std::vector<std::string> Inventory::GetUseableTypesbyKey() const {
    return {"Megaphone", "SleepingPowder", "Treats", "RainCloud", "Confetti"};
}

// The positions refer to the stored list of adults, which holds those of all owners; a position
// taken from a list filtered by owner may mean another alpaca.
void Inventory::SwitchAlpacaArrayPos(int switchinIndex, int origin) {
    auto* alpacas = items.Find(std::string(Alpaca::ADAULT_KEY));
    // Without a list the count is 0, so the check below refuses every position. With 3 adults, 0
    // to 2 are valid.
    const int count = alpacas ? int(alpacas->size()) : 0;
    if (switchinIndex < 0 || origin < 0 || switchinIndex >= count || origin >= count) return;
    std::swap((*alpacas)[std::size_t(switchinIndex)], (*alpacas)[std::size_t(origin)]);
    // The swap goes straight to the store, so nothing else would mark the new order for saving.
    NoteChange();
}

}  // namespace tundrel
