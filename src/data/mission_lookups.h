#pragma once

#include <vector>

#include "data/mission_tables.h"
#include "engine/base/shared.h"

namespace tundrel {

class Item;

/// Missions, hikes and the auction house.
class MissionLookups {
public:
    static const HikingInformationData& GetHikingInformationData(int missionId);
    static const HikingLevelInfoData& GetHikingLevelInfoData(uint hqLevel, int skill);
    static int GetHikeMissionCount() { return 6; }
    static const HikeDropInfoData& GetHikeDropInfoData();
    static const HikeInitInfoData& GetHikeInitInfoData(uint hikeIndex);

    using Rewards = std::vector<engine::Shared<Item>>;
    /// Rolls what a finished hike brings; the resources among it are in the purse when this returns.
    static Rewards GetRolledHikingRewards(const HikingInformationData& hike);
    static Rewards GetPossibleHikingRewards(const HikingInformationData& hike);
    static void AddSlotSpecificHikeReward(Rewards& rewards, const std::vector<SlotPosition>& slots, Rarity rarity);

    static const AuctionSaleInfoData& GetAuctionSaleData();
    static const AuctionBuyInfoData& GetAuctionBuyData();
    static int GetAuctionBuyDataByRarity(Rarity rarity);
    static int GetAuctionTicketSellValuebyRarity(Rarity rarity);

    static const TradingMissionInfoData& GetTradingMissionInfoData(uint biom, uint mission);
};

}  // namespace tundrel
