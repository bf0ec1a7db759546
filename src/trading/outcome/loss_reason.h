#pragma once

#include <map>
#include <string>

#include "data/enums.h"
#include "engine/base/shared.h"

namespace tundrel {

class Item;
class TradingSequence;

/// How a match went.
struct MatchCourse {
    bool hasUsedTrick = false;
    int missing = 0;                         ///< points to the victory
    std::map<StatType, int> theirFans = {};  ///< who went to the rival, by what they fall for
};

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
        Box,
        Power,
        Close,
        Fans,
        Luck
    } kind = Luck;
    engine::Shared<Item> piece = nullptr;            ///< that waits in the bag, or at home; also somebody
    std::string trick = {};                          ///< that was there and was not used
    std::string help = {};                           ///< the room or the thing that makes the team stronger
    CustomerTrend taste = CustomerTrend::NoSpecial;  ///< of the guests who went to the rival

    static LossReason Of(const TradingSequence& mission, const MatchCourse& course = {});

    /// As soon as the player is back on his farm he sees where he can do something about it.
    void LeadThere() const;
};

}  // namespace tundrel
