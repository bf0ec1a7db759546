#include "data/feature_lookups.h"

#include <algorithm>

#include "data/game_data.h"
#include "data/gamedata_handler.h"
#include "data/row.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"

namespace tundrel {

namespace {

const GameData& Data() { return GamedataHandler::gameData(); }

const AlpacaAccessoriesInfoData* AccessoryRow(uint level) {
    return Data().AlpacaAccessoriesInfo.AlpacaAccessoriesInfoData.Find(GamedataHandler::GetBrackedByLevel(level));
}

}  // namespace

const std::vector<StoryQuest>& FeatureLookups::GetStoryQuests(uint hqTier) {
    return RowOrZeros(Data().storyQuestTable.StoryQuest, hqTier);
}

std::vector<DailyQuest> FeatureLookups::GetDailyQuests() {
    auto quests = Data().dailyInfoDataTable.DailyInfoData;
    DailyQuest recycle;
    for (const auto& quest : quests) recycle.OverallId = std::max(recycle.OverallId, quest.OverallId);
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
    return Data().AchievementInfo.AchievementInfoData;
}

const std::vector<int>& FeatureLookups::GetAllAchievementsKeys() { return Data().AchievementInfo.AchievementKeys; }

int FeatureLookups::GetAlpacaAccessoireMaxLevel(Rarity rarity) {
    return Data().AccessoriesRarityInfo.AccessoriesRarityInfoData[int(rarity)].UpgradeCap;
}

int FeatureLookups::GetAlpacaAccessoireTrendChance(Rarity rarity) {
    return Data().AccessoriesRarityInfo.AccessoriesRarityInfoData[int(rarity)].TrendChance;
}

int FeatureLookups::GetAlpacaAccessoireCost(uint level) {
    const auto* row = AccessoryRow(level);
    return row ? row->CostPerFullUpgrade / GamedataHandler::ALPACA_ACC_UPGRADE_STEPS : 0;
}

std::pair<int, int> FeatureLookups::GetAlpacaAccessoireMinMax(uint level, bool initial) {
    const auto* row = AccessoryRow(level);
    if (!row) return {0, 0};
    return initial ? std::pair(row->StartMinCoolness, row->StartMaxCoolness + 1)
                   : std::pair(row->UpgradeMinCoolness, row->UpgradeMaxCoolness + 1);
}

std::pair<int, int> FeatureLookups::GetAlpacaAccessoireMinMaxTrend(uint level, bool initial) {
    const auto* row = AccessoryRow(level);
    if (!row) return {0, 0};
    return initial ? std::pair(row->StartTrendCoolness, row->StartTrendCoolness + 1)
                   : std::pair(row->UpgradeMinTrend, row->UpgradeMaxTrend + 1);
}

int FeatureLookups::GetAlpacaAccessoireRecyle(uint level, int infuseLevel) {
    const auto* row = AccessoryRow(level);
    return row ? infuseLevel * row->RecylePerFullUpgrade : 0;
}

const std::vector<std::string>& FeatureLookups::GetAlpacaAccessorieRolledList() {
    return Data().AccessoriesInfo.rollableItems;
}

std::vector<std::string> FeatureLookups::GetTutorialList() {
    return {"BeanieHat", "CowboyHat", "SunHat", "CylinderHat"};
}

const BusRushInfoData& FeatureLookups::GetBusRushInfoData(int busNumber) {
    return RowOrZeros(Data().BusRushInfo.BusRushInfoData, busNumber);
}

const std::vector<int>& FeatureLookups::GetWeeklyBusRushRewardData() { return Data().WeeklyRewardInfo.RewardIds; }

const WeeklyRewardInfoData& FeatureLookups::GetBusRushWeeklyRewardInfoData(int id) {
    return RowOrZeros(Data().WeeklyRewardInfo.WeeklyRewardInfoData, id);
}

const TalentShowRewardInfoData& FeatureLookups::GetTalentShowRewardInfoData() {
    return RowOrZeros(Data().TalentShowRewardInfo.TalentShowRewardInfoData, Inventory::Instance().GetHQLevel());
}

const TalentRewardRateInfo& FeatureLookups::GetTalentRewardRateInfo() { return Data().TalentRewardRateInfo; }

engine::Shared<DecorationItem> FeatureLookups::GenerateLeagueDecoReward(int rank) {
    const struct {
        const char* metal;
        Rarity rarity;
    } prizes[] = {{" Gold", Rarity::legendary},
                  {" Silver", Rarity::epic},
                  {" Bronze", Rarity::rare},
                  {" Iron", Rarity::uncommon}};
    const auto& prize = prizes[rank >= 1 && rank <= 3 ? rank - 1 : 3];
    const std::string pieces[] = {"Booth League", "Stage Throne", "Addon LeagueChest", "AddonMini Trophy"};
    return ItemFactory::Instance->GetLootboxItem(pieces[engine::random::Range(0, 4)] + prize.metal, true,
                                                 uint(GamedataHandler::GetPlayerLevel().Level), int(prize.rarity),
                                                 InventoryOwner::Me, false);
}

const DailyRessourceRewardInfoData& FeatureLookups::GetDailyRessourceReward() {
    const auto storage = Inventory::Instance().GetStorage();
    return RowOrZeros(Data().DailyRessourceRewardInfo.DailyRessourceRewardInfoData, storage ? storage->Level() : 0);
}

const DailyLoginInfoData& FeatureLookups::GetDailyLoginBonus() { return Data().DailyLoginInfoData; }

const AdValueInfoData& FeatureLookups::GetAdValueInfoData(uint hqLevel) {
    return RowOrZeros(Data().AdValueInfo.AdValueInfoData, hqLevel);
}

const SpinningWheelInfoData& FeatureLookups::GetSpinningWheelInfo() {
    return RowOrZeros(Data().SpinningWheelInfo.SpnningWheelInfoData, Inventory::Instance().GetHQLevel());
}

const BonbonPricingInfoData& FeatureLookups::GetBonbonPricingData(int selector) {
    return Data().BonbonPricingInfo.BonbonPricingInfoData[selector];
}

int FeatureLookups::GetBonbonCoolnessBuff(int statValue) {
    return RowOrZeros(Data().CoolnessBonbonBuffInfo.CoolnessBonbonBuffInfoData, statValue).CoolnessIncrease;
}

}  // namespace tundrel
