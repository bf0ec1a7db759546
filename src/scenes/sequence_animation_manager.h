#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "scenes/painted_farm.h"

namespace tundrel {

class IntroAnimationClickBehavior;

/// Puts the first story over the farm and takes it away again.
class SequenceAnimationManager : public engine::Component {
public:
    static inline engine::Ref<SequenceAnimationManager> Instance;

    void SetAnimation(int operation);  ///< 0 brings the story, -1 removes it
    bool IsAwaited() const { return m_isAwaited; }
    bool IsSpawned() const { return bool(m_spawnedAnimation); }
    void StartAnimation();                          ///< now, or as soon as it has come
    void SetHeroes(std::vector<StoryHero> heroes);  ///< before it starts
    bool isIntroAnimationDone() const;
    /// The last page is flown into until it is the farm; the story goes, and one after the other is glad to be home.
    void StartBlendAndFade(float flightSeconds, float cheerSeconds);

private:
    void Created() override { Instance = this; }
    engine::Routine PutBookAway();
    engine::Routine FlyOntoFarm(float flight, float cheer);

    engine::Ref<engine::Object> SpawnParent, m_spawnedAnimation;
    engine::Ref<IntroAnimationClickBehavior> introAnimationClickBehavior;
    std::vector<StoryHero> m_heroes;
    bool shoudStarted = false, m_isAwaited = false;

    BOOST_DESCRIBE_CLASS(SequenceAnimationManager, (engine::Component), (), (), (SpawnParent))
};

}  // namespace tundrel
