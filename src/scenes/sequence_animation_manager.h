#pragma once

#include "engine/scene/object.h"

namespace tundrel {

class IntroAnimationClickBehavior;

/// Puts the first story over the farm and takes it away again, in the dark.
class SequenceAnimationManager : public engine::Component {
public:
    static engine::Ref<SequenceAnimationManager> Instance;

    void SetAnimation(int operation);  ///< 0 brings the story, -1 removes it
    bool IsAwaited() const { return m_isAwaited; }
    bool IsSpawned() const { return bool(m_spawnedAnimation); }
    void StartAnimation();  ///< now, or as soon as it has come
    bool isIntroAnimationDone() const;
    /// The screen turns black, the story goes, the farm appears.
    void StartBlendAndFade(int blackSeconds, int fadeSeconds);

private:
    void Created() override { Instance = this; }
    void DrawInterface() override;
    engine::Routine BlendAndFade(float blackSeconds, float fadeSeconds);
    engine::Routine Blend(engine::Color from, engine::Color to, float seconds);

    engine::Color BlackColor{0, 0, 0, 1}, FadeColor{0, 0, 0, 0}, m_blendColor{0, 0, 0, 0};
    engine::Ref<engine::Object> SpawnParent, m_spawnedAnimation;
    engine::Ref<IntroAnimationClickBehavior> introAnimationClickBehavior;
    bool shoudStarted = false, m_isAwaited = false;

    BOOST_DESCRIBE_CLASS(SequenceAnimationManager, (engine::Component), (), (), (BlackColor, FadeColor, SpawnParent))
};

}  // namespace tundrel
