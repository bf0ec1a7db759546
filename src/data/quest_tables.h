/*
 * Holds the records of story quests, daily quests and achievements as plain data, gathered in
 * QuestTables. BOOST_DESCRIBE_STRUCT publishes the fields by name for generic code, so a new field
 * has to be added to its list too.
 */
#pragma once

#include <string>
#include <vector>

#include "core/serializable_dictionary.h"
#include "data/enums.h"

namespace tundrel {

struct StoryQuest {
    // The field hides the enum of the same name, hence the tundrel::; questType in DailyQuest
    // differs in case and does without.
    tundrel::QuestType QuestType{};
    std::string ProgressionCheck, Title, Text;
    int Gold = 0, Food = 0, Wood = 0, Metal = 0;
    std::string LootboxReward;
    int OverallProgressionId = 0;
};
BOOST_DESCRIBE_STRUCT(StoryQuest, (),
                      (QuestType, ProgressionCheck, Title, Text, Gold, Food, Wood, Metal, LootboxReward,
                       OverallProgressionId))

struct StoryQuestTable {
    // One key leads to a whole list of quests, in a fixed order.
    SerializableDictionary<uint, std::vector<tundrel::StoryQuest>> StoryQuest;
};
BOOST_DESCRIBE_STRUCT(StoryQuestTable, (), (StoryQuest))

struct DailyQuest {
    uint RequiredHQLvl = 0;
    int OverallId = 0;
    QuestType questType{};
    std::string QuestProgression, QuestTitle, QuestText;
    int QuestScrollsReward = 0;
    std::string LootboxReward;
    int GemReward = 0, DustReward = 0, TicketReward = 0;
};
BOOST_DESCRIBE_STRUCT(DailyQuest, (),
                      (RequiredHQLvl, OverallId, questType, QuestProgression, QuestTitle, QuestText, QuestScrollsReward,
                       LootboxReward, GemReward, DustReward, TicketReward))

struct DailyInfoDataTable {
    // A plain list without keys: a quest is found by its fields, not by a number outside it.
    std::vector<DailyQuest> DailyInfoData;
};
BOOST_DESCRIBE_STRUCT(DailyInfoDataTable, (), (DailyInfoData))

struct AchievementInfoData {
    int AchievementID = 0, AchievementSteps = 0;
    std::string Category;
    // Steps and rewards are single columns, not lists. A sixth step needs a field in both groups
    // and two more names in the description.
    int Step1 = 0, Step2 = 0, Step3 = 0, Step4 = 0, Step5 = 0, RewardStep1 = 0, RewardStep2 = 0, RewardStep3 = 0,
        RewardStep4 = 0, RewardStep5 = 0;
};
BOOST_DESCRIBE_STRUCT(AchievementInfoData, (),
                      (AchievementID, AchievementSteps, Category, Step1, Step2, Step3, Step4, Step5, RewardStep1,
                       RewardStep2, RewardStep3, RewardStep4, RewardStep5))

struct AchievementInfo {
    SerializableDictionary<int, tundrel::AchievementInfoData> AchievementInfoData;
    // Kept apart from the dictionary; nothing here ties the two together, so a new achievement has
    // to be entered in both to appear in both.
    std::vector<int> AchievementKeys;
};
BOOST_DESCRIBE_STRUCT(AchievementInfo, (), (AchievementInfoData, AchievementKeys))

/// The tables of quests and achievements.
struct QuestTables {
    StoryQuestTable storyQuestTable;
    DailyInfoDataTable dailyInfoDataTable;
    tundrel::AchievementInfo AchievementInfo;
};
BOOST_DESCRIBE_STRUCT(QuestTables, (), (storyQuestTable, dailyInfoDataTable, AchievementInfo))

}  // namespace tundrel
