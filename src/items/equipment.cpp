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

EquippedItems EquippedItems::FromSaved(const std::string& longJson, const std::string* shortJson) {
    if (shortJson) return EquippedItems(engine::json::Read<EquippedItemsSet>(*shortJson).value_or(EquippedItemsSet{}));
    if (longJson.empty()) return {};
    return engine::json::Read<EquippedItems>(longJson).value_or(EquippedItems{});
}

}  // namespace tundrel
