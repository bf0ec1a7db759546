#include "show/show_rewards.h"

#include <algorithm>
#include <array>
#include <map>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "data/goods.h"
#include "data/known_value.h"
#include "economy/base_ressources_manager.h"
#include "economy/reward_lookups.h"
#include "engine/base/random.h"
#include "items/inventory.h"
#include "quests/gifts/daily_reward.h"
#include "show/show_rules.h"

namespace tundrel::talent_show {

using engine::random::RangeInclusive;
using enum Rarity;

namespace {

using Info = TalentShowRewardInfoData;
struct Prize {
    const char* type;
    int Info::* amount;
    int pieces;
};
constexpr const char *Coins = BaseRessourcesManager::ALPACACOINKEY, *Food = BaseRessourcesManager::FOODKEY,
                     *Wood = BaseRessourcesManager::WOODKEY, *Metal = BaseRessourcesManager::METALKEY,
                     *Diamonds = BaseRessourcesManager::PREMIUMCOINKEY;

/// In the order of their numbers.
constexpr Prize Prizes[] = {
    {Coins, &Info::CommonGold, 5},
    {Food, &Info::CommonFood, 5},
    {Wood, &Info::CommonWood, 5},
    {Metal, &Info::CommonMetal, 5},
    {"Wool", &Info::CommonWool, 5},
    {goods::Tickets, &Info::CommonAuctionTickets, 5},
    {goods::Fabric, &Info::CommonQuallityPatches, 5},
    {"Yarn", &Info::CommonYarn, 3},

    {Coins, &Info::UnCommonGold, 8},
    {Food, &Info::UnCommonFood, 8},
    {Wood, &Info::UnCommonWood, 8},
    {Metal, &Info::UnCommonMetal, 8},
    {"Wool", &Info::UnCommonWool, 6},
    {goods::Tickets, &Info::UnCommonAuctionTickets, 8},
    {goods::Fabric, &Info::UnCommonQuallityPatches, 8},
    {goods::Berry, &Info::UnCommonBerries, 1},
    {"Yarn", &Info::UnCommonYarn, 3},

    {Coins, &Info::RareGold, 10},
    {Food, &Info::RareFood, 10},
    {Wood, &Info::RareWood, 10},
    {Metal, &Info::RareMetal, 10},
    {"Mystery Box", &Info::RareMysterieBox, 1},
    {goods::Tickets, &Info::RareAuctionTickets, 7},
    {goods::Pigment, &Info::RarePigments, 5},
    {goods::Berry, &Info::RareBerries, 2},
    {"Yarn", &Info::RareYarn, 5},

    {goods::Berry, &Info::EpicBerries, 5},
    {Diamonds, &Info::EpicDiamonds, 10},
    {goods::GoldenMegaphone, &Info::EpicMegaphone, 1},

    {Diamonds, &Info::LegendaryDiamonds, 15},
    {goods::Key, &Info::LegendaryKey, 1},
};
const Prize& PrizeOf(TalentReward reward) { return Prizes[int(reward)]; }

using Pools = std::map<Rarity, std::vector<TalentReward>>;

Pools PoolsFor(const KnownThings& known) {
    using enum TalentReward;
    Pools pools{{common, {CommonGold, CommonFood, CommonAuctionTickets, CommonWool}},
                {uncommon, {UnCommonGold, UnCommonFood, UnCommonTicket, UnCommonBerries, UnCommonWool}},
                {rare, {RareGold, RareMysterieBox, RarePigments, RareBerries, RareAuctionTickets}},
                {epic, {EpicBerries, EpicDiamonds, EpicMegaphone}},
                {legendary, {LegendaryDiamonds}}};
    const auto add = [&](bool isKnown, std::initializer_list<TalentReward> rewards) {
        for (const auto reward : rewards)
            if (isKnown) pools[RarityOf(reward)].push_back(reward);
    };
    add(known.wood, {CommonWood, UnCommonWood, RareWood});
    add(known.metal, {CommonMetal, UnCommonMetal, RareMetal});
    add(known.fabric, {UnCommonPatches, CommonQuallityPatches, LegendaryKey});
    add(known.yarn, {CommonYarn, UnCommonYarn, RareYarn});
    return pools;
}

Rarity RarityFor(int roll, const Info& chances) {
    Rarity result = common;
    int below = chances.ChanceCommon;
    for (const auto& [rarity, chance] :
         {std::pair(uncommon, chances.ChanceUnCommon), std::pair(rare, chances.ChanceRare),
          std::pair(epic, chances.ChanceEpic), std::pair(legendary, chances.ChanceLegenary)}) {
        if (below < roll && chance != 0) result = rarity;
        below += chance;
    }
    return result;
}

/// How rare each card is. Counts what is left of every rarity.
class Rarities {
public:
    explicit Rarities(const Pools& pools) {
        for (const auto& [rarity, rewards] : pools) m_left[rarity] = int(rewards.size());
    }

