#include "visitors/games/lucky_wheel.h"

#include <algorithm>
#include <array>

#include "core/lessons.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/openings.h"
#include "economy/reward_lookups.h"
#include "engine/base/random.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/item_factory.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel::lucky_wheel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me, Shown = InventoryOwner::TradingMission;  // this owner's things aren't saved

constexpr std::array Layout{Rarity::common, Rarity::uncommon, Rarity::rare,     Rarity::epic,
                            Rarity::common, Rarity::rare,     Rarity::uncommon, Rarity::legendary};

enum class Kind { Resource, Wool, Tickets, Box, Premium };
struct Prize {
    RewardTag tag;
    Kind kind;
    const char* type;
    int SpinningWheelInfoData::* amount;
};
using Info = SpinningWheelInfoData;
constexpr Prize Prizes[] = {
    {RewardTag::CommonGold, Kind::Resource, "Zadudo Vudar", &Info::CommonGold},
    {RewardTag::CommonFood, Kind::Resource, "Food", &Info::CommonFood},
    {RewardTag::CommonWood, Kind::Resource, "Wood", &Info::CommonWood},
    {RewardTag::CommonMetal, Kind::Resource, "Metal", &Info::CommonMetal},
    {RewardTag::UnCommonWool, Kind::Wool, "Wool", &Info::UnCommonWool},
    {RewardTag::UnCommonAuctionTickets, Kind::Tickets, goods::Tickets, &Info::UnCommonAuctionTickets},
    {RewardTag::UnCommonMagicFabric, Kind::Resource, goods::Fabric, &Info::UnCommonMagicFabric},
    {RewardTag::RareSplendid, Kind::Box, "Splendid Box", &Info::RareSplendid},
    {RewardTag::RareSupply, Kind::Box, "Supply Crate", &Info::RareSupply},
    {RewardTag::RareMystery, Kind::Box, "Mystery Box", &Info::RareMystery},
    {RewardTag::EpicMegaphone, Kind::Premium, goods::GoldenMegaphone, &Info::EpicMegaphone},
    {RewardTag::EpicDiamonds, Kind::Resource, "PremiumCoin", &Info::EpicDiamonds},
    {RewardTag::LegendaryDiamonds, Kind::Resource, "PremiumCoin", &Info::LegendaryDiamonds},
    {RewardTag::RareColorPigment, Kind::Resource, goods::Pigment, &Info::RareColorPigment},
    {RewardTag::RareBerrys, Kind::Premium, goods::Berry, &Info::RareBerrys},
};
const Prize& PrizeOf(RewardTag tag) { return *std::ranges::find(Prizes, tag, &Prize::tag); }

std::vector<RewardTag> RareRewardTags() {
    std::vector tags{RewardTag::RareMystery, RewardTag::RareSupply, RewardTag::RareSplendid};
    if (HasLearned(Lesson::Bonbon)) tags.push_back(RewardTag::RareBerrys);
    const auto& ads = GoogleMobileAdsManager::Instance;
    if (!ads || ads->GetSpinningWheelCount(false) < 1 || !opens::AlpacaColors.IsReached()) return tags;
    if (!ads->GetSpinningWheelColorPigment()) return {RewardTag::RareSupply, RewardTag::RareColorPigment};
    tags.push_back(RewardTag::RareColorPigment);
    return tags;
}

/// What may lie on a part of that rarity by now.
std::vector<RewardTag> PossiblePrizes(Rarity rarity) {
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
            if (HasLearned(Lesson::AlpacaAccessoryUpgrade)) tags.push_back(RewardTag::UnCommonMagicFabric);
            return tags;
        }
        case Rarity::rare:
            return RareRewardTags();
        case Rarity::epic:
            if (HasLearned(Lesson::PremiumUseable)) return {RewardTag::EpicMegaphone, RewardTag::EpicDiamonds};
            return {RewardTag::EpicDiamonds};
        case Rarity::legendary:
            return {RewardTag::LegendaryDiamonds};
        default:
            return {};
    }
}

}  // namespace

