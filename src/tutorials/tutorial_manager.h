#pragma once

#include <algorithm>
#include <set>
#include <utility>
#include <vector>

#include "core/lessons.h"
#include "core/tutorial_save.h"
#include "engine/scene/object.h"

namespace tundrel {

struct Tutorial;
class TutorialSequnce;

/// One lesson runs at a time. Whoever wants one raises StartTutorial; while another runs, that is not heard. What a
/// lesson takes it gives back, however it ends: the gate, the pointers, the farm's walks, and saving.
class TutorialManager : public engine::Component {
public:
    static engine::Ref<TutorialManager> Instance;
    using TutorialSave = tundrel::TutorialSave;

    static constexpr int CURRENT_SAVE_STATE = TutorialSave::CurrentState;

    /// On a farm that is opened by itself, for a look or a test, nobody speaks up uninvited.
    static bool MayBegin;
    /// What can't be done isn't asked for again before the game is opened anew: the map would begin it at each look.
    static inline std::set<Lesson> GivenUp;

    TutorialSave tutorialSave;
    engine::Ref<TutorialSequnce> currentSequence;  ///< the one that runs

    static bool IsRunning() { return Instance && Instance->tutorialSave.isRunning; }
    static bool HasCompleted(int tutorial) {
        return Instance && std::ranges::count(Instance->tutorialSave.completedTutorials, tutorial);
    }

    void InitManager();  ///< the farm is seen: a lesson that was left goes on
    /// Makes the farm one on which it can begin, and no other does so first. For those who make the game.
    void PrepareFor(const Tutorial& tutorial);
    void CompleteTutorial();    ///< the next one of the opening follows at once
    void InterruptTutorial();   ///< it may be offered again
    void GiveUpTutorial();      ///< likewise, but another day
    void SkipAllFixTutorial();  ///< the farm becomes what the whole opening would have made of it

    void SetSaveGame();
    void SaveHere();             ///< from now on the file is written again, beginning with this moment
    void Checkpoint();           ///< likewise, but only this moment is written
    static void ReleaseFocus();  ///< to the farm, where nothing is chosen or open
    /// Begins anew, or as the given record says; without resetData the save decides.
    void ResetTutorial(const TutorialSave* override, bool resetData);

    // The step that statistics heard of last
    static void SetEventID(int eventID);
    static int GetEventID();
    static int GetMaxIDByTutorial(int tutorialID);

private:
    void Created() override;
    void Started() override;
    void Frame() override;
    void applySaveGame();
    void startTutorial(int tutID);
    bool Prepare(const Tutorial& tutorial);
    void ShowWanted();
    void End(bool isCompleted);

    float pressedCounter = 0;  // seconds for which a finger has rested on the screen

    BOOST_DESCRIBE_CLASS(TutorialManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
