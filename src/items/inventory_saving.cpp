/*
 * Turns the inventory into a save record and back, and holds back work until the inventory is
 * loaded. Changes normally just set a flag, and the flush hook writes the record when the
 * preferences ask for it. Loading reserves all saved ids first, then restores the items, then
 * clears slots whose item is gone, and adds the looks last. Entries that can't be restored are
 * carried along and written again with the next save. Actions queued before the load wait in a
 * shared list until ReleaseQueue runs them.
 */
#include <ranges>
#include <unordered_set>
#include <utility>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/scene/while.h"
#include "engine/scene/world.h"
#include "game/game_data_manager.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_table.h"

// The store as text and back, and the work that waits for it at the start.
namespace tundrel {

namespace {

/// What only lives as long as a match.
bool CheckOwnerForSerial(InventoryOwner owner) {
    // True means that the item is not saved. The test is a range, so it depends on the order of
    // the enum: an owner inserted between these two would drop out of the save as well.
    return owner >= InventoryOwner::TradingResultPlayer && owner <= InventoryOwner::TradingObjects;
}

/// The looks that a saved item refers to. A breeding room remembers those of the last parents in its text, in front.
template <class Saved>
void NoteLooks(const Saved& item, std::unordered_set<uint>& used) {
    // A look that is not noted here or by a look user is left out of the save, so every place
    // where an item stores the id of a look has to be covered. Text that is no number is passed
    // over.
    if (const auto look = engine::ToNumber<uint>(Item::GetValue(Item::LOOKSTATSID, item))) used.insert(*look);
    const auto room = Item::GetValue(Item::BUILDINGINFORMATION, item);
    for (const auto parent : std::views::take(engine::Split(room, Item::subDatasep), 2))
        if (const auto look = engine::ToNumber<uint>(parent)) used.insert(*look);
}

}  // namespace

bool Inventory::HookIntoSaveStore() {
    FileBasedPrefs::FlushInventory = [] {
        // The order matters: the flag is cleared only after the other two conditions hold.
        // Otherwise a change made before the load or during a visit would be forgotten without
        // being written.
        if (isLoadedState && SettedInstance == 0 && std::exchange(Instance().FlagForSave, false))
            Instance().SerialInventory();
    };
    FileBasedPrefs::ShowsOtherFarm = [] { return SettedInstance != 0; };
    // After a reset, actions queue up again until the next load; those still waiting from before
    // are dropped.
    engine::world::OnReset([] {
        preloadAction.clear();
        isLoadedState = false;
    });
    return true;
}

// --- Writing

Inventory::InventorySave Inventory::GetInventorySaveGame() const {
    // Starts from the entries that could not be read, so they survive each save, together with the
    // looks they refer to.
    InventorySave save = m_unreadable;
    std::unordered_set<uint> usedLooks;
    for (const auto& record : save.itemsS) NoteLooks(record.DS, usedLooks);
    for (const auto& record : save.items) NoteLooks(record, usedLooks);

    save.itemsS.reserve(save.itemsS.size() + uniqueItems.size());
    for (const auto& [typeName, list] : items) {
        const bool hasNumber = ITEMTABLE::Get(typeName) != 0;
        for (const auto& item : list) {
            if (CheckOwnerForSerial(item->Owner())) continue;
            IBM record = item->GetIBM();
            NoteLooks(record, usedLooks);
            // The short record is used only if both the item's kind and its type name have a
            // number; otherwise the item is written as text pairs.
            if (record.IT != 0 && hasNumber)
                save.itemsS.push_back({std::move(record)});
            else
                save.items.push_back({item->ItemToPairs()});
        }
    }
    for (const auto& user : m_lookUsers)
        if (user.owner)
            engine::Guarded("looks in use", [&] {
                for (const uint look : user.looksInUse()) usedLooks.insert(look);
            });
    // This has to come last, when all items and look users have named their looks. Looks that
    // nobody uses are dropped from the save.
    for (const auto& [id, look] : lookDic)
        if (usedLooks.contains(id)) save.lookStatsShort.push_back(look.ToString());
    return save;
}

void Inventory::OnSavingLooks(engine::Component* owner, std::function<std::vector<uint>()> looksInUse) {
    // Entries whose owner is gone are removed at each registration, which keeps the list from
    // growing.
    std::erase_if(m_lookUsers, [](auto& user) { return !user.owner; });
    m_lookUsers.push_back({owner, std::move(looksInUse)});
}

// The flag is set in any case, but the saving indicator starts only for the player's own inventory
// and only once it is loaded.
void Inventory::NoteChange() {
    FlagForSave = true;
    if (!isLoadedState || this != &GetInstance(0)) return;
    if (const auto indicator = SavingIndicator::Instance()) indicator->StartSaving();
}

// Without instant this just notes the change, and the next flush writes it.
void Inventory::SaveInventory(bool instant) {
    // A visited farm is nobody's save, and before the load there is nothing that could replace one.
    if (instant && SettedInstance == 0 && isLoadedState)
        WriteRecord();
    else
        NoteChange();
}

void Inventory::WriteRecord() const { FileBasedPrefs::Store(SaveKey, GetInventorySaveGame(), false); }

// --- Reading

void Inventory::LoadAtStart() {
    if (!FileBasedPrefs::HasKey(GameDataManager::GAME_VERSION_KEY))
        FileBasedPrefs::SetInt(GameDataManager::GAME_VERSION_KEY, GameDataManager::LoadedSavegameVersion);
    GameDataManager::LoadedSavegameVersion = FileBasedPrefs::GetInt(GameDataManager::GAME_VERSION_KEY, 0);
    // With no save yet, the present inventory is marked for writing and nothing is read.
    if (!FileBasedPrefs::HasKey(SaveKey)) return SaveInventory(false);
    // Restoring items can set the flag, so its value is put back afterwards; a change noted before
    // the load stays noted.
    const bool wasChanged = FlagForSave;
    LoadInventorySaveGame(ReadRecord());
    FlagForSave = wasChanged;  // what comes from the save is in it
}

Inventory::InventorySave Inventory::ReadRecord() {
    const auto text = FileBasedPrefs::GetString(SaveKey);
    // A missing, empty or unreadable text gives an empty record, so loading goes on without items.
    if (!text || text->empty()) return {};
    if (auto save = engine::json::Read<InventorySave>(*text)) return std::move(*save);
    FileBasedPrefs::SetString(std::string(SaveKey) + ".damaged", *text, false);  // the next save takes its place
    return {};
}

static void SetID(ItemInfo& info, uint id) {
    // Each pair is wrapped as an item of its own so that GetValue can tell whether it holds the
    // id. The old id has to go first, or the item would carry two.
    std::erase_if(info.Data, [](const auto& pair) { return !Item::GetValue(Item::UNIQUEID, {{pair}}).empty(); });
    info.Data.push_back(std::string(Item::UNIQUEID) + Item::sep + std::to_string(id));
}

void Inventory::LoadInventorySaveGame(const InventorySave& save) {
    // Only very old games shifted their letters: then no text of an item names its kind before it is turned back.
    Item::isConverted = false;
    // The first item stands for the whole save: if its type can't be read plainly but can with
    // isConverted set, all texts are turned back.
    if (!save.items.empty() && Item::GetValue(Item::ITEMTYPE, save.items[0]).empty()) {
        Item::isConverted = true;
        Item::isConverted = !Item::GetValue(Item::ITEMTYPE, save.items[0]).empty();
    }
    auto pairs = save.items;
    // The flag is reset here, since the pairs are plain from now on and would otherwise be
    // converted again when read.
    if (std::exchange(Item::isConverted, false))
        for (auto& info : pairs)
            for (auto& pair : info.Data) pair = Item::TurnBack(pair);
    Item::removedInBooth.clear();

    // A stack that has grown too large for this game is split as it comes back. Its parts take nobody's id.
    for (const auto& info : pairs) ReserveID(Item::GetValue<uint>(Item::UNIQUEID, info));
    for (const auto& info : save.itemsS) ReserveID(info.DS.UI);

    const auto isRestored = [](auto&& read) {
        engine::Shared<Item> item;
        engine::Guarded("an item is restored", [&] { item = read(); });
        return item != nullptr;
    };
    for (auto& info : pairs) {  // whoever has the id of another one gets his own
        // The first item restored keeps a shared id. If two entries have 41, the second gets a new
        // number.
        if (uniqueItems.contains(Item::GetValue<uint>(Item::UNIQUEID, info))) SetID(info, GetNextUniqueID());
        if (!isRestored([&] { return Item::InitItem(info); })) KeepUnreadable(info);
    }
    for (const auto& info : save.itemsS) {
        IBM record = info.DS;
        if (uniqueItems.contains(record.UI)) record.UI = GetNextUniqueID();
        if (!isRestored([&] { return Item::ShortInitItem(record, false); })) KeepUnreadable(record);
    }
    // What stays reserved are ids without a living item, such as those of unreadable entries,
    // which must not be given out again.
    std::erase_if(m_reservedIDs, [&](uint id) { return uniqueItems.contains(id); });
    // This needs all items in place, as it searches everyone's slots for the lost ids.
    ReleaseSlotsOf(Item::removedInBooth);
    GiveBackMissingBundleItems();

    const auto addLook = [&](const LookStats& look) {
        // A look that is already known under this id is kept, not overwritten.
        if (!lookDic.ContainsKey(look.UID)) lookDic.Add(look.UID, look);
    };
    // The long form is read only if the save has no short looks.
    if (save.lookStatsShort.empty())
        for (const auto& look : save.lookStats) addLook(look);
    for (const auto& text : save.lookStatsShort) {
        LookStats look;
        look.SetData(text);
        addLook(look);
    }

    const auto tell = [](const char* what, std::size_t count) { engine::log::Info(what + std::to_string(count)); };
    engine::log::Info("SaveToLoad " + std::to_string(save.lookStats.size()) + " Looks and " +
                      std::to_string(save.items.size()) + " items");
    tell("Storeables ", GetItemByStoreable().size());
    tell("Placeable ", GetItemsByCategory("buildings").size());
    tell("Alpacas ", GetItemsByCategory("animals").size());
    tell("Worker ", GetItemByName("Worker", InventoryOwner::Me).size());
    Bus::TriggerEvent(EventName::UpdateUI);
}

// Its id stays reserved, and if somebody wore the item, the id is also listed so that the wearer's
// slot is emptied after the load.
void Inventory::KeepUnreadable(const ItemInfo& info) {
    engine::log::Warning("an item can't be read and is kept as it is: " + Item::GetValue(Item::ITEMNAME, info));
    ReserveID(Item::GetValue<uint>(Item::UNIQUEID, info), Item::GetValue<uint>(Item::ASSIGNEDUNIQUEID, info));
    m_unreadable.items.push_back(info);
}

void Inventory::KeepUnreadable(const IBM& record) {
    engine::log::Warning("an item can't be read and is kept as it is: kind " + std::to_string(record.IT) + ", type " +
                         std::to_string(record.TI));
    ReserveID(record.UI, record.AI);
    m_unreadable.itemsS.push_back({record});
}

void Inventory::ReserveID(uint id, uint holder) {
    NoteID(id);
    m_reservedIDs.insert(id);
    if (holder != 0) Item::removedInBooth.push_back(id);
}

// A slot refers to its item by id, and 0 means empty. Without this, slots would point to items
// that are no longer there.
void Inventory::ReleaseSlotsOf(const std::vector<uint>& goneIDs) {
    if (goneIDs.empty()) return;
    const std::unordered_set<uint> lost(goneIDs.begin(), goneIDs.end());
    for (const auto& [id, item] : uniqueItems)
        if (auto* wearer = dynamic_cast<IEquippable*>(item.get()))
            for (auto& slot : wearer->Equipment().EquipSlots)
                if (lost.contains(slot.DynID)) slot.DynID = 0;
}

// Items whose type is allowed now go back to the player, unassigned; the others stay in the list
// and wait.
void Inventory::GiveBackMissingBundleItems() {
    const auto isHere = [&](const engine::Shared<Item>& item) { return IsAllowed(item->ItemTypeName()); };
    std::vector<uint> released;
    for (const auto& item : MissingBundleItems) {
        if (!isHere(item)) continue;
        item->m_owner = InventoryOwner::Me;
        item->AssignedUniqueID = 0;
        released.push_back(item->UniqueID);
    }
    std::erase_if(MissingBundleItems, isHere);
    if (released.empty()) return;
    ReleaseSlotsOf(released);  // whoever wore it, it lies in the inventory now
    SaveInventory(false);
}

// --- The start

void Inventory::QueueAction(std::function<void()> action) {
    // Once loaded, the action runs within this call, so callers can't count on it being delayed.
    if (isLoadedState)
        action();
    else
        preloadAction.push_back(std::move(action));
}

void Inventory::QueueAction(const engine::Component& owner, std::function<void()> action) {
    QueueAction(engine::While(&owner, std::move(action)));
}

void Inventory::ReleaseQueue() {
    for (std::size_t i = 0; i < preloadAction.size(); ++i) {  // an action may queue further ones
        // The action is moved out before it runs, because one that queues another may make the
        // vector reallocate. For the same reason the loop uses an index and reads the size anew
        // each round.
        const auto action = std::move(preloadAction[i]);
        engine::Guarded("work that waited for the inventory", action);
    }
    preloadAction.clear();
}

}  // namespace tundrel
