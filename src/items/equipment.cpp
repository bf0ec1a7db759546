#include "items/equipment.h"

#include "engine/data/json.h"

namespace tundrel {

EquippedItems::EquippedItems(const EquippedItemsSet& set) {
    for (const auto& element : set.ES) EquipSlots.push_back({element.SP, element.DI});
}

std::string EquippedItems::ToJson() const { return engine::json::Write(*this); }

std::string EquippedItems::ToShortJson() const {
    EquippedItemsSet set;
    for (const auto& slot : EquipSlots) set.ES.push_back({slot.slotPosition, slot.DynID});
    return engine::json::Write(set);
}

}  // namespace tundrel
