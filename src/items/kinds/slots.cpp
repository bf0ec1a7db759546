/*
 * Keeps worn items and their wearers linked both ways and works out what the gear is worth. A slot
 * holds the id of its item, with 0 for empty, and the item holds the id of its wearer, so
 * equipping, releasing and resizing change both sides together. Items are looked up in the
 * inventory by id on each use. Stats merges the gear with the wearer's own stats, and Power,
 * Weakest and Improves compare such sums with one slot swapped out.
 */
#include "items/kinds/slots.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/item.h"

namespace tundrel::slots {

engine::Shared<Item> ItemIn(const EquippmentSlot& slot) {
    return slot.DynID == 0 ? nullptr : Inventory::Instance().GetItemByID(slot.DynID);
}

std::vector<engine::Shared<Item>> Items(const EquippedItems& equipment) {
    std::vector<engine::Shared<Item>> items;
    for (const auto& slot : equipment.EquipSlots)
        if (auto item = ItemIn(slot)) items.push_back(std::move(item));
    return items;
}

void Release(EquippmentSlot& slot) {
    // The item must be found while the slot still has its id, so the wearer link goes first.
    if (const auto item = ItemIn(slot)) item->AssignedUniqueID = 0;
    slot.DynID = 0;
}

bool EquipFirstEmpty(const Item& wearer, EquippedItems& equipment, Item& item) {
    const auto empty = std::ranges::find(equipment.EquipSlots, 0u, &EquippmentSlot::DynID);
    if (empty == equipment.EquipSlots.end()) return false;
    empty->DynID = item.UniqueID;
    item.AssignedUniqueID = wearer.UniqueID;
    return true;
}

// With the old item of that type gone, its slot is free for the new one. When all slots hold items
// of other types, nothing changes.
void EquipOneOfEachType(const Item& wearer, EquippedItems& equipment, Item& item) {
    for (auto& slot : equipment.EquipSlots)
        if (const auto worn = ItemIn(slot); worn && worn->ItemTypeName() == item.ItemTypeName()) Release(slot);
    EquipFirstEmpty(wearer, equipment, item);
}

void Unequip(EquippedItems& equipment, Item& item) {
    item.AssignedUniqueID = 0;
    const auto slot = std::ranges::find(equipment.EquipSlots, item.UniqueID, &EquippmentSlot::DynID);
    if (slot != equipment.EquipSlots.end()) slot->DynID = 0;
}

void Resize(EquippedItems& equipment, int count, SlotPosition position) {
    auto& all = equipment.EquipSlots;
    const std::size_t wanted = std::size_t(std::max(0, count));
    // Slots that are cut off still mark their items as worn, so they are released before the
    // vector shrinks.
    for (std::size_t i = wanted; i < all.size(); ++i) Release(all[i]);
    all.resize(wanted, {position, 0});
}

CombatStatContainer Stats(const EquippedItems& equipment, const std::vector<CombatStat>& own, int replacedSlot,
                          const std::vector<CombatStat>& replacement) {
    CombatStatContainer sum;
    for (int i = 0; i < int(equipment.EquipSlots.size()); ++i) {
        if (i == replacedSlot) {
            sum.AddCombatStat(replacement);
        } else if (const auto item = ItemIn(equipment.EquipSlots[std::size_t(i)])) {
            if (const auto* worn = dynamic_cast<const IStatable*>(item.get())) sum.AddCombatStat(worn->CombatStats());
        }
    }
    sum.AddCombatStat(own);
    return sum;
}

int Power(const EquippedItems& equipment, const std::vector<CombatStat>& own, uint level, int replacedSlot,
          const std::vector<CombatStat>& replacement) {
    return engine::ToInt(Stats(equipment, own, replacedSlot, replacement).getTradingPowerEstimate(level));
}

int Weakest(const EquippedItems& equipment, const std::vector<CombatStat>& own, uint level,
            const std::string& checkedType) {
    const auto& all = equipment.EquipSlots;
    if (std::ranges::count(all, 0u, &EquippmentSlot::DynID) > 0) return -1;
    int weakest = -1;
    float bestWithout = 0;
    for (int i = 0; i < int(all.size()); ++i) {
        const auto item = ItemIn(all[std::size_t(i)]);
        if (!item) continue;
        if (!checkedType.empty() && item->ItemTypeName() == checkedType) return i;
        // The estimate is made without this item, so the highest result marks the one that adds
        // least: if 50 remains without slot 0 and 70 without slot 1, slot 1 is returned. The first
        // wins a tie.
        const float without = Stats(equipment, own, i).getTradingPowerEstimate(level);
        if (weakest != -1 && without <= bestWithout) continue;
        weakest = i;
        bestWithout = without;
    }
    return weakest;
}

bool Improves(const EquippedItems& equipment, const Item& item, const std::vector<CombatStat>& stats, uint level,
              int ownerAttraction) {
    const std::vector<CombatStat> own{{StatType::BaseAttraction, ownerAttraction}};
    const int now = Power(equipment, own, level);
    const auto gainsAt = [&](int slot) { return Power(equipment, own, level, slot, stats) > now; };

    bool hasRoom = false;
    const auto& all = equipment.EquipSlots;
    for (int i = 0; i < int(all.size()); ++i) {
        const auto worn = ItemIn(all[std::size_t(i)]);
        // A worn item of this type decides alone, even when another slot is empty or holds
        // something weaker.
        if (worn && worn->ItemTypeName() == item.ItemTypeName()) return gainsAt(i);
        if (!worn) hasRoom = true;
    }
    if (hasRoom) return true;
    for (int i = 0; i < int(all.size()); ++i)
        if (gainsAt(i)) return true;
    return false;
}

uint MeanLevel(const EquippedItems& equipment) {
    const auto items = Items(equipment);
    if (items.empty()) return 1;
    uint sum = 0;
    for (const auto& item : items) sum += item->Level();
    // Whole division drops the rest: levels 3 and 4 give 3.
    return sum / uint(items.size());
}

}  // namespace tundrel::slots
