#pragma once

#include <string>
#include <vector>

#include "data/enums.h"
#include "scenes/sound_type.h"

namespace tundrel {

struct TalentShowRewardInfoData;

BOOST_DEFINE_FIXED_ENUM_CLASS(TalentReward, int, CommonGold, CommonFood, CommonWood, CommonMetal, CommonWool,
                              CommonAuctionTickets, CommonQuallityPatches, CommonYarn, UnCommonGold, UnCommonFood,
                              UnCommonWood, UnCommonMetal, UnCommonWool, UnCommonTicket, UnCommonPatches,
                              UnCommonBerries, UnCommonYarn, RareGold, RareFood, RareWood, RareMetal, RareMysterieBox,
                              RareAuctionTickets, RarePigments, RareBerries, RareYarn, EpicBerries, EpicDiamonds,
                              EpicMegaphone, LegendaryDiamonds, LegendaryKey)

/// What the cards after a talent show bring, without the cards.
namespace talent_show {

/// Some rewards are only drawn once the player has a use for them.
struct KnownThings {
    bool wood = false, metal = false, fabric = false, yarn = false;
    static KnownThings OfPlayer();
};

/// The rewards in the order in which cards are turned: six to nine, none twice. The first card is better after one
/// point or all of them, and after all of them there is a great one among the next three.
std::vector<TalentReward> RollLootTable(const TalentShowRewardInfoData& chances, int points, const KnownThings& known);

Rarity RarityOf(TalentReward reward);
std::string TypeOf(TalentReward reward);  ///< of the item
int AmountOf(TalentReward reward);        ///< at the player's present level
SoundType SoundOf(TalentReward reward);
int PiecesOf(TalentReward reward);  ///< that fly from its card
/// What the stars that are left will turn up. It lies in the save as long as the cards lie on the table: if the game
/// ends there, the next one pays it.
struct OpenCards {
    static constexpr const char* SaveKey = "TSOC";
    std::vector<TalentReward> rewards;
    void Store() const;
    static void PayAll();
};
BOOST_DESCRIBE_STRUCT(OpenCards, (), (rewards))

/// Gives it to the player and saves it: whatever happens next, it is his.
void Pay(TalentReward reward);

}  // namespace talent_show
}  // namespace tundrel
