#pragma once

#include <vector>

#include "core/lessons.h"
#include "engine/data/json.h"

namespace tundrel {

/// Which lessons the player has had, and whether one runs.
struct TutorialSave {
    static constexpr const char* Key = "TUTS";
    static constexpr int CurrentState = 2;  ///< 0 and 1 are of older games

    bool isRunning = false;
    int TutorialIndex = -1;
    int SequnceIndex = 0;
    std::vector<int> completedTutorials;
    int TutorialSaveState = 0;
    int EventID = 0;

    bool HasReached(LessonRow row) const;
};
BOOST_DESCRIBE_STRUCT(TutorialSave, (),
                      (isRunning, TutorialIndex, SequnceIndex, completedTutorials, TutorialSaveState, EventID))

bool AreLessonsGiven();  ///< not in a scene without them: tutorials/tutorial_manager.cpp
bool IsNewHere();        ///< he hasn't had two of them yet

}  // namespace tundrel
