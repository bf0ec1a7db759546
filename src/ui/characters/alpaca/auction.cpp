#include "ui/characters/alpaca/auction.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/random.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "game/game_data_manager.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

using engine::Shared;
namespace random = engine::random;

using goods::Tickets;

void Auction::Load() {
    m_safe = FileBasedPrefs::LoadOrNew<AuctionSafe>(AuctionSafe::AUCTIONSAVE_KEY);
    if (m_safe.HDC == 0) m_safe.HDC = AuctionSafe().HDC;
}

void Auction::Store() const { FileBasedPrefs::Store(AuctionSafe::AUCTIONSAVE_KEY, m_safe, true); }

// --- Time

int Auction::SecondsLeft() const {
    const auto left = (m_safe.InitTimeTick - UnbiasedTime::GetNetworkTime().Ticks) / DateTime::PerSecond;
    return int(std::clamp<std::int64_t>(left, 0, constRefreshSecs));
}

void Auction::EndNow() { m_safe.InitTimeTick = UnbiasedTime::GetNetworkTime().Ticks; }

void Auction::CallOthers() {
    Auction auction;
    auction.Load();
    auction.EndNow();
    auction.Store();
}

/// A second tap right after a refresh was meant for the first.
bool Auction::HasJustBegun() const {
    constexpr int minWaitingRefreshTime = 3;
    return m_safe.InitTimeTick != 0 && constRefreshSecs - SecondsLeft() < minWaitingRefreshTime;
}

bool Auction::CheckRefresh() {
    const auto now = UnbiasedTime::GetNetworkTime().Ticks, latest = now + constRefreshSecs * DateTime::PerSecond;
    if (m_safe.InitTimeTick <= now) {
        refreshShop();
        return true;
    }
    if (m_safe.InitTimeTick > latest) {  // the clock was ahead
        m_safe.InitTimeTick = latest;
        Store();
    }
    return false;
}

// --- Who is on offer

std::vector<Shared<Alpaca>> Auction::Offers() {
    return Inventory::Instance().GetAlpacas(false, InventoryOwner::AuctionHouse);
}

void Auction::refreshShop() {
    constexpr int LevelImprovement = 5;
    auto& inventory = Inventory::Instance();
    for (const auto& alpaca : Offers()) inventory.Remove(alpaca);
    m_safe.InitTimeTick = UnbiasedTime::GetNetworkTime().Ticks + constRefreshSecs * DateTime::PerSecond;
    const int better = random::Range(0, Cards);
    const int hero = DrawHero();
    for (int card = 0; card < Cards; ++card)
        if (card == 0 && hero != 0)
            MakeHero(hero);
        else
            MakeAlpaca(card == better && !IsTaught() ? LevelImprovement : 0);
    Store();
    inventory.SaveInventory(false);
}

/// One that the farm doesn't have yet; 0 without luck.
int Auction::DrawHero() {
    const int balancing = GameDataManager::Instance->BalancingID;
    const float chance = m_safe.HDC;
    m_safe.HDC += balancing == 1 ? 10 : balancing == 2 ? 1 : 3;
    if (Inventory::Instance().GetHQLevel() <= 1) {
        m_safe.HDC = AuctionSafe().HDC;
        return 0;
    }
    if (random::Range(0.0f, 100.0f) >= chance) return 0;
    std::vector<int> candidates;
    const auto& heroes = ItemFactory::Instance->data.HeroAlpacaSets;
    const auto herd = Inventory::Instance().GetAllFarmAlpacas(false);
    for (int hero = 1; hero <= int(heroes.size()); ++hero) {
        const bool isHere = std::ranges::any_of(herd, [hero](const auto& alpaca) { return alpaca->HeroIndex == hero; });
        if (heroes[std::size_t(hero - 1)].Dropable && !isHere) candidates.push_back(hero);
    }
    const int* drawn = random::Pick(candidates);
    return drawn ? *drawn : 0;
}

static Shared<Alpaca> MakeOffer(uint level, uint look, Rarity rarity, std::string name) {
    const auto alpaca =
        Alpaca::Create(0, level, std::string(Alpaca::ADAULT_KEY), true, Customview{look}, InventoryOwner::AuctionHouse);
    alpaca->SetRarity(rarity);
    if (const auto farm = DynamicManager::Instance) {
        alpaca->SetGridID(farm->EnterenceGrid);
        alpaca->SetRoomIndex(farm->EntranceCell);
    }
    alpaca->SetName(std::move(name));
    alpaca->SetEffect(Alpaca::GetRandomEffect(rarity, int(level)));
    return alpaca;
}

