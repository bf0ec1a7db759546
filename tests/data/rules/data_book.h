#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/texts.h"
#include "data/game_data.h"
#include "data/item_types.h"
#include "farm/new_farm.h"
#include "items/factory_data.h"

namespace tundrel {

/// Everything that is written by hand or by generators, as the game reads it.
struct DataBook {
    std::shared_ptr<GameData> tables;
    SerializableDictionary<std::string, ItemTypeInfo> types;
    std::map<std::string, std::vector<StyleTypeInfo>> styles;         // by category
    std::map<std::string, std::map<std::string, std::string>> texts;  // by language, by key
    FactoryData looks;
    InitBaseSpawn start;
    NewGrids grids;

    /// What can't be read, or would be read as something else than it says, is added to `findings`.
    static DataBook Load(std::vector<std::string>& findings);
};

}  // namespace tundrel
