#pragma once

#include <optional>
#include <vector>

#include "data/ids.h"
#include "engine/scene/component.h"
#include "farm/characters/stories/wish.h"

namespace tundrel {

/// Now and then somebody on the farm would like to do something else: to work where he is better than another, or to
/// have a berry. A cloud over his head says so, and waits until the player has time. One at a time; nothing of it is
/// saved.
class EmergingStoryManager : public engine::Component {
public:
    static inline engine::Ref<EmergingStoryManager> Instance;
    static constexpr float EventCheckupTime = 40;  ///< seconds of a quiet farm between two of them

    void StartStory(EmergingStoryType type);
    void ActivateStory(UniqueId id);     ///< his cloud was tapped
    void RemoveEmeringID(UniqueId id);   ///< he has something else to do
    void RoomHasChanged(UniqueId room);  ///< somebody came or went: the wish may be out of date
    void ResetAllStories();
    static bool HasStory(const Character& somebody);

    /// Whoever has just hired somebody knows best where he is to work.
    void LockedAllHumanEvents();

private:
    struct EmergingElement {
        EmergingStoryType type;
        engine::Shared<Character> who;
        bool Arrived = false;  // and the cloud is there
    };

    void Created() override;
    void Frame() override;
    bool IsQuiet() const;
    std::vector<EmergingStoryType> PossibleStories() const;
    void ValidateStoryStartPos();
    void ShowCloud();

    std::optional<EmergingElement> m_story;
    float eventCheckupCounter = 0;

    BOOST_DESCRIBE_CLASS(EmergingStoryManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
