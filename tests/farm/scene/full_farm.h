#pragma once

#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel {

/// 60 rooms, 40 alpacas and 30 workers.
inline void FillTheFarm() {
    constexpr const char* types[] = {"Stable",  "ShearingRoom", "LoveShack", "Knittery",
                                     "Kitchen", "Office",       "Storage",   "LivingQuarter"};
    auto& inventory = Inventory::Instance();
    for (const auto& room : inventory.GetItemByIPlaceable(InventoryOwner::All)) room->Delete();
    for (int i = 0; i < 60; ++i) {
        const auto room = Building::Create(0, 1, types[i % std::size(types)], true, InventoryOwner::Me);
        room->GridID = 1;
        room->IsBuilded = true;
        for (int cell = 0; cell < 2; ++cell)
            room->GridIndicies->push_back(BaseGridSystem::Instance->GetCellID(i / 8 * 2 + cell, i % 8, GridId(1)));
        room->SetControllerRoom(room->GetRoomID());
    }
    for (int i = 0; i < 40; ++i)
        Alpaca::Create(0, 1, "Alpaca", true, Customview{inventory.GetRandomLookByRarity(Rarity(i % 5))},
                       InventoryOwner::Me);
    for (int i = 0; i < 30; ++i) inventory.GetRandomHuman(1, "Worker", true, InventoryOwner::Me, HumanType::Employee);
}

}  // namespace tundrel
