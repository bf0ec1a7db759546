#pragma once

#include "core/quest_progress.h"
#include "quests/quest_container.h"

namespace tundrel {

/// How far a task has come. Nothing remembers that one is done: it is measured each time somebody asks.
struct QuestProgressElement {
    int TargetValue = 0, currentValue = 0;  // never above the target
    bool IsCompleted() const { return currentValue == TargetValue; }
};

/// The farm as it is, and what was counted since the task was open: from where stands in the record.
QuestProgressElement Measure(const StoryQuest& quest, QuestProgress& progress);
QuestProgressElement Measure(const DailyQuest& quest, QuestProgress& progress);  ///< 0 of 1 unless it is open today

/// The statistic that a task counts, if it does; somebody has to write it.
std::string CounterOf(const QuestContainer& quest);

}  // namespace tundrel
