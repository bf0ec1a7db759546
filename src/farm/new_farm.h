#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "data/enums.h"
#include "farm/base_grid_system.h"
#include "items/look.h"

namespace tundrel {

/// What stands and lives on a farm on its first day: newgame/InitBaseSpawn.
struct InitBaseSpawn {
    struct SpawnElement {
        std::string BuildingType;
        int GridID = 0;
        tundrel::GridPos GridPos;  // its first cell
        CellState cellState = CellState::Occupied;
        bool FullColumState = false;  // locks its columns from the ground to the roof
        uint BuildingLevel = 1;
        BOOST_DESCRIBE_CLASS(SpawnElement, (),
                             (BuildingType, GridID, GridPos, cellState, FullColumState, BuildingLevel), (), ())
    };
    struct ItemSpawn {
        std::string TypeName;
        uint ItemLevel = 1;
        int Count = 1;
        int ItemRarity = 0;
        int itemType = 0;
        int inventoryOwner = int(InventoryOwner::Me);
        LookStats lookStats;        // of goods
        bool randomRolled = false;  // they get a look of their rarity instead
        bool Equiped = false;       // the booth wears it
        BOOST_DESCRIBE_CLASS(ItemSpawn, (),
                             (TypeName, ItemLevel, Count, ItemRarity, itemType, inventoryOwner, lookStats, randomRolled,
                              Equiped),
                             (), ())
    };
    std::vector<SpawnElement> BasicSpawn;
    std::vector<ItemSpawn> StartItems;

    static InitBaseSpawn Load();
    BOOST_DESCRIBE_CLASS(InitBaseSpawn, (), (BasicSpawn, StartItems), (), ())
};

}  // namespace tundrel
