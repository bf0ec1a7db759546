#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "data/enums.h"

namespace tundrel {

/// One stretch of production with the same workers.
struct EnterList {
    std::int64_t EnterTime = 0;       // ticks of game time
    int DynamicProductionPoints = 0;  // what the workers brought together
    std::vector<int> buffedLevel;

    std::string ToString() const;
    void SetData(const std::string& text);

    bool operator==(const EnterList&) const = default;
};
BOOST_DESCRIBE_STRUCT(EnterList, (), (EnterTime, DynamicProductionPoints, buffedLevel))

/// What a room remembers over a restart.
struct RoomInformation {
    uint DataValue1 = 0, DataValue2 = 0;     // the parents' looks in a breeding room
    std::string StringValue1, StringValue2;  // and their names
    bool wasCombinedOnUpgrade = false;
    std::vector<int> SubUpgrades;  // the step of each slot; empty when unknown
    std::vector<EnterList> enterLists;

    std::string ToString() const;
    void SetData(const std::string& text);  ///< a text that cannot be read leaves a new record

    bool operator==(const RoomInformation&) const = default;
};
BOOST_DESCRIBE_STRUCT(RoomInformation, (),
                      (DataValue1, DataValue2, StringValue1, StringValue2, wasCombinedOnUpgrade, SubUpgrades,
                       enterLists))

}  // namespace tundrel
