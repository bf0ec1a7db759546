#pragma once

#include <map>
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

/// The tables in force; the shipped ones are read at the first question.
const GameData& Tables();
void SetTables(std::shared_ptr<const GameData> data);

/// Reads every table from its own text in the package, balance/<table>; one without a text is empty. What can't be read
/// is told in `errors` or, without a list, in the log.
std::shared_ptr<GameData> LoadGameData(std::vector<std::string>* errors = nullptr);
/// The texts that these tables would be read from, by their place in the package.
std::map<std::string, std::string> WriteGameData(const GameData& data);

}  // namespace tundrel
