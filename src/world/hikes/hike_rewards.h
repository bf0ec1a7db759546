#pragma once

#include "data/enums.h"
#include "engine/base/shared.h"
#include "world/hikes/hike_path.h"
#include "world/hikes/hike_save.h"

namespace tundrel {

class Item;

/// What lies on the way: rolled before each hike, shown all the time, handed out when it is picked up.
namespace hike_rewards {

void RerollRewardTrack(const HikePathData& path, HikeSaveElement& record);
bool FitsTrack(const HikePathData& path, const HikeSaveElement& record);  ///< else it is rolled anew

RewardKey KeyOf(const HikePathData& path, const HikeSaveElement& record, int waypoint);
Rarity RarityOf(const HikePathData& path, const HikeSaveElement& record, int waypoint);
/// Where those lie that she will pass and has not picked up; other screens count them by the clock.
std::vector<float> RewardingPercentage(const HikePathData& path, const HikeSaveElement& record, const HikeRoute& route);

engine::Shared<Item> Preview(RewardKey key, Rarity rarity);    ///< belongs to nobody yet
std::pair<std::string, int> AmountOf(RewardKey key);           ///< of what is only counted; else nothing
engine::Shared<Item> GetReward(RewardKey key, Rarity rarity);  ///< the player's when this returns; gives what to show

// By the weights of the headquarters' level
Rarity GetRolledRarity();
SlotPosition GetRolledSlot();

}  // namespace hike_rewards

}  // namespace tundrel
