#include "quests/quest_progress.h"

#include <numeric>

namespace tundrel {

std::vector<int> QuestProgress::FirstChapter() {
    std::vector<int> ids(FristChapterQuestSize);
    std::iota(ids.begin(), ids.end(), 1);
    return ids;
}

void QuestProgress::RemoveQuest(int id) {
    for (std::size_t at = 0; at < QUID.size();) {
        if (QUID[at] != id) {
            ++at;
            continue;
        }
        QUID.erase(QUID.begin() + std::ptrdiff_t(at));
        if (at < QUV.size()) QUV.erase(QUV.begin() + std::ptrdiff_t(at));
    }
}

}  // namespace tundrel