// --- On the wheel

Rolled RollRewards() {
    Rolled rewards;
    for (const auto rarity : {Rarity::common, Rarity::uncommon, Rarity::rare, Rarity::epic, Rarity::legendary}) {
        auto pool = PossiblePrizes(rarity);
        for (auto parts = std::ranges::count(Layout, rarity); parts > 0 && !pool.empty(); --parts) {
            const auto picked = pool.begin() + engine::random::Range(0, int(pool.size()));
            rewards[rarity].push_back(*picked);
            pool.erase(picked);
        }
    }
    return rewards;
}

std::vector<WheelPart> LayOut(const Rolled& rewards) {
    std::vector<WheelPart> parts;
    std::map<Rarity, std::size_t> taken;
    for (const auto rarity : Layout) {
        const auto& tags = rewards.at(rarity);
        parts.push_back({rarity, tags[taken[rarity]++ % tags.size()]});
    }
    return parts;
}

// --- Where it stops

Rarity RollRarity(const SpinningWheelInfoData& chances, int spin) {
    using enum Rarity;
    constexpr std::array First{rare, uncommon, common, uncommon, epic, common, common, rare, uncommon};
    if (spin >= 1 && spin <= int(First.size())) return First[std::size_t(spin - 1)];
    const int roll = engine::random::RangeInclusive(1, 100);
    Rarity result = common;
    int below = chances.ChancesCommon;
    for (const auto& [rarity, chance] :
         {std::pair(uncommon, chances.ChancesUnCommon), std::pair(rare, chances.ChancesRare),
          std::pair(epic, chances.ChancesEpic), std::pair(legendary, chances.ChancesLegenary)}) {
        if (roll > below && chance != 0) result = rarity;
        below += chance;
    }
    return result;
}

int GetRolledIndex(const std::vector<WheelPart>& parts, const SpinningWheelInfoData& chances, int spin,
                   bool hasPigment) {
    constexpr int Patience = 3;
    const auto pigment = std::ranges::find(parts, RewardTag::RareColorPigment, &WheelPart::rewardTag);
    if (spin >= Patience && !hasPigment && pigment != parts.end()) return int(pigment - parts.begin());
    const auto rarity = RollRarity(chances, spin);
    std::vector<int> fits;
    for (int i = 0; i < int(parts.size()); ++i)
        if (parts[std::size_t(i)].PartRarity == rarity) fits.push_back(i);
    return *engine::random::Pick(fits);
}

// --- What it brings

std::string PictureOf(RewardTag tag) { return ItemFactory::GetItemSprite(PrizeOf(tag).type); }

int AmountOf(RewardTag tag) { return RewardLookups::GetSpinningWheelInfo().*PrizeOf(tag).amount; }

std::vector<Shared<Item>> Pay(RewardTag tag) {
    const std::string type = PrizeOf(tag).type;
    const int amount = AmountOf(tag);
    if (amount <= 0) return {};
    switch (PrizeOf(tag).kind) {
        case Kind::Resource:
            BaseRessourcesManager::Instance->AddResource(ResourceItem(uint(amount), type, Me));
            break;
        case Kind::Tickets:
            ChangeCounter(type, amount);
            break;
        case Kind::Wool: {
            const Customview look{Inventory::Instance().AddLookStat(DynamicManager::DefaultLookstats)};
            return {RawMaterial::GiveToPlayer(type, amount, look)};
        }
        case Kind::Box: {
            std::vector<Shared<Item>> boxes;
            for (int i = 0; i < amount; ++i) {
                LootboxItem::Create(0, 1, type, true, Me, 1);
                boxes.push_back(std::make_shared<LootboxItem>(1, type, Shown, 1));
            }
            return boxes;
        }
        case Kind::Premium:
            PremiumItem::Create(0, 1, type, amount, true, Me);
            return {std::make_shared<PremiumItem>(1, type, amount, Shown)};
    }
    return {std::make_shared<ResourceItem>(uint(amount), type, Shown)};
}

}  // namespace tundrel::lucky_wheel
