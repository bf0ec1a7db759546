#include "game/save_migration.h"

#include <algorithm>
#include <map>
#include <vector>

#include "core/file_based_prefs.h"
#include "core/quest_progress.h"
#include "core/tutorial_save.h"
#include "engine/base/log.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"

namespace tundrel {

namespace {

constexpr const char* QuestKey = "QPSK";
constexpr int LastOldBasics = 5;  // who has done this one has done all the first steps

bool Has(const std::vector<int>& list, int number) { return std::ranges::find(list, number) != list.end(); }

void CloseFirstTasks() {
    auto progress = FileBasedPrefs::LoadOrNew<QuestProgress>(QuestKey);
    for (const int id : {9, 10}) progress.RemoveQuest(id);
    FileBasedPrefs::Store(QuestKey, progress, true);
}

}  // namespace

void RenumberTutorials(TutorialSave& save) {
    const auto old = std::exchange(save.completedTutorials, {});
    if (Has(old, LastOldBasics)) save.completedTutorials = {0, 1, 2, 3, 4, 5};
    constexpr std::pair<int, int> completed[] = {{7, 6},     {10, 7},    {20, 8},   {8, 9},   {9, 10},  {11, 11},
                                                 {12, 12},   {13, 13},   {14, 14},  {15, 15}, {16, 16}, {17, 17},
                                                 {18, 18},   {19, 19},   {20, 20},  {22, 21}, {23, 22}, {200, 200},
                                                 {201, 201}, {202, 202}, {203, 203}};
    for (const auto& [before, now] : completed)
        if (Has(old, before)) save.completedTutorials.push_back(now);

    if (save.TutorialIndex == 4 || save.TutorialIndex == 5) save.isRunning = false;
    const std::map<int, int> running{{4, 5}, {7, 6}, {8, 9}, {9, 10}, {10, 7}, {20, 8}, {22, 21}, {23, 22}};
    const auto found = running.find(save.TutorialIndex);
    if (found != running.end()) save.TutorialIndex = found->second;
    save.TutorialSaveState = TutorialSave::CurrentState;
}

OldSave MigrateTutorialSave(bool rootStarted) {
    auto save = FileBasedPrefs::Load<TutorialSave>(TutorialSave::Key);
    if (!save || (save->TutorialSaveState != 0 && save->TutorialSaveState != 1)) return OldSave::Current;

    const bool isOldest = save->TutorialSaveState == 0;
    const bool hasBasics = Has(save->completedTutorials, isOldest ? 3 : LastOldBasics);
    if (!hasBasics && !GameDataManager::AllreadyCompleted(0, 4) && rootStarted) return OldSave::Abandoned;

    if (isOldest) {
        save->TutorialSaveState = TutorialSave::CurrentState;
    } else {
        if (hasBasics) CloseFirstTasks();
        RenumberTutorials(*save);
    }
    FileBasedPrefs::Store(TutorialSave::Key, *save, true);
    return OldSave::Converted;
}

void BringSaveUpToDate(bool rootStarted) {
    if (MigrateTutorialSave(rootStarted) != OldSave::Abandoned) return;
    Inventory::Instance().ResetSaveGame(true);
    auto tutorials = FileBasedPrefs::LoadOrNew<TutorialSave>(TutorialSave::Key);
    tutorials.TutorialSaveState = TutorialSave::CurrentState;  // or the next start would begin anew again
    FileBasedPrefs::Store(TutorialSave::Key, tutorials, true);
    engine::log::Error("ResetSavegame");
}

}  // namespace tundrel
