#include "data/item_lookups.h"

#include "data/game_data.h"
#include "data/gamedata_handler.h"
#include "data/row.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/base/random.h"
#include "online/google_mobile_ads_manager.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

namespace {

const GameData& Data() { return GamedataHandler::gameData(); }

int Score(const GearScoreInfo& table, uint level, Rarity rarity) {
    const auto& row = RowOrZeros(table.GearScoreInfoData, level);
    return OfRarity(rarity, {row.CommonScore, row.UnCommonScore, row.RareScore, row.EpicScore, row.LegendaryScore,
                             row.UniqueScore});
}

std::vector<RewardTag> RareRewardTags() {
    std::vector tags{RewardTag::RareMystery, RewardTag::RareSupply, RewardTag::RareSplendid};
    if (TutorialManager::HasCompleted(TutorialManager::bonbonTutorialIndex)) tags.push_back(RewardTag::RareBerrys);
    const auto& ads = GoogleMobileAdsManager::Instance;
    const auto [biom, mission] = TutorialManager::MissionCompleteForAlpacaColor;
    if (!ads || ads->GetSpinningWheelCount() < 1 || !ProgressManager::Instance ||
        !ProgressManager::Instance->AllreadyCompleted(biom, mission))
        return tags;
    if (!ads->GetSpinningWheelColorPigment()) return {RewardTag::RareSupply, RewardTag::RareColorPigment};
    tags.push_back(RewardTag::RareColorPigment);
    return tags;
}

}  // namespace

std::pair<int, int> ItemLookups::GetGearScoreDistributionPercentage(const std::string& type) {
    const auto& row = RowOrZeros(Data().gearScoreMatrix.GearScoreMatrixData, type);
    return {row.PrimartyPercentage, row.SecondaryPercentage};
}

int ItemLookups::GetGearScoreStats(uint level, Rarity rarity) {
    return rarity == Rarity::unique ? 0 : Score(Data().gearScoreInfo, level, rarity);
}

int ItemLookups::GetGearScoreStatsAlpaca(uint level, Rarity rarity) {
    return Score(Data().gearScoreInfoAlpaca, level, rarity);
}

const TrendStatInfo& ItemLookups::GetTrendInfo(uint level) {
    return RowOrZeros(Data().TrendStatInfoTable.TrendStatInfo, level);
}

uint ItemLookups::GetMaxItemLevel() {
    const auto* row = Data().boothItemInfo.BoothItemInfoData.Find(GamedataHandler::GetMaxBoothShowcaseLevel());
    return row ? row->MaxItemBoothLevel : 110;
}

const ItemStatTemplateData& ItemLookups::GetItemStatTemplateData(const std::string& name) {
    return RowOrZeros(Data().itemDecorationTable.ItemDecorationData, name);
}

const ItemStatTemplateData& ItemLookups::GetAlpacaStatTemplateData(int level) {
    const uint bracket = uint(level) / 10;
    return RowOrZeros(Data().ItemAlpacaTable.ItemAlpacaData, bracket < 3 ? bracket * 10 + 1 : 21);
}

EffectData ItemLookups::GetEffectData(int id) {
    const auto& row = RowOrZeros(Data().effectDataTable.EffectData, id);
    EffectData copy;
    copy.ID = row.ID;
    copy.Name = row.Name;
    copy.Description = row.Description;
    copy.LevelDepency = row.LevelDepency;
    return copy;
}

const EffectValue& ItemLookups::GetEffectValue(uint level) {
    return RowOrZeros(Data().effectValueTable.EffectValue, level);
}

int ItemLookups::GetEffectDataCount() { return Data().effectDataTable.EffectData.Count(); }

int ItemLookups::GetRandomEffectID() {
    std::vector<int> reached;
    for (const auto& [id, effect] : Data().effectDataTable.EffectData)
        if (effect.LevelDepency <= GamedataHandler::GetPlayerLevel().Level) reached.push_back(effect.ID);
    const int* picked = engine::random::Pick(reached);
    return picked ? *picked : -1;
}

CombinedDropTable ItemLookups::GetLootBoxTable(const std::string& type) {
    return {RowOrZeros(Data().dropChanceTable.DropChanceTable, type), GetRessourceTable()};
}

const DropRessourceTable& ItemLookups::GetRessourceTable() {
    return RowOrZeros(Data().RessourceDropTable.RessTable, GamedataHandler::GetPlayerLevel().Level);
}

Rarity ItemLookups::GetLootboxRarity() {
    const int draw = engine::random::RangeInclusive(0, 100);
    if (draw <= 40) return Rarity::common;
    if (draw <= 70) return Rarity::uncommon;
    if (draw <= 87) return Rarity::rare;
    return draw <= 96 ? Rarity::epic : Rarity::legendary;
}

const std::vector<std::string>& ItemLookups::GetItemsPerBiom(int biomIndex) {
    return RowOrZeros(Data().itemDecorationTable.BiomItemTable, biomIndex);
}

std::vector<std::string> ItemLookups::GetRolledItems(bool useMinBiom) {
    const int biom = ProgressManager::Instance ? ProgressManager::Instance->GetCurrentBiom() + 1 : 1;
    std::vector<std::string> items;
    for (const auto& name : RandomRollItems) {
        const auto* row = Data().itemDecorationTable.ItemDecorationData.Find(name);
        if (row && (!useMinBiom || row->MinBiom <= biom)) items.push_back(name);
    }
    return items;
}

std::vector<std::string> ItemLookups::GetLevelDependentRolledItems() {
    const int level = GamedataHandler::GetPlayerLevel().Level;
    std::vector<std::string> items;
    for (const auto& name : RandomRollItems) {
        const auto* row = Data().itemDecorationTable.ItemDecorationData.Find(name);
        if (row && row->MinLevel <= level && level <= row->MaxLevel) items.push_back(name);
    }
    return items;
}

std::vector<RewardTag> ItemLookups::GetpossibleRewardTags(Rarity rarity) {
    switch (rarity) {
        case Rarity::common: {
            std::vector tags{RewardTag::CommonGold, RewardTag::CommonFood};
            if (const auto& purse = BaseRessourcesManager::Instance) {
                if (purse->PlayerPurse().GetWoodLimit() > 0) tags.push_back(RewardTag::CommonWood);
                if (purse->PlayerPurse().GetMetalLimit() > 0) tags.push_back(RewardTag::CommonMetal);
            }
            return tags;
        }
        case Rarity::uncommon: {
            std::vector tags{RewardTag::UnCommonWool, RewardTag::UnCommonAuctionTickets};
            if (TutorialManager::HasCompleted(TutorialManager::alpacaAccessoryUpgradeTutorialIndex))
                tags.push_back(RewardTag::UnCommonMagicFabric);
            return tags;
        }
        case Rarity::rare:
            return RareRewardTags();
        case Rarity::epic:
            if (TutorialManager::HasCompleted(TutorialManager::PREMIUMUSEABLETUTORIALIDX))
                return {RewardTag::EpicMegaphone, RewardTag::EpicDiamonds};
            return {RewardTag::EpicDiamonds};
        case Rarity::legendary:
            return {RewardTag::LegendaryDiamonds};
        default:
            return {};
    }
}

}  // namespace tundrel
