#pragma once

#include <utility>

#include "items/inventory.h"

namespace tundrel {

/// While this lives, all speak of the inventory of the visited farm. Nothing is saved meanwhile, so it is short.
class VisitedInventory {
public:
    static constexpr int Id = 1;

    VisitedInventory() : m_before(std::exchange(Inventory::SettedInstance, Id)) {}
    ~VisitedInventory() { Inventory::SettedInstance = m_before; }
    VisitedInventory(const VisitedInventory&) = delete;

private:
    int m_before;
};

}  // namespace tundrel
