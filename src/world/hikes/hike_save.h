#pragma once

#include <cstdint>
#include <vector>

#include "core/date_time.h"
#include "engine/data/json.h"

namespace tundrel {

/// All there is to know of one hike: who walks since when, which ways are shut, and what was rolled and picked up.
/// Nothing runs meanwhile. Whoever looks works out from the clock how far she is.
struct HikeSaveElement {
    std::int32_t HID = 0;            ///< the hike, from 0
    std::int64_t HET = 0, HST = 0;   ///< its end and start, in ticks of the game's clock; the last ones while idle
    std::uint32_t AID = 0;           ///< the alpaca; 0 while nobody is on the way
    std::vector<std::int32_t> cR;    ///< waypoints whose reward was picked up on this hike
    std::vector<std::int32_t> CLS;   ///< waypoints that are shut: the ways not taken
    std::vector<std::int32_t> CRR;   ///< for each waypoint that offers something: which of its offers was rolled
    std::vector<std::int32_t> CRRR;  ///< and how rare it is
    std::vector<float> CRP;          ///< where on the way the rewards lie that can still be picked up, 0 to 1

    bool IsOn() const { return AID != 0; }
    bool IsOver(DateTime now) const { return HET <= now.Ticks; }
    /// How much of it she has walked; exactly 1 once she is there. Saved times count, whatever the tables say today.
    float Percentage(DateTime now) const;
    int SecondsLeft(DateTime now) const;
    int ClaimableRewards(DateTime now) const;

    void Begin(std::uint32_t alpaca, DateTime now, double seconds);
    void End();
    /// A clock that was set back must not keep her away for longer than the hike takes. True if that was so.
    bool HoldToClock(DateTime now);

    BOOST_DESCRIBE_CLASS(HikeSaveElement, (), (HID, HET, HST, AID, cR, CLS, CRR, CRRR, CRP), (), ())
};

/// Stored under "EXHSK".
struct HikeSave {
    std::vector<HikeSaveElement> hikeSaveElements;

    HikeSaveElement* Find(int hike);

    BOOST_DESCRIBE_CLASS(HikeSave, (), (hikeSaveElements), (), ())
};

}  // namespace tundrel
