#pragma once

#include <boost/describe/enum.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace tundrel {

/// What a day can bring. Those that end with LB grow with the office.
BOOST_DEFINE_ENUM_CLASS(DailyReward, MysteryBox, SupplyCrate, AuctionTickets, CrownAccessoire, Pigments, OrangeCat,
                        Diamonds, SmallDiamonds, FoodLB, GoldLB, WoolLB, QuallityPatchLB, RareAlpaca, WoodLB,
                        SmallPigments, AuctionTicketsLB, PremiumPhone, SplendidBox, MetalLB, PowerBonbon)

/// The days of a week: "MysteryBox,SupplyCrate,..." in a layout.
struct RolledTrack {
    std::vector<DailyReward> RewardedDays;
};
bool FromText(std::string_view text, RolledTrack& track);

struct DailyGift {
    std::string type;  ///< of the item
    int amount = 0;    ///< 0: there is only one
};
DailyGift GiftOf(DailyReward reward);

/// All but the crown, the cat and the alpaca, which have ways of their own.
void GiveToPlayer(const DailyGift& gift);

}  // namespace tundrel
