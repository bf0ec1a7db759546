/*
 * Holds the saved form of replayable missions: a list of them and a counter, described to Boost so
 * that generic code can walk their members.
 */
#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "items/line_up.h"

namespace tundrel {

/// A finished mission that can be played again today, against another booth.
struct ReplayElement {
    static constexpr const char* ClassName = "ReplayElement";
    static constexpr const char* MISSION_KEY = "RepMi";

    int BiomIndex = 0, MissionIndex = 0;
    // Qualified because the member has the same name as its type.
    tundrel::TradingSet TradingSet;
    std::vector<std::string> bundlesToLoad;
    int HumanHealth = 0;
    uint EnemyLevel = 0;
    tundrel::CustomerTrend CustomerTrend{};
    int CustomerCount = 0, FoodCost = 0;
};
// Boost.Describe sees only the members listed here, so a new field has to be added to the list
// too.
BOOST_DESCRIBE_STRUCT(ReplayElement, (),
                      (BiomIndex, MissionIndex, TradingSet, bundlesToLoad, HumanHealth, EnemyLevel, CustomerTrend,
                       CustomerCount, FoodCost))

struct MissionReplaySave {
    static constexpr const char* ClassName = "MissionReplaySave";

    std::vector<ReplayElement> replayElements;
    int GeneratedMission = 0;  // since the last daily reset
};
BOOST_DESCRIBE_STRUCT(MissionReplaySave, (), (replayElements, GeneratedMission))

}  // namespace tundrel
