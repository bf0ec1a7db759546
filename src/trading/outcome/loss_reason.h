#pragma once

#include "engine/base/shared.h"

namespace tundrel {

class Item;
class TradingSequence;

/// Why a match was lost: one reason, first what is mended soonest.
struct LossReason {
    enum Kind { BetterPiece, Liking, Power, Luck } kind = Luck;
    engine::Shared<Item> piece;  ///< that waits in the bag

    static LossReason Of(const TradingSequence& mission);
};

}  // namespace tundrel
