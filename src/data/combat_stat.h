#pragma once

#include <boost/describe.hpp>

#include "data/enums.h"

namespace tundrel {

/// One thing an item is good at in a trading match.
struct CombatStat {
    static constexpr const char* ClassName = "CombatStat";

    StatType Key = StatType::None;
    int Value = 0;

    bool operator==(const CombatStat&) const = default;
};
BOOST_DESCRIBE_STRUCT(CombatStat, (), (Key, Value))

}  // namespace tundrel
