#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "online/backend/farmers_league.h"
#include "online/backend/neighbourhood.h"
#include "online/farm_snapshot.h"

namespace tundrel {

/// What the league has brought the player so far.
struct OnlineHighscoreSaveList {
    int LastSettedRank = 0;        ///< among his bracket; 0: never ranked
    int RewardedRank = 0;          ///< of the reward that waits; 0: none
    int CurrentTradeMissions = 0;  ///< won in this period
    int RewardedTradeMissions = 0;

    void Reward();  ///< the last rank, unless a better one still waits or no market was won
};
BOOST_DESCRIBE_STRUCT(OnlineHighscoreSaveList, (),
                      (LastSettedRank, RewardedRank, CurrentTradeMissions, RewardedTradeMissions))

/// The farms that the player knows.
struct OnlinePlayerSaveList {
    using Farms = std::vector<std::shared_ptr<OnlinePlayerSave>>;
    Farms onlinePlayerFriendSaves, onlinePlayerNeighbourSaves;
};
BOOST_DESCRIBE_STRUCT(OnlinePlayerSaveList, (), (onlinePlayerFriendSaves, onlinePlayerNeighbourSaves))

/// A farm of those lists, to be visited. What changes there changes here.
struct FarmSetup {
    std::shared_ptr<OnlinePlayerSave> onlinePlayerSave;  // none at home
};

/// The player among others: his record in the league, his friends and neighbours, and the way to their farms.
class OnlineManager : public engine::Component, public LeaguePlayer, public FarmGallery {
public:
    static inline engine::Ref<OnlineManager> Instance;

    // --- The league
    static constexpr const char* ONLINESAVEKEY = "";
    OnlineHighscoreSaveList onlineHighscoreSaveList;
    bool TriggerRewardEffectInBase = false;  ///< a match has counted since he was on the farm last

    static bool FarmersLeagueIsAllowed();  ///< has he come far enough?
    bool FarmersLeagueIsActivated() const override;
    void PlayedTradeMission();  ///< and won it
    static constexpr const char* FARMERS_CUP = "FarmersCup";
    void TriggerBackToBaseEffect();       ///< a cup flies to the league's button: neighbours/league_signs.cpp
    static std::string LeagueTimeLeft();  ///< of this period, in words
    int GetRewardedRank() const { return onlineHighscoreSaveList.RewardedRank; }
    int GetRewardedPoints() const { return onlineHighscoreSaveList.RewardedTradeMissions; }
    void ClaimRewardedRank();
    void ResetInitFarmersLeagueSetup();  ///< from scratch

    std::string GetOnlineFarmName() const override;
    int GetCurrentTradeMissions() const override { return onlineHighscoreSaveList.CurrentTradeMissions; }
    void SetLastRank(int rank) override;
    void SetRewardedRank() override;
    void ResetFarmersLeagueSetup() override;

    // --- Friends and neighbours
    static constexpr const char* AssetOnlineSaveFileName = "OnlineSave.config";
    std::vector<FarmSetup> GetFriendList();
    std::vector<FarmSetup> GetNeighbourList();
    void RemoveID(const std::string& id);  ///< forgets a friend
    void AddEmptyFarmNeighbour(const std::vector<NeighbourData>& neighbourDatas) override;
    void GenerateFarmLookByCompressed(const std::string& id, const std::string& compressedDataJson,
                                      int EntityType) override;
    void SaveFile();  ///< soon, however much changes until then

    // --- Visits
    std::string GenerateOnlineSave() override { return FarmSnapshot::OfOwnFarm(); }
    FarmSetup m_FarmSetup;  ///< where the player is; none at home
    /// Builds a farm in the inventory of visits. A neighbour's that was never fetched changes nothing.
    void SetTransmitedSave(const FarmSetup& farmSetup);
    bool VisitFarm(const FarmSetup& farmSetup);  ///< goes there; false if nobody knows what it looks like
    void GoBackHome();
    void GoBack();                     ///< home, too, but to the list of farms from which he went
    std::optional<int> ReturnsToList;  ///< its tab

    /// What others wrote, as the player may read it.
    static std::string FilterSwearWords(const std::string& text);

private:
    void Created() override;
    void Frame() override { CheckBundleConfigSave(false); }
    void Paused() override { CheckBundleConfigSave(true); }
    void Store() const;
    OnlinePlayerSaveList& Lists();
    void CheckBundleConfigSave(bool atOnce);

    std::optional<OnlinePlayerSaveList> SaveList;  // none until it is asked for
    bool savedConfig = true;                       // nothing has changed
    float saveConfigTime = 0;                      // seconds since it did
};

}  // namespace tundrel
