#include "trading/outcome/loss_reason.h"

#include <algorithm>

#include "core/lessons.h"
#include "economy/berries.h"
#include "economy/gamedata_handler.h"
#include "economy/product_recipe.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

namespace {

/// None without one.
std::string UnusedTrick(const TradingSequence& mission) {
    constexpr const char* GoldenMegaphone = "Premiumphone";
    const auto& left = mission.PlayerTradingUsableElements.tradingUsableElements;
    if (!left.empty()) return left.front().Name;
    return Inventory::Instance().GetCountByType(GoldenMegaphone) > 0 ? GoldenMegaphone : "";
}

/// Somebody of the team can still eat, and there is enough for it.
bool IsBerryLeft() {
    const int berries = Inventory::Instance().GetCountByType(Berries::Type);
    return std::ranges::any_of(Booth::GetBoothAlpaca(), [&](const auto& alpaca) {
        return alpaca->PowerInfused < Berries::Most && berries >= Berries::CostFor(*alpaca);
    });
}

/// With wool and yarn for its next level.
std::string WareToCraft() {
    const auto& inventory = Inventory::Instance();
    const int wool = inventory.GetCountByType("Wool"), yarn = inventory.GetCountByType("Yarn");
    for (const char* type : {"Knittery", "Stitchery", "Tailor"})
        if (const auto workshop = engine::Cast<Building>(inventory.GetFirstItem(type)))
            for (const auto& product : GamedataHandler::GetCraftingRecipies(type, workshop->Level())) {
                const ProductRecipe recipe(product.ItemToCraft, workshop);
                if (!recipe.IsKnown() || recipe.HasReachedCap()) continue;
                const int steps = ProductRecipe::StepCount - recipe.Steps();
                if (steps * recipe.Wool() <= wool && steps * recipe.Yarn() <= yarn) return product.ItemToCraft;
            }
    return "";
}

/// Berries work at once, a ware after a few taps, lessons take a while.
std::string SoonestHelp() {
    if (HasLearned(Lesson::Bonbon) && IsBerryLeft()) return Berries::Type;
    if (const auto ware = WareToCraft(); !ware.empty()) return ware;
    return Inventory::Instance().GetFirstItem("Barbershop") ? "Barbershop" : "Socks";
}

}  // namespace

LossReason LossReason::Of(const TradingSequence& mission) {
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
    if (const auto trick = UnusedTrick(mission); !trick.empty()) return {.kind = Trick, .trick = trick};
    const bool knowsBerries = HasLearned(Lesson::Bonbon);
    if (knowsBerries && IsBerryLeft()) return {Berry};
    if (isWeaker) return {Power};
    return {knowsBerries ? Berry : Luck};  // they grow beside every road
}

}  // namespace tundrel
