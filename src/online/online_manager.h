#pragma once

#include <boost/describe.hpp>
#include <string>

#include "engine/scene/component.h"
#include "online/backend/farmers_league.h"

namespace tundrel {

/// What the league has brought the player so far.
struct OnlineHighscoreSaveList {
    int LastSettedRank = 0;        ///< among his bracket; 0: never ranked
    int RewardedRank = 0;          ///< of the reward that waits; 0: none
    int CurrentTradeMissions = 0;  ///< won in this period
    int RewardedTradeMissions = 0;

    void Reward();  ///< the last rank, unless a better one still waits
};
BOOST_DESCRIBE_STRUCT(OnlineHighscoreSaveList, (),
                      (LastSettedRank, RewardedRank, CurrentTradeMissions, RewardedTradeMissions))

/// The player among others: his record in the league.
class OnlineManager : public engine::Component, public LeaguePlayer {
public:
    static engine::Ref<OnlineManager> Instance;
    static constexpr const char* ONLINESAVEKEY = "";

    OnlineHighscoreSaveList onlineHighscoreSaveList;
    bool TriggerRewardEffectInBase = false;  ///< a match has counted since he was on the farm last

    static bool FarmersLeagueIsAllowed();  ///< has he come far enough?
    bool FarmersLeagueIsActivated() const override;
    void PlayedTradeMission();  ///< and won it
    int GetRewardedRank() const { return onlineHighscoreSaveList.RewardedRank; }
    int GetRewardedPoints() const { return onlineHighscoreSaveList.RewardedTradeMissions; }
    void ClaimRewardedRank();
    void ResetInitFarmersLeagueSetup();  ///< from scratch

    std::string GetOnlineFarmName() const override;
    int GetCurrentTradeMissions() const override { return onlineHighscoreSaveList.CurrentTradeMissions; }
    void SetLastRank(int rank) override;
    void SetRewardedRank() override;
    void ResetFarmersLeagueSetup() override;

private:
    void Created() override;
    void Store() const;
};

}  // namespace tundrel
