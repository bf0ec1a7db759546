#include "trading/outcome/mission_report.h"

#include <algorithm>

#include "economy/progress_manager.h"
#include "items/booth_table.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

static float Ratio(int ours, int theirs) { return theirs == 0 ? 0 : float(ours) / float(theirs); }

MissionReport::MissionReport(const TradingSequence& mission) {
    const int rival = GetSumOfPowerEstimates(mission.EnemyTraidingSet);
    power = Ratio(GetSumOfPowerEstimates(mission.PlayerTraidingSet), rival);
    trend = Ratio(GetTrendAffinity(mission.PlayerTraidingSet, mission.customerTrend),
                  GetTrendAffinity(mission.EnemyTraidingSet, mission.customerTrend));
    const TradingSet& best = ProgressManager::Instance->OptimalPlayerTraidingSet;
    optimalPower = std::max(power, Ratio(GetSumOfPowerEstimates(best), rival));
}

MissionReport::Parameters MissionReport::Ratios() const {
    return {{"power_ratio", power}, {"trend_ratio", trend}, {"optimal_power_ratio", optimalPower}};
}

}  // namespace tundrel
