#pragma once

#include <vector>

#include "data/mission_tables.h"
#include "engine/base/shared.h"

namespace tundrel {

class Item;

/// What hikes bring home.
class HikeLookups {
public:
    static const HikeDropInfoData& GetHikeDropInfoData();

    using Rewards = std::vector<engine::Shared<Item>>;
    /// Rolls what a finished hike brings; the resources among it are in the purse when this returns.
    /// skill: what the hiker has learnt, on average.
    static Rewards GetRolledHikingRewards(const HikingInformationData& hike, int skill);
    static Rewards GetPossibleHikingRewards(const HikingInformationData& hike);
    static void AddSlotSpecificHikeReward(Rewards& rewards, const std::vector<SlotPosition>& slots, Rarity rarity);
};

}  // namespace tundrel
