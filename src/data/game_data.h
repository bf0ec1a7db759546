#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/breeding_tables.h"
#include "data/building_tables.h"
#include "data/crafting_tables.h"
#include "data/feature_tables.h"
#include "data/item_tables.h"
#include "data/mission_tables.h"
#include "data/progress_tables.h"
#include "data/quest_tables.h"
#include "data/resource_tables.h"
#include "data/slot_tables.h"

namespace tundrel {

/// All balance values of the game, one field per table. A table that the data leaves out is empty.
struct GameData : ProgressTables,
                  BuildingTables,
                  SlotTables,
                  CraftingTables,
                  ResourceTables,
                  ItemTables,
                  BreedingTables,
                  MissionTables,
                  QuestTables,
                  FeatureTables {};
BOOST_DESCRIBE_STRUCT(GameData,
                      (ProgressTables, BuildingTables, SlotTables, CraftingTables, ResourceTables, ItemTables,
                       BreedingTables, MissionTables, QuestTables, FeatureTables),
                      ())

/// Reads every table from its own file, <folder>/<table>.json. What is missing or broken is told by file in `errors`
/// or, without a list, in the log; the table stays empty.
std::shared_ptr<GameData> LoadGameData(const std::string& folder, std::vector<std::string>* errors = nullptr);

}  // namespace tundrel
