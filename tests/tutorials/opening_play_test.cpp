#include <gtest/gtest.h>

#include "tutorials/obedient_player.h"

namespace tundrel {

/// From the first picture on, with nothing but what he is shown. Where the lessons end, so does the play.
TEST(FirstEvening, IsPlayedByDoingWhatIsShown) {
    ObedientPlayer player;
    player.OpenAsPlayersDo();
    player.PlayToTheEnd();
    EXPECT_TRUE(HasLearned(Lesson::Crafting));
}

}  // namespace tundrel
