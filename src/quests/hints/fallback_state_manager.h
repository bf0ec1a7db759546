#pragma once

#include <string>

#include "engine/scene/component.h"
#include "quests/hints/hint_sequence.h"

namespace tundrel {

struct BaseUpgradeRequirement;
struct QuestContainer;

/// Helps who is lost, or asks for the way: decides which hint is shown. One runs at a time, none during a lesson; who
/// comes last is shown. How one is made tells hint.h.
class FallbackStateManager : public engine::Component {
public:
    static inline engine::Ref<FallbackStateManager> Instance;
    static constexpr float NoInputTime = 30;  ///< seconds in which nobody touches the farm
    static inline std::string SelectedType;   ///< the room that found no place

    /// The number says which story. What has been told is not told again.
    void StartHint(HintType hintType, int triggeredID = 0);
    void LeadAtOnce(HintType hintType, const std::string& type, uint item);  ///< who has asked for it himself
    void StartQuestHint(const QuestContainer& quest);
    void GotoHQRequirement(const BaseUpgradeRequirement& requirement);  ///< of the next office
    void StartGoToBuild(const std::string& neededRoom);

    void CheckStartUp();        ///< he has come to his farm
    void CheckColorFallback();  ///< likewise, when nobody else has something to say

    engine::Ref<HintSequence> runningSequences;
    bool IsHintRunning() const { return runningSequences->IsRunning(); }

private:
    void Created() override;
    void Started() override;
    void Lead(HintType hintType, const HintGoal& goal = {});
    engine::Routine HelpWhoRests();

    BOOST_DESCRIBE_CLASS(FallbackStateManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
