#pragma once

#include "engine/scene/component.h"
#include "quests/hints/hint.h"

namespace tundrel {

/// The hint that runs: it begins a row, hears what the player does, and goes on or ends.
class HintSequence : public engine::Component {
public:
    void InitSequence(HintRows rows);
    void FinishSequence();
    bool IsRunning() const { return !m_rows.empty(); }
    int SequenceIndex = 0;  ///< the row

private:
    void Created() override;
    void Frame() override;
    void NextHintStep(int id);
    void OnLesson(int lesson);
    void Begin(int index);
    void Leave();
    void PointAt(const engine::Ref<engine::Object>& target);
    engine::Routine Talk(Dialog dialog);

    HintRows m_rows;
    bool m_isActing = false;
    engine::Ref<engine::Object> m_target, m_shown;  // where the next tap goes, and whether it can be seen
    float m_lostFor = 0;                            // there has been nothing to point at

    BOOST_DESCRIBE_CLASS(HintSequence, (engine::Component), (), (), ())
};

}  // namespace tundrel
