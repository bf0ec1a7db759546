#pragma once

#include <memory>
#include <string>
#include <utility>

#include "data/breeding_lookups.h"
#include "data/building_lookups.h"
#include "data/crafting_lookups.h"
#include "data/feature_lookups.h"
#include "data/item_lookups.h"
#include "data/mission_lookups.h"
#include "data/progress_lookups.h"
#include "data/resource_lookups.h"
#include "data/slot_lookups.h"

namespace tundrel {

struct GameData;

/// Every question to the balance tables: GamedataHandler::MaxBuildingLevel("Kitchen"). A row that is returned belongs
/// to the tables; a missing one reads as a row of zeros unless the look-up says otherwise.
class GamedataHandler : public ProgressLookups,
                        public BuildingLookups,
                        public SlotLookups,
                        public CraftingLookups,
                        public ResourceLookups,
                        public ItemLookups,
                        public BreedingLookups,
                        public MissionLookups,
                        public FeatureLookups {
public:
    static constexpr std::pair<int, int> BARRIER_MISSION{9, 100};  // stands on the world map as "coming soon"
    static constexpr int MAX_HQ_LEVEL = 10;
    static constexpr int MAX_BIOM = 10;
    static constexpr int ALPACA_ACC_UPGRADE_STEPS = 3;

    /// The tables in force; the shipped ones are read at the first question.
    static const GameData& gameData();
    static void SetGameData(std::shared_ptr<const GameData> data);

    /// Takes over the list of types that rolls may give, once the item types are loaded.
    static void LoadAllGameData();

    /// A short text of an amount: 1999 is "1.9k".
    static std::string ConvertAmount(int amount);
};

}  // namespace tundrel
