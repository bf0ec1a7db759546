#include <gtest/gtest.h>

#include <map>
#include <set>

#include "items/inventory.h"
#include "items/kinds/decoration.h"
#include "tutorials/obedient_player.h"

namespace tundrel {

namespace {

/// Those of the opening follow one another and have a play of their own; those of a match begin there.
std::vector<const Tutorial*> OnTheFarm() {
    std::vector<const Tutorial*> lessons;
    for (const auto* tutorial : Tutorial::All())
        if (tutorial->lesson > Lesson::Decoration && tutorial->lesson < Lesson::FirstMatch) lessons.push_back(tutorial);
    return lessons;
}

struct EveryTutorial : testing::TestWithParam<const Tutorial*> {
    const Tutorial& lesson = *GetParam();
    ObedientPlayer player;

    void SetUp() override { player.OpenFarm(); }
};

}  // namespace

/// Whoever adds a lesson is tested here.
TEST_P(EveryTutorial, IsLearntByDoingWhatIsShown) {
    player.Begin(lesson);
    std::set<int> tried;
    while (IsTaught() && !HasFailure()) {
        player.PlayToTheEnd([&] { return player.IsPointedAt() && !tried.contains(player.Row()); });
        tried.insert(player.Row());
        player.PressWhatHeMayNot();
    }
    EXPECT_TRUE(HasLearned(lesson.lesson));
    EXPECT_FALSE(IsTaught());
}

/// Once in each row the game is left, as by an empty battery.
TEST_P(EveryTutorial, GoesOnAfterTheGameWasLeft) {
    player.Begin(lesson);
    std::set<int> left;
    while (!HasLearned(lesson.lesson) && !HasFailure()) {
        if (!IsTaught()) player.Begin(lesson);  // it was dropped, and is offered again
        player.PlayToTheEnd([&] { return player.Row() < lesson.RowCount() && !left.contains(player.Row()); });
        if (!IsTaught()) continue;
        left.insert(player.Row());
        player.game->Run(1.5);  // the record has been written
        player.KillAndOpen();
    }
    EXPECT_FALSE(IsTaught());
    std::map<std::string, int> owned;
    for (const auto& piece : Inventory::Instance().GetDecoration(InventoryOwner::Me, true))
        EXPECT_EQ(++owned[piece->ItemTypeName()], 1) << piece->ItemTypeName() << " was given twice";
}

INSTANTIATE_TEST_SUITE_P(Lessons, EveryTutorial, testing::ValuesIn(OnTheFarm()),
                         [](const auto& info) { return info.param->name; });

}  // namespace tundrel
