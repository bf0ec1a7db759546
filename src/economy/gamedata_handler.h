#pragma once

#include <memory>
#include <string>
#include <utility>

#include "data/breeding_lookups.h"
#include "data/building_lookups.h"
#include "data/crafting_lookups.h"
#include "data/feature_lookups.h"
#include "data/game_data.h"
#include "data/item_lookups.h"
#include "data/mission_lookups.h"
#include "data/resource_lookups.h"
#include "economy/hike_lookups.h"
#include "economy/price_lookups.h"
#include "economy/progress_lookups.h"
#include "economy/reward_lookups.h"
#include "items/room_lookups.h"
#include "items/slot_lookups.h"

namespace tundrel {

/// The balance tables, not the running game (that is GameDataManager). Every question to them:
/// GamedataHandler::MaxBuildingLevel("Kitchen"). The first bases answer from the tables alone, the others look at the
/// player's farm as well. A row that is returned belongs to the tables; a missing one reads as a row of zeros unless
/// the look-up says otherwise.
class GamedataHandler : public BuildingLookups,
                        public CraftingLookups,
                        public ResourceLookups,
                        public ItemLookups,
                        public BreedingLookups,
                        public MissionLookups,
                        public FeatureLookups,
                        public RoomLookups,
                        public SlotLookups,
                        public ProgressLookups,
                        public PriceLookups,
                        public RewardLookups,
                        public HikeLookups {
public:
    static constexpr std::pair<int, int> BARRIER_MISSION{9, 100};  // stands on the world map as "coming soon"
    static constexpr int MAX_BIOM = 10;

    using BuildingLookups::CurrentMaxRoomLimit, RoomLookups::CurrentMaxRoomLimit;
    using CraftingLookups::GetUseableCostModul, RoomLookups::GetUseableCostModul;
    using ResourceLookups::GetResourceData, RoomLookups::GetResourceData;

    /// The tables in force; the shipped ones are read at the first question.
    static const GameData& gameData() { return Tables(); }
    static void SetGameData(std::shared_ptr<const GameData> data) { SetTables(std::move(data)); }

    /// A short text of an amount: 1999 is "1.9k".
    static std::string ConvertAmount(int amount);
};

}  // namespace tundrel
