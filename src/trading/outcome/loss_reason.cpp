#include "trading/outcome/loss_reason.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "core/at_home.h"
#include "core/event_bus.h"
#include "core/hints.h"
#include "core/lessons.h"
#include "data/goods.h"
#include "data/products.h"
#include "data/trends.h"
#include "economy/berries.h"
#include "economy/gamedata_handler.h"
#include "farm/jobs/product_recipe.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/data/trading_sequence.h"
#include "trading/outcome/better_team.h"

namespace tundrel {

using engine::Shared;

namespace {

constexpr const char *School = "Barbershop", *Laboratory = "Research", *PieceWorkshop = "DecorationWorkshop",
                     *Parts = "OddParts";

Shared<Building> Finished(const std::string& type) {
    const auto room = engine::Cast<Building>(Inventory::Instance().GetFirstItem(type));
    return room && room->IsBuilded ? room : nullptr;
}

// --- What can be done today

/// What all berries that there are would add to this one.
int BerryGain(const Alpaca& alpaca) {
    int berries = Inventory::Instance().GetCountByType(goods::Berry), eaten = alpaca.PowerInfused, coolness = 0;
    for (; eaten < Berries::Most && berries >= Berries::CostFor(eaten); ++eaten) {
        berries -= Berries::CostFor(eaten);
        coolness += GamedataHandler::GetBonbonCoolnessBuff(alpaca.SkillLevel().CombatLevel);
    }
    CombatStatContainer stats;
    stats.AddCombatStat(alpaca.GetEquippedCombatStats());
    const auto power = [&] {
        return CombatStatContainer::GetTradingPowerEstimateRounded(stats.combatStats, alpaca.TradingPowerLevel());
    };
    const int before = power();
    stats.AddCombatStat(CombatStat{StatType::Coolness, coolness});
    return power() - before;
}

/// Somebody of the team can still eat, and enough that one notices it.
bool DoBerriesHelp(const TradingSet& team) {
    constexpr int Noticed = 100;  // a hundredth
    return HasLearned(Lesson::Bonbon) && std::ranges::any_of(Booth::GetBoothAlpaca(), [&](const auto& alpaca) {
               const int gain = BerryGain(*alpaca);
               return gain > 0 && gain * Noticed >= GetSumOfPowerEstimates(team);
           });
}

/// With wool and yarn for its next level.
std::string WareToCraft() {
    const auto& inventory = Inventory::Instance();
    const int wool = inventory.GetCountByType("Wool"), yarn = inventory.GetCountByType("Yarn");
    for (const auto& type : WoolWorkshops())
        if (const auto workshop = Finished(type))
            for (const auto& product : ProductsOf(type)) {
                const ProductRecipe recipe(product, workshop);
                if (!recipe.IsKnown() || recipe.HasReachedCap()) continue;
                const int steps = ProductRecipe::StepCount - recipe.Steps();
                if (steps * recipe.Wool() <= wool && steps * recipe.Yarn() <= yarn) return product;
            }
    return "";
}

bool HasFreeDesk() {
    constexpr int Desks = 2;
    const auto schools = Inventory::Instance().GetItemByName(School);
    return std::ranges::any_of(schools, [](const auto& school) {
        const auto isThere = [&](const auto& alpaca) { return alpaca->GetPlacedBuilding() == school; };
        return engine::Cast<Building>(school)->IsBuilded &&
               std::ranges::count_if(Inventory::Instance().GetAlpacas(true, InventoryOwner::Me), isThere) < Desks;
    });
}

bool CanMakePiece() {
    return Finished(PieceWorkshop) &&
           Inventory::Instance().GetCountByType(Parts) >= GamedataHandler::GetDecoCraftingCost(Rarity::common);
}

/// With a piece for the booth in it, and not only perhaps.
std::string BoxToOpen() {
    const auto isPiece = [](const auto& line) { return line.first.Type == "Deco" && line.second.first > 0; };
    for (const auto& box : Inventory::Instance().GetLootboxes(InventoryOwner::Me))
        if (std::ranges::any_of(box->GetLootboxResult(), isPiece)) return box->ItemTypeName();
    return "";
}

/// Berries work at once, a ware after a few taps, what is in a box may be a surprise, and lessons take a while.
std::string SoonestHelp(const TradingSet& team) {
    if (DoBerriesHelp(team)) return goods::Berry;
    if (const auto ware = WareToCraft(); !ware.empty()) return ware;
    if (const auto box = BoxToOpen(); !box.empty()) return box;
    return HasFreeDesk() ? School : "Socks";
}

/// Of that part of the team; none if nothing can be done about it.
std::string HelpFor(TradingElementType part, const TradingSet& team) {
    if (part == TradingElementType::Booth) return CanMakePiece() ? PieceWorkshop : "";
    if (part == TradingElementType::Worker) return WareToCraft();
    return DoBerriesHelp(team) ? goods::Berry : HasFreeDesk() ? School : "";
}

// --- What was missing

/// At home; none without one.
std::string UnusedTrick(bool hasUsedTrick) {
    const auto atHome = Inventory::Instance().GetAllUseables(InventoryOwner::Me, true);
    return hasUsedTrick || atHome.empty() ? "" : atHome.front()->ItemTypeName();
}

/// Nothing is missing at home: it was the guests. The rival's fans count if they would have been enough for us, and if
/// a trick could win them.
LossReason OfGuests(const TradingSequence& mission, const MatchCourse& course) {
    if (course.missing == 1) return {LossReason::Close};
    LossReason reason{LossReason::Luck};
    if (!Finished(Laboratory)) return reason;
    int most = std::max(2, course.missing) - 1;
    for (const Trend& trend : Trends) {
        const auto fans = course.theirFans.find(trend.stat);
        if (trend.stat == StatType::None || fans == course.theirFans.end() || fans->second <= most) continue;
        if (GetTrendAffinity(mission.EnemyTraidingSet, trend.kind) <=
            GetTrendAffinity(mission.PlayerTraidingSet, trend.kind))
            continue;
        most = fans->second;
        reason = {.kind = LossReason::Fans, .taste = trend.kind};
    }
    return reason;
}

/// The part of our team that is furthest behind theirs, of those that are so clearly and can be helped.
std::optional<LossReason> WeakestPart(const TradingSet& ours, const TradingSet& theirs) {
    constexpr float Clearly = 0.9f;
    constexpr std::pair<TradingElementType, LossReason::Kind> Parts[] = {
        {TradingElementType::Booth, LossReason::WeakBooth},
        {TradingElementType::Alpaca, LossReason::WeakAlpacas},
        {TradingElementType::Worker, LossReason::WeakWares}};
    const auto powerOf = [](TradingSet team, TradingElementType part) {
        std::erase_if(team.spawnElements, [&](const auto& member) { return member.TradingElementType != part; });
        return float(GetSumOfPowerEstimates(team));
    };
    std::optional<LossReason> weakest;
    float least = Clearly;
    for (const auto& [part, kind] : Parts) {
        const float share = powerOf(ours, part) / std::max(1.0f, powerOf(theirs, part));
        if (share >= least || powerOf(theirs, part) == 0) continue;
        const auto help = HelpFor(part, ours);
        if (help.empty()) continue;
        least = share;
        weakest = {.kind = kind, .help = help};
    }
    return weakest;
}

}  // namespace

LossReason LossReason::Of(const TradingSequence& mission, const MatchCourse& course) {
    const auto& inventory = Inventory::Instance();
    if (const auto piece = inventory.GetBetterItemToEquipForBooth()) return {BetterPiece, piece};
    if (const auto product = inventory.GetBetterProductToEquipForBooth()) return {BetterPiece, product};
    if (const auto alpaca = StrongerAtHome()) return {BetterAlpaca, alpaca};

    constexpr float MuchLess = 0.75f;  // of what today's guests like
    const auto& ours = mission.PlayerTraidingSet;
    const auto& theirs = mission.EnemyTraidingSet;
    const int power = GetSumOfPowerEstimates(ours), theirPower = GetSumOfPowerEstimates(theirs);
    const bool isWeaker = power < theirPower;
    const CustomerTrend trend = mission.customerTrend;
    if (trend != CustomerTrend::NoSpecial && trend != CustomerTrend::Boss) {
        const int liked = GetTrendAffinity(ours, trend), likedMore = GetTrendAffinity(theirs, trend);
        if (float(liked) < float(likedMore) * (isWeaker ? MuchLess : 1))
            if (const auto better = BetterLiked(trend)) return {Liking, better};
    }
    if (power < TradingBalanceManager::LeastForHelp(mission)) return {.kind = Behind, .help = SoonestHelp(ours)};
    const auto& packed = mission.PlayerTradingUsableElements.tradingUsableElements;
    if (!packed.empty()) return {.kind = Trick, .trick = packed.front().Name};
    if (const auto trick = UnusedTrick(course.hasUsedTrick); !trick.empty())
        return {.kind = Trick, .trick = trick, .help = Laboratory};
    if (inventory.GetCountByType(goods::GoldenMegaphone) > 0) return {.kind = Trick, .trick = goods::GoldenMegaphone};
    if (!course.hasUsedTrick && Finished(Laboratory)) return {.kind = NoTrick, .help = Laboratory};
    if (const auto weakest = WeakestPart(ours, theirs)) return *weakest;
    if (DoBerriesHelp(ours)) return {.kind = Berry, .help = goods::Berry};
    if (const auto box = BoxToOpen(); !box.empty()) return {.kind = Box, .help = box};
    return isWeaker ? LossReason{.kind = Power, .help = SoonestHelp(ours)} : OfGuests(mission, course);
}

/// Where nothing can be done at home, to the market: there is always another try.
void LossReason::LeadThere() const {
    using enum HintType;
    const auto lead = [](HintType hint, const std::string& type = "", uint item = 0) {
        AtHome::Open([=] { ShowWayAtOnce(hint, type, item); });
    };
    if (piece) {
        const bool isAlpaca = bool(engine::Cast<Alpaca>(piece)), isForBooth = bool(engine::Cast<DecorationItem>(piece));
        lead(isAlpaca     ? EquipBetterAlpaca
             : isForBooth ? EquipBetterDeco
                          : EquipBetterProduct,
             "", kind == BetterPiece ? 0 : piece->UniqueID);
    } else if (help == Laboratory) {
        AtHome::Open([] {
            if (const auto room = Finished(Laboratory))
                Bus::TriggerEventGeneric(EventName::OpenUseablesCraftingUI, {EventArgSpec(room)});
        });
    } else if (help == goods::Berry) {
        lead(DisplayAlpacaBerry);
    } else if (!help.empty() && help == BoxToOpen()) {
        lead(GoToLootbox);
    } else if (!help.empty()) {
        lead(GoToSpecificRoomQuest, help);
    } else {
        lead(GoToMissionQuest);
    }
}

}  // namespace tundrel
