#pragma once

#include <string>
#include <utility>
#include <vector>

#include "data/enums.h"
#include "engine/base/shared.h"

namespace tundrel {

class Building;

bool SlotIsLocked(int slot, const Building& room);    ///< opens on a higher level of the room
bool CanUpgradeSlot(int slot, const Building& room);  ///< one more step is open

/// Something about a room that gets better step by step. All rooms of a group show theirs one after the other.
struct Improvement {
    engine::Shared<Building> room;
    int slot;
    std::string icon;
    const char* words;

    int Step() const;
    bool IsLocked() const { return SlotIsLocked(slot, *room); }
    bool CanImprove() const { return CanUpgradeSlot(slot, *room); }
    std::pair<int, int> Steps() const;  ///< taken, and open on the present level
    std::pair<ResourceType, int> Price() const;
    std::pair<std::string, std::string> Value() const;  ///< now, and what the next step changes; empty without one
    bool CanPay() const;
    bool Improve() const;  ///< takes its price; false when there is too little
};
std::vector<Improvement> ImprovementsOf(const engine::Shared<Building>& room);

/// Rooms whose improvements the farm feels.
bool HasImprovements(const Building& room);

}  // namespace tundrel
