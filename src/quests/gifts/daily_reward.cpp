#include "quests/gifts/daily_reward.h"

#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "engine/scene/values.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"

namespace tundrel {

bool FromText(std::string_view text, RolledTrack& track) {
    track.RewardedDays.clear();
    while (!text.empty()) {
        DailyReward reward{};
        if (!engine::FromText(engine::NextEntry(text, ','), reward)) return false;
        track.RewardedDays.push_back(reward);
    }
    return true;
}

/// The week shows it as it will come.
static DailyGift Supply(ResourceType type, int promised) {
    const auto [item, amount] = Resource::Of(type)->Payable(promised);
    return {item, amount};
}

DailyGift GiftOf(DailyReward reward) {
    const auto& fixed = GamedataHandler::GetDailyLoginBonus();
    const auto& growing = GamedataHandler::GetSpinningWheelInfo();
    switch (reward) {
        case DailyReward::MysteryBox:
            return {"Mystery Box", fixed.MysteryBox};
        case DailyReward::SupplyCrate:
            return {"Supply Crate", fixed.SupplyCrate};
        case DailyReward::SplendidBox:
            return {"Splendid Box", fixed.SplendidBox};
        case DailyReward::AuctionTickets:
            return {goods::Tickets, fixed.AuctionTickets};
        case DailyReward::AuctionTicketsLB:
            return {goods::Tickets, growing.UnCommonAuctionTickets};
        case DailyReward::Pigments:
            return {goods::Pigment, fixed.Pigments};
        case DailyReward::SmallPigments:
            return {goods::Pigment, fixed.SmallPigment};
        case DailyReward::Diamonds:
            return {BaseRessourcesManager::PREMIUMCOINKEY, fixed.Diamonds};
        case DailyReward::SmallDiamonds:
            return {BaseRessourcesManager::PREMIUMCOINKEY, fixed.SmallDiamond};
        case DailyReward::PremiumPhone:
            return {goods::GoldenMegaphone, fixed.PremiumPhone};
        case DailyReward::PowerBonbon:
            return {goods::Berry, fixed.PowerBonbon};
        case DailyReward::GoldLB:
            return Supply(ResourceType::AlpacaCoin, growing.CommonGold);
        case DailyReward::FoodLB:
            return Supply(ResourceType::Food, growing.CommonFood);
        case DailyReward::WoodLB:
            return Supply(ResourceType::Wood, growing.CommonWood);
        case DailyReward::MetalLB:
            return Supply(ResourceType::Metal, growing.CommonMetal);
        case DailyReward::WoolLB:
            return {"Wool", growing.UnCommonWool};
        case DailyReward::QuallityPatchLB:
            return {goods::Fabric, growing.UnCommonMagicFabric};
        case DailyReward::CrownAccessoire:
            return {"LittleCrownHat"};
        case DailyReward::OrangeCat:
            return {"OrangeCat"};
        case DailyReward::RareAlpaca:
            return {"Alpaca"};
    }
    return {};
}

void GiveToPlayer(const DailyGift& gift) {
    constexpr auto Me = InventoryOwner::Me;
    auto& inventory = Inventory::Instance();
    const auto kind = inventory.GetPackageCategorieByItem(gift.type);
    if (kind == "LOOTBOX")
        for (int i = 0; i < gift.amount; ++i) LootboxItem::Create(0, 1, gift.type, true, Me, 1);
    else if (kind == "PREMIUM")
        PremiumItem::Create(0, 1, gift.type, gift.amount, true, Me);
    else if (gift.type == "Wool")
        RawMaterial::GiveToPlayer(gift.type, gift.amount,
                                  Customview{inventory.AddLookStat(DynamicManager::DefaultLookstats)});
    else if (kind == "MATERIAL")
        RawMaterial::GiveToPlayer(gift.type, gift.amount, std::nullopt);
    else
        BaseRessourcesManager::Instance->AddResource(ResourceItem(uint(gift.amount), gift.type, Me));
}

}  // namespace tundrel
