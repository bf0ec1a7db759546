#include "core/quest_progress.h"

#include <algorithm>
#include <numeric>

#include "engine/base/numbers.h"

namespace tundrel {

namespace {

constexpr float Nowhere = -1;

bool Has(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

void Remove(std::vector<int>& ids, std::vector<float>& starts, int id) {
    for (std::size_t at = 0; at < ids.size();) {
        if (ids[at] != id) {
            ++at;
            continue;
        }
        ids.erase(ids.begin() + std::ptrdiff_t(at));
        if (at < starts.size()) starts.erase(starts.begin() + std::ptrdiff_t(at));
    }
}

int StartOf(const std::vector<int>& ids, std::vector<float>& starts, int id, int now) {
    const auto at = std::size_t(std::ranges::find(ids, id) - ids.begin());
    if (at >= starts.size()) return now;
    if (starts[at] == Nowhere) starts[at] = float(now);
    return engine::ToInt(starts[at]);
}

}  // namespace

std::vector<int> QuestProgress::FirstChapter() {
    std::vector<int> ids(FristChapterQuestSize);
    std::iota(ids.begin(), ids.end(), 1);
    return ids;
}

bool QuestProgress::HasQuest(int id) const { return Has(QUID, id); }
bool QuestProgress::HasDailyQuest(int id) const { return Has(DAYQUID, id); }

void QuestProgress::AddQuest(int id) {
    QUID.push_back(id);
    QUV.push_back(Nowhere);
}
void QuestProgress::AddDailyQuest(int id) {
    DAYQUID.push_back(id);
    DAYQUV.push_back(Nowhere);
}

void QuestProgress::RemoveQuest(int id) { Remove(QUID, QUV, id); }
void QuestProgress::RemoveDailyQuest(int id) { Remove(DAYQUID, DAYQUV, id); }

int QuestProgress::StartOfQuest(int id, int now) { return StartOf(QUID, QUV, id, now); }
int QuestProgress::StartOfDailyQuest(int id, int now) { return StartOf(DAYQUID, DAYQUV, id, now); }

void QuestProgress::CountAnew(int id) {
    const auto at = std::size_t(std::ranges::find(QUID, id) - QUID.begin());
    if (at < QUV.size()) QUV[at] = Nowhere;
}

void QuestProgress::Repair() {
    QUV.resize(QUID.size(), Nowhere);
    DAYQUV.resize(DAYQUID.size(), Nowhere);
}

}  // namespace tundrel
