#include "economy/hike_lookups.h"

#include <limits>

#include "data/game_data.h"
#include "data/mission_lookups.h"
#include "data/row.h"
#include "economy/base_ressources_manager.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "items/item_rolls.h"
#include "items/kinds/decoration.h"
#include "items/kinds/generic_item.h"
#include "items/kinds/goods.h"

namespace tundrel {

namespace {

uint HQLevel() { return Inventory::Instance().GetHQLevel(); }

/// A resource that a hike may bring: how much of it the row of the alpaca's skill promises.
struct HikeResource {
    const char* type;
    float HikingInformationData::* multiplier;
    int HikingLevelInfoData::* reward;
    int Amount(const HikingInformationData& hike, const HikingLevelInfoData& row) const {
        return engine::ToInt(hike.*multiplier * float(row.*reward));
    }
};
constexpr HikeResource HikeResources[] = {
    {BaseRessourcesManager::FOODKEY, &HikingInformationData::FoodMultiplier, &HikingLevelInfoData::FoodReward},
    {BaseRessourcesManager::ALPACACOINKEY, &HikingInformationData::GoldMultiplier, &HikingLevelInfoData::GoldReward},
    {BaseRessourcesManager::WOODKEY, &HikingInformationData::WoodMultiplier, &HikingLevelInfoData::WoodReward},
    {BaseRessourcesManager::METALKEY, &HikingInformationData::MetalMultiplier, &HikingLevelInfoData::MetalReward}};

std::vector<SlotPosition> PossibleSlots(const HikingInformationData& hike) {
    std::vector<SlotPosition> slots;
    if (hike.BoothPossible == 1) slots.push_back(SlotPosition::Booth);
    if (hike.StagePossible == 1) slots.push_back(SlotPosition::Stage);
    if (hike.AddonPossible == 1) slots.push_back(SlotPosition::Addon);
    if (hike.MiniAddonPossible == 1) slots.push_back(SlotPosition::MiniAddon);
    return slots;
}

Rarity RolledRarity(const HikingInformationData& hike) {
    const int draw = engine::random::RangeInclusive(0, 100);
    const int chances[] = {hike.ChanceCommon, hike.ChanceUnCommon, hike.ChanceRare, hike.ChanceEpic,
                           hike.ChanceLegendary};
    int below = 0;
    for (int rarity = 0; rarity < 5; ++rarity)
        if (draw < (below += chances[rarity])) return Rarity(rarity);
    return Rarity::common;
}

std::vector<Rarity> RolledRarities(const HikingInformationData& hike) {
    std::vector<Rarity> rarities;
    const int fixed[] = {hike.FixedCommon, hike.FixedUnCommon, hike.FixedRare, hike.FixedEpic, hike.FixedLegendary};
    for (int rarity = 0; rarity < 5; ++rarity)
        for (int i = 0; i < fixed[rarity]; ++i) rarities.push_back(Rarity(rarity));
    int chance = hike.RollChance;
    for (int roll = 0; roll < hike.MaxRolls; ++roll) {
        if (chance <= engine::random::RangeInclusive(0, 100)) continue;
        rarities.push_back(RolledRarity(hike));
        chance /= 2;
    }
    return rarities;
}

}  // namespace

const HikeDropInfoData& HikeLookups::GetHikeDropInfoData() {
    return RowOrZeros(Tables().HikeDropInfo.HikeDropInfoData, HQLevel());
}

HikeLookups::Rewards HikeLookups::GetRolledHikingRewards(const HikingInformationData& hike, int skill) {
    Rewards rewards;
    const auto& row = MissionLookups::GetHikingLevelInfoData(HQLevel(), skill);
    for (const auto& resource : HikeResources) {
        if (!(hike.*resource.multiplier > 0)) continue;
        const auto item =
            std::make_shared<ResourceItem>(uint(resource.Amount(hike, row)), resource.type, InventoryOwner::Me);
        BaseRessourcesManager::Instance->AddResource(*item);
        rewards.push_back(item);
    }
    auto slots = PossibleSlots(hike);
    if (slots.empty()) slots.push_back(SlotPosition::Booth);
    for (const Rarity rarity : RolledRarities(hike)) {
        const auto types = Inventory::Instance().GetPossibleDecorationBySlotPos(*engine::random::Pick(slots), false);
        if (const auto* type = engine::random::Pick(types))
            rewards.push_back(
                ItemRolls::Instance->GetLootboxItem(*type, true, 0, int(rarity), InventoryOwner::Me, false));
    }
    return rewards;
}

HikeLookups::Rewards HikeLookups::GetPossibleHikingRewards(const HikingInformationData& hike) {
    Rewards rewards;
    const auto& low = MissionLookups::GetHikingLevelInfoData(HQLevel(), 0);
    const auto& high = MissionLookups::GetHikingLevelInfoData(HQLevel(), std::numeric_limits<int>::max());
    for (const auto& resource : HikeResources) {
        if (!(hike.*resource.multiplier > 0)) continue;
        const auto item = std::make_shared<ResourceItem>(0, resource.type, InventoryOwner::Me);
        item->overwritingInfo =
            std::to_string(resource.Amount(hike, low)) + "-" + std::to_string(resource.Amount(hike, high));
        rewards.push_back(item);
    }
    AddSlotSpecificHikeReward(rewards, PossibleSlots(hike), Rarity::common);
    return rewards;
}

void HikeLookups::AddSlotSpecificHikeReward(Rewards& rewards, const std::vector<SlotPosition>& slots, Rarity rarity) {
    const char* types[] = {"GenericBooth", "GenericStage", "GenericAddon", "GenericAddonMini"};
    for (const SlotPosition slot : slots) {
        if (uint(slot) >= std::size(types)) continue;
        const auto item = std::make_shared<GenericItem>(1, types[int(slot)], InventoryOwner::Me);
        item->SetRarity(rarity);
        rewards.push_back(item);
    }
}

}  // namespace tundrel
