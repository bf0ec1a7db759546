#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "data/item_types.h"
#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "items/look.h"
#include "items/mission_replay.h"
#include "items/save_records.h"

namespace tundrel {

class Alpaca;
class AlpacaAccessoirieItem;
class Booth;
class Building;
class DecorationItem;
class FarmProduct;
class FileBasedPrefsSaveFileModel;
class Item;
class LootboxItem;
class Pet;
class PremiumItem;
class RawMaterial;
class UseableItem;
class UseablesLoadout;
class Worker;
struct IMoveable;

template <class Kind>
using List = std::vector<engine::Shared<Kind>>;

/// The one store of everything that is owned. Items enter it when they are created. Lists that queries give are copies:
/// items may come and go while somebody walks through them. Owner All means any owner.
class Inventory {
public:
    /// 0 is the player's own farm; 1 holds a visited one while it is shown, and nothing is saved meanwhile.
    static Inventory& Instance() { return GetInstance(SettedInstance); }
    static Inventory& GetInstance(int id);
    static void SetInstance(int id) { SettedInstance = id; }
    static int SettedInstance;
    void SetValues(const Inventory& other);  ///< shares the type lists of another instance

    // --- Items
    /// A new item (validate) gets a fresh id and must be of a known type; a restored one keeps its id. Stacks join.
    bool Add(const engine::Shared<Item>& item, bool Validate);
    void Remove(const engine::Shared<Item>& item);
    void RemoveDynamicID(uint uniqueID);
    void ChangeType(const engine::Shared<Item>& item, const std::string& newType);  ///< it stays the same item
    /// The owner hears of every item that leaves, by its id, before that id may be given to another.
    void OnRemoved(engine::Component* owner, std::function<void(uint uniqueID)> call);

    /// Takes so many from the newest stacks that fit; statID -1 takes any look. Of things without stacks it takes the
    /// newest one, whatever its level and owner.
    void ReduceCount(const std::string& itemName, int Neededcount, bool stackable, uint itemLevel, int statID,
                     InventoryOwner inventoryOwner);
    void ReduceCount(const engine::Shared<Item>& item);

    uint GetNextUniqueID();
    engine::Shared<Item> GetItemByID(uint uniqueID) const;
    engine::Shared<IMoveable> GetDynamic(uint uniqueID) const;
    engine::Shared<DecorationItem> GetDecoItem(uint uniqueID) const;

    // Not yet seen by the player
    bool checkUsedID(uint uniqueID) const { return uniqueItemsUnused.contains(uniqueID); }
    void AddUsedID(const Item& item);  ///< marks it as new, against its name
    void RemoveUsedID(const Item& item);
    void RemoveUsedID(uint uniqueID) { uniqueItemsUnused.erase(uniqueID); }

    // --- Looks
    uint AddLookStat(LookStats look);          ///< an equal look is kept once
    LookStats GetLookStat(uint lookID) const;  ///< all zeros for an unknown id
    uint GetNextUniqueLookID() const;
    uint GetRandomLookByRarity(Rarity rarity);
    void SwitchLookStats(const std::vector<LookStats>& looks);

    // --- Queries
    List<Item> GetItemByName(const std::string& typeName) const;
    List<Item> GetItemByName(const std::string& typeName, InventoryOwner owner) const;
    engine::Shared<Item> GetFirstItem(const std::string& typeName) const;  ///< none without one
    List<Item> GetItemsByOwner(InventoryOwner owner) const;
    List<Item> GetItemsByCategory(const std::string& category) const;
    List<Item> GetItemByISpawnable() const;
    List<Item> GetItemByStoreable() const;
    List<Building> GetItemByIPlaceable(InventoryOwner owner) const;  ///< rooms

    List<Alpaca> GetAlpacas(bool justAdault, InventoryOwner owner) const;
    List<Alpaca> GetAllFarmAlpacas(bool justAdault) const;  ///< those on a hike too
    int GetFarmAlpacaCount() const;
    int GetAdultAlpacasCurrentlyOnFarm() const;
    List<Worker> GetWorker(InventoryOwner owner) const;
    List<Pet> GetPets(InventoryOwner owner) const;
    List<IMoveable> GetDynamics(InventoryOwner owner) const;

