#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "items/combat_stats.h"
#include "items/equipment.h"

namespace tundrel {
class Item;
}

/// What everybody who wears or carries something does with his slots.
namespace tundrel::slots {

engine::Shared<Item> ItemIn(const EquippmentSlot& slot);                  ///< none in an empty slot
std::vector<engine::Shared<Item>> Items(const EquippedItems& equipment);  ///< of the occupied slots, in order
void Release(EquippmentSlot& slot);                                       ///< empties it; its item is free again

/// Takes off what is of the same type, then puts the item into the first empty slot, if there is one.
void EquipOneOfEachType(const Item& wearer, EquippedItems& equipment, Item& item);
bool EquipFirstEmpty(const Item& wearer, EquippedItems& equipment, Item& item);
void Unequip(EquippedItems& equipment, Item& item);
void Resize(EquippedItems& equipment, int count, SlotPosition position);

/// The stats of the wearer and all he wears, merged; the item in one slot may be replaced by other stats.
CombatStatContainer Stats(const EquippedItems& equipment, const std::vector<CombatStat>& own, int replacedSlot = -1,
                          const std::vector<CombatStat>& replacement = {});

/// The trading power of the same.
int Power(const EquippedItems& equipment, const std::vector<CombatStat>& own, uint level, int replacedSlot = -1,
          const std::vector<CombatStat>& replacement = {});

/// The slot to give up for something new: that of an item of the given type, else that of the weakest one. -1 while
/// there is an empty slot.
int Weakest(const EquippedItems& equipment, const std::vector<CombatStat>& own, uint level,
            const std::string& checkedType);

/// Whether the wearer gains by it: an item of the same type must be beaten, an empty slot always takes it, else any
/// item may be beaten.
bool Improves(const EquippedItems& equipment, const Item& item, const std::vector<CombatStat>& stats, uint level,
              int ownerAttraction);

uint MeanLevel(const EquippedItems& equipment);  ///< 1 when nothing is worn

}  // namespace tundrel::slots
