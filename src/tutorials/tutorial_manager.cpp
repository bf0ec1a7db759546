#include "tutorials/tutorial_manager.h"

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/save_owners.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<TutorialManager> known("TutorialManager");
engine::Ref<TutorialManager> TutorialManager::Instance;

void TutorialManager::Created() {
    Instance = this;
    SaveOwners::Register(TUTORIALSAVEKEY, this, [this](bool resetData) { ResetTutorial(nullptr, resetData); });
    ResetTutorial(nullptr, false);
}

void TutorialManager::SetSaveGame() const { FileBasedPrefs::Store(TUTORIALSAVEKEY, tutorialSave, true); }

void TutorialManager::ResetTutorial(const TutorialSave* override, bool resetData) {
    if (resetData) {
        TutorialSave fresh{.TutorialSaveState = CURRENT_SAVE_STATE};  // an old state would be begun anew at the start
        if (override) {
            fresh.isRunning = override->isRunning;
            fresh.TutorialIndex = override->TutorialIndex;
            fresh.SequnceIndex = override->SequnceIndex;
            fresh.completedTutorials = override->completedTutorials;
        }
        FileBasedPrefs::Store(TUTORIALSAVEKEY, fresh, true);
    }
    tutorialSave = FileBasedPrefs::LoadOrNew<TutorialSave>(TUTORIALSAVEKEY);
    tutorialSave.TutorialSaveState = CURRENT_SAVE_STATE;
}

bool IsTaught() { return TutorialManager::IsRunning(); }
bool IsLearning(Lesson lesson) {
    return IsTaught() && TutorialManager::Instance->tutorialSave.TutorialIndex == int(lesson);
}
bool HasLearned(Lesson lesson) { return TutorialManager::HasCompleted(int(lesson)); }

}  // namespace tundrel
