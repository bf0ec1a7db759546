#pragma once

#include <string>

#include "engine/base/shared.h"

namespace tundrel {

class Item;
class TradingSequence;

/// Why a match was lost: one reason, first what is mended soonest, then what the rival had most more of. Each is
/// something that the player can mend now, with what he has.
struct LossReason {
    enum Kind {
        BetterPiece,
        BetterAlpaca,
        Liking,
        Behind,
        Trick,
        NoTrick,
        WeakBooth,
        WeakAlpacas,
        WeakWares,
        Berry,
        Power,
        Luck
    } kind = Luck;
    engine::Shared<Item> piece = nullptr;  ///< that waits in the bag, or at home; also somebody
    std::string trick = {};                ///< that was there and was not used
    std::string help = {};                 ///< the room or the thing that makes the team stronger

    static LossReason Of(const TradingSequence& mission, bool hasUsedTrick = false);

    /// As soon as the player is back on his farm he sees where he can do something about it.
    void LeadThere() const;
};

}  // namespace tundrel
