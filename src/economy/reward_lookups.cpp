#include "economy/reward_lookups.h"

#include "data/game_data.h"
#include "data/row.h"
#include "economy/openings.h"
#include "economy/progress_lookups.h"
#include "economy/progress_manager.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_rolls.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"

namespace tundrel {

const TalentShowRewardInfoData& RewardLookups::GetTalentShowRewardInfoData() {
    return RowOrZeros(Tables().TalentShowRewardInfo.TalentShowRewardInfoData, Inventory::Instance().GetHQLevel());
}

engine::Shared<DecorationItem> RewardLookups::GenerateLeagueDecoReward(int rank) {
    const struct {
        const char* metal;
        Rarity rarity;
    } prizes[] = {{" Gold", Rarity::legendary},
                  {" Silver", Rarity::epic},
                  {" Bronze", Rarity::rare},
                  {" Iron", Rarity::uncommon}};
    const auto& prize = prizes[rank >= 1 && rank <= 3 ? rank - 1 : 3];
    const std::string pieces[] = {"Booth League", "Stage Throne", "Addon LeagueChest", "AddonMini Trophy"};
    return ItemRolls::Instance->GetLootboxItem(pieces[engine::random::Range(0, 4)] + prize.metal, true,
                                               uint(ProgressLookups::GetPlayerLevel().Level), int(prize.rarity),
                                               InventoryOwner::Me, false);
}

const DailyRessourceRewardInfoData& RewardLookups::GetDailyRessourceReward() {
    const auto storage = Inventory::Instance().GetStorage();
    return RowOrZeros(Tables().DailyRessourceRewardInfo.DailyRessourceRewardInfoData, storage ? storage->Level() : 0);
}

const SpinningWheelInfoData& RewardLookups::GetSpinningWheelInfo() {
    return RowOrZeros(Tables().SpinningWheelInfo.SpnningWheelInfoData, Inventory::Instance().GetHQLevel());
}

int RewardLookups::GetRandomEffectID() {
    std::vector<int> reached;
    for (const auto& [id, effect] : Tables().effectDataTable.EffectData)
        if (effect.LevelDepency <= ProgressLookups::GetPlayerLevel().Level) reached.push_back(effect.ID);
    const int* picked = engine::random::Pick(reached);
    return picked ? *picked : -1;
}

CombinedDropTable RewardLookups::GetLootBoxTable(const std::string& type) {
    return {RowOrZeros(Tables().dropChanceTable.DropChanceTable, type), GetRessourceTable()};
}

const DropRessourceTable& RewardLookups::GetRessourceTable() {
    return RowOrZeros(Tables().RessourceDropTable.RessTable, ProgressLookups::GetPlayerLevel().Level);
}

std::vector<std::string> RewardLookups::GetRolledItems(bool useMinBiom) {
    const int biom = ProgressManager::Instance ? ProgressManager::Instance->GetCurrentBiom() + 1 : 1;
    std::vector<std::string> items;
    for (const auto& name : ItemLookups::RandomRollItems) {
        const auto* row = Tables().itemDecorationTable.ItemDecorationData.Find(name);
        if (row && (!useMinBiom || row->MinBiom <= biom)) items.push_back(name);
    }
    return items;
}

std::vector<std::string> RewardLookups::GetLevelDependentRolledItems() {
    const int level = ProgressLookups::GetPlayerLevel().Level;
    std::vector<std::string> items;
    for (const auto& name : ItemLookups::RandomRollItems) {
        const auto* row = Tables().itemDecorationTable.ItemDecorationData.Find(name);
        if (row && row->MinLevel <= level && level <= row->MaxLevel) items.push_back(name);
    }
    return items;
}

}  // namespace tundrel
