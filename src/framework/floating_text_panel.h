#pragma once

#include <deque>
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "engine/ui/text.h"

namespace tundrel {

class EventArgs;

/// A line that rises to the upper edge, where nobody's face is, and fades.
class FloatingTextBehavior : public engine::Component {
public:
    static constexpr float DURATION = 1.5f, ALPHAFADE_DURATION = 0.5f;  ///< rises, then fades
    static constexpr float FLOAT_SPEED = 14;                            ///< units of the interface in a second

    void SpawnText(const std::string& text);  ///< begins anew with these words

private:
    engine::Routine RiseAndFade();
    void SetAlpha(float alpha);

    engine::Ref<engine::Text> m_text;

    BOOST_DESCRIBE_CLASS(FloatingTextBehavior, (engine::Component), (), (), (m_text))
};

/// Short answers to a tap, over everything else: SpawnFloatingText shows one from anywhere in the game.
class FloatingTextPanel : public engine::Component {
public:
    static constexpr int POOL_SIZE = 5;
    static constexpr double COOLDOWN = 0.5;            ///< what comes sooner after another line is not shown
    static constexpr float SkinUnlockDuration = 3.5f;  ///< of the feast for a new coat

    void SpawnText(const std::string& text);

private:
    void Created() override;
    void Hidden() override;
    void Answer(const EventArgs& args);
    void Hush(const EventArgs& talk);  ///< what is said now would lie below a line
    void PlaySkinUnlock();
    engine::Routine ShowSkinUnlock();

    std::deque<engine::Ref<FloatingTextBehavior>> m_floatingTextBehaviorPool;  // the one that has rested longest first
    double m_lastSpawnTimeStamp = -COOLDOWN;
    engine::Ref<engine::Object> m_line;  // hidden: all lines are copies of it
    engine::Ref<engine::Object> m_SkinUnlockAnim;

    BOOST_DESCRIBE_CLASS(FloatingTextPanel, (engine::Component), (), (), (m_line, m_SkinUnlockAnim))
};

}  // namespace tundrel
