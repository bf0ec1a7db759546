/*
 * Builds and changes a set of slots for useables whose number follows the item's level. Equipping
 * and unequipping go through the shared slot functions, which also keep the wearer's id in each
 * item. Creation with validation and a change of level both resize the slots, and the saved record
 * keeps them as one text.
 */
#include "items/kinds/useables_loadout.h"

#include <algorithm>

#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/saved_kind.h"

namespace tundrel {

UseablesLoadout::UseablesLoadout(uint level, const std::string& typeName, InventoryOwner owner)
    : Item(level, typeName, owner) {}

engine::Shared<UseablesLoadout> UseablesLoadout::Create(uint uniqueID, uint level, const std::string& typeName,
                                                        bool validate, InventoryOwner owner) {
    auto loadout = std::make_shared<UseablesLoadout>(level, typeName, owner);
    if (validate) loadout->ResizeEquipment(int(level));
    // Only a stored loadout of the player's own is counted, and a call with validate off leaves
    // the statistic alone.
    if (loadout->Store(uniqueID, validate) && validate && owner == InventoryOwner::Me) Count(typeName, 1);
    return loadout;
}

void UseablesLoadout::EquipItem(const engine::Shared<Item>& item) {
    if (engine::Cast<UseableItem>(item)) slots::EquipFirstEmpty(*this, m_Equipment, *item);
}

void UseablesLoadout::UnequipItem(const engine::Shared<Item>& item) {
    if (item) slots::Unequip(m_Equipment, *item);
}

std::vector<engine::Shared<Item>> UseablesLoadout::GetEquippedItem() const { return slots::Items(m_Equipment); }

engine::Shared<Item> UseablesLoadout::GetEquippedItem(int index) const {
    if (index < 0 || index >= int(m_Equipment.EquipSlots.size())) return nullptr;
    return slots::ItemIn(m_Equipment.EquipSlots[std::size_t(index)]);
}

void UseablesLoadout::ResizeEquipment(int count) {
    auto& all = m_Equipment.EquipSlots;
    // Goes from the back so that erasing does not shift slots still to be checked. Only occupied
    // ones are dropped: ids 7, 0, 9 cut to one slot become 7, 0, which is longer than the count.
    for (int i = int(all.size()) - 1; i >= std::max(0, count); --i) {
        if (all[std::size_t(i)].DynID == 0) continue;  // empty ones may stay
        slots::Release(all[std::size_t(i)]);
        all.erase(all.begin() + i);
    }
    while (int(all.size()) < count) all.push_back({SlotPosition::Wares, 0});
}

void UseablesLoadout::ChangeLevel(uint newLevel) {
    Item::ChangeLevel(newLevel);
    ResizeEquipment(int(newLevel));
}

const SavedKind UseablesLoadout::Saved{
    USEABLELOADOUTTYPE,
    TYPEUSEABLESLOADOUT,
    &SavedKind::New<UseablesLoadout>,
    {SavedField::Of<UseablesLoadout>(
        EQUIPPMENTSLOTS, sD[0], [](const UseablesLoadout& loadout) { return loadout.m_Equipment.ToJson(); },
        [](UseablesLoadout& loadout, const std::string& text) {
            FromSaved(loadout.m_Equipment, text, SavedForm::Pairs);  // the long text in both forms
        })},
    SavedKind::Holder::Nobody};

}  // namespace tundrel