    List<FarmProduct> GetProducts(InventoryOwner owner, bool addAssigned) const;
    List<DecorationItem> GetDecoration(InventoryOwner owner, bool addAssigned) const;
    List<AlpacaAccessoirieItem> GetAlpacaAccessoirie(InventoryOwner owner, bool addAssigned) const;
    List<UseableItem> GetAllUseables(InventoryOwner owner, bool addAssigned) const;
    List<RawMaterial> GetRawmaterials(InventoryOwner owner) const;
    List<RawMaterial> GetAllUpgradeMaterials(InventoryOwner owner) const;
    List<PremiumItem> GetPremiumItems(InventoryOwner owner) const;
    List<LootboxItem> GetLootboxes(InventoryOwner owner) const;
    int GetLootboxesCount(InventoryOwner owner, const std::string& overrideType) const;
    List<FarmProduct> GetAllAvailableProducts(InventoryOwner owner) const;
    List<Item> GetAllStoreables(InventoryOwner owner, bool addAssigned);  ///< the list of the inventory screen

    int GetCountByType(const std::string& typeName) const;  ///< stacks count as what is in them
    int AllElementSize(const std::string& typeName) const;  ///< stacks only
    int GetAllProductLevel() const;
    int GetBestProductLevel() const;
    int GetBestAlpacaTradeskill() const;
    uint GetHQLevel() const;
    engine::Shared<Building> GetStorage() const;
    engine::Shared<Booth> OwnBooth() const;
    engine::Shared<UseablesLoadout> OwnLoadout() const;  ///< what is taken along to a match
    bool HasEnoughToRecyle() const;
    int GetAlpacaSize() const;  ///< places in the stables
    int GetWorkerSize() const;
    std::vector<std::string> GetUseableTypesbyKey() const;

    // Best first (or last), by trading power when sortingType is 0
    List<Alpaca> GetAlpacasSortedBySortingType(bool justAdault, InventoryOwner owner, int sortingType,
                                               bool ascending) const;
    List<FarmProduct> GetProductsSortedBySortingType(InventoryOwner owner, bool addAssigned, int sortingType,
                                                     bool ascending) const;
    List<Worker> GetWorkerSortedBySortingType(InventoryOwner owner, int sortingType, bool ascending) const;

    // What would make the booth stronger; none when nothing would
    engine::Shared<DecorationItem> GetBetterItemToEquipForBooth() const;
    engine::Shared<FarmProduct> GetBetterProductToEquipForBooth() const;
    engine::Shared<Alpaca> GetBetterAlpacaToEquipForBooth() const;

    /// Stacks that pay so much; nothing is taken.
    List<Item> ReserveItem(const std::string& typeName, int Count) const;
    void SwitchAlpacaArrayPos(int switchinIndex, int origin);
    engine::Shared<Worker> GetRandomHuman(uint Level, const std::string& humanType, bool addInventory,
                                          InventoryOwner owner, HumanType humanTypes);
    engine::Shared<Item> ConvertItemFromString(const std::string& ItemType, uint level, int count, Rarity rarity,
                                               bool addToInventory);
    std::vector<std::string> GetPossibleDecorationBySlotPos(SlotPosition slotPosition, bool UseNoLevel) const;

    // --- Types; an unknown one answers "", 0 or an empty list
    void LoadItemTable(bool init);
    void LoadStyleTable();
    void AddItemsToTable(bool init);  ///< the type lists stand; on the first start the saved items follow
    bool IsAllowed(const std::string& typeName) const;
    std::vector<std::string> GetAllTypesByCategory(const std::string& category) const;
    void AddTypeToCategory(const std::string& category, const std::string& typeName);
    std::vector<ItemTypeInfo> GetBuildingTypeByCategory(BuildingCategory category) const;
    const std::vector<ItemTypeInfo>& GetAllBuildingTypes() const { return buildingType; }
    int GetTypeSlotSize(const std::string& typeName) const;
    BuildingType GetBuildingType(const std::string& typeName) const;
    UseableType GetUsableType(const std::string& typeName) const;
    std::string GetPackageByItem(const std::string& typeName) const;
    std::string GetPackageCategorieByItem(const std::string& typeName) const;  ///< "BUILDINGS"
    std::string GetPackageCategorieByItem(const Item* item) const;
    std::string GetAssetBundle(const std::string& typeName) const;
    std::string GetStyleAssetBundle(const std::string& name, const std::string& category) const;
    std::vector<std::string> GetAllSkinCategories() const;
    std::vector<std::string> GetAllPossibleAlpacaAccessory(bool justUnlocked) const;
    SlotPosition GetSlotPosition(const std::string& typeName) const;  ///< of a booth decoration