Shared<Alpaca> Auction::MakeHero(int hero) {
    constexpr int LevelHeroImprovement = 3, Draws = 10;
    m_safe.HDC = 0.1f;
    const int level = GamedataHandler::GetPlayerLevel().Level + LevelHeroImprovement;
    const uint look = Inventory::Instance().AddLookStat(DynamicManager::DefaultLookstats);
    const auto alpaca = MakeOffer(uint(level), look, Rarity::unique, LocaHelper::GetHeroName(hero));
    alpaca->HeroIndex = hero;
    const auto drop = std::ranges::find(m_safe.HD, hero, &HeroDrop::I);
    if (drop == m_safe.HD.end())
        m_safe.HD.push_back({hero, 1});
    else
        ++drop->C;

    auto& skill = alpaca->SkillLevel();
    const HeroType type = ItemFactory::Instance->GetHeroSet(hero).HeroType;
    const auto less = [level, type] {
        return std::max(
            1, level - (type == HeroType::Averange ? random::RangeInclusive(1, 2) : random::RangeInclusive(2, 4)));
    };
    skill.CombatLevel = type == HeroType::Trade ? level : less();
    skill.ProduceLevel = type == HeroType::Wool ? level : less();
    if (skill.SubProductionStat && !skill.SubProductionStat->SubStats.empty())
        skill.SubProductionStat->SubStats.front() = skill.ProduceLevel;

    const auto& row = GamedataHandler::GetAlpacaStatTemplateData(level);
    float best = -1;
    for (int draw = 0; draw < Draws; ++draw) {
        CombatStatContainer stats;
        stats.combatStats = Alpaca::GetCombatValues(alpaca->alpacaEffect.has_value(), Rarity::unique,
                                                    uint(skill.CombatLevel), row, true);
        const float power = stats.getTradingPowerEstimate(uint(skill.CombatLevel));
        if (power <= best) continue;
        best = power;
        alpaca->SetCombatStats(stats.combatStats);
    }
    return alpaca;
}

static Rarity DrawRarity() {
    const auto& row = GamedataHandler::GetAuctionBuyData();
    const float drawn = random::Range(0.0f, 100.0f);
    const float shares[] = {row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary};
    Rarity rarity = Rarity::common;
    float sum = 0;
    for (int i = 1; i < int(std::size(shares)); ++i) {
        sum += shares[i - 1];
        if (drawn > sum && shares[i] != 0) rarity = Rarity(i);
    }
    return rarity;
}

Shared<Alpaca> Auction::MakeAlpaca(int bonusLevels) {
    const Rarity rarity = DrawRarity();
    const int level = GamedataHandler::GetPlayerLevel().Level + bonusLevels;
    std::vector<int> taken;  // no two of a colour stand side by side
    for (const auto& other : Offers())
        if (const auto view = other->GetCustomView()) taken.push_back(view->GetFullLook().Color0Index);
    const uint look = ItemFactory::Instance->createLook({}, {}, rarity, 0, taken);
    const auto alpaca = MakeOffer(uint(level), look, rarity, DynamicManager::PickRandomNameForAlpaca());
    auto stats =
        Alpaca::GetCombatValues(alpaca->alpacaEffect.has_value(), rarity, uint(alpaca->SkillLevel().CombatLevel),
                                GamedataHandler::GetAlpacaStatTemplateData(level), false);
    if (IsTaught())
        std::erase_if(stats, [](const CombatStat& stat) {
            return CombatStatContainer::GetStatCategory(stat.Key) == StatCategory::Trend;
        });
    alpaca->SetCombatStats(std::move(stats));
    return alpaca;
}

// --- Prices

int Auction::TicketPrice(const Alpaca& alpaca) {
    constexpr int LessonPrice = 20;
    if (alpaca.IsHeroAlpaca()) return 2 * DiamondPrice(alpaca);
    if (IsTaught()) return LessonPrice;
    return GamedataHandler::GetAuctionBuyDataByRarity(alpaca.ItemRarity());
}

int Auction::DiamondPrice(const Alpaca& alpaca) {
    const auto& row = GamedataHandler::GetPremiumTransferData(true, false);
    const int prices[] = {0,
                          row.AuctionHouseAlpacaPriceUncommon,
                          row.AuctionHouseAlpacaPriceRare,
                          row.AuctionHouseAlpacaPriceEpic,
                          row.AuctionHouseAlpacaPriceLegendary,
                          row.AuctionHouseAlpacaPriceHero};
    return prices[int(alpaca.IsHeroAlpaca() ? Rarity::unique : alpaca.ItemRarity())];
}

Auction::Refusal Auction::Buy(const Shared<Alpaca>& alpaca, bool withDiamonds) {
    auto& inventory = Inventory::Instance();
    const int price = withDiamonds ? DiamondPrice(*alpaca) : TicketPrice(*alpaca);
    if (price <= 0 || !std::ranges::count(Offers(), alpaca)) return Refusal::Gone;
    if (inventory.GetFarmAlpacaCount() >= inventory.GetAlpacaSize()) return Refusal::HerdIsFull;
    if (withDiamonds) {
        if (!ProcessManager::Instance->CheckCostByCoin(price)) return Refusal::TooFewDiamonds;
    } else {
        if (CounterAmount(Tickets) < price) return Refusal::TooFewTickets;
        ChangeCounter(Tickets, -price);
    }
    alpaca->ChangeOwner(InventoryOwner::Me, true);
    if (DynamicManager::Instance) DynamicManager::Instance->SpawnDynamic(alpaca, true);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "Buy", 1);
    const auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    Report(alpaca->IsHeroAlpaca() ? "hero_alpaca_bought" : "alpaca_bought",
           {{"type", NameOf(alpaca->ItemRarity())},
            {"ticket_cost", withDiamonds ? 0 : price},
            {"diamonds_used", withDiamonds ? price : 0},
            {"diamonds_final", purse.PremiumCoins},
            {"skills", alpaca->SkillLevel().CombatLevel + alpaca->SkillLevel().ProduceLevel},
            {"power", alpaca->GetTradingPower()}});
    return Refusal::None;
}

}  // namespace tundrel
