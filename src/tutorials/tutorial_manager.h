#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace tundrel {

/// Which guided steps the player has done, and whether one runs.
struct TutorialSave {
    bool isRunning = false;
    int TutorialIndex = -1;
    int SequnceIndex = 0;
    std::vector<int> completedTutorials;
    int TutorialSaveState = 0;
    int EventID = 0;
};
BOOST_DESCRIBE_STRUCT(TutorialSave, (),
                      (isRunning, TutorialIndex, SequnceIndex, completedTutorials, TutorialSaveState, EventID))

class TutorialManager : public engine::Component {
public:
    static engine::Ref<TutorialManager> Instance;
    using TutorialSave = tundrel::TutorialSave;

    static constexpr const char* TUTORIALSAVEKEY = "TUTS";
    static constexpr int CURRENT_SAVE_STATE = 2;
    static constexpr int bonbonTutorialIndex = 8, growUpTutorialIndex = 12, dailyQuestTutorialIndex = 15,
                         baseSkinningTutorialIndex = 16, alpacaAccessoryTutorialIndex = 17,
                         alpacaAccessoryUpgradeTutorialIndex = 19, betterShearingAlpacaTutorialIndex = 21,
                         farmersLeagueTutorialIndex = 22, PREMIUMUSEABLETUTORIALIDX = 201, ENDLESSMODETUTORIALIDX = 202;
    static constexpr std::pair<int, int> MissionCompleteForAlpacaColor{1, 8},  // biome, mission
        MissionCompleteForAlpacaAccTutorial{2, 9}, MissionCompleteForFarmersLeague{1, 9};
    static constexpr int StartAlpacaColors[] = {0, 1, 7};  // milk, honey and chestnut: the first are never mixed up

    TutorialSave tutorialSave;

    static bool IsRunning() { return Instance && Instance->tutorialSave.isRunning; }
    static bool HasCompleted(int tutorial) {
        return Instance && std::ranges::count(Instance->tutorialSave.completedTutorials, tutorial);
    }
    static bool FirstTwoTutorials() { return !Instance || Instance->tutorialSave.completedTutorials.size() < 2; }
    void SetSaveGame() const;
    /// Begins anew, or as the given record says; without resetData the save decides.
    void ResetTutorial(const TutorialSave* override, bool resetData);

private:
    void Created() override;
};

}  // namespace tundrel
