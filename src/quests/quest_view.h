#pragma once

#include <string>

#include "quests/quest_claims.h"
#include "quests/quest_measure.h"

namespace tundrel {

/// What a list and the sheet beside it show of a task, or of a medal.
struct QuestView {
    std::string name, words, icon;
    std::string thing;  // on the sheet, beside somebody who works with it
    QuestProgressElement done;
    bool hasSteps = true;  // else its number names a level, or which room of its kind
    quest_claims::Items rewards;
    bool isCollected = false;  // a medal that has no further step
    bool isChest = false;      // nothing is left to do but to open it
};
QuestView ViewOf(QuestManager& manager, const QuestContainer& quest);

}  // namespace tundrel
