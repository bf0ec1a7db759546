#pragma once

#include "engine/scene/object.h"

namespace tundrel {

class IntroAnimationClickBehavior;

/// Puts the first story over the farm and takes it away again.
class SequenceAnimationManager : public engine::Component {
public:
    static engine::Ref<SequenceAnimationManager> Instance;

    void SetAnimation(int operation);  ///< 0 brings the story, -1 removes it
    bool IsAwaited() const { return m_isAwaited; }
    bool IsSpawned() const { return bool(m_spawnedAnimation); }
    void StartAnimation();  ///< now, or as soon as it has come
    bool isIntroAnimationDone() const;
    /// The last page is flown into, the story goes, and the page opens onto the farm.
    void StartBlendAndFade(int flightSeconds, int opensSeconds);

private:
    void Created() override { Instance = this; }
    engine::Routine FlyOntoFarm(float flight, float opens);

    engine::Ref<engine::Object> SpawnParent, m_spawnedAnimation;
    engine::Ref<IntroAnimationClickBehavior> introAnimationClickBehavior;
    bool shoudStarted = false, m_isAwaited = false;

    BOOST_DESCRIBE_CLASS(SequenceAnimationManager, (engine::Component), (), (), (SpawnParent))
};

}  // namespace tundrel
