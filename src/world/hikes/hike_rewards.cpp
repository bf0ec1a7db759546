#include "world/hikes/hike_rewards.h"

#include <algorithm>
#include <array>

#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "engine/base/random.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/generic_item.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "scenes/item_factory.h"

namespace tundrel::hike_rewards {

using engine::Shared;
using enum RewardKey;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr auto NotYetOwned = InventoryOwner::TradingMission;
constexpr int Pigment = 5;

/// Goods that are only counted. The level of such an item is the amount.
struct Supply {
    RewardKey key;
    const char* type;
    int HikeDropInfoData::* amount;
    bool isInPurse;  ///< it takes no more than the storage holds
};
constexpr Supply Supplies[] = {
    {PossibleGold, BaseRessourcesManager::ALPACACOINKEY, &HikeDropInfoData::GoldDrop, true},
    {PossibleFood, BaseRessourcesManager::FOODKEY, &HikeDropInfoData::FoodDrop, true},
    {PossibleWood, BaseRessourcesManager::WOODKEY, &HikeDropInfoData::WoodDrop, true},
    {PossibleMetal, BaseRessourcesManager::METALKEY, &HikeDropInfoData::MetalDrop, true},
    {PossibleAuctionTickets, goods::Tickets, &HikeDropInfoData::AuctionDrop, false},
    {PossibleQuallityPatches, goods::Fabric, &HikeDropInfoData::QuallityDrop, false},
    {PossibleColorPigment, goods::Pigment, nullptr, false},
};

/// Things that stay a secret until they are picked up.
struct Surprise {
    RewardKey key;
    const char* type;
    SlotPosition slot;
};
constexpr Surprise Surprises[] = {
    {PossibleRandomBooth, "GenericBooth", SlotPosition::Booth},
    {PossibleRandomAddon, "GenericAddon", SlotPosition::Addon},
    {PossibleRandomStage, "GenericStage", SlotPosition::Stage},
    {PossibleRandomMiniAddon, "GenericAddonMini", SlotPosition::MiniAddon},
    {PossibleRandomAlpacaAcc, "GenericAlpacaAccessorie", SlotPosition::AlpacaAccessoirie},
};

constexpr std::pair<RewardKey, const char*> Boxes[] = {
    {PossibleSupplyChest, "Supply Crate"}, {PossibleMysteryBox, "Mystery Box"}, {PossibleSplendidBox, "Splendid Box"}};

constexpr std::pair<RewardKey, Rarity> OfRarity[] = {
    {PossibleCommonItem, Rarity::common}, {PossibleUnCommonItem, Rarity::uncommon}, {PossibleRareItem, Rarity::rare}};

template <class List, class Key>
auto Look(const List& list, Key key, RewardKey wanted) -> decltype(std::begin(list)) {
    const auto found = std::ranges::find(list, wanted, key);
    return found == std::end(list) ? nullptr : found;
}
const Supply* SupplyOf(RewardKey key) { return Look(Supplies, &Supply::key, key); }
const Surprise* SurpriseOf(RewardKey key) { return Look(Surprises, &Surprise::key, key); }

bool IsAllowed(RewardKey key) {
    if (key == PossibleWood) return BaseRessourcesManager::Instance->PlayerPurse().GetWoodLimit() != 0;
    if (key == PossibleMetal) return BaseRessourcesManager::Instance->PlayerPurse().GetMetalLimit() != 0;
    if (key != PossibleColorPigment) return true;
    return opens::AlpacaColors.IsReached();
}

/// Its place among the waypoints that offer something.
std::size_t TrackIndex(const HikePathData& path, int waypoint) {
    std::size_t before = 0;
    for (int i = 0; i < waypoint; ++i) before += path.Offers(i);
    return before;
}

/// Draws from 1 to 100 and walks through the weights; what weighs nothing is never drawn.
template <std::size_t Count>
int Rolled(const std::array<int, Count>& weights) {
    const int drawn = engine::random::RangeInclusive(1, 100);
    int result = 0, sum = 0;
    for (int next = 1; next < int(Count); ++next) {
        sum += weights[std::size_t(next - 1)];
        if (sum < drawn && weights[std::size_t(next)] != 0) result = next;
    }
    return result;
}

Customview FarmLook() { return {Inventory::Instance().AddLookStat(DynamicManager::DefaultLookstats)}; }

Shared<Item> GetItemByInfo(SlotPosition slot, Rarity rarity) {
    auto& inventory = Inventory::Instance();
    constexpr auto OnlyShown = InventoryOwner::TradingObjects;
    if (slot != SlotPosition::AlpacaAccessoirie) {
        const auto types = inventory.GetPossibleDecorationBySlotPos(slot, false);
        const auto* type = engine::random::Pick(types);
        if (!type) return nullptr;
        return ItemFactory::Instance->GetLootboxItem(*type, true, 0, int(rarity), Me, false)->Clone(OnlyShown, false);
    }
    const auto types = inventory.GetAllPossibleAlpacaAccessory(true);
    const auto* type = engine::random::Pick(types);
    if (!type) return nullptr;
    const uint level = uint(std::max(1, GamedataHandler::GetPlayerLevel().Level));
    const auto accessory = AlpacaAccessoirieItem::Create(0, level, *type, true, Me);
    accessory->SetCombatStats(AlpacaAccessoirieItem::GetCombatValues(rarity, level, *type));
    accessory->SetRarity(rarity);
    return accessory->Clone(OnlyShown, false);
}

}  // namespace

// --- The track

