#pragma once

#include "engine/scene/object.h"

namespace tundrel {

/// The first minute of a new player: the story in its book, the way down to the farm, and a word from Sam. Nothing is
/// saved before it is over, so whoever leaves in between sees it from its beginning.
class Tutorial_Intro : public engine::Component {
public:
    static engine::Ref<Tutorial_Intro> Instance;

    bool IsDue() const;          ///< the player is new here
    engine::Routine PreStart();  ///< ends when the book lies there
    void ApplySaveGame();        ///< begins

private:
    void Created() override { Instance = this; }
    engine::Routine DelayedTutorialDudeAndBlend();
    void FinishTutorial();

    BOOST_DESCRIBE_CLASS(Tutorial_Intro, (engine::Component), (), (), ())
};

}  // namespace tundrel
