#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <string>
#include <vector>

#include "data/enums.h"

namespace tundrel {

/// How well somebody makes each resource: coins, food, wood, metal. -1 cannot, or not yet.
struct SubProductionStat {
    static constexpr const char* ClassName = "SubProductionStat";

    std::vector<int> SubStats;

    SubProductionStat() = default;
    /// Spreads the level over the unlocked resources. Producer 0 makes one resource, 1 (a worker) four, others three.
    SubProductionStat(int produceLevel, int producerType);

    void UpdateState();  ///< a resource unlocked meanwhile starts at 1
    void LevelUp();      ///< one unlocked entry rises by 1
};
BOOST_DESCRIBE_STRUCT(SubProductionStat, (), (SubStats))

/// What an alpaca or a worker has learnt. A copy shares nothing with its original.
struct SkillLevel {
    static constexpr const char* ClassName = "SkillLevel";

    int CombatLevel = 1;
    int TrainingsStep = 0;
    int ProduceLevel = 1;
    std::optional<tundrel::SubProductionStat> SubProductionStat;

    /// How well he makes it: a helper all but wool, an alpaca nothing else. 0 or less: not at all.
    int Making(ResourceType resource) const;
    int Average() const { return (CombatLevel + ProduceLevel) / 2; }
    void SetProductionStat(int produceLevel, int producerType);  ///< spreads the level anew; ProduceLevel stays
    void RollStatsByCombat(int objectLevel, int combatLevel, int producerType);

    std::string ToString() const;                     ///< the form that saved games hold
    void SetData(const std::string& data, int type);  ///< missing parts keep what the levels give
};
BOOST_DESCRIBE_STRUCT(SkillLevel, (), (CombatLevel, TrainingsStep, ProduceLevel, SubProductionStat))

}  // namespace tundrel