    // --- Saved games
    struct InventorySave {
        std::vector<LookStats> lookStats;  // older saves
        std::vector<std::string> lookStatsShort;
        std::vector<ItemInfo> items;  // kinds without a compact form
        std::vector<ItemInfoS> itemsS;
        BOOST_DESCRIBE_CLASS(InventorySave, (), (lookStats, lookStatsShort, items, itemsS), (), ())
    };
    static constexpr const char* SaveKey = "inventorySave";

    bool FlagForSave = false;  // changed since it was last put into the save store; what comes and goes is noted here
    void SaveInventory(bool instant);  ///< marks a change of an item; instant puts it into the save store now
    void SerialInventory() { SaveInventory(true); }
    InventorySave GetInventorySaveGame() const;
    /// Only looks that somebody wears are saved. Who refers to others names them before each save.
    void OnSavingLooks(engine::Component* owner, std::function<std::vector<uint>()> looksInUse);
    void LoadInventorySaveGame(const InventorySave& save);
    void ResetInventory(bool resetData);                                 ///< empty, or as it is saved
    void ApplySaveGame(FileBasedPrefsSaveFileModel fileBasedPrefsSave);  ///< from elsewhere: flow/new_game.cpp
    void ResetSaveGame(bool Init);                                       ///< a new game

    // --- Start-up: work that needs the types and the saved items
    static void QueueAction(std::function<void()> action);  ///< runs at once when both are there
    static void QueueAction(const engine::Component& owner, std::function<void()> action);  ///< ends with its owner
    static bool IsLoaded() { return isLoadedState; }

    static void SaveReplay(const MissionReplaySave& save);
    static MissionReplaySave LoadReplay();

private:
    using TypeList = List<Item>;
    static constexpr uint FirstID = 1000;  // smaller numbers mean other things in events; only old saves have them
    static constexpr uint LastID = 0x7FFF'FFFF;

    bool storeItem(const engine::Shared<Item>& item, bool Validate);
    bool Place(const engine::Shared<Item>& item, bool Validate);
    void NoteID(uint id);
    void NoteChange();
    void Clear();
    void WriteRecord() const;
    static InventorySave ReadRecord();
    const TypeList& ItemsOf(const std::string& typeName) const;
    void GiveBackMissingBundleItems();
    static bool HookIntoSaveStore();
    void KeepUnreadable(const IBM& record);
    void KeepUnreadable(const ItemInfo& info);
    void ReserveID(uint id, uint holder = 0);
    void ReleaseSlotsOf(const std::vector<uint>& goneIDs);
    template <class Kind>
    List<Kind> OfCategory(const std::string& category, InventoryOwner owner, bool addAssigned = true) const;
    void LoadAtStart();
    static void ReleaseQueue();

    SerializableDictionary<std::string, TypeList> items;  // by type name, each in the order of arrival
    std::unordered_map<uint, engine::Shared<Item>> uniqueItems;
    std::unordered_set<uint> uniqueItemsUnused;  // new ones
    SerializableDictionary<uint, LookStats> lookDic;
    uint maxID = FirstID - 1;
    uint m_lowestFree = FirstID;             // no id below it is free
    std::unordered_set<uint> m_reservedIDs;  // of the records below
    InventorySave m_unreadable;              // what this game can't read is written back as it came
    TypeList MissingBundleItems;             // their type isn't here yet

    SerializableDictionary<std::string, std::vector<std::string>> itemKeyList;  // type names by category
    std::vector<ItemTypeInfo> buildingType, decoType;

    struct Listener {
        engine::Ref<engine::Component> owner;
        std::function<void(uint)> call;
    };
    std::vector<Listener> m_onRemoved;
    struct LookUser {
        engine::Ref<engine::Component> owner;
        std::function<std::vector<uint>()> looksInUse;
    };
    std::vector<LookUser> m_lookUsers;
    static std::vector<std::function<void()>> preloadAction;
    static bool isLoadedState;
};

}  // namespace tundrel
