#include "trading/outcome/loss_reason.h"

#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

LossReason LossReason::Of(const TradingSequence& mission) {
    const auto& inventory = Inventory::Instance();
    if (const auto piece = inventory.GetBetterItemToEquipForBooth()) return {BetterPiece, piece};
    if (const auto product = inventory.GetBetterProductToEquipForBooth()) return {BetterPiece, product};

    constexpr float MuchLess = 0.75f;
    const auto& ours = mission.PlayerTraidingSet;
    const auto& theirs = mission.EnemyTraidingSet;
    const bool isWeaker = GetSumOfPowerEstimates(ours) < GetSumOfPowerEstimates(theirs);
    const CustomerTrend trend = mission.customerTrend;
    if (trend != CustomerTrend::NoSpecial && trend != CustomerTrend::Boss) {
        const int liked = GetTrendAffinity(ours, trend), likedMore = GetTrendAffinity(theirs, trend);
        if (float(liked) < float(likedMore) * (isWeaker ? MuchLess : 1)) return {Liking, nullptr};
    }
    return {isWeaker ? Power : Luck, nullptr};
}

}  // namespace tundrel
