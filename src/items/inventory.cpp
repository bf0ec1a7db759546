#include "items/inventory.h"

#include <algorithm>
#include <map>

#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "items/interfaces.h"
#include "items/item.h"
#include "items/kinds/lootbox.h"

// What enters and leaves the store, and the looks that it keeps.
namespace tundrel {

namespace {

std::map<int, Inventory> s_instances;

const engine::world::OnReset s_onReset([] {
    s_instances.clear();
    Inventory::SettedInstance = 0;
});

bool HoldTheSame(const Item& item, const Item& other) {
    const auto *box = dynamic_cast<const LootboxItem*>(&item), *otherBox = dynamic_cast<const LootboxItem*>(&other);
    return !box || !otherBox || box->HasContentsOf(*otherBox);
}

int LookOf(const Item& item) {
    const auto* viewed = dynamic_cast<const ICustomviewed*>(&item);
    return viewed ? viewed->GetStatID() : -1;
}

}  // namespace

Inventory& Inventory::GetInstance(int id) {
    static const bool isHooked = HookIntoSaveStore();
    (void)isHooked;
    return s_instances[id];
}

void Inventory::SetValues(const Inventory& other) {
    itemKeyList = other.itemKeyList;
    buildingType = other.buildingType;
    decoType = other.decoType;
}

const Inventory::TypeList& Inventory::ItemsOf(const std::string& typeName) const {
    static const TypeList none;
    const TypeList* found = items.Find(typeName);
    return found ? *found : none;
}

// --- Adding

bool Inventory::Add(const engine::Shared<Item>& item, bool Validate) {
    if (Validate && !IsAllowed(item->ItemTypeName())) return false;
    if (!storeItem(item, Validate)) return false;
    if (!Validate && !IsAllowed(item->ItemTypeName()) && item->m_owner == InventoryOwner::Me)
        item->m_owner = InventoryOwner::MissingBundle;
    if (item->m_owner == InventoryOwner::MissingBundle) MissingBundleItems.push_back(item);
    return true;
}

bool Inventory::storeItem(const engine::Shared<Item>& item, bool Validate) {
    NoteChange();
    auto* stack = dynamic_cast<IStackable*>(item.get());
    if (!stack) return Place(item, Validate);

    const int most = stack->GetMaxStackSize();
    const int look = LookOf(*item);
    const TypeList& others = ItemsOf(item->ItemTypeName());
    for (const auto& other : others) {
        auto* otherStack = dynamic_cast<IStackable*>(other.get());
        if (!otherStack || other->Owner() != item->Owner() || otherStack->GetStackSize() >= most) continue;
        if (look != -1 && LookOf(*other) != -1 && LookOf(*other) != look) continue;
        if (!HoldTheSame(*item, *other)) continue;
        const int moved = std::min(stack->GetStackSize(), most - otherStack->GetStackSize());
        stack->ChangeStackSize(-moved);
        otherStack->ChangeStackSize(moved);
        if (stack->GetStackSize() == 0) break;
    }
    if (!others.empty() && stack->GetStackSize() == 0) return true;  // all of it lies in other stacks now

    const int excess = stack->GetStackSize() - most;
    if (excess > 0) stack->ChangeStackSize(-excess);
    if (!Place(item, Validate)) return false;
    if (excess > 0) stack->SetStackCopy(excess);
    return true;
}

bool Inventory::Place(const engine::Shared<Item>& item, bool Validate) {
    if (Validate) {
        item->UniqueID = GetNextUniqueID();
    } else {
        if (uniqueItems.contains(item->UniqueID)) {
            engine::log::Error("two items have the id " + std::to_string(item->UniqueID) + ", one is a " +
                               item->ItemTypeName());
            return false;
        }
        NoteID(item->UniqueID);
    }
    uniqueItems[item->UniqueID] = item;
    if (!items.ContainsKey(item->ItemTypeName())) items.Add(item->ItemTypeName(), {});
    items[item->ItemTypeName()].push_back(item);
    if (auto* storeable = Validate ? dynamic_cast<IStoreable*>(item.get()) : nullptr)
        storeable->SetNewState(true, false);
    return true;
}

void Inventory::NoteID(uint id) {
    if (id <= LastID) maxID = std::max(maxID, id);
    if (id < FirstID) m_lowestFree = 1;
}

uint Inventory::GetNextUniqueID() {
    while (m_lowestFree < maxID && (uniqueItems.contains(m_lowestFree) || m_reservedIDs.contains(m_lowestFree)))
        ++m_lowestFree;
    return m_lowestFree < maxID ? m_lowestFree : ++maxID;
}

// --- Removing

void Inventory::Remove(const engine::Shared<Item>& item) {
    TypeList* list = items.Find(item->ItemTypeName());
    if (!list) {
        engine::log::Error("Fail state at delete maybe wrong name or wrong add Type:" + item->ItemTypeName());
        return;
    }
    const auto at = std::ranges::find(*list, item);
    if (at == list->end()) return;
    NoteChange();
    const auto kept = item;  // the caller may hold it by the very entry that goes
    list->erase(at);
    if (list->empty()) items.Remove(kept->ItemTypeName());
    std::erase(MissingBundleItems, kept);

    const uint id = kept->UniqueID;
    uniqueItems.erase(id);
    uniqueItemsUnused.erase(id);
    if (id >= FirstID || m_lowestFree < FirstID) m_lowestFree = std::min(m_lowestFree, id);
    for (const auto& listener : std::vector(m_onRemoved))
        if (listener.owner) engine::Guarded("an item left", [&] { listener.call(id); });
}

void Inventory::OnRemoved(engine::Component* owner, std::function<void(uint)> call) {
    std::erase_if(m_onRemoved, [](auto& listener) { return !listener.owner; });
    m_onRemoved.push_back({owner, std::move(call)});
}

void Inventory::ChangeType(const engine::Shared<Item>& item, const std::string& newType) {
    TypeList* list = items.Find(item->ItemTypeName());
    const bool isStored = list && std::erase(*list, item) > 0;
    if (isStored && list->empty()) items.Remove(item->ItemTypeName());
    item->m_itemTypeName = newType;
    if (!isStored) return;
    NoteChange();
    if (!items.ContainsKey(newType)) items.Add(newType, {});
    items[newType].push_back(item);
}

void Inventory::RemoveDynamicID(uint uniqueID) {
    if (const auto item = GetItemByID(uniqueID)) Remove(item);
}

void Inventory::ReduceCount(const std::string& itemName, int Neededcount, bool stackable, uint itemLevel, int statID,
                            InventoryOwner inventoryOwner) {
    if (!items.ContainsKey(itemName)) {
        engine::log::Error("Fail state at delete maybe wrong name or wrong add");
        return;
    }
    if (!stackable) return Remove(ItemsOf(itemName).back());

    const TypeList newestLast = ItemsOf(itemName);
    for (auto item = newestLast.rbegin(); item != newestLast.rend() && Neededcount > 0; ++item) {
        auto* stack = dynamic_cast<IStackable*>(item->get());
        if (!stack || (*item)->Level() != itemLevel || (*item)->Owner() != inventoryOwner) continue;
        const int look = LookOf(**item);
        if (statID != -1 && look != -1 && look != statID) continue;
        const int taken = std::min(stack->GetStackSize(), Neededcount);
        stack->ChangeStackSize(-taken);
        NoteChange();
        Neededcount -= taken;
        if (stack->GetStackSize() == 0) Remove(*item);
    }
}

void Inventory::ReduceCount(const engine::Shared<Item>& item) {
    if (const auto* stack = dynamic_cast<IStackable*>(item.get()))
        ReduceCount(item->ItemTypeName(), stack->GetStackSize(), true, item->Level(), LookOf(*item), item->Owner());
    else
        ReduceCount(item->ItemTypeName(), 1, false, item->Level(), -1, InventoryOwner::Me);
}

void Inventory::Clear() {
    items.Clear();
    lookDic.Clear();
    uniqueItems.clear();
    uniqueItemsUnused.clear();
    MissingBundleItems.clear();
    m_unreadable = {};
    m_reservedIDs.clear();
    maxID = FirstID - 1;
    m_lowestFree = FirstID;
}

// --- By id

engine::Shared<Item> Inventory::GetItemByID(uint uniqueID) const {
    const auto found = uniqueItems.find(uniqueID);
    return found == uniqueItems.end() ? nullptr : found->second;
}

engine::Shared<IMoveable> Inventory::GetDynamic(uint uniqueID) const {
    return engine::Cast<IMoveable>(GetItemByID(uniqueID));
}

void Inventory::AddUsedID(const Item& item) { uniqueItemsUnused.insert(item.UniqueID); }
void Inventory::RemoveUsedID(const Item& item) { uniqueItemsUnused.erase(item.UniqueID); }

// --- Looks

namespace {

/// What makes two looks the same to the eye.
auto Visible(const LookStats& l) {
    return std::tie(l.C0, l.C0T, l.C1, l.C1T, l.C2, l.C2T, l.TCP, l.RC, l.G, l.GTY, l.P, l.PTY, l.PD, l.SP, l.PS, l.PT,
                    l.PSP, l.PGS, l.PFI, l.PEI, l.BEI);
}

}  // namespace

uint Inventory::AddLookStat(LookStats look) {
    const LookStats plain;
    const bool isPlain = Visible(look) == Visible(plain);
    for (const auto& [id, known] : lookDic)
        if (Visible(known) == Visible(look) && (isPlain || known.UID == look.UID)) return id;
    look.UID = GetNextUniqueLookID();
    lookDic.Add(look.UID, look);
    return look.UID;
}

LookStats Inventory::GetLookStat(uint lookID) const {
    const LookStats* look = lookDic.Find(lookID);
    return look ? *look : LookStats{};
}

uint Inventory::GetNextUniqueLookID() const {
    uint highest = 0;
    for (uint id = 0; id < uint(lookDic.Count()); ++id) {
        if (!lookDic.ContainsKey(id)) return id;
        highest = id + 1;
    }
    return highest;
}

void Inventory::SwitchLookStats(const std::vector<LookStats>& looks) {
    lookDic.Clear();
    for (const auto& look : looks) lookDic.Set(look.UID, look);
}

}  // namespace tundrel
