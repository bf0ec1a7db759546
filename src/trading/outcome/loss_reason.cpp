#include "trading/outcome/loss_reason.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "data/goods.h"
#include "data/products.h"
#include "economy/berries.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/world.h"
#include "farm/jobs/product_recipe.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

namespace {

/// In the match or at home; none without one.
std::string UnusedTrick(const TradingSequence& mission, bool hasUsedTrick) {
    using goods::GoldenMegaphone;
    const auto& left = mission.PlayerTradingUsableElements.tradingUsableElements;
    if (!left.empty()) return left.front().Name;
    const auto atHome = Inventory::Instance().GetAllUseables(InventoryOwner::Me, true);
    if (!hasUsedTrick && !atHome.empty()) return atHome.front()->ItemTypeName();
    return Inventory::Instance().GetCountByType(GoldenMegaphone) > 0 ? GoldenMegaphone : "";
}

/// Somebody of the team can still eat, and there is enough for it.
bool IsBerryLeft() {
    const int berries = Inventory::Instance().GetCountByType(goods::Berry);
    return std::ranges::any_of(Booth::GetBoothAlpaca(), [&](const auto& alpaca) {
        return alpaca->PowerInfused < Berries::Most && berries >= Berries::CostFor(*alpaca);
    });
}

/// With wool and yarn for its next level.
std::string WareToCraft() {
    const auto& inventory = Inventory::Instance();
    const int wool = inventory.GetCountByType("Wool"), yarn = inventory.GetCountByType("Yarn");
    for (const auto& type : WoolWorkshops())
        if (const auto workshop = engine::Cast<Building>(inventory.GetFirstItem(type)))
            for (const auto& product : ProductsOf(type)) {
                const ProductRecipe recipe(product, workshop);
                if (!recipe.IsKnown() || recipe.HasReachedCap()) continue;
                const int steps = ProductRecipe::StepCount - recipe.Steps();
                if (steps * recipe.Wool() <= wool && steps * recipe.Yarn() <= yarn) return product;
            }
    return "";
}

/// Berries work at once, a ware after a few taps, lessons take a while.
std::string SoonestHelp() {
    if (HasLearned(Lesson::Bonbon) && IsBerryLeft()) return goods::Berry;
    if (const auto ware = WareToCraft(); !ware.empty()) return ware;
    return Inventory::Instance().GetFirstItem("Barbershop") ? "Barbershop" : "Socks";
}

/// The part of our team that is furthest behind theirs, if one is clearly.
LossReason::Kind WeakestPart(const TradingSet& ours, const TradingSet& theirs) {
    constexpr float Clearly = 0.9f;
    constexpr std::pair<TradingElementType, LossReason::Kind> Parts[] = {
        {TradingElementType::Booth, LossReason::WeakBooth},
        {TradingElementType::Alpaca, LossReason::WeakAlpacas},
        {TradingElementType::Worker, LossReason::WeakWares}};
    const auto powerOf = [](TradingSet team, TradingElementType part) {
        std::erase_if(team.spawnElements, [&](const auto& member) { return member.TradingElementType != part; });
        return float(GetSumOfPowerEstimates(team));
    };
    auto weakest = LossReason::Luck;
    float least = Clearly;
    for (const auto& [part, kind] : Parts) {
        const float share = powerOf(ours, part) / std::max(1.0f, powerOf(theirs, part));
        if (share >= least || powerOf(theirs, part) == 0) continue;
        least = share;
        weakest = kind;
    }
    return weakest;
}

/// What is opened on the farm.
std::function<void()> s_advice;
const engine::world::OnReset s_onReset([] { s_advice = {}; });

}  // namespace

LossReason LossReason::Of(const TradingSequence& mission, bool hasUsedTrick) {
    const auto& inventory = Inventory::Instance();
    if (const auto piece = inventory.GetBetterItemToEquipForBooth()) return {BetterPiece, piece};
    if (const auto product = inventory.GetBetterProductToEquipForBooth()) return {BetterPiece, product};
    if (const auto alpaca = inventory.GetBetterAlpacaToEquipForBooth()) return {BetterAlpaca, alpaca};

    constexpr float MuchLess = 0.75f;  // of what today's guests like
    const auto& ours = mission.PlayerTraidingSet;
    const auto& theirs = mission.EnemyTraidingSet;
    const int power = GetSumOfPowerEstimates(ours), theirPower = GetSumOfPowerEstimates(theirs);
    const bool isWeaker = power < theirPower;
    const CustomerTrend trend = mission.customerTrend;
    if (trend != CustomerTrend::NoSpecial && trend != CustomerTrend::Boss) {
        const int liked = GetTrendAffinity(ours, trend), likedMore = GetTrendAffinity(theirs, trend);
        if (float(liked) < float(likedMore) * (isWeaker ? MuchLess : 1)) return {Liking};
    }
    if (power < TradingBalanceManager::LeastForHelp(mission)) return {.kind = Behind, .help = SoonestHelp()};
    if (const auto trick = UnusedTrick(mission, hasUsedTrick); !trick.empty()) return {.kind = Trick, .trick = trick};
    if (!hasUsedTrick && inventory.GetFirstItem("Research")) return {NoTrick};
    if (const auto weakest = WeakestPart(ours, theirs); weakest != Luck) return {weakest};
    if (HasLearned(Lesson::Bonbon) && IsBerryLeft()) return {Berry};
    return {isWeaker ? Power : Luck};
}

void LossReason::LeadThere() const {
    using Bus = KVREventManager;
    if (kind == WeakBooth || (kind == BetterPiece && engine::Cast<DecorationItem>(piece)))
        s_advice = [] { Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(BoothTable::OfPlayer())}); };
    else if ((kind == Trick || kind == NoTrick) && Inventory::Instance().GetFirstItem("Research"))
        s_advice = [] {
            const auto room = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Research"));
            if (room) Bus::TriggerEventGeneric(EventName::OpenUseablesCraftingUI, {EventArgSpec(room)});
        };
    else
        s_advice = [] { Bus::TriggerEvent(EventName::OpenBoothShowCaseUI); };
}

bool LossReason::FollowAdvice(bool isFree) {
    const auto open = std::exchange(s_advice, {});
    if (!open || !isFree) return false;
    open();
    return true;
}

}  // namespace tundrel
