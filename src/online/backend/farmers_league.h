#pragma once

#include <functional>
#include <string>
#include <vector>

#include "online/backend/backend_session.h"

namespace tundrel {

/// The player as the league sees him. OnlineManager keeps his record.
class LeaguePlayer {
public:
    virtual ~LeaguePlayer() = default;
    virtual bool FarmersLeagueIsActivated() const = 0;
    virtual std::string GetOnlineFarmName() const = 0;  ///< as others may read it
    virtual int GetCurrentTradeMissions() const = 0;    ///< his score of this period
    virtual void SetLastRank(int rank) = 0;
    virtual void SetRewardedRank() = 0;          ///< the last rank becomes the one that is rewarded
    virtual void ResetFarmersLeagueSetup() = 0;  ///< a new period begins at 0
};

enum class FarmersLeagueState { NoInit, IsInRegistration, Registrated };

/// Every three days some fifty players form a bracket and count their matches. The far side only keeps the lists: each
/// game takes its own place, writes its own score, and finds out its rank when the period is over.
class FarmersLeague : public virtual BackendSession {
public:
    FarmersLeagueState leagueState = FarmersLeagueState::NoInit;
    std::vector<FirebaseFarmersLeagueNode> currentFarmersLeagueNodes;  ///< of the player's bracket, the best first

    void InitFarmersLeagueScore();  ///< once for each farm
    /// Writes his name and score, after taking a place if he has none in this period. What is given runs once that has
    /// worked.
    void UpdatePlayerFarmersLeague(std::function<void()> updateHighScoreList = {});
    /// Fetches the list, at most every half minute, and settles a period that is over: RewardList runs after that.
    void UpdateFarmersLeagueRankList(std::function<void()> updateHighScoreList, std::function<void()> RewardList);
    std::int64_t GetLeagueEndingStep() const { return firebaseSaveFile.CurrentFetchedFarmersLeagueGroupTimeStamp; }
    void ResetFarmersLeague() {  ///< another player, or another farm
        leagueState = FarmersLeagueState::NoInit;
        InitFarmersLeagueFetsch = false;
    }

protected:
    virtual LeaguePlayer* GetLeaguePlayer() = 0;  ///< none: nobody plays

private:
    void UpdateFarmersLeague(std::function<void()> delayedAction);
    bool CheckFarmersLeagueValidation();
    void RunPlayerUpdate();
    int Score();
    void PushScore(const std::function<void()>& updateHighScoreList);

    engine::Routine FarmersLeagueRegisterProcess();
    engine::Routine FetchPeriod();
    engine::Routine RotatePeriod();
    bool TakePeriod(const engine::Value& info);
    engine::Routine SelectFarmersLeagueBracket();
    engine::Routine TellLastJoined(int bracket);
    engine::Routine LookupRewardRank();
    engine::Routine BeginNextPeriod(std::function<void()> updateHighScoreList, std::function<void()> RewardList);

    void UpdateLocalPlayerData();
    void TakeList(const engine::Value& players);
    void UpdateScoreAndNameByID(const std::string& playerID, int score, const std::string& farmname);
    void Rank();

    std::function<void()> LastFarmersLeaguePlayerUpdate;  // waits for a place
    bool InitFarmersLeagueFetsch = false;
    bool m_knowsPeriod = false;
    DateTime LastPulledTimeStamp;
};

}  // namespace tundrel
