#pragma once

#include <string>
#include <vector>

#include "data/quest_tables.h"
#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace tundrel {

/// How far the player has come with a medal. It has up to five steps; the next one is reached when CV is TV.
struct AchEle {
    std::string C;  ///< in old records: the category that stands for the id
    int ID = 0;
    int CS = 0;   ///< steps collected
    int IV = -1;  ///< from where it is counted
    int CV = 0;   ///< counted since then; it never falls

    // Found out at each check
    int TV = 0, R = 0;  ///< target and diamonds of the next step
    const AchievementInfoData* AcID = nullptr;

    BOOST_DESCRIBE_CLASS(AchEle, (), (C, ID, CS, IV, CV), (), ())
};

struct AchievementSave {
    std::vector<AchEle> AchEles;
    BOOST_DESCRIBE_CLASS(AchievementSave, (), (AchEles), (), ())
};

/// Medals: long goals that bring diamonds. Nothing tells them of progress; they measure it whenever somebody looks.
class AchievementManager : public engine::Component {
public:
    static inline engine::Ref<AchievementManager> Instance;
    static constexpr const char* ACHIEVEMENT_SAVE = "ACHS";

    void CheckAchievements();
    std::vector<AchEle>& GetAchievementElements();
    int GetClaimableAchievement();

    static int GetTarget(const AchievementInfoData& row, int step);         ///< from 0; -1 after the last
    static int GetDiamondReward(const AchievementInfoData& row, int step);  ///< 0 after the last
    static bool HasAchievementsLeft(const AchEle& element);
    static bool IsClaimable(const AchEle& element);
    /// Pays the next step and writes it down. False when it isn't reached.
    bool completeAchievement(const AchEle& element);

    void ResetAchievement();
    void ReapplyAchievements();

private:
    void Created() override;
    void Store() const;
    AchievementSave achievementSave;
    bool m_isLoaded = false;

    BOOST_DESCRIBE_CLASS(AchievementManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
