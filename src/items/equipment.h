#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "data/enums.h"

namespace tundrel {

struct EquippmentSlot {
    SlotPosition slotPosition{};
    uint DynID = 0;  // unique id of the item in the slot, 0 = empty
};
BOOST_DESCRIBE_STRUCT(EquippmentSlot, (), (slotPosition, DynID))

struct EquipmentSlotElement {
    SlotPosition SP{};
    uint DI = 0;
};
BOOST_DESCRIBE_STRUCT(EquipmentSlotElement, (), (SP, DI))

/// The short stored form of EquippedItems, slot for slot.
struct EquippedItemsSet {
    std::vector<EquipmentSlotElement> ES;
};
BOOST_DESCRIBE_STRUCT(EquippedItemsSet, (), (ES))

/// What somebody wears or carries.
struct EquippedItems {
    std::vector<EquippmentSlot> EquipSlots;

    EquippedItems() = default;
    explicit EquippedItems(const EquippedItemsSet& set);

    std::string ToJson() const;
    std::string ToShortJson() const;

    BOOST_DESCRIBE_CLASS(EquippedItems, (), (EquipSlots), (), ())
};

}  // namespace tundrel
