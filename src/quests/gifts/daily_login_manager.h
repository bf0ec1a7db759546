#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/json.h"
#include "engine/scene/component.h"
#include "items/look.h"
#include "quests/gifts/daily_reward.h"

namespace tundrel {

struct DailyLoginSave {
    std::int64_t NRT = 0;  // ticks from which on the next one waits
    int CDC = 0;           // presents taken so far
    int LCR = 0;           // the same, before the last one
    int RTID = 0;          // this week's track, from 1; 0 is the first week
    std::string ALS;       // the look of the alpaca in it
};
BOOST_DESCRIBE_STRUCT(DailyLoginSave, (), (NRT, CDC, LCR, RTID, ALS))

/// A present for each day on which the player comes: seven make a week, and who stays away misses none of them.
class DailyLoginManager : public engine::Component {
public:
    static inline engine::Ref<DailyLoginManager> Instance;
    static constexpr const char* DAILYSAVE_KEY = "DLBSK";
    static constexpr int MaxDaysWeek = 7;

    bool CheckDailyLogin() const;  ///< one waits
    int CurrentClaimableReward() const { return dailyLoginSave.CDC % MaxDaysWeek; }
    int CurrentPlayedWeek() const { return dailyLoginSave.CDC - CurrentClaimableReward(); }  ///< its first day, from 0
    DailyReward RewardOf(int dayOfWeek) const;
    LookStats GetAlpacaLookStats();

    /// Today's: pays it and moves on in one step. False if none waits.
    bool ClaimReward();
    bool DisableContentAfterLogin = false;  ///< it has led the player elsewhere; no offer comes after it

private:
    void Created() override;
    void Reset(bool resetData);
    void RollNewTrack();
    void SaveState() const;
    void GiveCrown();
    void GiveCat();
    void GiveAlpaca();

    DailyLoginSave dailyLoginSave;
    RolledTrack firstWeek;
    std::vector<RolledTrack> rolledTracks;  // dealt in turn; the last one never is

    BOOST_DESCRIBE_CLASS(DailyLoginManager, (engine::Component), (), (), (firstWeek, rolledTracks))
};

}  // namespace tundrel