void RerollRewardTrack(const HikePathData& path, HikeSaveElement& record) {
    record.CRR.clear();
    record.CRRR.clear();
    for (const auto& waypoint : path.hikeWaypoints) {
        const auto& offers = waypoint.PossibleRewardKeys;
        if (offers.empty()) continue;
        std::vector<int> allowed;
        for (int i = 0; i < int(offers.size()); ++i)
            if (IsAllowed(offers[std::size_t(i)])) allowed.push_back(i);
        const int* picked = engine::random::Pick(allowed);
        record.CRR.push_back(picked ? *picked : 0);
        record.CRRR.push_back(
            int(SurpriseOf(offers[std::size_t(record.CRR.back())]) ? GetRolledRarity() : Rarity::common));
    }
}

bool FitsTrack(const HikePathData& path, const HikeSaveElement& record) {
    std::size_t at = 0;
    for (const auto& waypoint : path.hikeWaypoints) {
        if (waypoint.PossibleRewardKeys.empty()) continue;
        if (at == record.CRR.size() || std::size_t(record.CRR[at]) >= waypoint.PossibleRewardKeys.size()) return false;
        ++at;
    }
    return at == record.CRR.size();
}

RewardKey KeyOf(const HikePathData& path, const HikeSaveElement& record, int waypoint) {
    const auto& offers = path.hikeWaypoints[std::size_t(waypoint)].PossibleRewardKeys;
    return offers.empty() ? NoReward : offers.at(std::size_t(record.CRR.at(TrackIndex(path, waypoint))));
}

Rarity RarityOf(const HikePathData& path, const HikeSaveElement& record, int waypoint) {
    const std::size_t at = TrackIndex(path, waypoint);
    return at < record.CRRR.size() ? Rarity(std::clamp(record.CRRR[at], int(Rarity::common), int(Rarity::legendary)))
                                   : Rarity::common;
}

std::vector<float> RewardingPercentage(const HikePathData& path, const HikeSaveElement& record,
                                       const HikeRoute& route) {
    std::vector<float> places;
    for (const int waypoint : route.currentAllowedPath)
        if (path.Offers(waypoint) && !std::ranges::count(record.cR, waypoint))
            places.push_back(path.hikeWaypoints[std::size_t(waypoint)].RewardPercentage);
    return places;
}

// --- Chance

Rarity GetRolledRarity() {
    const auto& row = GamedataHandler::GetHikeDropInfoData();
    return Rarity(Rolled(std::array{row.CommonPercentage, row.UnCommonPercentage, row.RarePercentage,
                                    row.EpicPercentage, row.LegendaryPercentage}));
}

SlotPosition GetRolledSlot() {
    constexpr SlotPosition Slots[] = {SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon,
                                      SlotPosition::MiniAddon, SlotPosition::AlpacaAccessoirie};
    const auto& row = GamedataHandler::GetHikeDropInfoData();
    return Slots[Rolled(std::array{row.BoothPercentage, row.StagePercentage, row.AddonPercentage,
                                   row.MiniAddonPercentage, row.AlpacaAccPercentage})];
}

// --- The things themselves

Shared<Item> Preview(RewardKey key, Rarity rarity) {
    if (const auto* supply = SupplyOf(key)) return std::make_shared<ResourceItem>(0, supply->type, Me);
    if (const auto* surprise = SurpriseOf(key)) {
        const auto item = std::make_shared<GenericItem>(1, surprise->type, NotYetOwned);
        item->SetRarity(rarity);
        return item;
    }
    if (const auto* box = Look(Boxes, &std::pair<RewardKey, const char*>::first, key))
        return std::make_shared<LootboxItem>(1, box->second, NotYetOwned, 1);
    if (key == PossibleWool) {
        const auto wool = std::make_shared<RawMaterial>(0, "Wool", 1, Me);
        wool->SetStats(FarmLook());
        return wool;
    }
    return key == NoReward ? nullptr : std::make_shared<GenericItem>(1, "GenericRandomItem", Me);
}

std::pair<std::string, int> AmountOf(RewardKey key) {
    const auto* supply = SupplyOf(key);
    if (!supply) return {};
    const int amount = supply->amount ? GamedataHandler::GetHikeDropInfoData().*supply->amount : Pigment;
    return {supply->type, std::max(0, amount)};
}

Shared<Item> GetReward(RewardKey key, Rarity rarity) {
    const auto& row = GamedataHandler::GetHikeDropInfoData();
    if (const auto* supply = SupplyOf(key)) {
        const auto item = std::make_shared<ResourceItem>(uint(AmountOf(key).second), supply->type, Me);
        BaseRessourcesManager::Instance->AddResource(*item);
        return supply->isInPurse ? item : std::make_shared<ResourceItem>(item->Level(), supply->type, NotYetOwned);
    }
    if (key == PossibleWool) return RawMaterial::GiveToPlayer("Wool", row.WoolDrop, FarmLook());
    if (const auto* surprise = SurpriseOf(key)) return GetItemByInfo(surprise->slot, rarity);
    if (const auto* known = Look(OfRarity, &std::pair<RewardKey, Rarity>::first, key))
        return GetItemByInfo(GetRolledSlot(), known->second);
    if (const auto* box = Look(Boxes, &std::pair<RewardKey, const char*>::first, key)) {
        LootboxItem::Create(0, 1, box->second, true, Me, 1);
        return std::make_shared<LootboxItem>(1, box->second, NotYetOwned, 1);
    }
    return nullptr;
}

}  // namespace tundrel::hike_rewards
