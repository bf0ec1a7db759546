/*
 * Offers the side features' balance values as static functions, so a caller needs no object and
 * there is no state here to set up. GamedataHandler inherits the class publicly, so the same
 * functions can be called through that name. Results given as a const reference are not copied and
 * stay with their owner, while the vectors and pairs given by value are the caller's own.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "data/feature_tables.h"
#include "data/quest_tables.h"

namespace tundrel {

/// Quests, accessories, bus rush, talent show and the daily gifts.
class FeatureLookups {
public:
    // GamedataHandler declares the same constant with the same value, which hides this one there,
    // so a change has to be made in both places.
    static constexpr int ALPACA_ACC_UPGRADE_STEPS = 3;

    static const std::vector<StoryQuest>& GetStoryQuests(uint hqTier);
    static std::vector<DailyQuest> GetDailyQuests();
    static const SerializableDictionary<int, AchievementInfoData>& GetAllAchievements();
    static const std::vector<int>& GetAllAchievementsKeys();

    // Accessories; spans of draws never reach their upper end
    static int GetAlpacaAccessoireMaxLevel(Rarity rarity);
    static int GetAlpacaAccessoireTrendChance(Rarity rarity);
    // Whole-number division makes brackets of five levels: 0 to 4 give 0, 5 to 9 give 1, and level
    // 12 gives 2.
    static uint GetBrackedByLevel(uint level) { return level / 5; }
    static int GetAlpacaAccessoireCost(uint level);
    static std::pair<int, int> GetAlpacaAccessoireMinMax(uint level, bool initial);
    static std::pair<int, int> GetAlpacaAccessoireMinMaxTrend(uint level, bool initial);
    static int GetAlpacaAccessoireRecyle(uint level, int infuseLevel);
    static const std::vector<std::string>& GetAlpacaAccessorieRolledList();
    static std::vector<std::string> GetTutorialList();

    static const BusRushInfoData& GetBusRushInfoData(int busNumber);
    static const std::vector<int>& GetWeeklyBusRushRewardData();
    static const WeeklyRewardInfoData& GetBusRushWeeklyRewardInfoData(int id);
    static const TalentRewardRateInfo& GetTalentRewardRateInfo();

    static const DailyLoginInfoData& GetDailyLoginBonus();
    static const AdValueInfoData& GetAdValueInfoData(uint hqLevel);
    static const BonbonPricingInfoData& GetBonbonPricingData(int selector);
    static int GetBonbonCoolnessBuff(int statValue);
};

}  // namespace tundrel
