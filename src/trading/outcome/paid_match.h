#pragma once

#include <string>
#include <vector>

#include "engine/data/json.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

/// What the running match has cost. One that is cut off, by a call or an empty battery, gives it back when the game
/// starts again; but not twice in a row for the same market, or leaving would be the way not to lose.
struct PaidMatch {
    static constexpr const char* SaveKey = "PMSK";

    std::string running;                        // empty while there is none
    int food = 0, tickets = 0, passes = 0;      // passes are for the talent show
    std::string givenBack;                      // the market that was cut off last
    std::vector<TradingUseableElement> tricks;  // used in it

    /// Begun as soon as it is paid, in the same step, so that both are in the same save.
    static void Begin(const std::string& market, int food, int tickets, int passes = 0);
    static void Use(const TradingUseableElement& trick);
    static void End();  ///< whoever has seen the end gets nothing back
    static void GiveBack();
    static void NeverBegan();  ///< the way there was closed: all comes back, however often

private:
    void Refund() const;
};
BOOST_DESCRIBE_STRUCT(PaidMatch, (), (running, food, tickets, passes, givenBack, tricks))

}  // namespace tundrel