    std::vector<Rarity> Roll(const Info& chances, int points) {
        constexpr int Cards = 6, MoreCards = 3, DullRun = 3, Lucky = 19, UsualRares = 3;
        const bool isFull = points >= CategoryCount, isOnlyOne = points == 1;
        const int greatCard = isFull ? RangeInclusive(1, 3) : -1;
        int commons = 0, roll = RangeInclusive(1, 100);
        for (int card = 0; card < Cards; ++card, roll = RangeInclusive(1, 100)) {
            Rarity rarity = RarityFor(roll, chances);
            if (rarity == epic || (card == 0 && (isFull || isOnlyOne))) rarity = rare;
            if (card == greatCard) rarity = epic;
            commons = rarity == common ? commons + 1 : 0;
            if (commons == DullRun) rarity = uncommon;
            TakeNearest(rarity);
        }
        for (int card = 0; card < MoreCards; ++card) {
            if (roll <= Lucky && Drawn(legendary) == 0)
                Take(legendary);
            else if (Drawn(epic) == 0)
                Take(epic);
            else if (Drawn(rare) <= UsualRares)
                Take(rare);
            else
                Take(m_left[uncommon] >= 2 ? uncommon : common);
        }
        return m_drawn;
    }

private:
    std::ptrdiff_t Drawn(Rarity rarity) const { return std::ranges::count(m_drawn, rarity); }
    void Take(Rarity rarity) {
        --m_left[rarity];
        m_drawn.push_back(rarity);
    }
    void TakeNearest(Rarity wanted) {
        for (int rarity = int(wanted); rarity >= 0; --rarity)
            if (m_left[Rarity(rarity)] > 0) return Take(Rarity(rarity));
        for (const Rarity rarity : {common, uncommon, rare, epic})
            if (m_left[rarity] > 0) return Take(rarity);
    }

    std::map<Rarity, int> m_left;
    std::vector<Rarity> m_drawn;
};

}  // namespace

KnownThings KnownThings::OfPlayer() {
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    return {purse.GetWoodLimit() != 0, purse.GetMetalLimit() != 0, HasLearned(Lesson::AlpacaAccessoryUpgrade),
            Inventory::Instance().GetFirstItem("Spindle") != nullptr};
}

std::vector<TalentReward> RollLootTable(const Info& chances, int points, const KnownThings& known) {
    auto pools = PoolsFor(known);
    std::vector<TalentReward> order;
    for (const Rarity rarity : Rarities(pools).Roll(chances, points)) {
        auto& pool = pools[rarity];
        if (pool.empty()) continue;
        const auto picked = pool.begin() + engine::random::Range(0, int(pool.size()));
        order.push_back(*picked);
        pool.erase(picked);
    }
    return order;
}

Rarity RarityOf(TalentReward reward) {
    using enum TalentReward;
    return reward < UnCommonGold        ? common
           : reward < RareGold          ? uncommon
           : reward < EpicBerries       ? rare
           : reward < LegendaryDiamonds ? epic
                                        : legendary;
}

std::string TypeOf(TalentReward reward) { return PrizeOf(reward).type; }
int AmountOf(TalentReward reward) { return RewardLookups::GetTalentShowRewardInfoData().*PrizeOf(reward).amount; }
int PiecesOf(TalentReward reward) { return PrizeOf(reward).pieces; }

SoundType SoundOf(TalentReward reward) {
    constexpr std::array Sounds{SoundType::ItemReward_Popup, SoundType::ItemReward_Popup,
                                SoundType::ItemReward_Popup_Rare, SoundType::Generic_Reveal,
                                SoundType::Office_Upgrade_Reward};
    return Sounds[std::size_t(RarityOf(reward))];
}

/// Prizes that only a newer version knows stay there for it.
void OpenCards::Store() const {
    auto all = FileBasedPrefs::LoadOrNew<OpenCards>(SaveKey);
    std::erase_if(all.rewards, IsKnown<TalentReward>);
    all.rewards.insert(all.rewards.begin(), rewards.begin(), rewards.end());
    FileBasedPrefs::Store(SaveKey, all, true);
}

void OpenCards::PayAll() {
    auto cards = FileBasedPrefs::LoadOrNew<OpenCards>(SaveKey);
    std::erase_if(cards.rewards, std::not_fn(IsKnown<TalentReward>));
    while (!cards.rewards.empty()) {
        const auto reward = cards.rewards.front();
        cards.rewards.erase(cards.rewards.begin());
        cards.Store();  // in the same save as what it brings
        Pay(reward);
    }
}

void Pay(TalentReward reward) {
    if (const int amount = AmountOf(reward); amount > 0) GiveToPlayer({TypeOf(reward), amount});
    Inventory::Instance().SaveInventory(true);
    FileBasedPrefs::ManualySave();
}

}  // namespace tundrel::talent_show
