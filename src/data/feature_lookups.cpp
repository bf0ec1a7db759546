/*
 * Serves the settings of quests, achievements, accessories, bus rush, rewards, ads and bonbons
 * from the shared tables. Most methods return a reference to a table or row, or a value computed
 * from one. The accessory methods that take a level go through AccessoryRow, which first maps the
 * level to its bracket, and answer with zeros if there is no row. GetDailyQuests and
 * GetTutorialList add content that is fixed in code.
 */
#include "data/feature_lookups.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/row.h"

namespace tundrel {

namespace {

// Several levels can share one row, as the key is the bracket and not the level itself. The result
// is null if the bracket has no row, so callers must test it.
const AlpacaAccessoriesInfoData* AccessoryRow(uint level) {
    return Tables().AlpacaAccessoriesInfo.AlpacaAccessoriesInfoData.Find(FeatureLookups::GetBrackedByLevel(level));
}

}  // namespace

const std::vector<StoryQuest>& FeatureLookups::GetStoryQuests(uint hqTier) {
    return RowOrZeros(Tables().storyQuestTable.StoryQuest, hqTier);
}

std::vector<DailyQuest> FeatureLookups::GetDailyQuests() {
    // A copy on purpose: the recycling quest is appended below and must not pile up in the shared
    // table with each call.
    auto quests = Tables().dailyInfoDataTable.DailyInfoData;
    DailyQuest recycle;
    for (const auto& quest : quests) recycle.OverallId = std::max(recycle.OverallId, quest.OverallId);
    // One above the highest id keeps the new quest distinct: table ids 3, 7 and 5 lead to 8.
    ++recycle.OverallId;
    recycle.questType = QuestType::DailyRecyle;
    recycle.QuestProgression = "RECYLE-Stuff-X";
    recycle.QuestTitle = recycle.QuestText = "RECYLE";
    recycle.QuestScrollsReward = 5;
    recycle.TicketReward = 1;
    recycle.LootboxReward = "No Reward";
    quests.push_back(std::move(recycle));
    return quests;
}

const SerializableDictionary<int, AchievementInfoData>& FeatureLookups::GetAllAchievements() {
    return Tables().AchievementInfo.AchievementInfoData;
}

const std::vector<int>& FeatureLookups::GetAllAchievementsKeys() { return Tables().AchievementInfo.AchievementKeys; }

int FeatureLookups::GetAlpacaAccessoireMaxLevel(Rarity rarity) {
    // The rarity's number is the key, common being 0, and there is no fallback here, so every
    // rarity passed in needs a row.
    return Tables().AccessoriesRarityInfo.AccessoriesRarityInfoData[int(rarity)].UpgradeCap;
}

int FeatureLookups::GetAlpacaAccessoireTrendChance(Rarity rarity) {
    return Tables().AccessoriesRarityInfo.AccessoriesRarityInfoData[int(rarity)].TrendChance;
}

int FeatureLookups::GetAlpacaAccessoireCost(uint level) {
    const auto* row = AccessoryRow(level);
    // Price of a single step. The fraction is dropped: a full upgrade of 25 in 10 steps would cost
    // 2 each.
    return row ? row->CostPerFullUpgrade / ALPACA_ACC_UPGRADE_STEPS : 0;
}

std::pair<int, int> FeatureLookups::GetAlpacaAccessoireMinMax(uint level, bool initial) {
    const auto* row = AccessoryRow(level);
    if (!row) return {0, 0};
    // The upper end is one past the table's maximum, so 5 to 8 comes back as (5, 9).
    return initial ? std::pair(row->StartMinCoolness, row->StartMaxCoolness + 1)
                   : std::pair(row->UpgradeMinCoolness, row->UpgradeMaxCoolness + 1);
}

std::pair<int, int> FeatureLookups::GetAlpacaAccessoireMinMaxTrend(uint level, bool initial) {
    const auto* row = AccessoryRow(level);
    if (!row) return {0, 0};
    // The starting trend is a fixed value, so its range holds just one number: 4 gives (4, 5).
    return initial ? std::pair(row->StartTrendCoolness, row->StartTrendCoolness + 1)
                   : std::pair(row->UpgradeMinTrend, row->UpgradeMaxTrend + 1);
}

int FeatureLookups::GetAlpacaAccessoireRecyle(uint level, int infuseLevel) {
    const auto* row = AccessoryRow(level);
    // Grows with the infuse level: 3 levels at 20 each return 60, and level 0 returns nothing.
    return row ? infuseLevel * row->RecylePerFullUpgrade : 0;
}

const std::vector<std::string>& FeatureLookups::GetAlpacaAccessorieRolledList() {
    return Tables().AccessoriesInfo.rollableItems;
}

std::vector<std::string> FeatureLookups::GetTutorialList() {
    return {"BeanieHat", "CowboyHat", "SunHat", "CylinderHat"};
}

const BusRushInfoData& FeatureLookups::GetBusRushInfoData(int busNumber) {
    return RowOrZeros(Tables().BusRushInfo.BusRushInfoData, busNumber);
}

const std::vector<int>& FeatureLookups::GetWeeklyBusRushRewardData() { return Tables().WeeklyRewardInfo.RewardIds; }

const WeeklyRewardInfoData& FeatureLookups::GetBusRushWeeklyRewardInfoData(int id) {
    return RowOrZeros(Tables().WeeklyRewardInfo.WeeklyRewardInfoData, id);
}

const TalentRewardRateInfo& FeatureLookups::GetTalentRewardRateInfo() { return Tables().TalentRewardRateInfo; }

const DailyLoginInfoData& FeatureLookups::GetDailyLoginBonus() { return Tables().DailyLoginInfoData; }

const AdValueInfoData& FeatureLookups::GetAdValueInfoData(uint hqLevel) {
    return RowOrZeros(Tables().AdValueInfo.AdValueInfoData, hqLevel);
}

const BonbonPricingInfoData& FeatureLookups::GetBonbonPricingData(int selector) {
    // Indexed directly, without the fallback to zeros that the neighbouring lookups have, so the
    // selector must exist.
    return Tables().BonbonPricingInfo.BonbonPricingInfoData[selector];
}

int FeatureLookups::GetBonbonCoolnessBuff(int statValue) {
    // The stat value itself is the key; nothing here rounds it to a nearby row.
    return RowOrZeros(Tables().CoolnessBonbonBuffInfo.CoolnessBonbonBuffInfoData, statValue).CoolnessIncrease;
}

}  // namespace tundrel
