#pragma once

#include <string>
#include <vector>

#include "core/quest_progress.h"
#include "engine/scene/object.h"
#include "quests/quest_container.h"
#include "quests/quest_measure.h"

namespace tundrel {

/// The player's tasks: which are open, how far they are, and which one he works on. What they bring is in
/// quest_claims.h. A farm has one of it: `world::Find<QuestManager>()`.
class QuestManager : public engine::Component {
public:
    using QuestProgressElement = tundrel::QuestProgressElement;
    enum class QuestCategory : int { StoryQuest, DailyQuest };
    static constexpr const char *QUESTPROGRESSSAVEKEY = "QPSK", *DAILY_QUEST = "DQUI", *WATCH_AD = "AD";
    static constexpr uint LastChapter = 10;

    /// The one record; whoever changes it stores it. Deals the tasks of a new day first.
    QuestProgress& GetQuestProgress();
    void KeepDayFor(engine::Object& list);  ///< today's tasks stay until this is hidden
    void SaveQuestState() const;
    void ResetValues(bool resetData);  ///< begins anew, or reads what the save holds
    void OpenChapter();                ///< all its tasks at once, when it has just begun
    void CheckReplayMissionCount();    ///< there are as many markets to replay as today's tasks want won

    // How far
    QuestProgressElement GetQuestProgressElement(const StoryQuest& quest) { return Measure(quest, GetQuestProgress()); }
    QuestProgressElement GetQuestProgressElement(const DailyQuest& quest) { return Measure(quest, GetQuestProgress()); }
    QuestProgressElement GetQuestProgressElement(const QuestContainer& quest);
    int GetChapterStoryQuestCount();      ///< without the chest
    int GetCompletedChapterQuestCount();  ///< claimed ones
    bool IsChapterDone() { return GetCompletedChapterQuestCount() == GetChapterStoryQuestCount(); }
    int GetCompletedStoryCount();  ///< wait to be claimed, the chest too
    int GetCompletedDailyCount();
    int GetActiveAndCompletedQuestCount();  ///< both, for the badge

    // Which
    std::vector<StoryQuest> GetActiveStoryQuests(int checkedHQ = -1, bool includeEndWhenEmpty = false);
    std::vector<StoryQuest> GetShownStoryQuests(bool includeEndWhenEmpty = false);  ///< the first of each type
    std::vector<DailyQuest> GetRelevantDailyQuest(bool AddDublicates = false);
    const StoryQuest* GetChapterEnd();          ///< the chest; none when there is no chapter any more
    QuestContainer GetCurrentQuestContainer();  ///< the one that he works on

    // The way there
    static bool CheckQuestState(const std::string& questProgression);  ///< there is one
    void StartGoTo(const QuestContainer& quest) const;

private:
    void Created() override;
    void CheckQuestSaveState();
    void ResetToNewState();
    void ResetDailyQuest();
    bool IsNewDay() const;
    bool QuestTypeIsUnlock(QuestType questType) const;
    bool HasRecycledToday() const;
    bool m_isLoaded = false;
    engine::Ref<engine::Object> m_list;  // who looks at it collects what he sees
    QuestProgress m_questProgress;
    int previousCompleted = 0;  // when it was asked last

    BOOST_DESCRIBE_CLASS(QuestManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
