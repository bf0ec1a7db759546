#pragma once

#include <optional>

#include "data/quest_tables.h"

namespace tundrel {

/// One task, of the story or of today; or none.
struct QuestContainer {
    std::optional<tundrel::StoryQuest> StoryQuest;
    std::optional<tundrel::DailyQuest> DailyQuest;

    explicit operator bool() const { return StoryQuest || DailyQuest; }
    /// What has to be done, such as "COLLECT-Wool-60". Texts, pictures and hints are found by it.
    const std::string& Key() const { return StoryQuest ? StoryQuest->ProgressionCheck : DailyQuest->QuestProgression; }
    bool operator==(const QuestContainer& other) const {
        const auto id = [](const QuestContainer& quest) {
            return quest.StoryQuest ? quest.StoryQuest->OverallProgressionId : quest.DailyQuest->OverallId;
        };
        return bool(StoryQuest) == bool(other.StoryQuest) && bool(DailyQuest) == bool(other.DailyQuest) &&
               (!*this || id(*this) == id(other));
    }
};

}  // namespace tundrel
