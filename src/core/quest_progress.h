#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/json.h"

namespace tundrel {

/// Which tasks are open, and from where each is counted. Ids and starting values of a list stand at the same places.
struct QuestProgress {
    static constexpr int FristChapterQuestSize = 20, CURRENT_SAVE_STATE = 1;

    int DailyRecyleTarget = 0;
    std::uint32_t HQTier = 1;                // the chapter
    std::vector<int> QUID = FirstChapter();  // places in the chapter, from 1, that are not yet claimed
    std::vector<float> QUV = std::vector<float>(FristChapterQuestSize, -1);  // -1: counted from nowhere yet
    int chapterStartedActivTime = 0;
    bool setNewQuest = false;  // the chapter has begun, but its tasks are not open yet
    int SelectedQuest = 0;
    int SelectedQuestCategory = 0;  // story 0, daily 1
    int TutorialSaveState = 0;
    std::int64_t DailyTimeStamp = 0;  // ticks of the next daily tasks
    std::vector<int> DAYQUID;
    std::vector<float> DAYQUV;

    bool HasQuest(int id) const;
    bool HasDailyQuest(int id) const;
    void AddQuest(int id);
    void AddDailyQuest(int id);
    /// A task is done with; its starting value goes with it.
    void RemoveQuest(int id);
    void RemoveDailyQuest(int id);

    /// From where a task is counted: from now on when nobody has asked before. One that isn't open counts from now,
    /// too.
    int StartOfQuest(int id, int now);
    int StartOfDailyQuest(int id, int now);
    void CountAnew(int id);  ///< a story's task: from when it is looked at next

    void Repair();  ///< each id has its starting value again

    BOOST_DESCRIBE_CLASS(QuestProgress, (),
                         (DailyRecyleTarget, HQTier, QUID, QUV, chapterStartedActivTime, setNewQuest, SelectedQuest,
                          SelectedQuestCategory, TutorialSaveState, DailyTimeStamp, DAYQUID, DAYQUV),
                         (), ())

private:
    static std::vector<int> FirstChapter();
};

}  // namespace tundrel
